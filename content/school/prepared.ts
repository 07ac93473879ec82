import { getMap } from 'app_a/util/cfg_map';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { skillCfg } from 'app_b/cfg/skill/skillCfg.struct';
import { cookCfg, financeCfg, subjectCfg } from 'app_b/cfg/subject/subject.struct';
import { NpcType } from 'app_b/constant/npc_con';
import {
    ClassroomBindStoreC,
    LibraryBooksStorC,
    RecruitListStoreC,
    SchoolSkillC,
} from 'app_b/ecs/component/class_store_c';
import { type NpcData, NpcStoreC, NpcStoreFreeDataC, NpcStorePositionC } from 'app_b/ecs/component/npc_store_c';
import { persistedStores } from 'app_b/ecs/component/persisted';
import type { Store } from 'app_b/ecs/component/saved';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import {
    CurrencyStoreC,
    DecorationStoreC,
    FlyersC,
    KnowledgeC,
    NewBieStepStorC,
    SchoolLevelC,
    TaskStoreC,
} from 'app_b/ecs/component/school_store_c';
import { areas } from 'content/campus/points';
import { HIRED, people } from 'content/prefabs/people';
import { looks, pidOf } from 'content/prefabs/pieces';
import { roomNamed } from 'content/rooms/all';
import { numbered } from 'content/rooms/form';
import { FrameTime } from 'zu_common/scene/single/global';
import { BonBuffer } from 'zu_utils/serialization/bon';
import type { Single, World } from 'zu_utils/util/ecs';

/** 06:36 on the first day of the second term, in game seconds. */
const secondsPlayed = 1440 + 198;
const framesInASecond = 62.5;

const classrooms = [1, 2, 3, 4, 5];
/** Prefix of the furniture's names, which classrooms of the same shape share. */
const furnitureOf = (n: number) => roomNamed(`cla0${n}`).plan.id;

/** Names of pieces, each with the level that it has reached. */
type Pieces = Record<string, number>;

const row = (name: string, count: number, level = 1): Pieces =>
    Object.fromEntries(Array.from({ length: count }, (_, i) => [numbered(name, i), level]));

/** Returns pieces of classroom `n` with their levels. Classrooms with lower numbers are better equipped. */
function classroom(n: number): Pieces {
    const comforts = ['waterdis', 'lockers', 'plants', 'tv', 'aircon'].slice(0, 7 - n);
    const piece = (name: string) => `${furnitureOf(n)}_${name}`;
    return {
        ...row(piece('desk'), 8, n === 1 ? 2 : 1),
        ...Object.fromEntries(comforts.map((name) => [piece(name), 1])),
    };
}

/** Rooms in the order in which they were built, with the levels of some of their pieces. */
const built: Record<string, Pieces> = {
    cla01: classroom(1),
    off01: row('off01_desk', 10),
    was01: { ...row('was01_toilets', 8), ...row('was01_washbasin', 6) },
    can01: { ...row('can01_table', 9), can01_cookben: 2, can01_plants: 1 },
    par01: {},
    lib01: row('lib01_shujia', 4),
    cla02: classroom(2),
    sho01: { sho01_fridge: 1, sho01_oven: 1 },
    cou01: row('cou01_horibar', 3, 2),
    cla03: classroom(3),
    cla04: classroom(4),
    cla05: classroom(5),
};

function build(decoration: DecorationStoreC, name: string, pieces: Pieces) {
    const { plan } = roomNamed(name);
    const uname = `school01$${name}`;
    const { unlockList, decorationLevel } = decoration.info;
    const pids = new Map(plan.pieces.map((piece) => [piece.name, pidOf(piece)]));
    if (!unlockList.includes(uname)) {
        const given = plan.pieces.filter(({ comes }) => comes === 'room');
        const { nextTips, deleteUname } = [...getMap(RoomPlanCfg)!.values()].find((room) => room.uname === uname)!;
        decoration.areaRoomLockSuccess(
            uname,
            plan.id,
            new Map(given.map((piece) => [`${uname}$${piece.name}`, pidOf(piece)])),
            new Map(nextTips.map(({ k, v }) => [k, v])),
            deleteUname,
        );
    }
    for (const [piece, level] of Object.entries(pieces)) {
        const full = `${uname}$${piece}`;
        const reached = decorationLevel.get(full) ?? 0;
        const steps = looks(pids.get(piece)!, level).slice(reached);
        for (const [i, pid] of steps.entries()) decoration.facilitiesLockSuccess(full, pid, reached + i + 1);
    }
}

/** A Chinese and a maths teacher for each classroom. The Chinese teacher is also the class master. */
const teachers = [93012, 92001, 92004, 92003, 92002, 91001, 92005, 91003, 93002, 93001];
const cooks = [72002, 72003, 72001];
const clerk = 83001;
const STUDENT_COUNT = 40;

interface Member {
    uname: string;
    type: number;
    /** Saved data of an employee. Students get theirs when they are created. */
    data?: NpcData;
}

