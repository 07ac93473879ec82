import { save_con } from 'app_a/cmd/data_con';
import { AdaptationManage } from 'app_a/root/adaptation';
import { ClientDate } from 'app_a/util/client_date';
import { popNew } from 'app_a/util/open';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { GraduationNumC, RevenueTimeStampCmdC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { SceneMap } from 'app_b/scene/world_init';
import { GUIDE_OVER } from 'app_b/utils/guide_tool';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { openSchool, type School } from 'content/school/open';
import { beforeEach, expect, test, vi } from 'vitest';
import { FrameTime } from 'zu_common/scene/single/global';
import { ZUSYS } from 'zu_sys/index';
import { trackBackground } from 'zu_sys/setup/background';
import type { World } from 'zu_utils/util/ecs';
import { provide } from 'zu_utils/util/reach.fixture';
import { OfflineShowSys } from './offline_show_sys';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));

const SCREEN = 'app_c-income-client-offlineIncome';
/** Frames of a school day. */
const DAY_FRAMES = 45_000;
let school: School;
let world: World;

const money = () => world.single(CurrencyStoreC).hasCurrency();

/** Comes back after `seconds`. The record is from `frame` and contains `lost` coins more than the school has now. */
const comeBack = async (seconds: number, lost = 0, frame = 0) => {
    vi.mocked(popNew).mockClear();
    save_con.saveOffTimeAndMoney(ClientDate.now() - seconds * 1000, frame, money() + lost);
    await enter();
};
const enter = async () => {
    const system = new OfflineShowSys();
    system.setup(world);
    await system.popOfflinePage();
};
const setHourlyWages = (wages: number) => {
    world.single(EconomyC).getAllEconomyInfo().spend.regular = wages;
};

beforeEach(async () => {
    school = await openSchool();
    world = school.world;
    world.single(EconomyC).getAllEconomyInfo().income.regular = { schSubsidy: 0, stuSubsidy: 50 };
    setHourlyWages(20);
});

test.each([
    ['three minutes', 180, 4],
    ['a school day', 720, 16],
    ['a real day', 86_400, 96],
])('an absence of %s (%i s) brings the income of %i hours, only once', async (_what, seconds, hours) => {
    world.single(FrameTime).count = 7 * DAY_FRAMES;
    const before = money();
    world.registerSystem('offlineShowSys', new OfflineShowSys());
    world.single(GraduationNumC).info = 7;
    await comeBack(seconds);
    expect(popNew).toHaveBeenCalledExactlyOnceWith(SCREEN, { income: 30 * hours, salary: 20 * hours, stuNum: 7 });
    await enter();
    expect(popNew).toHaveBeenCalledOnce();
    expect(money()).toBe(before + 30 * hours);
    const again = await openSchool({ save: school.save });
    expect(again.world.single(CurrencyStoreC).hasCurrency()).toBe(before + 30 * hours);
});

test('a new school earns no more in an absence than it could have earned before', async () => {
    world.single(FrameTime).count = 2 * DAY_FRAMES;
    const before = money();
    await comeBack(86_400);
    expect(money()).toBe(before + 30 * 32);
});

test('an absence is paid once, even if the game is closed between two writes of the save', async () => {
    const frame = 3 * DAY_FRAMES;
    world.single(FrameTime).count = frame;
    world.registerSystem('offlineShowSys', new OfflineShowSys());
    const { save } = school;
    const paid = money() + 30 * 16;
    save_con.saveOffTimeAndMoney(ClientDate.now() - 720_000, frame, money());
    const copies: Map<string, unknown>[] = [];
    save.set = (key, value) => {
        Map.prototype.set.call(save, key, value);
        copies.push(new Map(save));
        return save;
    };
    await enter();
    await vi.waitFor(() => expect(copies).toHaveLength(2));
    for (const copy of copies) {
        ({ world } = await openSchool({ save: copy }));
        await enter();
        expect(money()).toBe(paid);
    }
});

test('a short absence brings nothing', async () => {
    await comeBack(179);
    expect(popNew).not.toHaveBeenCalled();
});

