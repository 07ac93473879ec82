import { statesOfRoles } from 'app_b/tempdata/bt_data';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { closeBrowser, type Game } from './game';
import { enterSchool, openPage, tapAt } from './open_school';
import { makeQuick } from './players/quick_page';
import { earn, find, leaveAll, openScreen, pass } from './screen_walk';

let game: Game;

beforeAll(async () => {
    game = await openPage({ before: makeQuick });
    await enterSchool(game.page);
    await game.page.evaluate(earn);
}, 120_000);

afterAll(async () => {
    await game.close();
    await closeBrowser();
});

/** What to tap on the main screen, or the name and the properties of the screen to open. */
type Opening = string | [name: string, props?: object];
/** What to tap, and what then appears. "no " before it means that it disappears. */
type Step = [tap: string, then: string, untilThen?: 'again and again'];

const WALK: [opening: Opening, ...steps: Step[]][] = [
    ['school_state', ['panel', 'no timeinfo']],
    ['学校秘籍', ['last button', '挣钱秘籍'], ['last button', '学期流程'], ['beside', 'no strategy_content']],
    ['员工', ['储备', 'store_item'], ['npc_item', 'npc_details']],
    ['任命', ['last button', 'no appoint_page']],
    ['数据', ['成绩', 'achievement'], ['任 命', 'appoint_page']],
    ['图书馆', ['400', 'library_detail'], ['收集', 'show_recruit']],
    [
        '卡牌',
        ['card_item', 'details'],
        ['beside', 'no details'],
        ['获得卡牌', 'luck_draw'],
        ['last button', 'no luck_draw'],
    ],
    ['卡牌', ['获得卡牌', 'luck_draw'], ['免费', 'show_prize'], ['show_prize', 'no show_prize', 'again and again']],
    ['task_btn', ['前往', 'no task']],
    ['Ad', ['beside', 'no dialog_box']],
    [['app_c-level_des-level_des'], ['beside', 'no level_des']],
    [['app_c-level_des-level_up-level_up'], ['确定', 'no level_up']],
    [['app_c-graduation-client-new_graduation'], ['领取', 'no new_graduation']],
    [['app_c-internet_bar-client-rule-rule'], ['确定', 'no rule']],
    [['app_c-contest-client-play-play_page'], ['不看', 'no play_page']],
    [['app_c-teacher_details-client-teacher_details'], ['升星', 'tea_levelup'], ['last button', 'no tea_levelup']],
    [['app_c-school_competition-client-school_competition'], ['战报', '查看详情'], ['查看详情', 'war_report']],
    [
        ['app_c-school_competition-client-choose_stage-choose_stage', { comName: '校级' }],
        ['user_card', 'teacher_file'],
        ['last button', 'no teacher_file'],
    ],
    [['app_c-outside_study-client-outside_study'], ['user_card', '1/3'], ['外出学习', 'no outside_study']],
    [
        ['app_c-outside_study-client-settle-settle', { isOutsideStudy: true }],
        ['last button', 'no settle'],
    ],
    [['app_c-outside_study-client-settle-settle'], ['last button', 'no settle']],
    [
        ['app_c-newbie-client-mask_guide-mask_guide', { isGuide: true, showTips: 4 }],
        ['flyesAd', 'no mask_guide'],
    ],
    [
        ['app_c-stage_reward-client-conversation-conversation', {}],
        ['conversation', 'no conversation'],
    ],
    [
        ['app_c-stage_reward-client-question-question', { type: 'find_item', taskId: 1 }],
        ['beside', 'no question'],
    ],
    [
        ['app_c-widget-success_anim-success_anim', { result: true }],
        ['beside', 'no success_anim'],
    ],
    // Screens that are only opened: the test taps nothing in them.
    [['app_c-red_dot-home_arrowTips-home_arrowTips', { showTips: 100 }]],
    [['app_c-newbie-client-newbie_mask-newbie_mask', { txt: '第二天' }]],
    [['app_c-newbie-client-build_desk_step-build_desk_step', { imgIndex: 2 }]],
    [['app_c-widget-progress_bar-progress_bar']],
    [['app_c-close-close_text-close_text', { textShow: true }]],
    [['app_c-student_info-knowledge-knowledge']],
    [['app_c-currency-client-diamond-diamond', { diamond: 100_000 }]],
    [['app_c-luck_draw-client-getreward-getreward', { aid: 1, num: 50 }]],
    [['app_c-skip_night-client-skip_night_bg']],
];

