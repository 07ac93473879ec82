import { save_con } from 'app_a/cmd/data_con';
import { ClientDate } from 'app_a/util/client_date';
import { popNew } from 'app_a/util/open';
import { LoginMainEndCmdC, SalaryStoreC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { SceneMap } from 'app_b/scene/world_init';
import { pauseFrameTime } from 'app_b/utils/school_time_tool';
import { openSchool } from 'content/school/open';
import { beforeEach, expect, test, vi } from 'vitest';
import { FrameTime } from 'zu_common/scene/single/global';
import { trackBackground } from 'zu_sys/setup/background';
import type { World } from 'zu_utils/util/ecs';
import { OfflineShowSys } from './offline_show_sys';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));

const SCREEN = 'app_c-income-client-offlineIncome';
let world: World;

/** Comes back after `seconds`. The record is from `frame` and contains `lost` coins more than the school has now. */
const comeBack = async (seconds: number, lost = 50, frame = 0) => {
    vi.mocked(popNew).mockClear();
    const money = world.single(CurrencyStoreC).hasCurrency();
    save_con.saveOffTimeAndMoney(ClientDate.now() - seconds * 1000, frame, money + lost);
    await enter();
};
const enter = async () => {
    const system = new OfflineShowSys();
    system.setup(world);
    await system.popOfflinePage();
};

beforeEach(async () => {
    ({ world } = await openSchool());
    world.single(LoginMainEndCmdC).state = true;
    world.single(SalaryStoreC).info = 30;
});

test('reports an absence of more than three minutes, and only once', async () => {
    await comeBack(179);
    expect(popNew).not.toHaveBeenCalled();
    await comeBack(181);
    expect(popNew).toHaveBeenCalledExactlyOnceWith(SCREEN, { income: -50, salary: 30, stuNum: 0 });
    vi.mocked(popNew).mockClear();
    await enter();
    expect(popNew).not.toHaveBeenCalled();
});

test('also reports an absence if nothing has changed', async () => {
    world.single(SalaryStoreC).info = 0;
    await comeBack(3600, 0);
    expect(popNew).toHaveBeenCalledExactlyOnceWith(SCREEN, { income: 0, salary: 0, stuNum: 0 });
});

test('never reports money as a loss that the save lacks after a crash', async () => {
    const frame = world.single(FrameTime);
    const report = { income: 0, salary: 30, stuNum: 0 };
    await comeBack(3600, 50, frame.count + 100);
    expect(popNew).toHaveBeenCalledExactlyOnceWith(SCREEN, report);
    await comeBack(60, 50, frame.count + 100);
    frame.count += 200;
    vi.spyOn(ClientDate, 'now').mockReturnValueOnce(ClientDate.now() + 3600_000);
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
