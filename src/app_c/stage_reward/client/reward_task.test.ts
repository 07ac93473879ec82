import { AdManage } from 'app_a/ad/ad';
import { notifyMsg } from 'app_a/util/notice';
import { popNew } from 'app_a/util/open';
import { LoginMainEndCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, NewBieStepStorC, StarStoreC } from 'app_b/ecs/component/school_store_c';
import { getProfit } from 'app_b/ecs/system/school_fun_sys';
import { BuffC } from 'app_b/scene/component/buff_c';
import { RewardC, RewardStateC, RewardType } from 'app_b/scene/component/reward_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { Interaction } from 'app_b/scene/manage/interaction_manage';
import { MeshPickManage } from 'app_b/scene/manage/mesh_pick_manage';
import { RightBtnManage } from 'app_b/scene/manage/right_popbtn_manage';
import { guideNow } from 'app_b/utils/guide_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { PageManage } from 'app_b/widget/utils/page_manage';
import { RewardShowSys } from 'app_c/ecs/system/reward_show_sys';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { Widget } from 'zu_gui/widget/widget';
import type { World } from 'zu_utils/util/ecs';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));
vi.mock('app_a/ad/ad', () => ({ AdManage: { loadAd: vi.fn(), showAd: vi.fn() } }));
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));
vi.mock('app_b/scene/manage/effect_scene_manage', () => ({ EffectSceneModelManage: { goldBlast: vi.fn() } }));
vi.mock('app_b/scene/manage/interaction_manage', () => ({ Interaction: { cameraMoveToTarget: vi.fn() } }));
vi.mock('zu_common/gateway/index', () => ({ GateWay: { request: async () => {} } }));

const QUESTION = 'app_c-stage_reward-client-question-question';
const RESULT = 'app_c-stage_reward-client-result-result';
const OFFER = 'app_c-dialog_box-night_tips-night_tips';
const FIRST_QUESTION = { type: RewardType.QA, taskId: 1 };

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;
let screen: Widget;

const money = () => world.single(CurrencyStoreC).hasCurrency();
const income = () => getProfit([world.single(EconomyC), world.single(BuffC)]).income;

function open(name: string, props: object) {
    screen = stage.show(name, props);
    screen.ok = vi.fn(() => removeWidget(screen));
}
function tap(text: string) {
    stage.tap(screen, text);
    stage.stage.pass(300);
}

beforeAll(async () => {
    stage = await openScreenStage(QUESTION, RESULT);
});

beforeEach(async () => {
    vi.clearAllMocks();
    ({ world } = await openSchool());
    world.single(RewardC).setReward(RewardType.QA, 1);
    Object.assign(world.single(RewardStateC), { state: false, timer: 42 });
});

afterEach(() => removeWidget(screen));

test.each([0.2, 0.8])('only the first option of the table is right, wherever it stands', (dice) => {
    for (const [answer, isRight] of [
        ['摇尾巴', true],
        ['打算盘', false],
    ] as const) {
        vi.spyOn(Math, 'random').mockReturnValueOnce(dice);
        open(QUESTION, FIRST_QUESTION);
        expect(stage.texts(screen)).toEqual(expect.arrayContaining(['00:00:42', '小狗高兴的时候会？']));
        tap(answer);
        expect(popNew).toHaveBeenLastCalledWith(RESULT, { type: RewardType.QA, isRight });
        expect(screen.ok).toHaveBeenCalledOnce();
    }
});

test('a question closes when its time is up, and offers another for a video', () => {
    world.single(RewardStateC).timer = 0;
    open(QUESTION, FIRST_QUESTION);
    stage.stage.pass(300);
    expect(screen.ok).toHaveBeenCalledOnce();
    expect(vi.mocked(popNew).mock.calls.map(([name]) => name)).toEqual([OFFER]);
    expect(world.single(RewardStateC).state).toBe(true);
});

test('closing a search shows the place, and the task goes on', () => {
    open(QUESTION, { type: RewardType.FIND, taskId: 6, pos: [3, 0, 7] });
    expect(stage.texts(screen)).toContain('单击场景提示寻找哦~');
    (screen as Widget & { closePage(): void }).closePage();
    stage.stage.pass(300);
    expect(Interaction.cameraMoveToTarget).toHaveBeenCalledWith({ x: 3, z: 7 }, false);
    expect(world.single(RewardStateC).timer).toBe(42);
});

test('pays eight hours of income, and the other half for a video that ends after the reward was taken', () => {
    const before = money();
    open(RESULT, { type: RewardType.QA, isRight: true });
    const [, onLoaded, onResult] = vi.mocked(AdManage.loadAd).mock.lastCall!;
    onLoaded(true);
    tap('2倍收益');
    expect(AdManage.showAd).toHaveBeenCalledOnce();
    onResult(false);
    expect(money()).toBe(before);
    expect(AdManage.loadAd).toHaveBeenCalledTimes(2);
    tap('直接收下');
    expect(money()).toBe(before + 8 * income());
    onResult(true);
    expect(money()).toBe(before + 16 * income());
    expect(world.single(RewardStateC)).toMatchObject({ state: true, timer: 0 });
});

