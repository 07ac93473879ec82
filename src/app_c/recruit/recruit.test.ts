import { AdManage } from 'app_a/ad/ad';
import { popNew } from 'app_a/util/open';
import { NpcType } from 'app_b/constant/npc_con';
import { RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { RefreshRecruitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { RedPointState } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, NewBieStepStorC } from 'app_b/ecs/component/school_store_c';
import { beginNewSchool } from 'app_b/scene/world_init';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { removeWidget } from 'zu_gui/widget/painter';
import type { Widget } from 'zu_gui/widget/widget';
import type { World } from 'zu_utils/util/ecs';
import type { RecruitDetails } from './client/recruit_details/recruit_details';
import { staffOfType } from './staff';

vi.mock('app_a/util/open', () => ({ popNew: vi.fn(), popTip: vi.fn() }));
vi.mock('app_b/scene/manage/music_manage', () => ({ MUSICPATH: {}, MusicManage: { playSound() {} } }));

const STAFF = 'app_c-recruit-client-recruit_details-recruit_details';
const DETAILS = 'app_c-recruit-client-npc_details-npc_details';
const CELEBRATION = 'app_c-recruit-client-show_recruit-show_recruit';
const MARKET = 'app_c-talent_market-client-market_list-market_list';
const HAND = 'app_c-red_dot-arrowTips-arrowTips';
const RED_DOT = 'app_c-red_dot-client-red_dot';

let stage: Awaited<ReturnType<typeof openScreenStage>>;
let world: World;
const open: Widget[] = [];

/** Opens a screen as a pop-up: `ok` closes it. */
function show(name: string, props?: unknown) {
    const screen = stage.show(name, props) as Widget & { ok?: () => void };
    screen.ok = vi.fn(() => removeWidget(screen));
    open.push(screen);
    return screen;
}
const guide = () => world.single(NewBieStepStorC);
const roster = () => world.single(NpcStoreC);
const purse = () => world.single(CurrencyStoreC);
const opened = () => vi.mocked(popNew).mock.calls.map(([name]) => name);

beforeAll(async () => {
    stage = await openScreenStage(STAFF, DETAILS, CELEBRATION, MARKET);
});

beforeEach(async () => {
    ({ world } = await openSchool());
    guide().middleEaxmStep = 99;
    vi.mocked(popNew).mockClear();
});

afterEach(() => {
    for (const screen of open.splice(0)) removeWidget(screen);
});

describe('the staff screen', () => {
    test('counts who works here, and leads each post to its market', () => {
        const screen = show(STAFF, { npcType: 0 });
        expect(stage.texts(screen)).toEqual(expect.arrayContaining(['招募职位', '14/16', '10人', '3人', '1人']));
        expect(stage.texts(screen)).not.toContain('0人');
        stage.tap(screen, '招聘');
        expect(vi.mocked(popNew).mock.calls).toEqual([[MARKET, { npcType: NpcType.tea }]]);
        expect(screen.ok).toHaveBeenCalled();
    });

    test('points to the given post, and marks those with a badge or without staff', () => {
        const count = (widget: Widget, name: string): number =>
            widget.children.reduce((sum, child) => sum + count(child, name), Number(widget.name === name));
        const countHints = () => {
            const screen = show(STAFF, { npcType: NpcType.tea });
            return [count(screen, HAND), count(screen, RED_DOT)];
        };
        const badges = world.single(RedPointState);
        badges.setRedPoint('chef', false);
        badges.setRedPoint('fin', false);
        expect(countHints()).toEqual([1, 1]);
        badges.setRedPoint('tea', false);
        expect(countHints()).toEqual([1, 0]);
        stage.tap(show(DETAILS, { currNpc: staffOfType(world, NpcType.fin)[0] }), '解雇');
        expect(countHints()).toEqual([1, 1]);
    });

    test('renews only the lists that have expired', () => {
        const order = world.single(RefreshRecruitCmdC);
        const { info, time } = world.single(RecruitListStoreC);
        const clerks = info.get(NpcType.fin);
        show(STAFF);
        expect(order.info).toBeUndefined();
        time.set(NpcType.tea, 0);
        show(STAFF);
        expect(order.info).toEqual({ type: NpcType.tea, isAd: false });
        expect(time.get(NpcType.tea)).toBeGreaterThan(0);
        expect(info.get(NpcType.fin)).toBe(clerks);
    });

    test('during a guide the player can leave only through the post that it names', () => {
        Object.assign(guide(), { isNewbie: true });
        const screen = show(STAFF, { npcType: NpcType.fin }) as RecruitDetails;
        screen.closePage();
        screen.switchBtn(2);
        stage.tap(screen, '招聘');
        expect(stage.texts(screen)).toContain('招募职位');
        expect(opened()).toEqual([]);
        expect(screen.ok).not.toHaveBeenCalled();

        const unled = show(STAFF, { npcType: 0 }) as RecruitDetails;
        unled.closePage();
        expect(unled.ok).toHaveBeenCalled();
    });
});

describe('the details of an employee', () => {
    test('dismisses a class master', () => {
        const [master] = staffOfType(world, NpcType.tea).filter(({ isMaster }) => isMaster);
        const screen = show(DETAILS, { currNpc: master });
        expect(stage.texts(screen)).toEqual(expect.arrayContaining(['班主任', master.name, '职业：老师', '任命']));
        const count = roster().getNpcMap().size;
        stage.tap(screen, '解雇');
        expect(roster().getNpcMap().size).toBe(count - 1);
        expect(staffOfType(world, NpcType.tea).map(({ id }) => id)).not.toContain(master.id);
        expect(screen.ok).toHaveBeenCalledOnce();
    });

    test('offers posts only to teachers, and can dismiss a clerk without a skill too', () => {
        const [clerk] = staffOfType(world, NpcType.fin);
        const screen = show(DETAILS, { currNpc: { ...clerk, skillInfo: '' } });
        const texts = stage.texts(screen);
        expect(texts).toEqual(expect.arrayContaining(['职业：会计', clerk.des, '当前员工没有任何技能']));
        expect(texts).not.toContain('任命');
        stage.tap(screen, '解雇');
        expect(staffOfType(world, NpcType.fin).map(({ id }) => id)).not.toContain(clerk.id);
    });

    test('a celebration that is closed at once stays closed', () => {
        vi.useFakeTimers();
        const screen = show(CELEBRATION, { image: 'staff_72001', name: '胖大勺', level: 2, pay: 2 });
        stage.tap(screen, '确定');
        const paint = vi.spyOn(screen, 'paint');
        vi.advanceTimersByTime(1000);
        vi.useRealTimers();
        expect(screen.ok).toHaveBeenCalledOnce();
        expect(paint).not.toHaveBeenCalled();
    });
});

describe('the talent market', () => {
    const candidates = (ids: number[], npcType: number = NpcType.tea) =>
        world.single(RecruitListStoreC).setInfo(npcType, ids);

    test('a hire is paid for, and the new teacher works here', () => {
        stage.tap(show(DETAILS, { currNpc: staffOfType(world, NpcType.tea)[0] }), '解雇');
        candidates([91002]);
        const money = purse().hasCurrency();
        const market = show(MARKET, { npcType: NpcType.tea });
        expect(stage.texts(market)).toEqual(expect.arrayContaining(['招募老师', '高飞飞', '后自动刷新']));
        stage.tap(market, '雇佣');
        expect(purse().hasCurrency()).toBe(money - 100);
        expect(staffOfType(world, NpcType.tea).map(({ name }) => name)).toContain('高飞飞');
        expect(market.ok).toHaveBeenCalled();
    });

    test('a watched video brings new candidates', async () => {
        const load = vi.spyOn(AdManage, 'loadAd').mockImplementation(async (_kind, onLoaded, onResult) => {
            onLoaded(true);
            vi.spyOn(AdManage, 'showAd').mockImplementation(async () => onResult(true));
        });
        candidates([]);
        const market = show(MARKET, { npcType: NpcType.tea });
        expect(stage.texts(market)).not.toContain('雇佣');
        stage.tap(market, '立即刷新');
        expect(world.single(RecruitListStoreC).info.get(NpcType.tea)).toHaveLength(3);
        expect(world.single(RefreshRecruitCmdC).info).toEqual({ type: NpcType.tea, isAd: true });
        load.mockRestore();
        vi.mocked(AdManage.showAd).mockRestore();
    });

    test('the teacher of whom a guide speaks is in the list, and the player can pay for the hire', async () => {
        ({ world } = await openSchool({ begin: beginNewSchool }));
        Object.assign(guide(), { isNewbie: false, middleEaxmStep: 6, step: 34 });
        purse().info = { add: 10, cost: 0 };
        candidates([95003, 95004]);
        const market = show(MARKET, { npcType: NpcType.tea });
        expect(stage.texts(market)).toEqual(expect.arrayContaining(['林诗诗', '300 雇佣']));
        stage.tap(market, '300 雇佣');
        expect(staffOfType(world, NpcType.tea).map(({ name }) => name)).toEqual(['林诗诗']);
        expect(guide()).toMatchObject({ middleEaxmStep: 7, step: 35 });
    });

    test('during a guide only one card hires, and a refused hire doesn’t advance the guide', () => {
        vi.useFakeTimers();
        Object.assign(guide(), { middleEaxmStep: 6, step: 40 });
        candidates([91002, 95003]);
        const market = show(MARKET, { npcType: NpcType.tea });
        const count = staffOfType(world, NpcType.tea).length;
        stage.tap(market, '100 雇佣');
        stage.tap(market, '40000 雇佣');
        expect(staffOfType(world, NpcType.tea)).toHaveLength(count);
        expect(guide()).toMatchObject({ middleEaxmStep: 6, step: 40 });
        vi.advanceTimersByTime(300);
        vi.useRealTimers();
    });
});