const knownStates = new Set(Object.values(statesOfRoles).flat().map(String));

/**
 * Returns the errors since the last call, without the log entries about people who are called away from a queue. The
 * same entry about a state that no role knows is an error.
 */
const takeErrors = () =>
    game.errors.splice(0).filter((line) => {
        const [, state = ''] = line.match(/ConditionNode error +(\S+)/) ?? [];
        return !knownStates.has(state);
    });

const see = (what: string) => {
    const isGone = what.startsWith('no ');
    const look = async () => {
        await pass(game.page, 500);
        return !!(await find(game.page, isGone ? what.slice(3) : what)) !== isGone;
    };
    return expect.poll(look, { message: what }).toBe(true);
};

/** Scrolls until something is visible, and taps it. */
const tap = async (what: string) => {
    const { page } = game;
    const look = async () => {
        await pass(page, 500);
        const at = await find(page, what);
        if (!at) await page.mouse.wheel(0, 200);
        return at;
    };
    await expect.poll(look, { message: what }).toBeTruthy();
    await pass(page, 500);
    await tapAt(page, ...(await find(page, what))!);
};

it('the wheel zooms in and out', async () => {
    const { page } = game;
    const size = () =>
        page.evaluate(() => _$zu.require('app_b/constant/scene_data').SchoolScene.camera.orthoTop as number);
    await page.mouse.move(195, 420);
    const before = await size();
    for (const [turn, after] of [
        [-200, before - 2],
        [200, before],
    ]) {
        await page.mouse.wheel(0, turn);
        await pass(page, 1000);
        await expect.poll(size).toBeCloseTo(after);
    }
    expect(takeErrors()).toEqual([]);
});

it.each(WALK)('%j', async (opening, ...steps) => {
    const { page } = game;
    await page.mouse.move(195, 500);
    if (typeof opening === 'string') await tap(opening);
    else {
        await page.evaluate(openScreen, opening);
        await see(opening[0].split('-').at(-1)!);
    }
    await pass(page, 500);
    for (const [what, then, untilThen] of steps) {
        if (then.startsWith('no ')) await see(then.slice(3));
        await tap(what);
        while (untilThen && (await find(page, what))) {
            await tapAt(page, ...((await find(page, what)) ?? [0, 0]));
            await pass(page, 1000);
        }
        await see(then);
    }
    await page.evaluate(leaveAll);
    await pass(page, 1000);
    expect(takeErrors()).toEqual([]);
});

/** Returns what the rewards of the tested videos change, and the sponsor's offer. */
const lookAtGains = () => {
    const { DoubleProfitBuffC, FlyersC } = _$zu.require('app_b/ecs/component/school_store_c');
    const { PauseSingle } = _$zu.require('zu_common/scene/single/global');
    const { getRewardNum } = _$zu.require('app_b/scene/manage/dialog_box_manage');
    const { world } = _$zu.require('app_b/scene/world_init').SceneMap;
    return {
        money: visit.see().money,
        offer: getRewardNum() as number,
        flyers: world.single(FlyersC).totalNum as number,
        isDoubled: world.single(DoubleProfitBuffC).state as boolean,
        isHurried: world.single(PauseSingle).speedRate > 1,
    };
};
type Gains = ReturnType<typeof lookAtGains>;

const resumeSchool = () => _$zu.require('app_b/utils/school_time_tool').pauseFrameTime(false);

/**
 * Simulates until a button at the edge of the screen appears, and stops the clock. Returns its position, or undefined
 * if the button is always there.
 */
