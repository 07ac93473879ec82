import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC, RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { TipShowCmdC } from 'app_b/ecs/component/scene_fun_c';
import { CurrencyStoreC, DecorationStoreC, LuckDrawInfoSingle } from 'app_b/ecs/component/school_store_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { MixGuiManage } from 'app_b/scene/manage/mixgui_manage';
import { ParticleModelManage, type TakenEffect } from 'app_b/scene/manage/particle_model_manage';
import { beginUnguided } from 'content/school/fresh';
import { Office } from 'content/school/office';
import { openSchool } from 'content/school/open';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { PreferbModelLibs, type ScenePool } from 'zu_common/scene_show/component/scene_show_c';
import { Entity, type World } from 'zu_utils/util/ecs';
import { CmdShowSys } from './cmd_show_sys';
import { renewDraws, showAgain } from './school_opening';

const opened: [name: string, props: Record<string, unknown>][] = [];

vi.mock('app_a/util/open', () => {
    const open = (name: string, props: Record<string, unknown>) => void opened.push([name, props]);
    return { popNew: open, popTip: open };
});

vi.mock('app_b/scene/manage/music_manage', () => ({
    MUSICPATH: {},
    MusicManage: { showBuildSound() {}, stopBuildSound() {}, playSound() {} },
}));

const CANTEEN = 'school01$can01';
const DESK = 'school01$cla01$cla01_desk01';

let world: World;
let office: Office;

/** Texts of the tips since the last call. */
const tips = () => opened.splice(0).flatMap(([, { text }]) => (text ? [text] : []));
const findTeacher = () => [...world.single(NpcStoreC).getNpcMap()].find(([, type]) => type === NpcType.tea)![0];
const setMoney = (amount: number) => {
    const money = world.single(CurrencyStoreC);
    money.changeMoney(amount - money.hasCurrency());
};

