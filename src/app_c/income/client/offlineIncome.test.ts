import { SalaryStoreC } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { EffectSceneModelManage } from 'app_b/scene/manage/effect_scene_manage';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { World } from 'zu_utils/util/ecs';
import type { OfflineIncome } from './offlineIncome';

const { sent, video } = vi.hoisted(() => ({
    sent: [] as unknown[],
    video: { show: vi.fn(), end: (_isWatched: boolean) => {} },
}));
vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));
/** Video ads that end when a test calls `video.end`. */
vi.mock('zu_sys/native/platform/ad', () => ({
    Ad: {
        load: async () => {},
        show: async () => video.show(),
        onClose(_kind: string, listener: typeof video.end) {
            video.end = listener;
        },
    },
}));
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));
vi.mock('app_b/scene/manage/effect_scene_manage', () => ({ EffectSceneModelManage: { goldBlast: vi.fn() } }));
vi.mock('zu_common/gateway/index', () => ({
    GateWay: {
        request: async (_name: string, { adType, state }: Record<string, unknown>) => sent.push([adType, state]),
    },
}));

const ACCOUNTS = 'app_c-income-client-offlineIncome';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;
let accounts: OfflineIncome;

function open(income: number, salary: number, stuNum = 0) {
    world.single(SalaryStoreC).info = salary;
    accounts = stage.show(ACCOUNTS, { income, salary, stuNum }) as OfflineIncome;
    accounts.ok = vi.fn(() => removeWidget(accounts));
}
const loaded = () => new Promise((done) => setTimeout(done));
const money = () => world.single(CurrencyStoreC).hasCurrency();
const said = () => stage.texts(accounts);

beforeAll(async () => {
    stage = await openScreenStage(ACCOUNTS);
});

beforeEach(async () => {
    ({ world } = await openSchool());
    sent.length = 0;
    vi.clearAllMocks();
});

afterEach(() => removeWidget(accounts));

test('shows a gain and a loss differently', () => {
    open(1200, 300, 40);
    expect(said()).toEqual(expect.arrayContaining(['1500', '300', '1200', '40']));
    expect(said().join('')).toContain('结余任有盈余，干的不错!');
    removeWidget(accounts);
    open(0, 0);
    expect(said().join('')).toContain('盈余');
    expect(said()).not.toContain('忽略支出');
    removeWidget(accounts);
    open(-500, 300);
    expect(said()).toEqual(expect.arrayContaining(['0', '300', '500']));
    expect(said()).not.toContain('-500');
    expect(said().join('')).toContain('结余有亏损，董事会替你买单');
});

test('pays the wages back once, for a video that was seen to its end, also after one that was cut short', async () => {
    const before = money();
    open(1200, 300);
    stage.tap(accounts, '忽略支出');
    expect(video.show).not.toHaveBeenCalled();
    await loaded();
    stage.tap(accounts, '忽略支出');
    stage.tap(accounts, '忽略支出');
    expect(video.show).toHaveBeenCalledOnce();
    video.end(false);
    stage.stage.pass(300);
    expect(money()).toBe(before);
    expect(accounts.ok).not.toHaveBeenCalled();
    await loaded();
    stage.tap(accounts, '忽略支出');
    expect(video.show).toHaveBeenCalledTimes(2);
    video.end(true);
    video.end(true);
    stage.stage.pass(300);
    expect(money()).toBe(before + 300);
    expect(sent).toEqual([['offline', true]]);
    expect(accounts.ok).toHaveBeenCalledOnce();
});

test('pays only the revenue after a loss: the board of directors has paid the other wages', async () => {
    const before = money();
    open(-100, 300);
    await loaded();
    stage.tap(accounts, '忽略支出');
    video.end(true);
    expect(money()).toBe(before + 200);
});

test.each([
    ['closed', () => stage.tap(accounts, '继续')],
    ['removed', () => removeWidget(accounts)],
])('pays for a video that ends after the report was %s', async (_, leave) => {
    const before = money();
    open(1200, 300);
    await loaded();
    stage.tap(accounts, '忽略支出');
    leave();
    stage.stage.pass(300);
    video.end(true);
    expect(money()).toBe(before + 300);
});

test('closes once, with the wages forgotten and gold over the screens', () => {
    const before = money();
    open(1200, 300);
    stage.tap(accounts, '继续');
    stage.tap(accounts, '继续');
    stage.stage.pass(300);
    expect(accounts.ok).toHaveBeenCalledOnce();
    expect(EffectSceneModelManage.goldBlast).toHaveBeenCalledOnce();
    expect(world.single(SalaryStoreC).info).toBe(0);
    expect(money()).toBe(before);
});
