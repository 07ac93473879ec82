import { AdManage } from 'app_a/ad/ad';
import { DestroyAdNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { SendMoneyState } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, DoubleProfitBuffC, FlyersC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { BuffC } from 'app_b/scene/component/buff_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { DialogBoxManage, getRewardNum } from 'app_b/scene/manage/dialog_box_manage';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { openSchool, type School } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { PauseSingle } from 'zu_common/scene/single/global';
import { removeWidget } from 'zu_gui/widget/painter';
import type { World } from 'zu_utils/util/ecs';
import type { DialogBox } from './dialog_box';

const { sent } = vi.hoisted(() => ({ sent: [] as unknown[] }));
vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));
vi.mock('app_a/ad/ad', () => ({ AdManage: { loadAd: vi.fn(), showAd: vi.fn() } }));
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));
vi.mock('app_b/scene/manage/effect_scene_manage', () => ({
    EffectSceneModelManage: { goldBlast: vi.fn(), clockbeat() {}, clearClock() {} },
}));
vi.mock('zu_common/gateway/index', () => ({
    GateWay: {
        request: async (_name: string, { adType, state }: Record<string, unknown>) => sent.push([adType, state]),
    },
}));

const OFFER = 'app_c-dialog_box-dialog_box';
const NIGHT = 'app_c-dialog_box-night_tips-night_tips';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;
let school: School;
let dialog: DialogBox;

function open(props: object, name = OFFER) {
    dialog = stage.show(name, props) as DialogBox;
    (dialog as { ok?: () => void }).ok = vi.fn(() => removeWidget(dialog));
    const [, onLoaded, onResult] = vi.mocked(AdManage.loadAd).mock.lastCall!;
    const end = (isWatched: boolean) => {
        onResult(isWatched);
        stage.stage.pass(300);
    };
    return { load: onLoaded, answer: onResult, end };
}
const money = () => world.single(CurrencyStoreC).hasCurrency();
const guide = () => world.single(NewBieStepStorC);

beforeAll(async () => {
    stage = await openScreenStage(OFFER, NIGHT);
});

beforeEach(async () => {
    school = await openSchool();
    ({ world } = school);
    guide().clickFlyAd = false;
    sent.length = 0;
});

afterEach(() => removeWidget(dialog));

test('the sponsor pays once for a video that was watched to its end, and leaves in any case', () => {
    for (const isWatched of [true, false]) {
        world.single(SendMoneyState).state = true;
        const leaving = world.single(DestroyAdNpcCmdC).state;
        const before = money();
        const video = open({ type: 'npc', reward: 500 });
        stage.tap(dialog, '收下赞助');
        expect(AdManage.showAd).not.toHaveBeenCalled();
        video.load(true);
        stage.tap(dialog, '收下赞助');
        expect(AdManage.showAd).toHaveBeenCalledOnce();
        vi.mocked(AdManage.showAd).mockClear();
        video.end(isWatched);
        video.end(isWatched);
        expect(money()).toBe(before + (isWatched ? 500 : 0));
        expect(world.single(SendMoneyState).state).toBe(false);
        expect(world.single(DestroyAdNpcCmdC).state).toBe(!leaving);
        expect(dialog.ok).toHaveBeenCalledOnce();
    }
    expect(sent).toEqual([
        ['send_money', true],
        ['send_money', false],
    ]);
});

test.each([
    ['the player closes', () => dialog.closePage()],
    ['a guide removes', () => removeWidget(dialog)],
])('pays once for the video of an offer that %s meanwhile', (_, leave) => {
    const before = money();
    const video = open({ type: 'npc', reward: 500 });
    leave();
    stage.stage.pass(300);
    expect(money()).toBe(before);
    video.end(true);
    video.end(true);
    expect(money()).toBe(before + 500);
});

test('pays as soon as the video ends: the page may be removed before it has closed', () => {
    const before = money();
    open({ type: 'npc', reward: 500 }).answer(true);
    expect(money()).toBe(before + 500);
});

