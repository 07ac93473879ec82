import { readFileSync } from 'node:fs';
import { save_con } from 'app_a/cmd/data_con';
import { readable } from 'app_a/cmd/readable.fixture';
import { init_decoration } from 'app_b/cfg/basics/basics.struct';
import { library_booksCfg } from 'app_b/cfg/library_books/library.struct';
import { NpcType } from 'app_b/constant/npc_con';
import fc from 'fast-check';
import { beforeAll, expect, test } from 'vitest';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { cfgMgr } from 'zu_utils/util/cfg';
import { type Class, type Single, World } from 'zu_utils/util/ecs';
import { ClassroomBindStoreC, ClassStateC, LibraryBooksStorC, SchoolSkillC, StopClassInfoC } from './class_store_c';
import * as people from './npc_store_c';
import { persistedStores, registerPersistedStores } from './persisted';
import type { Store } from './saved';
import { AcheveBindClassC, GlobalSchoolState } from './school_fun_c';
import * as school from './school_store_c';

beforeAll(() => {
    cfgMgr.setArr(init_decoration._$info.name, [
        init_decoration.__create([1, 'school01$cla01', 1, 'cla01', '', true]),
        init_decoration.__create([2, 'school01$lib01lock', 0, 'p_lib01_lock', 'school01$lib01lock', false]),
    ]);
    cfgMgr.setArr(
        library_booksCfg._$info.name,
        [10201, 10202, 10203].map((id) => library_booksCfg.__create([id, `book ${id}`])),
    );
});

function freshSchool(): World {
    const world = new World();
    registerPersistedStores(world);
    return world;
}

/** Creates a school in which every store has data. */
function livedInSchool(): World {
    const world = freshSchool();
    const get = <T extends object>(store: Class<T>) => (world.fetchSingle(store) as Single<T>).data;
    const student = 'school01$p_mod_student035';
    const teacher = 'school01$p_mod_teacher041';

    get(school.CurrencyStoreC).changeMoney(1250.5);
    get(school.CurrencyStoreC).changeMoney(800, false);
    get(school.DecorationStoreC).facilitiesLockSuccess('school01$cla01$cla01_desk02', 'cladesk', 1);
    get(school.ActionStoreC).set('hire', 2);
    get(school.TaskStoreC).setNextTask(7);
    get(school.StarStoreC).addTotal(3);
    get(school.StageStoreC).setNextTask();
    get(school.RewardDueC).info = { type: 'find_item', stars: 1, name: '游戏手柄', picName: 'mesh_finditem06' };
    Object.assign(get(school.RewardBuffC), { state: true, lastTime: 299 });
    Object.assign(get(school.DoubleProfitBuffC), { state: true, lastTime: 120, coolingTime: 5 });
    Object.assign(get(school.KnowledgeC), { total: 80.5, schoolTotal: 420 });
    get(school.GraduationC).setInfo(420, 2, 18, 900, 1100);
    get(school.FlyersC).changeTotal(1, false);
    get(school.SchoolLevelC).updateLevel(3);
    get(school.LuckDrawInfoSingle).info = { frequency: 4, free: 3, timer: 90625, num: 3, last_day: 1766700000000 };
    get(school.MarketMoneyC).addMoney(45);
    Object.assign(get(school.StuEnrollStoreC), { dirty: true, maxStuNum: 8, nextTime: 226, nextCreatePar: 226 });
    Object.assign(get(school.NewBieStepStorC), { step: 34, isNewbie: false, libraryStep: 99 });
    get(ClassroomBindStoreC).set('school01$cla01', 'Math', 1);
    get(SchoolSkillC).setSkill('school01$cla01', ['proofTheory']);
    get(SchoolSkillC).setOtherSkill(102001, ['ableAndEfficient']);
    get(StopClassInfoC).setMap(student);
    get(ClassStateC).setClassMap('school01$cla02', 'stop_class');
    get(ClassStateC).setStuMap('school01$cla02', student);
    get(LibraryBooksStorC).setBooks(10202);
    get(GlobalSchoolState).set('have_class');
    get(AcheveBindClassC).setClassInfo('school01$cla01', { chinese: 0, math: 2.5 }, false);

    const roster = get(people.NpcStoreC);
    roster.setNpcMap(student, NpcType.stu);
    roster.setNpcMap(teacher, NpcType.tea);
    roster.npcNum.get(NpcType.stu)?.push(5);
    roster.npcNum.get(NpcType.tea)?.push(1);
    roster.setEnrolmentMap(student);
    get(people.NpcStoreFreeDataC).set(
        student,
        new Map<string, unknown>([
            ['enrolment', '1'],
            ['classDesk', null],
        ]),
    );
    get(people.NpcStoreBehaviorDataC).set(student, new Map([['byusedId', 12]]));
    get(people.NpcStoreSpecialStateC).set(student, new Map([['onTask', true]]));
    get(people.NpcStorePositionC).set(student, [1.5, 0, -3]);
    get(people.NpcStoreMoodC).set(student, 85);
    get(people.NpcStoreAttrC).set(
        teacher,
        new Map<string, unknown>([
            ['know', 12],
            ['skill', [[101003], null, null]],
        ]),
    );
    get(people.NpcStoreAchievementC).set(
        student,
        new Map([
            ['Chinese', 10],
            ['Math', 4.5],
        ]),
    );
    return world;
}