test('a video pays twice, a wrong answer nothing', () => {
    const before = money();
    open(RESULT, { type: RewardType.SLEEP, isRight: true });
    vi.mocked(AdManage.loadAd).mock.lastCall![2](true);
    expect(money()).toBe(before + 16 * income());
    open(RESULT, { type: RewardType.QA, isRight: false });
    vi.mocked(AdManage.loadAd).mock.lastCall![1](true);
    tap('2倍收益');
    expect(AdManage.showAd).not.toHaveBeenCalled();
    tap('直接收下');
    expect(money()).toBe(before + 16 * income());
});

test.each([
    ['closes all pages', () => PageManage.closeBlock()],
    ['removes it', () => removeWidget(screen)],
])('pays the reward if a guide needs the screen and %s', (_, clear) => {
    const before = money();
    open(RESULT, { type: RewardType.QA, isRight: true });
    clear();
    expect(money()).toBe(before + 8 * income());
    expect(world.single(RewardStateC)).toMatchObject({ state: true, timer: 0 });
});

test('offers an untaken reward again after each restart', async () => {
    const save = new Map();
    const restart = async () => {
        pauseFrameTime(true);
        await new Promise((resolve) => setTimeout(resolve));
        ({ world } = await openSchool({ save }));
        world.registerSystem('rewardShowSys', new RewardShowSys());
        vi.mocked(popNew).mockClear();
        world.single(LoginMainEndCmdC).state = true;
        return vi.mocked(popNew).mock.calls.flatMap(([name, props]) => (name === RESULT ? (props as object) : []));
    };
    expect(await restart()).toEqual([]);
    const before = money();
    open(RESULT, { type: RewardType.FIND, isRight: true, stars: 1, picName: 'mesh_finditem06', name: '游戏手柄' });
    await restart();
    const [again] = await restart();
    expect(money()).toBe(before);
    open(RESULT, again);
    expect(stage.texts(screen)).toContain('游戏手柄');
    tap('直接收下');
    expect(await restart()).toEqual([]);
    expect([money(), world.single(StarStoreC).totalStars]).toEqual([before + 8 * income(), 1]);
});

test('a guide explains the first task: what is lost, where it is, and the reward', async () => {
    const said = () =>
        vi.mocked(popNew).mock.calls.flatMap(([, props]) => (props as { Newbie?: number })?.Newbie ?? []);
    const record = world.single(NewBieStepStorC);
    Object.assign(record, { isNewbie: false, poupedQues: 1 });
    open(QUESTION, { type: RewardType.FIND, taskId: 1, pos: [3, 0, 7] });
    await vi.waitFor(() => expect(said()).toEqual([130000]));
    notifyMsg('showTips', 'clickBlank');
    await vi.waitFor(() => expect((screen as Widget<{ showBlank: boolean }>).props.showBlank).toBe(true), 3000);
    (screen as Widget & { closePage(): void }).closePage();
    stage.stage.pass(300);
    expect([record.poupedQues, ...said()]).toEqual([3, 130000, 131000]);

    MeshPickManage.pickAwaited('school01$eventPoint$find03');
    const [name, props] = vi.mocked(popNew).mock.lastCall!;
    open(name, props!);
    expect([record.poupedQues, ...said()]).toEqual([4, 130000, 131000, 132000]);
    tap('直接收下');
    expect(record.poupedQues).toBe(5);
    await vi.waitFor(() => expect(said().at(-1)).toBe(133000), 6000);
    // The rest of the guide only waits for stars.
    expect(guideNow(record)).not.toBe('tasks');
});

test('a found thing gives a star, and a task that started meanwhile continues', () => {
    open(RESULT, { type: RewardType.FIND, isRight: true, stars: 1, picName: 'mesh_finditem06', name: '游戏手柄' });
    expect(stage.texts(screen)).toEqual(expect.arrayContaining(['寻到物品', '游戏手柄']));
    world.single(RewardC).setReward(RewardType.QA, 2);
    tap('直接收下');
    expect(world.single(StarStoreC).totalStars).toBe(1);
    expect(world.single(RewardStateC).timer).toBe(42);
});

test('the fifth star flies to the button, which stays for the principal’s skill', () => {
    const close = vi.spyOn(RightBtnManage, 'closeBtn');
    for (const [stars, isKept] of [
        [3, false],
        [4, true],
    ] as const) {
        close.mockClear();
        world.single(StarStoreC).totalStars = stars;
        open(RESULT, { type: RewardType.FIND, isRight: true, stars: 1 });
        tap('直接收下');
        expect(close.mock.calls.length === 0).toBe(isKept);
    }
    expect(vi.mocked(popNew).mock.calls).toEqual([['app_c-widget-success_anim-success_anim', { result: true }]]);
});
