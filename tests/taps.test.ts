import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { CurrencyStoreC, MarketMoneyC } from 'app_b/ecs/component/school_store_c';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { ModelObj } from 'zu_babylon/model_obj';
import type { Widget } from 'zu_gui/widget/widget';
import { closeBrowser, type Game } from './game';
import { openSchool, tapAt } from './open_school';
import { find, leaveAll } from './screen_walk';

vi.setConfig({ testTimeout: 120_000, hookTimeout: 120_000 });

let game: Game;

beforeAll(async () => {
    game = await openSchool();
});

afterAll(async () => {
    expect(game.errors).toEqual([]);
    await game.close();
    await closeBrowser();
});

type Thing = 'room' | 'sign' | 'till' | 'question' | 'wish' | 'vacancy' | 'sponsor' | 'lost thing';

/** Centres the view on one thing of the school and stops the clock. Returns the thing's page coordinates. */
const lookAt = async (thing: Thing) => {
    const { getMap } = _$zu.require('app_a/util/cfg_map');
    const { area_hit_cfg } = _$zu.require('app_b/cfg/area_mesh_hit/area_mesh_hit.struct');
    const { NpcType } = _$zu.require('app_b/constant/npc_con');
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { RecruitNpcCmdC } = _$zu.require('app_b/ecs/component/npc_cmd_c');
    const { NpcFreeDataC } = _$zu.require('app_b/ecs/component/npc_fun_c');
    const { HandleTaskCmd } = _$zu.require('app_b/ecs/component/school_cmd_c');
    const { SendMoneyState } = _$zu.require('app_b/ecs/component/school_show_c');
    const { MarketMoneyC } = _$zu.require('app_b/ecs/component/school_store_c');
    const { RewardC, RewardStateC, RewardType } = _$zu.require('app_b/scene/component/reward_c');
    const { world } = _$zu.require('app_b/scene/world_init').SceneMap;
    const { pauseFrameTime } = _$zu.require('app_b/utils/school_time_tool');
    const { byEidgetRealUname } = _$zu.require('app_b/utils/school_scene_tool');
    const { staffOfType } = _$zu.require('app_c/recruit/staff');
    const { Entity } = _$zu.require('zu_utils/util/ecs');
    const { camera, recycle, sceneStruct } = SchoolScene;
    const data = (single: unknown) => world.fetchData(single).data;
    const live = (seconds: number) => visit.until((visit.see().time.sec + seconds) % 720);

    const middleOf = (mesh?: AbstractMesh) => {
        mesh?.computeWorldMatrix(true);
        return mesh?.getBoundingInfo().boundingBox.centerWorld.asArray();
    };
    const findEffect = (name: string, parent = '') => {
        const shown: { parentName?: string; model: ModelObj }[] = [
            ...recycle.renderModelManage.modelsOf(name).values(),
        ];
        const one = shown.find(({ parentName = '' }) => parentName.includes(parent));
        return middleOf(one?.model.rootImpl?.getChildMeshes()[0]);
    };
    const isGiven = (task: string) => data(RewardStateC).timer > 0 && data(RewardC).getReward().type === task;
    const find: Record<Thing, () => number[] | undefined> = {
        room() {
            const room = [...getMap(area_hit_cfg).values()].find(({ perUname }) => perUname === 'school01$cla01');
            const corners: { x: number; z: number }[] = room.coordinate;
            const middle = (axis: 'x' | 'z') => corners.reduce((sum, at) => sum + at[axis], 0) / corners.length;
            return [middle('x'), 0, middle('z')];
        },
        sign: () => findEffect('eff_tips01'),
        till: () => findEffect('eff_money01'),
        question: () =>
            isGiven(RewardType.QA)
                ? findEffect('eff_dianji', byEidgetRealUname(data(RewardC).getReward().npcId))
                : undefined,
        wish: () => findEffect('eff_tishi', 'student'),
        vacancy: () => findEffect('eff_tishi', 'fin01'),
        'lost thing': () =>
            isGiven(RewardType.FIND) ? findEffect(`mod_finditem0${data(RewardC).getReward().taskId}`) : undefined,
        sponsor() {
            const meshes: AbstractMesh[] = sceneStruct.impl.meshes;
            const sponsor = meshes.find((mesh) => mesh.name.includes('mod_secretary') && mesh.isEnabled());
            return data(SendMoneyState).state ? middleOf(sponsor) : undefined;
        },
    };

    const giveTask = (type: string) => {
        if (isGiven(type)) return;
        data(RewardStateC).resetState();
        live(1);
        data(HandleTaskCmd).deal();
    };
    const dismiss = (type: number) => {
        for (const { id } of staffOfType(world, type)) {
            const row = Number(world.fetchData(Entity, NpcFreeDataC).get(id).getFreeData('cfgId'));
            data(RecruitNpcCmdC).setCmd(type, false, row);
        }
    };
    /** Functions that produce things which don't appear soon enough by themselves. */
    const bring: Partial<Record<Thing, () => void>> = {
        till: () => data(MarketMoneyC).addMoney(75),
        question: () => giveTask(RewardType.QA),
        'lost thing': () => giveTask(RewardType.FIND),
        vacancy: () => dismiss(NpcType.fin),
    };
    // Models load when they are first needed. Things that `bring` doesn't produce appear within two days.
    for (let i = 0; !find[thing]() && i < 300; i++) {
        bring[thing]?.();
        live(bring[thing] ? 1 : 5);
        await new Promise((done) => setTimeout(done, 20));
    }

    const draw = () => new Promise((done) => sceneStruct.impl.onAfterRenderObservable.addOnce(done));
    // Waits until people have reached their places, and the camera has returned from the previous room.
    pauseFrameTime(true);
    const view = () => [camera.position.x, camera.position.z, camera.orthoTop].join();
    let before = '';
    for (let i = 0; i < 15 || before !== view(); i++) {
        before = view();
        await draw();
    }
    const [x, , z] = find[thing]()!;
    visit.look(x, z, 13);
    await draw();
    return visit.pointOf(find[thing]()!);
};