const storeOf = (world: World, key: string) => (world.fetchByKey(key) as Single<Store>).data;

const encode = (store: Store) => store.bonEncode(new BonBuffer()).getBuffer().slice();

const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

test('the list of the snapshot names every persisted store once', () => {
    expect([...save_con.NEED_SAVE_LIST].sort()).toEqual(Object.keys(persistedStores).sort());
});

test('the format of saves is unchanged, except for new stores at the end', async () => {
    const [fresh, livedIn] = [freshSchool(), livedInSchool()];
    const lines = save_con.NEED_SAVE_LIST.map((key) =>
        [key, readable(encode(storeOf(fresh, key))), readable(encode(storeOf(livedIn, key)))].join('\n    '),
    );
    const form = `${lines.join('\n')}\n`;
    const known = readFileSync(`${import.meta.dirname}/snapshot.golden.txt`, 'utf8');
    const misread = 'old saves would be misread: a new field needs a store of its own, last in NEED_SAVE_LIST';
    expect(form.slice(0, known.length), misread).toBe(known);
    await expect(form).toMatchFileSnapshot('snapshot.golden.txt');
});

/** Generates values of the same shape as the sample at `path`, which is "store.field". */
function alike(sample: unknown, path: string): fc.Arbitrary<unknown> {
    const isEmpty = (Array.isArray(sample) && !sample.length) || (sample instanceof Map && !sample.size);
    if (isEmpty) throw new Error(`${path} needs an example: add an entry in livedInSchool(), in persisted.test.ts`);
    if (typeof sample === 'number') return fc.integer({ min: -1000, max: 2 ** 24 });
    if (typeof sample === 'string') return fc.string({ unit: 'grapheme' });
    if (typeof sample === 'boolean') return fc.boolean();
    if (Array.isArray(sample)) return fc.array(alike(sample[0], path));
    if (sample instanceof Map) {
        const [entry] = [...sample];
        const entries = fc.uniqueArray(fc.tuple(alike(entry[0], path), alike(entry[1], path)), {
            selector: ([key]) => key,
        });
        return entries.map((items) => new Map(items as [unknown, unknown][]));
    }
    if (sample === null || sample === undefined) return fc.constant(null);
    return fc.record(Object.fromEntries(Object.entries(sample).map(([name, value]) => [name, alike(value, path)])));
}

test('every store is restored from its encoding', () => {
    const world = livedInSchool();
    for (const [key, Persisted] of Object.entries(persistedStores)) {
        // This store doesn't restore all its fields: the next test covers it.
        if (key === 'npcStoreC') continue;
        const sample = storeOf(world, key) as unknown as Record<string, unknown>;
        const names = (sample.savedFields as { name: string }[]).map(({ name }) => name);
        const contents = fc.record(
            Object.fromEntries(names.map((name) => [name, alike(sample[name], `${key}.${name}`)])),
        );
        const property = fc.property(contents, (values) => {
            const bytes = encode(Object.assign(new Persisted(), values));
            const reader = new BonBuffer(bytes);
            const back = new Persisted().bonDecode(reader);
            expect(reader.head).toBe(bytes.length);
            expect(Object.fromEntries(names.map((name) => [name, back[name as keyof Store]]))).toEqual(values);
            expect(hex(encode(back))).toBe(hex(bytes));
        });
        fc.assert(property, { numRuns: 50 });
    }
});

test('the roster restores the characters to create, not those that exist', () => {
    const saved = storeOf(livedInSchool(), 'npcStoreC') as people.NpcStoreC;
    const back = new people.NpcStoreC().bonDecode(new BonBuffer(encode(saved)));
    expect([...back.needLoadNpcType]).toEqual([...saved.map]);
    expect(back.checkEnrolmentMap('school01$p_mod_student035')).toBe(true);
    expect([back.map.size, back.num, back.npcNum.get(NpcType.stu)]).toEqual([0, 0, []]);
});

test('restoring a store notifies no listener', () => {
    const world = freshSchool();
    let events = 0;
    for (const key of save_con.NEED_SAVE_LIST)
        (world.fetchByKey(key) as Single<Store>).addModifyListener(() => events++);
    for (const key of save_con.NEED_SAVE_LIST) {
        storeOf(world, key).bonDecode(new BonBuffer(encode(storeOf(livedInSchool(), key))));
    }
    expect(events).toBe(0);
    (storeOf(world, 'newBieStepStorC') as school.NewBieStepStorC).step = 35;
    expect(events).toBe(1);
});