beforeEach(async () => {
    ({ world } = await openSchool({ begin: beginUnguided, isWatched: true }));
    world.registerSingle(new PreferbModelLibs(), 'preferbModelLibs');
    world.single(PreferbModelLibs).recyclePool = { findTransformNode() {} } as unknown as ScenePool;
    world.registerSystem('cmdShowSys', new CmdShowSys());
    office = new Office(world);
    opened.length = 0;
    vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

test('a room stands three seconds after it was paid for', () => {
    const built = () => world.single(DecorationStoreC).getUnlockList().includes(CANTEEN);
    setMoney(0);
    office.buildRoom(CANTEEN);
    expect(opened.splice(0)).toEqual([['app_a-widget-tips-tips', { text: '金钱不足', icon: 'tb_money' }]]);

    setMoney(100_000);
    office.buildRoom(CANTEEN);
    // A rejected order in the meantime doesn't cancel the first one.
    office.buildRoom('school01$cla03');
    vi.advanceTimersByTime(2900);
    expect(built()).toBe(false);
    expect(tips()).toEqual(['前置区域未解锁']);
    vi.advanceTimersByTime(100);
    expect(built()).toBe(true);
    expect(tips()).toEqual(['成功开启']);
});

test('a finished room loses the name of its plot, which another room’s celebration may have shown again', () => {
    setMoney(100_000);
    office.buildRoom(CANTEEN);
    const remove = vi.spyOn(MixGuiManage, 'recycleMixGui');
    vi.advanceTimersByTime(3000);
    expect(remove).toHaveBeenCalledWith(`${CANTEEN}lock`, 'building_name');
});

test('reports each upgrade of a facility until its last level', () => {
    setMoney(100_000);
    const levels = [1, 2, 3, 4].map(() => {
        office.buyFacility(DESK);
        return tips();
    });
    const last = levels.findIndex(([text]) => text === '已经达到最大等级');
    expect(levels.slice(0, last).flat().at(-1)).toBe('课桌升级成功');
    expect(levels[last]).toEqual(['已经达到最大等级']);
});

test('a label shows what a facility earns per hour, not per meal', () => {
    const create = vi.spyOn(MixGuiManage, 'createMixGui');
    setMoney(100_000);
    office.buildRoom(CANTEEN);
    vi.advanceTimersByTime(3000);
    for (const facility of [`${CANTEEN}$can01_cookben`, DESK]) office.buyFacility(facility);
    expect(create.mock.calls.map(([, , { text }]) => text)).toEqual(['+1/小时']);
    create.mockRestore();
});

test('celebrates a hire, and reports the removal from a post only if the classroom has no other teacher', () => {
    setMoney(100_000);
    office.seeCandidates(NpcType.tea);
    const [first, second] = world.single(RecruitListStoreC).info.get(NpcType.tea)!;
    office.hire(NpcType.tea, first);
    const [celebration] = opened.splice(0).filter(([name]) => name.includes('show_recruit'));
    expect(Object.keys(celebration[1])).toEqual(['image', 'name', 'level', 'pay']);
    office.hire(NpcType.tea, second);
    tips();

    office.appoint(1, 'Chinese', 1);
    office.appoint(1, 'Math', 2);
    expect(tips()).toEqual(['下节课才会生效任命老师', '下节课才会生效任命老师']);
    office.appoint(1, 'Chinese', 1, false);
    expect(tips()).toEqual([]);
    office.appoint(1, 'Math', 2, false);
    expect(tips()).toEqual(['下任成功']);
    expect(world.single(ClassroomBindStoreC).get('school01$cla01')).toMatchObject({
        Chinese: null,
        Math: null,
    });
});

describe('the mark over a room without staff', () => {
    const TABLE = 'school01$cla01$cla01_table';
    const models: { parentName?: string }[] = [];
    const markedRooms = () => models.map(({ parentName }) => parentName);

    beforeEach(() => {
        world.single(PreferbModelLibs).recyclePool = {
            findTransformNode: (name: string) => ({ name }),
        } as unknown as ScenePool;
        vi.spyOn(ParticleModelManage, 'recoveryPoolUsedModel').mockImplementation((name, node) => {
            const model = { parentName: node?.name };
            if (name === 'eff_tishi') models.push(model);
            return { model, recFlag: 1, modelName: '' } as unknown as TakenEffect;
        });
        setMoney(100_000);
        office.hire(NpcType.fin, 83001);
        office.hire(NpcType.tea, 93012);
        office.appoint(1, 'Chinese', 1);
        models.length = 0;
    });
    afterEach(() => void vi.restoreAllMocks());

    test('appears when a school without money dismisses its staff', () => {
        world.single(EconomyC).spendInfoUpdata(100_000);
        setMoney(0);
        expect(markedRooms()).toContain('school01$fin01');
    });

    test('appears when the last teacher is dismissed, and again over a better table', () => {
        office.dismiss(findTeacher());
        expect(markedRooms()).toContain(TABLE);
        // The mark is removed together with the old table.
        for (const model of models.splice(0)) model.parentName = undefined;
        office.buyFacility(TABLE);
        expect(markedRooms()).toContain(TABLE);
    });
});

test('renews the free draws on another day', () => {
    const draws = world.single(LuckDrawInfoSingle);
    const come = (last_day: number) => {
        Object.assign(draws.info, { free: 3, num: 5, last_day });
        renewDraws(world);
        return [draws.info.free, draws.info.num];
    };
    expect(come(Date.now())).toEqual([3, 5]);
    expect(come(Date.now() - 2 * 86_400_000)).toEqual([0, 0]);
});

test.each([
    [240, true],
    [260, true],
    [290, false],
])('a school that opens at second %i marks the parents and shows the subject of a lesson', async (second, isLesson) => {
    vi.useRealTimers();
    const { world, run } = await openSchool();
    run((second - 198) * 62.5);
    const marked = vi.fn();
    world.fetchData(TipShowCmdC).addModifyListener(() => marked(world.single(TipShowCmdC).getInfo()?.entryId));
    opened.length = 0;
    showAgain(world);
    const people = [...world.fetchData(Entity, NpcTypeC).iter()];
    const parents = people.flatMap(([eid, { ftype }]) => (ftype === NpcType.par ? [eid] : []));
    expect(parents.length).toBeGreaterThan(0);
    expect(marked.mock.calls.flat()).toEqual(parents);
    expect(opened.map(([name]) => name)).toEqual(isLesson ? ['app_c-time_tips-sub_tips-sub_tips'] : []);
});