const liveUntil = (second: number) => {
    _$zu.require('app_b/utils/school_time_tool').pauseFrameTime(false);
    visit.until(second);
};

/** Waits for the opening animation of a screen. */
const comeToRest = async () => {
    await new Promise((done) => setTimeout(done, 500));
    for (let i = 0; i < 3; i++) await new Promise((done) => requestAnimationFrame(done));
};

/** Polls for a long time, since pages draw without a GPU here and other tests may run at the same time. */
const soon = <T>(see: () => Promise<T>, message?: string) => expect.poll(see, { message, timeout: 15_000 });

const isOpen = (screen: string) =>
    _$zu
        .require('zu_gui/main')
        .getRoot()
        .children.some(({ name }: { name: string }) => name === screen);
/** Whether the lamps are lit. Their glow lies on the floor of the rooms, and must not catch taps. */
const areLampsLit = () => {
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const lamps: Iterable<{ model: { isEnabled: boolean } }> = SchoolScene.recycle.renderModelManage
        .modelsOf('m_light01')
        .values();
    return [...lamps].some(({ model }) => model.isEnabled);
};
const leave = () => _$zu.require('app_b/scene/manage/interaction_manage').Interaction.senceHandleClick();
const takings = () => {
    const { MarketMoneyC } = _$zu.require('app_b/ecs/component/school_store_c');
    return (visit.world.single(MarketMoneyC) as MarketMoneyC).colletMoney;
};

it.each([
    ['by day', 300, false],
    ['by night', 690, true],
])('a tap reaches a room, a sign and a bubble %s', async (_name, second, isLit) => {
    const { page } = game;
    await page.evaluate(liveUntil, second);
    await soon(() => page.evaluate(areLampsLit), 'lamps').toBe(isLit);
    const tap = async (thing: Thing) => tapAt(page, ...(await page.evaluate(lookAt, thing)));
    for (const [thing, screen] of [
        ['room', 'app_c-decoration-client-unlock-unlock'],
        ['sign', 'app_c-decoration-client-unlock_areaRoom-unlock_areaRoom'],
    ] as const) {
        await tap(thing);
        await soon(() => page.evaluate(isOpen, screen), thing).toBe(true);
        // A screen stays open until its closing animation has ended.
        const isLeft = async () => {
            await page.evaluate(leave);
            return !(await page.evaluate(isOpen, screen));
        };
        await soon(isLeft).toBe(true);
    }
    await tap('till');
    await soon(() => page.evaluate(takings)).toBe(0);
});

/** Returns the school's money, and the reward on the open screen. */
const countMoney = () => {
    const screens: Widget[] = _$zu.require('zu_gui/main').getRoot().children;
    const { money = 0, reward = 0 } = screens.find(({ name }) => /-(result|dialog_box)$/.test(name))?.props ?? {};
    return { purse: visit.see().money, prize: money + reward };
};
const spendAll = () => {
    const { CurrencyStoreC } = _$zu.require('app_b/ecs/component/school_store_c');
    (visit.world.single(CurrencyStoreC) as CurrencyStoreC).changeMoney(visit.see().money, false);
};

