import { getMap, type Rows } from 'app_a/util/cfg_map';
import { init_decoration } from 'app_b/cfg/basics/basics.struct';
import { behavior_duration } from 'app_b/cfg/behavior_duration/behavior_duration.struct';
import { guide_unlock_behavior, rest_unlock } from 'app_b/cfg/guide_unlock/guide_unlock.struct';
import { InternetBarCfg } from 'app_b/cfg/internetBar/internet.struct';
import { library_booksCfg } from 'app_b/cfg/library_books/library.struct';
import { npc_preformed_basis } from 'app_b/cfg/npc_preformed_cfg/npc_preformed.struct';
import { RoomPlanCfg } from 'app_b/cfg/roomPlan/RoomPlan.struct';
import { mood_state_cfg } from 'app_b/cfg/school_state_conversion/schoolState_conversion.struct';
import { school_timeline_cfg, school_timetable_cfg } from 'app_b/cfg/school_timeline/school_timeline.struct';
import { skillCfg } from 'app_b/cfg/skill/skillCfg.struct';
import { cookCfg, financeCfg, subjectCfg } from 'app_b/cfg/subject/subject.struct';
import { teacherLevelCfg } from 'app_b/cfg/teacherLevelCfg/teacherLevelCfg.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { tempDataLibs } from 'app_b/utils/data_optimize';
import { ZUSYS } from 'zu_sys/index';
import type { Fields, RecordClass } from 'zu_utils/serialization/record';

const MODULE = 'app_b/ecs/utils/cfg_tool';

type Row<F extends Fields> = InstanceType<RecordClass<F>>;

/** Returns the rows of a table, or an empty map if the table is missing. */
export function table<F extends Fields>(type: RecordClass<F>): Rows<Row<F>> {
    return getMap(type) ?? new Map();
}

/** Returns the rows of a table by another field than their key. */
export function index<F extends Fields, K extends keyof Row<F>>(type: RecordClass<F>, field: K, key: string) {
    const built = tempDataLibs.get(key) ?? tempDataLibs.loadUnique(table(type), field, key);
    return built as Map<Row<F>[K], Row<F>> | undefined;
}

const guideBehaviors = () => index(guide_unlock_behavior, 'behavior', '_guideUnlockCfg_behavior');
const restFacilities = () => index(rest_unlock, 'facility', '_restUnlockCfg_facility');
const characterBases = () => index(npc_preformed_basis, 'npcType', '_npcPreformedBasis_npcType');
const roomsByName = () => index(RoomPlanCfg, 'uname', '_roomPlanCfg_uname');
const roomsByLock = () => index(RoomPlanCfg, 'deleteUname', '_roomPlanCfg_deleteUname');
const timelineBySecond = () => index(school_timeline_cfg, 'second', '_schoolTimelineCfg_second');

/** Builds indexes before the school's world starts, so that they don't delay a frame later. */
export function initCfg1() {
    for (const build of [guideBehaviors, restFacilities, characterBases, roomsByName, roomsByLock, timelineBySecond]) {
        build();
    }
}

/** Returns the cards of the internet café's game by type. */
export function getInternetCardCfg(): Map<number, InternetBarCfg[]> {
    const key = '_internetCardCfg';
    const built = tempDataLibs.get(key) ?? tempDataLibs.loadMultiple(table(InternetBarCfg), 'cType', key);
    return built as Map<number, InternetBarCfg[]>;
}

/** Returns the table of candidates and employees for a type of staff. */
export function getSubjectCfg(npcType: typeof NpcType.tea): Rows<subjectCfg>;
export function getSubjectCfg(npcType: typeof NpcType.fin): Rows<financeCfg>;
export function getSubjectCfg(npcType: typeof NpcType.che): Rows<cookCfg>;
export function getSubjectCfg(npcType: number): Rows<subjectCfg | financeCfg | cookCfg> | undefined;
export function getSubjectCfg(npcType: number) {
    if (npcType === NpcType.tea) return table(subjectCfg);
    if (npcType === NpcType.fin) return table(financeCfg);
    if (npcType === NpcType.che) return table(cookCfg);
    return undefined;
}

/** Returns the stars of a new employee. Teachers always start with one. */
export const firstStars = (row: subjectCfg | financeCfg | cookCfg) => ('know' in row ? 1 : row.starLevel);

/** Finds a room's plan by its lock, or with `byUname` by its name. Also accepts a part of the name, but slowly. */
export function getRoomPlanCfg(name: string, byUname = false): RoomPlanCfg | undefined {
    const found = (byUname ? roomsByName() : roomsByLock())?.get(name);
    if (found) return found;
    const field = byUname ? 'uname' : 'deleteUname';
    if (ZUSYS.Log.cc.warn(MODULE)) {
        ZUSYS.Log.log(name, `getRoomPlanCfg _roomPlanCfg_${field} optimize ineffective`);
    }
    return [...table(RoomPlanCfg).values()].find((row) => row[field].includes(name));
}

/** Look-ups in the school's tables. */
export const LogicExt = {
    getInternetCardCfg,
    getInternetCfg: () => table(InternetBarCfg),
    getTeacherLevelCfg: () => table(teacherLevelCfg),
    getGuideUnlockBehaviorCfg: guideBehaviors,
    getRestUnlockCfg: restFacilities,
    getBasicsDecoration: () => table(init_decoration),
    getBehaviorByusedTime: () => table(behavior_duration),
    getMoodStateCfg: () => table(mood_state_cfg),
    getNpcPreformedBasis: (npcType: number) => characterBases()?.get(npcType),
    getSubjectCfg,
    getAllRoomPlanCfg: () => table(RoomPlanCfg),
    getRoomPlanCfg,
    getSkillCfg: () => table(skillCfg),
    getTimeTable: () => table(school_timetable_cfg),
    getTimeLineBySec: (second: number) => timelineBySecond()?.get(second),
    getBookCfg: () => table(library_booksCfg),
};

export const {
    getInternetCfg,
    getTeacherLevelCfg,
    getGuideUnlockBehaviorCfg,
    getRestUnlockCfg,
    getBasicsDecoration: initDecoration,
    getBehaviorByusedTime: initUsedTime,
    getMoodStateCfg: initMoodStateCfg,
    getNpcPreformedBasis: getNpcPreformedBasisCfg,
    getAllRoomPlanCfg,
    getSkillCfg,
    getTimeTable,
    getTimeLineBySec,
    getBookCfg: initLibraryBooks,
} = LogicExt;