const awaitOffer = async ([button, second]: [string, number]) => {
    const { HandleTaskCmd } = _$zu.require('app_b/ecs/component/school_cmd_c');
    const { SendMoneyState } = _$zu.require('app_b/ecs/component/school_show_c');
    const { FlyersC } = _$zu.require('app_b/ecs/component/school_store_c');
    const { RewardC, RewardStateC, RewardType } = _$zu.require('app_b/scene/component/reward_c');
    const { RightBtnManage } = _$zu.require('app_b/scene/manage/right_popbtn_manage');
    const { pauseFrameTime } = _$zu.require('app_b/utils/school_time_tool');
    const { world } = _$zu.require('app_b/scene/world_init').SceneMap;
    const data = (single: unknown) => world.fetchData(single).data;
    const live = (seconds: number) => visit.until(visit.see().time.sec + seconds);
    const isAsked = () => data(RewardStateC).timer > 0 && data(RewardC).getReward().type === RewardType.QA;
    /** Whether the expected offer has come, for offers that take some time or depend on chance. */
    const hasCome: Record<string, () => boolean> = {
        sendMoney: () => data(SendMoneyState).state,
        rewardTask() {
            if (isAsked()) return true;
            data(RewardStateC).resetState();
            live(1);
            data(HandleTaskCmd).deal();
            return false;
        },
    };
    visit.until(second);
    data(RewardStateC).resetState();
    data(FlyersC).totalNum = 0;
    for (let i = 0; i < 60 && hasCome[button]?.() === false; i++) live(5);
    pauseFrameTime(true);
    await new Promise((done) => setTimeout(done, 3000));
    const element = RightBtnManage.getBtn(button)?.tree?.realNode;
    if (!element) return undefined;
    const { x, y, width, height } = element.getBoundingClientRect();
    const { vdocument } = _$zu.require('zu_gui/main').getRoot();
    return vdocument.toScreenPoint(x + width / 2, y + height / 2) as [number, number];
};

it.each<[button: string, second: number, answer: string, brings: (before: Gains) => Partial<Gains>]>([
    ['skipNight', 680, '跳过夜晚', () => ({ isHurried: true })],
    ['Ad', 300, '获取', () => ({ isDoubled: true })],
    ['flyesAd', 300, '传单+16', () => ({ flyers: 16 })],
    ['sendMoney', 300, '收下赞助', ({ money, offer }) => ({ money: money + offer })],
])('the button "%s" at the edge gives the reward of its video', async (button, second, answer, brings) => {
    const { page } = game;
    const at = (await page.evaluate(awaitOffer, [button, second] as [string, number])) ?? (await find(page, button));
    await tapAt(page, ...at!);
    await see(answer);
    const before = await page.evaluate(lookAtGains);
    await tap(answer);
    const look = async () => {
        await pass(page, 500);
        return page.evaluate(lookAtGains);
    };
    await expect.poll(look).toMatchObject(brings(before));
    await page.evaluate(leaveAll);
    await page.evaluate(resumeSchool);
    expect(takeErrors()).toEqual([]);
});

it('the button of the principal’s task asks a student’s question, and pays for the answer', async () => {
    const { page } = game;
    await tapAt(page, ...(await page.evaluate(awaitOffer, ['rewardTask', 300] as [string, number]))!);
    for (const [seen, answer] of [
        ['考考校长', 'chooseBtn0'],
        ['答题结果', '直接收下'],
    ]) {
        await see(seen);
        await tap(answer);
    }
    await see('no 答题结果');
    await page.evaluate(resumeSchool);
    expect(takeErrors()).toEqual([]);
});

it('closing a room with "back" restores the camera, which can be zoomed by wheel and by two fingers', async () => {
    const { page } = game;
    const size = () => page.evaluate(() => _$zu.require('app_b/constant/scene_data').SchoolScene.camera.orthoTop);
    const settle = async () => {
        await pass(page, 1500);
        return size();
    };
    const usual = await settle();
    await page.evaluate(() =>
        _$zu.require('app_b/scene/manage/interaction_manage').Interaction.areaRoomHit('school01$cla01'),
    );
    await see('unlock');
    expect(await settle()).toBeLessThan(usual);
    await page.evaluate(() => _$zu.require('zu_gui/main').getRoot().backCall());
    expect(await settle()).toBeCloseTo(usual);
    await page.mouse.move(200, 400);
    await page.mouse.wheel(0, -100);
    const near = await settle();
    expect(near).toBeLessThan(usual);
    await page.mouse.wheel(0, 100);
    expect(await settle()).toBeGreaterThan(near);

    const fingers = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) =>
        fingers.send('Input.dispatchTouchEvent', {
            type,
            touchPoints: places.map((x, id) => ({ x, y: 400, id })),
        });
    const pinch = async (from: number, to: number) => {
        await touch('touchStart', 200 - from, 200 + from);
        for (let i = 1; i <= 8; i++) {
            const apart = from + ((to - from) * i) / 8;
            await touch('touchMove', 200 - apart, 200 + apart);
            await pass(page, 100);
        }
        await touch('touchEnd');
        return settle();
    };
    const before = await size();
    const nearer = await pinch(30, 110);
    expect(nearer).toBeLessThan(before);
    expect(await pinch(110, 30)).toBeGreaterThan(nearer);
    expect(takeErrors()).toEqual([]);
});

