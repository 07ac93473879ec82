import { NpcType } from 'app_b/constant/npc_con';
import { BookStateFlag, WaitStateFlag } from 'app_b/constant/school_con';
import { ClassroomBindStoreC, RecruitListStoreC } from 'app_b/ecs/component/class_store_c';
import { NpcCreateCmdC, RecruitNpcCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { NpcFreeDataC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { persistedStores } from 'app_b/ecs/component/persisted';
import type { Store } from 'app_b/ecs/component/saved';
import { BuffUpdataCmdSingle, RefreshLuckDrawCmd, RefreshRecruitCmdC } from 'app_b/ecs/component/school_cmd_c';
import { AcheveBindClassC, BehaviorUseTime, UnlockAreaRoomControlCmdC } from 'app_b/ecs/component/school_fun_c';
import { AppointStateFlag, LuckDrawStautaSingle, RecruitNpcState } from 'app_b/ecs/component/school_show_c';
import { CurrencyStoreC, DecorationStoreC, LuckDrawInfoSingle } from 'app_b/ecs/component/school_store_c';
import { BuffC } from 'app_b/scene/component/buff_c';
import { CardInfoSingle, EconomyC } from 'app_b/scene/component/school_c';
import { byNamegetRealEid } from 'app_b/utils/school_scene_tool';
import { candidatesOf } from 'app_c/talent_market/candidates';
import { audit } from 'content/school/audit';
import { beginUnguided } from 'content/school/fresh';
import { moveNames, play } from 'content/school/moves';
import { Office } from 'content/school/office';
import { type Device, openSchool } from 'content/school/open';
import { prepareSchool } from 'content/school/prepared';
import fc from 'fast-check';
import { describe, expect, test, vi } from 'vitest';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { Entity, type Single, type World } from 'zu_utils/util/ecs';
import { getRealCardId } from './logic_prizes';
import { getCardLevelCfg, getLotteryGeneralRewardConfigCfg, getLotteryRewardConfigCfg } from './logic_util';

const { tea, che, fin, stu, dep } = NpcType;

async function begin(options: Parameters<typeof openSchool>[0] = {}) {
    const school = await openSchool({ begin: beginUnguided, ...options });
    return { ...school, office: new Office(school.world) };
}

const savedKeys = [...Object.keys(persistedStores), 'cardInfoSingle', 'specialNpcC'];

/** Returns the encoded contents of the saved stores, in the order of `savedKeys`. */
function look(world: World): string[] {
    return savedKeys.map((key) => {
        const writer = new BonBuffer();
        (world.fetchByKey(key) as Single<Store>).data.bonEncode(writer);
        return Buffer.from(writer.getBuffer()).toString('base64');
    });
}

test('every command is done with all that follows, or refused and nothing changes; all sums add up', async () => {
    const step = fc.tuple(fc.constantFrom('wait', ...moveNames), fc.nat(100_000), fc.nat(100_000));
    const script = fc.array(step, { minLength: 40, maxLength: 150, size: 'max' });
    const begin = fc.constantFrom(prepareSchool, beginUnguided);
    await fc.assert(
        fc.asyncProperty(script, fc.nat(1000), begin, async (steps, seed, begin) => {
            const { world, run } = await openSchool({ seed, begin });
            for (const [name, a, b] of steps) {
                if (name === 'wait') {
                    run(a % 5000);
                    continue;
                }
                const before = look(world);
                const { code, isDone, isPaid } = play(world, name, a, b);
                const after = look(world);
                const changed = isDone ? [] : savedKeys.filter((_key, i) => before[i] !== after[i]);
                expect({ name, code, isPaid, changed, faults: audit(world) }).toEqual({
                    name,
                    code,
                    isPaid: true,
                    changed: [],
                    faults: [],
                });
            }
        }),
        { numRuns: 12 },
    );
}, 120_000);

const written = () => new Promise((resolve) => setTimeout(resolve));
const last = (...codes: unknown[]) => codes.pop();
const desk = 'school01$cla01$cla01_desk01';

type Refusal = [why: string, code: number, ask: (office: Office) => unknown];

test.each<Refusal>([
    ['a room that stands', WaitStateFlag.error, (office) => office.buildRoom('school01$cla01')],
    ['a room that waits for another', WaitStateFlag.beforeErr, (office) => office.buildRoom('school01$par01')],
    ['a room too dear, before the missing one', WaitStateFlag.moneyErr, (office) => office.buildRoom('school01$cla06')],
    ['a table without a canteen', -2, (office) => office.buyFacility('school01$can01$can01_table01')],
    [
        'furniture too dear',
        -3,
        (office) =>
            last(
                office.hire(tea, 93001),
                office.hire(tea, 92004),
                office.buyFacility('school01$cla01$cla01_lockers'),
                office.buyFacility('school01$cla01$cla01_aircon'),
            ),
    ],
    [
        'a fourth level',
        -1,
        (office) => last(office.acceptGift(9000), ...[1, 2, 3, 4].map(() => office.buyFacility(desk))),
    ],
    ['a kind of staff that nobody hires', -1, (office) => office.hire(stu, 93012)],
    ['a clerk as a cook', -1, (office) => office.hire(che, 83001)],
    ['a cook without a kitchen', -4, (office) => office.hire(che, 72001)],
    ['a cook too dear, before the missing kitchen', -3, (office) => office.hire(che, 74001)],
    ['a second clerk', -2, (office) => last(office.hire(fin, 83001), office.hire(fin, 82002))],
    ['somebody who works here', -2, (office) => last(office.hire(tea, 91001), office.hire(tea, 91001))],
    ['a third teacher for one room', -4, (office) => last(...[91001, 91002, 91003].map((id) => office.hire(tea, id)))],
    [
        'a post that somebody else holds',
        AppointStateFlag.appointErr,
        (office) =>
            last(
                office.hire(tea, 91001),
                office.hire(tea, 91002),
                office.appoint(1, 'Math', 1),
                office.appoint(1, 'Math', 2),
            ),
    ],
    ['the prize of a task that is not done', -2, (office) => office.claimTask()],
    ['the prize of another task', -1, (office) => office.claimTask(2)],
    ['a book that nobody sells', BookStateFlag.nonExist, (office) => office.buyBook(7)],
    ['a book twice', BookStateFlag.unlocked, (office) => last(office.buyBook(10201), office.buyBook(10201))],
])('refuses %s', async (_why, code, ask) => {
    expect(ask((await begin()).office)).toBe(code);
});

test('a school in debt can still take what is free', async () => {
    const { world, office } = await begin();
    world.single(CurrencyStoreC).changeMoney(3050, false);
    expect([world.single(CurrencyStoreC).hasCurrency(), office.buyBook(10201)]).toEqual([-50, BookStateFlag.success]);
});

test('notifies listeners of all effects of a hire, in a fixed order', async () => {
    const { world, office } = await begin();
    world.single(RecruitListStoreC).info.set(tea, [93012]);
    const heard: string[] = [];
    for (const Single of [
        CurrencyStoreC,
        EconomyC,
        RecruitListStoreC,
        NpcCreateCmdC,
        RefreshRecruitCmdC,
        RecruitNpcState,
    ]) {
        world.fetchSingle<object>(Single)?.addModifyListener(() => heard.push(Single.name));
    }
    office.hire(tea, 93012);
    expect(heard).toEqual([
        'CurrencyStoreC',
        'EconomyC',
        'RecruitListStoreC',
        'NpcCreateCmdC',
        // New candidates, drawn after the hire.
        'RecruitListStoreC',
        'RefreshRecruitCmdC',
        'RecruitNpcState',
    ]);
});

test('celebrates a hire with the stars that the market showed', async () => {
    const { world, office } = await begin();
    office.acceptGift(90_000);
    office.buildRoom('school01$can01');
    for (const type of [tea, fin, che]) {
        const [{ id, level }] = candidatesOf(world, type);
        office.hire(type, id);
        expect(world.single(RecruitNpcState).info?.data).toMatchObject({ type, level });
    }
});

test('a hire that empties the list of candidates gives the same new list after a restart', async () => {
    for (const seed of [1, 2, 3, 4, 5, 6]) {
        const save: Device = new Map();
        const { world, office, run } = await begin({ save, seed });
        office.acceptGift(90_000);
        office.buildRoom('school01$can01');
        office.buildRoom('school01$cla02');
        for (const id of [92001, 93012, 92002]) office.hire(tea, id);
        run(1);
        const list = world.single(RecruitListStoreC).info.get(tea);
        expect(list).toHaveLength(3);
        expect(list).not.toContain(92002);
        await written();
        expect((await begin({ save })).world.single(RecruitListStoreC).info.get(tea)).toEqual(list);
    }
});

describe('a room', () => {
    const canteen = 'school01$can01';

    test('is paid for once, and counts as built when its construction has been shown', async () => {
        const { world, office } = await begin({ isWatched: true });
        const control = world.single(UnlockAreaRoomControlCmdC);
        const isBuilt = () => world.single(DecorationStoreC).getUnlockList().includes(canteen);
        const money = world.single(CurrencyStoreC);
        expect(office.buildRoom(canteen)).toBe(WaitStateFlag.pending);
        const { data } = control.info!;
        expect([isBuilt(), money.hasCurrency(), [...control.building]]).toEqual([false, 1500, [canteen]]);
        expect(office.buildRoom(canteen)).toBe(WaitStateFlag.error);
        for (let i = 0; i < 2; i++) control.setInfo(WaitStateFlag.success, data);
        expect([isBuilt(), money.hasCurrency(), control.building.size]).toEqual([true, 1500, 0]);
        expect(audit(world)).toEqual([]);
    });

    test('is finished at once by an order for something in it', async () => {
        const { office } = await begin({ isWatched: true });
        office.buildRoom(canteen);
        expect(office.hire(che, 72001)).toBe(1);
        expect(office.buyFacility(`${canteen}$can01_table01`)).toBe(1);
    });
});

test('a bankrupt school keeps the staff that it can pay; those who go leave no post, skill or wage behind', async () => {
    const { world, office } = await begin();
    office.acceptGift(60_000);
    office.buildRoom('school01$can01');
    office.hire(fin, 83001);
    office.hire(che, 72002);
    for (const [i, id] of [91001, 95002].entries()) {
        office.hire(tea, id);
        office.appoint(1, ['Math', 'Chinese'][i], i + 1);
    }
    office.appointMaster(2);
    const money = world.single(CurrencyStoreC);
    money.changeMoney(money.hasCurrency(), false);
    expect([...world.single(NpcStoreC).getNpcMap().values()]).toEqual([tea]);
    expect(world.single(ClassroomBindStoreC).get('school01$cla01')).toEqual({ Chinese: null, Math: 1, Master: null });
    expect([world.single(RecruitNpcState).info, audit(world)]).toEqual([{ state: -6 }, []]);
});

test.each([3, 4])('a teacher appointed to classroom %i uses its blackboard', async (classroom) => {
    const { world, office } = await begin({ begin: prepareSchool });
    const room = `school01$cla0${classroom}`;
    const posts = world.single(ClassroomBindStoreC);
    const teacher = posts.get(room)!.Math!;
    office.appoint(classroom, 'Math', teacher, false);
    expect(posts.get(room)!.Math).toBeNull();
    office.appoint(classroom, 'Math', teacher);
    expect(posts.get(room)!.Math).toBe(teacher);
    const people = [...world.fetchData(Entity, NpcFreeDataC).iter().values()];
    const data = people.find((one) => one.getFreeData('classRoom') === room && one.getFreeData('subject') === 'Math');
    expect(byNamegetRealEid(data?.getFreeData('blackboard') ?? '')).toEqual(expect.any(Number));
});

test('the bonus of a class master ends when another one is appointed', async () => {
    const { world, office } = await begin();
    office.acceptGift(5000);
    for (const [i, id] of [92001, 93012].entries()) {
        office.hire(tea, id);
        office.appoint(1, ['Math', 'Chinese'][i], i + 1);
    }
    const bonusOf = (master: number) => {
        office.appointMaster(master);
        return world.single(AcheveBindClassC).getClassInfo('school01$cla01');
    };
    expect(bonusOf(1)).toEqual({ chinese: 0, math: expect.any(Number) });
    expect(bonusOf(2)).toEqual({ chinese: expect.any(Number), math: 0 });
});

test('a facility changes how long its use takes as soon as it is bought', async () => {
    const { world, office } = await begin();
    const time = () => world.single(BehaviorUseTime).getTime('eat_used') ?? 0;
    const [before, row] = [time(), office.nextLevel(desk)!];
    const { attribute } = row;
    Object.assign(row, { attribute: [...attribute, { k: 'eatTime', v: -0.5 }] });
    office.buyFacility(desk);
    Object.assign(row, { attribute });
    expect(time()).toBe(before - 500);
});

test('replays a dismissal from an older log that knows the teacher by another name', async () => {
    const { world, office } = await begin();
    const staff = () => [...world.single(NpcStoreC).getNpcMap().keys()];
    const before = staff();
    office.hire(tea, 91001);
    world.single(RecruitNpcCmdC).setCmd(tea, false, 91001, 'school01$p_mod_teacher991');
    expect(staff()).toEqual(before);
});

test('draws the first of every ten wishes from the general table, and fills the album', async () => {
    const { world, office } = await begin();
    const album = new Map<number, number>();
    let coins = 0;
    for (let draw = 1; draw <= 60; draw++) {
        office.wish();
        const prizes = world.single(LuckDrawStautaSingle).info!.data.info;
        const rows = draw % 10 === 1 ? getLotteryGeneralRewardConfigCfg() : getLotteryRewardConfigCfg();
        expect([1, 2, 3]).toContain(prizes.length);
        for (const { aid, num } of prizes) {
            expect([...rows.values()].some((row) => row.aid === aid && row.min <= num && num <= row.max)).toBe(true);
            if (aid === 1) coins += num;
            else album.set(getRealCardId(aid), (album.get(getRealCardId(aid)) ?? 0) + num);
        }
    }
    expect(world.single(CurrencyStoreC).hasCurrency()).toBe(3000 + coins);
    const effects = new Map(world.single(BuffC).buffList);
    for (const id of album.keys()) world.single(BuffUpdataCmdSingle).info = id;
    expect(effects.size).toBeGreaterThan(0);
    expect(effects).toEqual(world.single(BuffC).buffList);
    const passed = (num: number) => [...getCardLevelCfg().values()].filter(({ upgrade }) => num >= upgrade).length;
    const levels = [...album].map(([id, num]) => [id, { num, level: passed(num) + 1 }]);
    expect(world.single(CardInfoSingle).getCardInfo()).toEqual(new Map(levels as never));
    // The director comes only once, however many pieces of the card are drawn.
    expect([...world.single(NpcStoreC).getNpcMap().values()].filter((type) => type === dep)).toHaveLength(1);
});

test('a replay keeps the day on which the wishes were renewed', async () => {
    const save: Device = new Map();
    const { world, office, run } = await begin({ save });
    office.wish();
    world.single(RefreshLuckDrawCmd).refresh();
    const { last_day, num } = world.single(LuckDrawInfoSingle).info;
    expect([num, last_day]).toEqual([0, expect.closeTo(Date.now(), -5)]);
    run(1);
    await written();
    const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 86_400_000);
    const again = (await begin({ save })).world.single(LuckDrawInfoSingle).info;
    clock.mockRestore();
    expect(again.last_day).toBeCloseTo(last_day, -5);
});

test('a student who has waited for a desk gets it when it is bought', async () => {
    const { world, office } = await begin();
    world.single(NpcCreateCmdC).createNpc(null, stu, null, null, true);
    const [student] = [...world.fetchData(Entity, NpcFreeDataC).iter().values()];
    student.setSpecial('notDesk', true);
    office.buyFacility('school01$cla01$cla01_desk02');
    expect(student.getSpecialState('notDesk')).toBe(true);
    office.buyFacility(desk);
    expect(student.getSpecialState('notDesk')).toBe(false);
});

test('a student on the way to the counter still enrols when the desk is bought meanwhile', async () => {
    const { world, office, run } = await begin({ begin: prepareSchool });
    office.acceptGift(100_000);
    office.buildRoom('school01$cla06');
    const findNewcomer = () =>
        [...world.fetchData(Entity, NpcFreeDataC).iter().values()].find((one) => one.getFreeData('enrolment') === '0');
    for (let i = 0; i < 100 && !findNewcomer(); i++) run(62);
    const student = findNewcomer()!;
    expect(office.buyFacility(student.getFreeData('classDesk')!)).toBe(1);
    run(62);
    expect(audit(world)).toEqual([]);
    run(60 * 62);
    expect(student.getFreeData('enrolment')).toBe('1');
});

test('a skill stays active while another employee still has it', async () => {
    const { world, office } = await begin();
    office.acceptGift(90_000);
    office.buildRoom('school01$can01');
    for (const id of [72002, 74001]) office.hire(che, id);
    const [first] = [...world.single(NpcStoreC).getNpcMap()].find(([, type]) => type === che)!;
    office.dismiss(first);
    expect(audit(world)).toEqual([]);
});
