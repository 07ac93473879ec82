import { isDeepStrictEqual } from 'node:util';
import { NpcType } from 'app_b/constant/npc_con';
import { ClassroomBindStoreC, type ClassroomPosts, SchoolSkillC } from 'app_b/ecs/component/class_store_c';
import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { BehaviorState, NpcFreeDataC, NpcIdxC } from 'app_b/ecs/component/npc_fun_c';
import { NpcStoreC, NpcStoreFreeDataC } from 'app_b/ecs/component/npc_store_c';
import { BehaviorUseTime } from 'app_b/ecs/component/school_fun_c';
import { DecorationStoreC } from 'app_b/ecs/component/school_store_c';
import { getSkillCfg, getSubjectCfg } from 'app_b/ecs/utils/cfg_tool';
import { EconomyC, EmotionControlC } from 'app_b/scene/component/school_c';
import { initSchoolMoodAccumulation } from 'app_b/utils/npc_fun_tool';
import { initSchoolEconomyInfo } from 'app_b/widget/economy/economy_tool';
import { PreferbEntytyIndex, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import { Entity, type World } from 'zu_utils/util/ecs';

/** States of a student who is enrolling or has been refused. */
const COUNTER_STATES = ['go_enrolment', 'go_lineup', 'go_using', 'go_enrolmentEnd'];
/** All states of a student who hasn't enrolled, including the way home when the school closes. */
const NOT_ENROLLED: (string | null)[] = [...COUNTER_STATES, 'go_schoolgate', 'go_leaveEndCheck'];

const noPosts = (): ClassroomPosts => ({ Chinese: null, Math: null, Master: null });

/**
 * Compares data that a school updates step by step with the same data calculated from scratch. Returns a message for
 * each difference or other fault, including those that `findStranded` finds.
 */
export function audit(world: World): string[] {
    const faults: string[] = [];
    const compare = (what: string, actual: unknown, expected: unknown) => {
        if (!isDeepStrictEqual(actual, expected))
            faults.push(`${what}: ${toText(actual)} instead of ${toText(expected)}`);
    };
    const decoration = world.single(DecorationStoreC);
    const roster = world.single(NpcStoreC);

    const [economy, moods] = [new EconomyC(), new EmotionControlC()];
    initSchoolEconomyInfo(economy, decoration, roster);
    initSchoolMoodAccumulation(moods);
    compare('incomes and wages', world.single(EconomyC).data, economy.data);
    compare('incomes by room', world.single(EconomyC).incomeMap, economy.incomeMap);
    compare('moods', world.single(EmotionControlC).map, moods.map);
    compare('durations of use', world.single(BehaviorUseTime).usedTime, new BehaviorUseTime().usedTime);

    const posts = new Map([...world.single(ClassroomBindStoreC).dirty.keys()].map((room) => [room, noPosts()]));
    const masterSkills = new Map<string, string[]>();
    const otherSkills = new Map<number, string[]>();
    const indexes = new Map([...roster.npcNum.keys()].map((type) => [type, [] as number[]]));
    const rows = new Set<number>();
    for (const [uname, type] of roster.getNpcMap()) {
        const eid = world.single(PreferbEntytyIndex).getEntryByUname(uname) ?? 0;
        const data = world.fetchData(Entity, NpcFreeDataC).get(eid);
        const idx = world.fetchData(Entity, NpcIdxC).get(eid)?.idx ?? 0;
        if (!data) faults.push(`${uname} is on the roster but not in the school`);
        indexes.get(type)?.push(idx);
        compare(`data of ${uname}`, world.single(NpcStoreFreeDataC).get(uname), data?.getAllFreeData());
        const row = getSubjectCfg(type)?.get(Number(data?.getFreeData('cfgId')));
        if (!row || !data) continue;
        if (rows.has(row.id)) faults.push(`${row.name} is employed twice`);
        rows.add(row.id);
        const events = row.skill.map((id) => getSkillCfg().get(id)?.eventName ?? '');
        if (type !== NpcType.tea) {
            if (row.skill.length > 0) otherSkills.set(row.skill[0], events);
            continue;
        }
        const [room, subject] = [data.getFreeData('classRoom') ?? '', data.getFreeData('subject')];
        const held = posts.get(room);
        if (held && subject) held[subject as keyof ClassroomPosts] = idx;
        if (!data.getFreeData('master')) continue;
        if (held) held.Master = idx;
        masterSkills.set(room, events);
    }
    const sorted = (numbers: Map<number, number[]>) =>
        new Map([...numbers].map(([type, list]) => [type, [...list].sort((a, b) => a - b)]));
    const inForce = [...world.single(SchoolSkillC).otherSkillMap].filter(([, names]) => names.length > 0);
    compare('posts', world.single(ClassroomBindStoreC).dirty, posts);
    compare('skills of masters', world.single(SchoolSkillC).getSkill(), masterSkills);
    compare('skills of cooks and clerks', new Map(inForce), otherSkills);
    compare('indexes', withoutVisitors(roster.npcNum), withoutVisitors(sorted(indexes)));
    return [...faults, ...findStranded(world)];
}

/**
 * Finds characters whose state contradicts other data, such as one who waits in line but is in no queue. Returns a
 * message for each contradiction.
 */
export function findStranded(world: World): string[] {
    const queues = [...world.fetchData(Entity, LineUpC).iter().values()];
    const standing = world.single(SceneNodeTree).get();
    const reasons: Record<string, (eid: number, state: string | null, data: NpcFreeDataC) => boolean> = {
        'waits in line but is in no queue': (eid, state) =>
            state === 'go_lineup' && !queues.some(({ users }) => users.includes(eid)),
        'waits for a desk that is already there': (_eid, _state, data) =>
            !!data.getSpecialState('notDesk') && standing.has(data.getFreeData('classDesk') ?? ''),
        'walks around the school but has never enrolled': (_eid, state, data) =>
            data.getFreeData('enrolment') === '0' && !NOT_ENROLLED.includes(state),
        'is marked as asking for something but no longer asks': (_eid, state, data) =>
            !!data.getSpecialState('onGuide') && state !== 'go_guide_unlock',
    };
    return [...world.fetchData(Entity, NpcFreeDataC).iter()].flatMap(([eid, data]) => {
        const state = world.fetchData(Entity, BehaviorState).get(eid)?.get() ?? null;
        const name = world.single(PreferbEntytyIndex).getUnameByEntry(eid);
        return Object.entries(reasons).flatMap(([reason, applies]) =>
            applies(eid, state, data) ? [`${name} ${reason}`] : [],
        );
    });
}

const withoutVisitors = (numbers: Map<number, number[]>) =>
    new Map([...numbers].filter(([type]) => type !== NpcType.par && type !== NpcType.rew));

const toText = (value: unknown) =>
    JSON.stringify(value, (_key, part) => (part instanceof Map ? Object.fromEntries(part) : part));
