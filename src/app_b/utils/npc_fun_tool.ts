import { initAreaRoomList } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { NpcType } from 'app_b/constant/npc_con';
import type { ClassroomBindStoreC, ClassroomPosts } from 'app_b/ecs/component/class_store_c';
import type { NpcCreateCmdC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcAttrC, NpcFreeDataC, type NpcIdxC, type NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import {
    isVisitor,
    type NpcData,
    type NpcStoreBehaviorDataC,
    type NpcStoreFreeDataC,
    type NpcStoreSpecialStateC,
} from 'app_b/ecs/component/npc_store_c';
import type { RecoveryPreModelCmdC } from 'app_b/ecs/component/scene_fun_c';
import { getNpcPreformedBasisCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import type { EmotionControlC } from 'app_b/scene/component/school_c';
import { schoolDice } from 'app_b/utils/dice_tool';
import { BehaviorTreeManager } from 'app_b/utils/ext_tool';
import { calculationItemMoodAccumulation } from 'app_b/utils/school_decoration_tool';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { ZUSYS } from 'zu_sys/index';
import type { Multi } from 'zu_utils/util/ecs';

export { setNpcTotalSalary } from 'app_b/utils/wages';

const MODULE = 'app_b/utils/npc_fun_tool';

// ---- number and model of a new character

/** Picks a free number for a new character and adds it to `inUse`, whose lists stay sorted. */
export function newLoadNpcIdx(inUse: Map<number, number[]>, type: number): number {
    const indexes = inUse.get(type) ?? [];
    const idx = findFreeIdx(indexes);
    indexes.push(idx);
    inUse.set(
        type,
        indexes.sort((a, b) => a - b),
    );
    return idx;
}

/** Returns 1 if it is free, otherwise the first number of the last gap, or the number after the highest. */
function findFreeIdx(indexes: readonly number[]): number {
    if (indexes[0] !== 1) return 1;
    for (let i = indexes.length - 2; i >= 0; i--) if (indexes[i + 1] !== indexes[i] + 1) return indexes[i] + 1;
    return indexes[indexes.length - 1] + 1;
}

const STUDENT_MODELS = Array.from({ length: 14 }, (_, i) => `p_mod_student${String(i + 1).padStart(2, '0')}`);

/** Picks a model for the new character with this number. */
export function getNpcPid(type: number, idx: number): string {
    const models = type === NpcType.stu ? STUDENT_MODELS : (getNpcPreformedBasisCfg(type)?.pidList ?? []);
    if (models.length > 0) return schoolDice().faces.pick(models, idx);
    if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('find npc basis error type : ', type);
    return 'p_mod_student1';
}

/** Initial behaviour state of the next character that is created. */
export const CreateType = {
    state: null as string | null,

    stateC(state: string | null) {
        CreateType.state = state;
    },
};

// ---- data and places of a character

/** Creates or restores the data of a character. The save holds the same maps, except for visitors. */
export function npcAddFreeData(
    eid: number,
    type: number,
    components: Multi<NpcFreeDataC>,
    { createNpcInitInfo: creation }: NpcCreateCmdC,
    storedFree: NpcStoreFreeDataC,
    storedBehavior: NpcStoreBehaviorDataC,
    storedSpecial: NpcStoreSpecialStateC,
): NpcData {
    const uname = creation.uname ?? '';
    const data = new NpcFreeDataC(storedFree.get(uname) ?? new Map(Object.entries(assignPlaces(type, creation))));
    const behavior = storedBehavior.get(uname);
    const special = storedSpecial.get(uname);
    if (behavior) data.setAllBehaviorData(behavior);
    if (special) data.setAllSpecialState(special);
    // A saved entity id is invalid after a restart.
    data.behaviorData.delete('byusedId');
    components.insert(eid, data);
    if (!isVisitor(type)) {
        if (!storedFree.get(uname)) storedFree.set(uname, data.freeData);
        if (!behavior) storedBehavior.set(uname, data.behaviorData);
        if (!special) storedSpecial.set(uname, data.specialState);
    }
    return data.freeData;
}

type Creation = NpcCreateCmdC['createNpcInitInfo'];
type Places = Record<string, string | null>;

const rowOf = ({ cfgId }: Creation) => (cfgId ? String(cfgId) : null);

/** The finance office has one counter, with the number 02. */
const COUNTER = '02';
const HEARTHS = 3;

const PLACES: Record<number, (creation: Creation) => Places> = {
    [NpcType.stu]: assignClass,
    [NpcType.tea]: (creation) => ({
        platform: null,
        blackboard: null,
        classRoom: null,
        tv: null,
        subject: null,
        master: null,
        cfgId: rowOf(creation),
    }),
    [NpcType.che]: ({ idx = 1, ...creation }) => ({
        hearth: `school01$can01$can01_cookben$enter0${Math.min(idx, HEARTHS)}`,
        byusedRelation: `school01$can01$lineup_byused0${idx}`,
        cfgId: rowOf(creation),
    }),
    [NpcType.fin]: (creation) => ({
        station: `school01$fin01$fin01_table$enter${COUNTER}`,
        byusedRelation: `school01$fin01$lineup_byused${COUNTER}`,
        computer: `school01$fin01$fin01_computer${COUNTER}`,
        cfgId: rowOf(creation),
    }),
    [NpcType.dep]: () => ({ bufftype: '2' }),
    [NpcType.pol]: () => ({ bufftype: '3' }),
    [NpcType.tru]: () => ({ bufftype: '1' }),
    [NpcType.par]: () => ({ flyers: '0' }),
};

const assignPlaces = (type: number, creation: Creation): Places => PLACES[type]?.(creation) ?? {};

const DESKS = 8;
const GIRLS = /04|06|10|11|12/;

function assignClass({ idx = 1, pid = '', enrolment }: Creation): Places {
    const n = Math.ceil(idx / DESKS);
    const desk = 1 + ((idx - 1) % DESKS);
    const room = `school01$cla0${n}`;
    // Rooms 4 to 6 have the layout of room 4, the others that of room 1.
    const piece = `${room}$cla0${n > 3 ? 4 : 1}`;
    const point = 'school01$eventPoint$';
    const isGirl = GIRLS.test(pid);
    return {
        enrolment: enrolment ? '1' : '0',
        classRoom: room,
        classRoomDoor: `${piece}_door01`,
        classDesk: `${piece}_desk0${desk}`,
        lockers: `${piece}_lockers$lineup_byused`,
        waterdis: `${piece}_waterdis$lineup_byused`,
        classRandom: `${room}_random`,
        lockersLine: `${point}cla0${n}_locker_start`,
        waterdisLine: `${point}cla0${n}_water_start`,
        toiletLine: `${point}${isGirl ? 'ladies' : 'gents'}_lineup_start`,
        gender: isGirl ? 'woman' : 'man',
    };
}

/** Whether the classroom of the next new student is built. If not, the student can't enrol. */
export const hasPlaceForStudent = (inUse: ReadonlyMap<number, number[]>, built: readonly string[]): boolean =>
    built.includes(assignClass({ idx: findFreeIdx(inUse.get(NpcType.stu) ?? []) }).classRoom ?? '');

/** Adds the attributes of a new teacher from the table. */
export function npcAddAttr(eid: number, components: Multi<NpcAttrC>, { createNpcInitInfo }: NpcCreateCmdC) {
    const row = getSubjectCfg(NpcType.tea).get(createNpcInitInfo.cfgId ?? 0);
    if (!row) return;
    const { know, admin, knowAdd, adminAdd, skill, name, image } = row;
    const attributes = new NpcAttrC();
    attributes.setAllAttrInfo(
        new Map<string, unknown>([
            ['know', know],
            ['admin', admin],
            ['knowAdd', knowAdd],
            ['adminAdd', adminAdd],
            ['exp', 0],
            ['level', 1],
            ['subject', ''],
            ['skill', [skill, null, null]],
            ['master', false],
            ['name', name],
            ['star', 1],
            ['bodyImg', image],
        ]),
    );
    components.insert(eid, attributes);
}

/** Starts the behaviour tree of a character in the state of `CreateType`. */
export function npcAddBehaviorC(eid: number, type: number, states: Multi<BehaviorState>, behaviors: Multi<BehaviorC>) {
    const state = new BehaviorState();
    state.set(CreateType.state);
    states.insert(eid, state);
    const behavior = BehaviorC.create();
    behaviors.insert(eid, behavior);
    const role = type === NpcType.stu ? 'student' : (getNpcPreformedBasisCfg(type)?.beheaviorName ?? 'student');
    if (BehaviorTreeManager.getTree(role)) behavior.value = role;
}

// ---- mood effect of the furniture

/** Returns a mood effect of 0 for each classroom. */
export const initAreaPlanMoodAccumulation = () => new Map(initAreaRoomList().map((room) => [room, 0]));

/** Computes the mood effect of each classroom's furniture. */
export function initSchoolMoodAccumulation(emotions: EmotionControlC) {
    emotions.setRoom(calculationItemMoodAccumulation(initAreaPlanMoodAccumulation()));
}

// ---- look-ups of characters

export function getAllNpcEntityId(type: number, types: Multi<NpcTypeC>): number[] {
    return [...types.iter()].filter(([, { ftype }]) => ftype === type).map(([eid]) => eid);
}

export const inspectMoodChangeState = (state: string) => state === 'classroom_study' || state === 'cou_paly';

export function getEidByIdx(
    idx: number,
    indexes: Multi<NpcIdxC>,
    types: Multi<NpcTypeC>,
    type: number = NpcType.tea,
): number | null {
    for (const [eid, npc] of indexes.iter()) if (npc.idx === idx && types.get(eid)?.ftype === type) return eid;
    return null;
}

type PostHolders = Record<keyof ClassroomPosts, number | null>;

/** Returns the teachers of a classroom according to the saved appointments. */
export function getClassBindInfo(
    room: string,
    posts: ClassroomBindStoreC,
    indexes: Multi<NpcIdxC>,
    types: Multi<NpcTypeC>,
): Partial<PostHolders> {
    const holders = Object.entries(posts.get(room) ?? {}).map(([post, idx]) => [
        post,
        idx ? getEidByIdx(idx, indexes, types) : null,
    ]);
    return Object.fromEntries(holders);
}

/** Returns the teachers of a classroom according to the teachers' own data. */
export function getRoomBindStore(room: string, freeData: Multi<NpcFreeDataC>, types: Multi<NpcTypeC>): PostHolders {
    const holders: PostHolders = { Chinese: null, Math: null, Master: null };
    for (const [eid, data] of freeData.iter()) {
        const subject = data.getFreeData<keyof ClassroomPosts>('subject');
        if (!subject || data.getFreeData('classRoom') !== room || types.get(eid)?.ftype !== NpcType.tea) continue;
        holders[subject] = eid;
        if (data.getFreeData('master')) holders.Master = eid;
    }
    return holders;
}

/** Whether the given post of a classroom is held, or any post if none is given. */
export function checkNpcBindClassroom(
    room: string,
    posts: ReadonlyMap<string, ClassroomPosts>,
    post: keyof ClassroomPosts | null = null,
): boolean {
    const held = posts.get(room);
    if (!held) return false;
    return post ? !!held[post] : Object.values(held).some((idx) => idx);
}

/** Removes the effects of a character, except books and papers. */
export function clearEventEffect(command: RecoveryPreModelCmdC, eid: number) {
    command.setClear(eid, null, ['eff_book01', 'eff_book02']);
}

export const getRandomInt = (lowest: number, highest: number, step: number) =>
    schoolDice().life.nextInt(lowest / step, highest / step) * step;

const LESSON_STATES: readonly (string | null | undefined)[] = ['go_statrClass', 'doze_off'];

export const FilterAppointNpc = {
    finTeacherIdByStuId(
        student: number,
        subject: string,
        [freeData, types]: [Multi<NpcFreeDataC>, Multi<NpcTypeC>],
    ): number | null {
        const room = freeData.get(student)?.getFreeData('classRoom');
        let teacher: number | null = null;
        for (const [eid, data] of freeData.iter()) {
            if (types.get(eid)?.ftype !== NpcType.tea || data.getFreeData('classRoom') !== room) continue;
            if (data.getFreeData('subject') === subject) teacher = eid;
        }
        return teacher;
    },

    /** Returns the students who have a lesson in this classroom; none if `schoolState` isn't "have_class". */
    findAttendClassByClassRoom(
        schoolState: string | null,
        room: string,
        [freeData, states, types]: [Multi<NpcFreeDataC>, Multi<BehaviorState>, Multi<NpcTypeC>],
    ): number[] {
        if (schoolState !== 'have_class') return [];
        return getAllNpcEntityId(NpcType.stu, types).filter(
            (eid) =>
                freeData.get(eid)?.getFreeData('classRoom') === room && LESSON_STATES.includes(states.get(eid)?.get()),
        );
    },

    screenAppointeEnrollSuccessNpc: (list: readonly number[], freeData: Multi<NpcFreeDataC>) =>
        list.filter((eid) => freeData.get(eid)?.getFreeData('enrolment') === '1'),

    screenAppointBehaviorStateNpc: (
        list: readonly number[],
        states: Multi<BehaviorState>,
        state: string | null,
        equal = true,
    ) => list.filter((eid) => (states.get(eid)?.get() === state) === equal),

    screenAppointBehaviorCNpc: (list: readonly number[], behaviors: Multi<BehaviorC>, value: unknown, field: string) =>
        list.filter((eid) => {
            const node = behaviors.get(eid)?.tree?.node as Record<string, unknown> | undefined;
            return node?.[field] === value;
        }),

    screenBehaviorStateNpc: (list: readonly number[], behaviors: Multi<BehaviorC>, state: string, equal = true) =>
        list.filter((eid) => (behaviors.get(eid)?.tree?.getState() === state) === equal),

    screenAppointGenderNpc: (list: readonly number[], gender: string, freeData: Multi<NpcFreeDataC>) =>
        list.filter((eid) => freeData.get(eid)?.getFreeData('gender') === gender),
};