test('a player who comes back to the open game is paid as well, once, without a report', async () => {
    const listen = vi.spyOn(ZUSYS.Native.App, 'registerAppLifeListener');
    world.registerSystem('offlineShowSys', new OfflineShowSys());
    world.single(RevenueTimeStampCmdC).storage();
    const before = money();
    const [addInfo, setHeight] = [vi.fn(), vi.fn()];
    provide('app_c/gold/gold_tips_manage', { GoldTipsManage: { addInfo, setHeight, openMsgPage() {} } as never });
    vi.spyOn(AdaptationManage.screenInfo, 'top', 'get').mockReturnValue(90);
    vi.spyOn(ClientDate, 'now').mockReturnValue(ClientDate.now() + 180_000);
    for (let i = 0; i < 2; i++) listen.mock.lastCall?.[0]('onResume');
    vi.restoreAllMocks();
    expect(money()).toBe(before + 120);
    expect(popNew).not.toHaveBeenCalledWith(SCREEN, expect.anything());
    expect(addInfo.mock.calls).toEqual([
        [200, '学生补贴'],
        [-80, '员工工资'],
    ]);
    expect(setHeight).toHaveBeenCalledExactlyOnceWith(264 + 90);
});

test('a player who leaves the game as soon as it has opened is paid as well', async () => {
    const listen = vi.spyOn(ZUSYS.Native.App, 'registerAppLifeListener');
    await comeBack(0);
    const before = money();
    vi.spyOn(ClientDate, 'now').mockReturnValue(ClientDate.now() + 180_000);
    listen.mock.lastCall?.[0]('onResume');
    vi.restoreAllMocks();
    expect(money()).toBe(before + 120);
});

const hoursLeft = () => [...world.single(RecruitListStoreC).time.values()].map((left) => Math.round(left / 3600));

test('an absence that brought a loss counts only once towards the next candidates', () => {
    const listen = vi.spyOn(ZUSYS.Native.App, 'registerAppLifeListener');
    world.registerSystem('offlineShowSys', new OfflineShowSys());
    world.single(RevenueTimeStampCmdC).storage();
    setHourlyWages(60);
    vi.spyOn(ClientDate, 'now').mockReturnValue(ClientDate.now() + 3600_000);
    for (let i = 0; i < 2; i++) listen.mock.lastCall?.[0]('onResume');
    vi.restoreAllMocks();
    expect(hoursLeft()).toEqual([11, 11, 11]);
});

test('the next candidates come closer during an absence, except in the exam guide', async () => {
    await comeBack(3600);
    expect(hoursLeft()).toEqual([11, 11, 11]);
    world.single(NewBieStepStorC).middleEaxmStep = 6;
    await comeBack(86_400);
    expect(hoursLeft()).toEqual([11, 11, 11]);
    world.single(NewBieStepStorC).middleEaxmStep = GUIDE_OVER;
    await comeBack(86_400);
    expect(hoursLeft()).toEqual([0, 0, 0]);
    ({ world } = await openSchool({ save: school.save }));
    expect(hoursLeft()).toEqual([0, 0, 0]);
});

test('the board of directors pays for a loss', async () => {
    const before = money();
    setHourlyWages(60);
    await comeBack(720);
    expect(popNew).toHaveBeenCalledExactlyOnceWith(SCREEN, { income: -160, salary: 960, stuNum: 0 });
    expect(money()).toBe(before);
});

test('never reports money as a loss that the save lacks after a crash', async () => {
    const frame = world.single(FrameTime);
    setHourlyWages(50);
    const report = { income: 0, salary: 200, stuNum: 0 };
    await comeBack(180, 50, frame.count + 100);
    expect(popNew).toHaveBeenCalledExactlyOnceWith(SCREEN, report);
    await comeBack(60, 50, frame.count + 100);
    frame.count += 200;
    vi.spyOn(ClientDate, 'now').mockReturnValueOnce(ClientDate.now() + 180_000);
    await enter();
    expect(popNew).toHaveBeenCalledExactlyOnceWith(SCREEN, report);
});

test('counts an absence from when the game was last in the foreground, not from the last income', async () => {
    const setHidden = (hidden: boolean) => {
        vi.stubGlobal('document', { hidden });
        trackBackground();
        vi.unstubAllGlobals();
    };
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
    world.registerSystem('offlineShowSys', new OfflineShowSys());
    await comeBack(0);
    // As in a dialogue: nothing is earned, and no frame saves the log.
    pauseFrameTime(true);
    SceneMap.foreStart();
    await vi.advanceTimersByTimeAsync(600_000);
    await enter();
    expect(popNew).not.toHaveBeenCalled();
    setHidden(true);
    await vi.advanceTimersByTimeAsync(600_000);
    await enter();
    expect(popNew).toHaveBeenCalledOnce();
    setHidden(false);
    vi.useRealTimers();
});

test('doesn’t interrupt the first guide', async () => {
    world.single(NewBieStepStorC).isNewbie = true;
    await comeBack(3600);
    expect(popNew).not.toHaveBeenCalled();
});