test('the sponsor of the first guide pays once, also if the page is reloaded before the secretary has spoken', async () => {
    const save = new Map();
    ({ world } = await openSchool({ save }));
    Object.assign(guide(), { isNewbie: true, step: 20 });
    pauseFrameTime(true);
    const before = money();
    open({ type: 'npc', reward: 300 });
    stage.tap(dialog, '领取奖励');
    expect([money() - before, guide().step]).toEqual([300, 21]);
    await new Promise((resolve) => setTimeout(resolve));
    ({ world } = await openSchool({ save }));
    expect([money() - before, guide().step]).toEqual([300, 21]);
});

test('a card gives the sponsor’s gift once more', () => {
    const gift = { buffId: 1, eventName: 'doubleMoney', probability: 1, money: null, duration: 1 };
    world.single(BuffC).buffList.set(6, [gift]);
    world.single(SendMoneyState).state = true;
    DialogBoxManage.openDialogbox();
    const reward = getRewardNum();
    const before = money();
    open({ type: 'npc', reward }).end(true);
    expect([reward > 0, money() - before]).toEqual([true, 2 * reward]);
});

test('flyers come on top of those that are left, and are still there after a restart', async () => {
    const left = () => world.single(FlyersC).totalNum;
    const before = left();
    open({ type: 'flyers' }).end(true);
    expect(left()).toBe(before + 16);
    school.run(63);
    ({ world } = await openSchool({ save: school.save }));
    expect(left()).toBe(before + 16);
});

test('a school that can keep no more flyers is offered none', () => {
    world.single(FlyersC).totalNum = 48;
    open({ type: 'flyers' }).load(true);
    stage.tap(dialog, '传单+16');
    expect(AdManage.showAd).not.toHaveBeenCalled();
    expect(stage.texts(dialog)).toContain('传单已经堆满了，先发一些给家长吧');
});

test('the first flyers need no video, and the guide keeps their offer open', () => {
    guide().clickFlyAd = true;
    const { totalNum } = world.single(FlyersC);
    open({ type: 'flyers' }).load(false);
    dialog.closePage();
    stage.stage.pass(300);
    expect(dialog.ok).not.toHaveBeenCalled();
    stage.tap(dialog, '传单+16');
    stage.stage.pass(300);
    expect(dialog.ok).toHaveBeenCalledOnce();
    expect(guide().clickFlyAd).toBe(false);
    expect(world.single(FlyersC).totalNum).toBe(totalNum);
    expect(sent).toEqual([]);
});

test('shows when the double income is available again, even if its props are set twice', () => {
    world.single(DoubleProfitBuffC).coolingTime = 75;
    open({ type: 'doub' });
    dialog.setProps({ type: 'doub' });
    dialog.paint();
    expect(stage.texts(dialog)).toContain('00:01:15');
});

test('a video speeds up the night, unless it was for a new task', () => {
    const speed = () => world.single(PauseSingle).speedRate;
    const normal = speed();
    open({ text: '观看广告即可重新获得任务', btnText: '重新获取' }, NIGHT).end(true);
    expect(speed()).toBe(normal);
    const clock = world.single(TimelineC).schoolTimeInfo;
    clock.sec = 100;
    open({ text: '观看广告即可跳过夜晚' }, NIGHT).end(true);
    expect(speed()).toBe(60);
    expect(sent).toEqual([
        ['skip_night', true],
        ['skip_night', true],
    ]);
});

test('shows no video if the night has ended while the offer was open', () => {
    const clock = world.single(TimelineC).schoolTimeInfo;
    clock.sec = 100;
    open({ text: '请在白天上学时分发传单' }, NIGHT).load(true);
    clock.sec = 200;
    stage.tap(dialog, '跳过夜晚');
    expect(AdManage.showAd).not.toHaveBeenCalled();
    expect(dialog.ok).toHaveBeenCalledOnce();
});