const forgetTask = () => {
    const { RewardStateC } = _$zu.require('app_b/scene/component/reward_c');
    (visit.world.single(RewardStateC) as { resetState(): void }).resetState();
};

it('a tap on a student, or a finger beside the bubble, counts as a tap on the bubble', { retry: 2 }, async () => {
    const { page } = game;
    for (const [right, down] of [
        [0, 32],
        [20, -12],
    ]) {
        await page.evaluate(leaveAll);
        // A question that was opened and closed has no bubble any more.
        await page.evaluate(forgetTask);
        await page.evaluate(liveUntil, 510);
        const [x, y] = await page.evaluate(lookAt, 'question' as Thing);
        await tapAt(page, x + right, y + down);
        await soon(() => find(page, '考考校长'), `${right}, ${down}`).toBeTruthy();
    }
    await page.evaluate(leaveAll);
});

// Retries, because a person in front of the thing may catch the tap.
it.each<[thing: Thing, seen: string, answer: string, then: string]>([
    ['question', '考考校长', 'chooseBtn0', '答题结果'],
    ['lost thing', '寻到物品', '直接收下', 'effectMask'],
    ['wish', 'conversation', 'conversation', 'unlock'],
    ['vacancy', '招募职位', '招聘', 'market_list'],
    ['sponsor', '限时奖励', '收下赞助', '恭喜获得奖励'],
    ['sign', '需要:', '建造', '金钱不足'],
])('a tap on the %s shows %s, where %s leads to %s', { retry: 2 }, async (thing, seen, answer, then) => {
    const { page } = game;
    // The effect of a reward covers all screens.
    await soon(() => find(page, 'effectMask')).toBeUndefined();
    await page.evaluate(leaveAll);
    // Waits until the parents have left, because they could catch the tap.
    await page.evaluate(liveUntil, 510);
    const at = await page.evaluate(lookAt, thing);
    if (thing === 'sign') await page.evaluate(spendAll);
    await tapAt(page, ...at);
    await soon(() => find(page, seen), seen).toBeTruthy();
    const { purse, prize } = await page.evaluate(countMoney);
    await page.evaluate(comeToRest);
    await tapAt(page, ...(await find(page, answer))!);
    await soon(() => find(page, then), then).toBeTruthy();
    await soon(async () => (await page.evaluate(countMoney)).purse).toBe(purse + prize);
});

/** Shows a message. Returns those of its elements that would catch a tap. */
const findTappable = async ([name, props]: [name: string, props: object]) => {
    const { getRoot, popNew } = _$zu.require('zu_gui/main');
    const root = getRoot();
    popNew(name, props);
    // Gives the screen `app_c-msg-msg` a line to show.
    _$zu.require('app_a/util/notice').notifyMsg('msg', { des: '今天吃什么？', idx: '01' });
    await new Promise((done) => setTimeout(done, 400));
    const note = root.children.find((widget: { name: string }) => widget.name === name);
    const tappable: string[] = [];
    const { eventMgr } = root.vdocument;
    const look = (element: Element) => {
        const { x, y, width, height } = element.getBoundingClientRect();
        const found = eventMgr.pickResult({ x: x + width / 2, y: y + height / 2 });
        if (found === element)
            tappable.push(`${(element as unknown as { tag: string }).tag} ${element.nodeValue ?? ''}`);
        for (let kid = element.firstChild; kid; kid = kid.nextSibling) look(kid as Element);
    };
    look(note.tree.realNode);
    return tappable;
};

it.each<[string, object]>([
    ['app_a-widget-tips-tips', { text: '金钱不足', icon: 'tb_money' }],
    ['zu_common-ui-tips-tips', { text: '金钱不足' }],
    ['app_c-gold-gold_msg', { profit: 50, des: '学费', hei: 335 }],
    ['app_c-msg-msg', {}],
    ['app_c-time_tips-time_tips', { title: '上课' }],
    ['app_c-time_tips-sub_tips-sub_tips', {}],
    ['app_c-term_tips-term_tips', { ter: 1, day: 2 }],
])('no part of %s catches a tap', async (name, props) => {
    expect(await game.page.evaluate(findTappable, [name, props] as [string, object])).toEqual([]);
});