it('the scene for celebrations exists before the first one, and is paused', async () => {
    const flags = await game.page.evaluate(() => {
        const { SceneRenderFlags } = _$zu.require('zu_babylon/scene_base');
        const { getEffectScene } = _$zu.require('app_b/utils/scene_tool');
        return [getEffectScene()?.renderFlag, SceneRenderFlags.pause];
    });
    expect(flags[0]).toBe(flags[1]);
});

const play = (name: string) => {
    const { EffectSceneModelManage } = _$zu.require('app_b/scene/manage/effect_scene_manage');
    EffectSceneModelManage[name]?.();
    return [...EffectSceneModelManage.modelMap.keys()] as string[];
};

it.each([
    ['EndOfReward', 'eff_wancheng'],
    ['startReward', 'eff_shifangjineng'],
    ['goldBlast', 'eff_money04'],
])('%s shows its effect over all screens, and removes it afterwards', async (name, effect) => {
    const { page } = game;
    expect(await page.evaluate(play, name)).toEqual([effect]);
    await see('effectMask');
    await see('no effectMask');
    expect(await page.evaluate(play, '')).toEqual([]);
    expect(takeErrors()).toEqual([]);
});

it('the clock of a skipped night beats until it is removed', async () => {
    const { page } = game;
    await page.evaluate(play, 'clockbeat');
    await pass(page, 3000);
    expect(await page.evaluate(play, 'clearClock')).toEqual(['eff_tgywkt']);
    await expect.poll(() => page.evaluate(play, '')).toEqual([]);
    expect(takeErrors()).toEqual([]);
});

it('the effect of an open chest ends with its screen', async () => {
    const { page } = game;
    await page.evaluate(openScreen, [
        'app_c-luck_draw-client-show_prize-show_prize',
        { info: [{ aid: 1, num: 50 }] },
    ] as [string, object]);
    await see('show_prize');
    expect(await page.evaluate(play, '')).toEqual(['eff_chouka_kaibao']);
    await page.evaluate(leaveAll);
    await expect.poll(() => page.evaluate(play, '')).toEqual([]);
    expect(takeErrors()).toEqual([]);
});

/** Returns the width of a rising text, including its icon and its outline, when it is largest. */
const measureRising = ([text, image]: [text: string, image: string]) => {
    const { createMixTip } = _$zu.require('app_b/utils/school_scene_show_tool');
    const { findNodeByAttr } = _$zu.require('zu_gui/widget/vnode');
    const { MixGUIBabylon } = _$zu.require('zu_common/mix_render/mix_gui_babylon');
    createMixTip('dynamicText', [0, 0, 0], text, image);
    const [rising] = [...MixGUIBabylon.atlas.widgets].at(-1).children;
    const [icon, words] = findNodeByAttr(rising.tree, 'id', 'text').realNode.childNodes;
    const [scale, outline] = [1.1, 4];
    return scale * (words.offsetLeft + words.offsetWidth - icon.offsetLeft + 2 * outline);
};

it.each<[string, string]>([
    ['+2/小时', 'zengzhanglv_hei'],
    ['语文:20', 'shuben_hei'],
    ['语文:28.75', 'shuben_hei'],
    ['+12000', 'qian_hei'],
])('the rising text "%s" fits its label, which is 200 pixels wide', async (...label) => {
    const width = await game.page.evaluate(measureRising, label);
    expect(width).toBeGreaterThan(100);
    expect(width).toBeLessThanOrEqual(200);
});
