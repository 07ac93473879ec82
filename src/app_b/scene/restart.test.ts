import { save_con } from 'app_a/cmd/data_con';
import { NpcType } from 'app_b/constant/npc_con';
import {
    ClassroomBindStoreC,
    LibraryBooksStorC,
    RecruitListStoreC,
    SchoolSkillC,
} from 'app_b/ecs/component/class_store_c';
import { NpcFreeDataC, NpcIdxC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import {
    CurrencyStoreC,
    DecorationStoreC,
    FlyersC,
    KnowledgeC,
    LuckDrawInfoSingle,
    MarketMoneyC,
    NewBieStepStorC,
    SchoolLevelC,
    TaskStoreC,
} from 'app_b/ecs/component/school_store_c';
import { CardInfoSingle } from 'app_b/scene/component/school_c';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { beginNewSchool } from 'app_b/scene/world_init';
import { audit } from 'content/school/audit';
import { Diary } from 'content/school/diary';
import { moveNames, play } from 'content/school/moves';
import { Office } from 'content/school/office';
import { type Device, openSchool, type School } from 'content/school/open';
import fc from 'fast-check';
import { expect, test, vi } from 'vitest';
import { PreferbEntytyIndex, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { FrameTime } from 'zu_common/scene/single/global';
import { Entity, type World } from 'zu_utils/util/ecs';

/** Seed of the school, number of random orders, and maximum number of restarts. */
const [SEED, ORDERS, STOPS] = [process.env.SEED ?? 1, process.env.ORDERS ?? 60, process.env.STOPS ?? 40].map(Number);

/** Returns the state of the school that a restart must preserve. */
function look(world: World) {
    const people = [...world.single(NpcStoreC).getNpcMap()].flatMap(([uname, type]) => {
        const eid = world.single(PreferbEntytyIndex).getEntryByUname(uname) ?? 0;
        const { idx } = world.fetchData(Entity, NpcIdxC).get(eid) ?? {};
        const data = world.fetchData(Entity, NpcFreeDataC).get(eid)?.getAllFreeData();
        // Students without a classroom aren't compared: a restart can change the time at which they go home.
        const stays =
            type !== NpcType.stu ||
            world
                .single(SceneNodeTree)
                .get()
                .has(`${data?.get('classRoom')}`);
        return stays ? [[uname, type, idx, data?.get('cfgId') ?? data?.get('classDesk')].join(' ')] : [];
    });
    return {
        frame: world.single(FrameTime).count,
        time: { ...world.single(TimelineC).schoolTimeInfo },
        state: world.single(GlobalSchoolState).get(),
        money: { ...world.single(CurrencyStoreC).info },
        till: world.single(MarketMoneyC).colletMoney,
        built: structuredClone(world.single(DecorationStoreC).info),
        standing: [...world.single(SceneNodeTree).get().keys()].filter((uname) => !uname.includes('_mod_')).sort(),
        people: people.sort(),
        posts: structuredClone(world.single(ClassroomBindStoreC).dirty),
        skills: structuredClone(world.single(SchoolSkillC).getSkill()),
        candidates: structuredClone(world.single(RecruitListStoreC).info),
        task: world.single(TaskStoreC).getCurrentTask(),
        books: [...world.single(LibraryBooksStorC).getBooks()],
        wishes: { ...world.single(LuckDrawInfoSingle).info },
        cards: structuredClone(world.single(CardInfoSingle).getCardInfo()),
        flyers: world.single(FlyersC).totalNum,
        learned: Math.trunc(world.single(KnowledgeC).schoolTotal),
        level: world.single(SchoolLevelC).get(),
    };
}

/** Records the state of the school whenever the log is written, and stops the clock after each snapshot. */
function watch(world: World) {
    const frame = world.single(FrameTime);
    const looks = new Map([[frame.count, look(world)]]);
    const { saveCmdListToFile: write, saveSnapShotToFile: take } = save_con;
    vi.spyOn(save_con, 'saveSnapShotToFile').mockImplementation((school) => {
        take(school);
        frame.maxCount = frame.count;
    });
    vi.spyOn(save_con, 'saveCmdListToFile').mockImplementation((log) => {
        looks.set(frame.count, look(world));
        return write(log);
    });
    return { frame, looks };
}

const written = () => new Promise((resolve) => setTimeout(resolve));

/** Random orders: number of frames before each one, its name, and two arguments. */
const orders = fc.array(fc.tuple(fc.integer({ min: 1, max: 900 }), fc.constantFrom(...moveNames), fc.nat(), fc.nat()), {
    minLength: ORDERS,
    maxLength: ORDERS,
});

interface Life {
    seed?: number;
    begin?: (world: World) => void;
    /** Called before each order. */
    eachOrder?: (world: World, order: number) => void;
}

/** Plays a school. Returns it with up to `STOPS` copies of the device's data, each made after a write. */
async function live({ seed = SEED, begin, eachOrder }: Life = {}) {
    const save: Device = new Map();
    const { world, run } = await openSchool({ save, seed, begin });
    const stops: Device[] = [];
    const set = save.set.bind(save);
    save.set = (key, value) => {
        stops.push(new Map(set(key, value)));
        return save;
    };
    const { frame, looks } = watch(world);
    for (const [i, [frames, name, a, b]] of fc.sample(orders, { numRuns: 1, seed })[0].entries()) {
        for (let left = frames; left > 0; left -= 25) {
            const end = frame.count + Math.min(25, left);
            run(end - frame.count);
            await written();
            // A snapshot has stopped the clock: the next order follows in the same frame.
            if (frame.count < end) break;
        }
        eachOrder?.(world, i);
        play(world, name, a, b);
    }
    vi.restoreAllMocks();
    const chosen = stops.filter((_, i) => i % Math.ceil(stops.length / STOPS) === 0);
    return { world, run, save, stops: chosen, looks };
}

/** Hands out flyers, after building a classroom for the students that they bring. */
function invite(world: World, order: number) {
    const office = new Office(world);
    if (order === 0) {
        office.acceptGift(500_000);
        office.buildRoom('school01$cla06');
    }
    if (order % 4 === 0) office.giveFlyer();
}

test('a school that is closed at any write is restored as it was, and no character is stuck', async () => {
    const { stops, looks, ...school } = await live({ eachOrder: invite });
    expect(look(school.world).people.filter((uname) => uname.includes('student')).length).toBeGreaterThan(42);
    let again: School = school;
    for (const save of stops) {
        again = await openSchool({ save });
        const { count } = again.world.single(FrameTime);
        expect([look(again.world), audit(again.world)]).toEqual([looks.get(count), []]);
    }
    // Without a clerk, newcomers would queue until school ends, and the diary would report them as stuck.
    const office = new Office(again.world);
    office.acceptGift(1000);
    office.hire(NpcType.fin, 82002);
    const diary = new Diary(again);
    for (let day = 0; day < 2; day++) expect(diary.live().problems).toEqual([]);
}, 600_000);

/** Hires staff, and builds desks and a canteen, so that students come and eat. */
function openDoors(office: Office) {
    office.acceptGift(5000);
    office.hire(NpcType.fin, 83001);
    office.hire(NpcType.tea, 93012);
    for (let desk = 1; desk < 9; desk++) office.buyFacility(`school01$cla01$cla01_desk0${desk}`);
    office.buildRoom('school01$can01');
    office.hire(NpcType.che, 72001);
    office.buyFacility('school01$can01$can01_table01');
}

test('a new school is restored as it was, during the guide and afterwards', async () => {
    const begin = beginNewSchool;
    const lead = (world: World, order: number) => {
        const guide = world.single(NewBieStepStorC);
        if (order === 0) openDoors(new Office(world));
        if (order < ORDERS / 3) guide.step++;
        else if (guide.isNewbie) Object.assign(guide, { step: 28, isNewbie: false, flyAd: true });
    };
    const { stops, looks } = await live({ seed: SEED + 1, begin, eachOrder: lead });
    for (const save of stops) {
        const { world } = await openSchool({ save, begin });
        expect(look(world)).toEqual(looks.get(world.single(FrameTime).count));
    }
}, 600_000);