function staff(): Member[] {
    const member = (type: number, number: number, cfgId: number, data: Record<string, unknown>): Member => ({
        uname: `school01$${HIRED}${cfgId}${number}`,
        type,
        data: new Map(Object.entries({ ...data, cfgId: String(cfgId) })),
    });
    return [
        ...teachers.map((cfgId, i) => {
            const n = classrooms[Math.floor(i / 2)]!;
            const room = `school01$cla0${n}`;
            const piece = (name: string) => `${room}$${furnitureOf(n)}_${name}`;
            return member(NpcType.tea, i + 1, cfgId, {
                platform: piece('table$enter'),
                blackboard: piece('blackbo'),
                classRoom: room,
                tv: piece('tv'),
                subject: i % 2 ? 'Math' : 'Chinese',
                master: i % 2 === 0,
            });
        }),
        ...cooks.map((cfgId, i) =>
            member(NpcType.che, i + 1, cfgId, {
                hearth: `school01$can01$can01_cookben$enter0${i + 1}`,
                byusedRelation: `school01$can01$lineup_byused0${i + 1}`,
            }),
        ),
        // The finance office has only one counter, with the number 02.
        member(NpcType.fin, 2, clerk, {
            station: 'school01$fin01$fin01_table$enter02',
            byusedRelation: 'school01$fin01$lineup_byused02',
            computer: 'school01$fin01$fin01_computer02',
        }),
    ];
}

function students(): Member[] {
    const choice = people.filter(({ npcType }) => npcType === NpcType.stu).map(({ id }) => id);
    // 5 has no common factor with the number of bodies, so all bodies are used.
    return Array.from({ length: STUDENT_COUNT }, (_, i) => ({
        uname: `school01$${choice[(i * 5) % choice.length]}${i + 1}`,
        type: NpcType.stu,
    }));
}

const eventsOf = (skills: number[]) => skills.map((id) => getMap(skillCfg, id)!.eventName);

type Stores = { [K in keyof typeof persistedStores]: Store };

/**
 * Fills the stores with a school that has been led well for a while: five classes, forty students, and things left to
 * buy.
 */
function fillStores(stores: Stores) {
    const get = <T extends Store>(type: new () => T) =>
        Object.values(stores).find((store) => store instanceof type) as T;
    for (const [name, pieces] of Object.entries(built)) build(get(DecorationStoreC), name, pieces);
    Object.assign(get(CurrencyStoreC).info, { add: 96_400, cost: 92_200 });
    Object.assign(get(NewBieStepStorC), {
        step: 28,
        isNewbie: false,
        flyAd: true,
        clickFlyAd: false,
        clickParent: false,
        middleEaxmStep: 99,
        libraryStep: 99,
    });
    get(GlobalSchoolState).set('enter_school');
    get(TaskStoreC).setNextTask(126);
    get(SchoolLevelC).updateLevel(7);
    Object.assign(get(KnowledgeC), { schoolTotal: 3700 });
    Object.assign(get(FlyersC), { recruitNum: 24 });
    for (let id = 10201; id < 10213; id++) get(LibraryBooksStorC).setBooks(id);
    const market = get(RecruitListStoreC);
    market.setInfo(NpcType.tea, [93003, 91002, 94001]);
    market.setInfo(NpcType.che, [73001, 71001, 74001]);
    market.setInfo(NpcType.fin, [84002, 81001, 82001]);

    const posts = get(ClassroomBindStoreC);
    const skills = get(SchoolSkillC);
    for (const [i, cfgId] of teachers.entries()) {
        const room = `school01$cla0${classrooms[Math.floor(i / 2)]}`;
        posts.set(room, i % 2 ? 'Math' : 'Chinese', i + 1);
        if (i % 2) continue;
        posts.set(room, 'Master', i + 1);
        skills.setSkill(room, eventsOf(getMap(subjectCfg, cfgId)!.skill));
    }
    for (const { skill } of [getMap(financeCfg, clerk)!, ...cooks.map((id) => getMap(cookCfg, id)!)]) {
        if (skill[0]) skills.setOtherSkill(skill[0], eventsOf(skill));
    }

    const roster = get(NpcStoreC);
    const free = get(NpcStoreFreeDataC);
    const positions = get(NpcStorePositionC);
    const behindTheBus = areas.nightStops!;
    for (const [i, { uname, type, data }] of [...students(), ...staff()].entries()) {
        roster.setNpcMap(uname, type);
        if (data) free.set(uname, data);
        else roster.setEnrolmentMap(uname);
        const [x, z] = behindTheBus[i % behindTheBus.length]!;
        positions.set(uname, [x, 0, z]);
    }
}

/**
 * Puts the prepared school into a new world, as loading a save does: no listener is notified, and the characters are
 * created later from the roster. The stores must be registered and the tables loaded.
 */
export function prepareSchool(world: World) {
    const stores = Object.fromEntries(
        Object.entries(persistedStores).map(([key, Persisted]) => [key, new Persisted()]),
    );
    fillStores(stores);
    for (const [key, store] of Object.entries(stores)) {
        const buffer = new BonBuffer();
        store.bonEncode(buffer);
        (world.fetchByKey(key) as Single<Store>).data.bonDecode(new BonBuffer(buffer.getBuffer()));
    }
    world.single(FrameTime).count = secondsPlayed * framesInASecond;
}
