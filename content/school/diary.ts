import { NpcType } from 'app_b/constant/npc_con';
import { LineUpC } from 'app_b/ecs/component/lineup_fun_c';
import { NpcBehaviorEndCmdC, NpcTotalMoodC } from 'app_b/ecs/component/npc_cmd_c';
import { BehaviorState, NpcFreeDataC, NpcTypeC } from 'app_b/ecs/component/npc_fun_c';
import { GlobalSchoolState } from 'app_b/ecs/component/school_fun_c';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { followsTheDay } from 'app_b/scene/behavior_node/nodeTree_tool';
import { TimelineC } from 'app_b/scene/component/timeline_c';
import { BehaviorC } from 'zu_common/scene/component/behavior';
import { PositionC, SpeedC } from 'zu_common/scene/component/common';
import { GridC, PreferbEntytyIndex } from 'zu_common/scene/component/scene_c';
import { Entity, type World } from 'zu_utils/util/ecs';
import { findStranded } from './audit';
import type { School } from './open';

const FRAMES_A_SECOND = 62.5;
/** Second of the day at which the day is summed up: it is night, and no more money comes in. */
const EVENING = 705;

/** Game seconds in the same behaviour state and place after which a character counts as stuck. */
const MAX_SECONDS_IN_PLACE = 90;
/**
 * Game seconds in the same place after which a student without a behaviour state counts as stuck. It is a short time,
 * because students always have something to do during the school day.
 */
const MAX_IDLE_SECONDS = 30;
const AT_HOME = ['leave_school', 'night'];

/** Summary of one school day. */
export interface Day {
    term: number;
    day: number;
    /** Number of students in the evening. */
    students: number;
    enrolled: number;
    refused: number;
    staff: number;
    /** Number of completed actions by name, such as "class_sit" or "eat_used". */
    done: Record<string, number>;
    failed: Record<string, number>;
    /** Greatest length of a queue, by the state in which characters join it. */
    queues: Record<string, number>;
    /** Mood in the evening; `lowestMood` is the lowest of the day. */
    mood: number;
    lowestMood: number;
    earned: number;
    spent: number;
    /** Messages about states that should never occur, such as a character in a wall. */
    problems: string[];
}

interface Habit {
    activity: string;
    since: number;
}

/** Runs a school, and sums up each day. */
export class Diary {
    private readonly world: World;
    private readonly habits = new Map<number, Habit>();
    private today: Day = emptyDay();
    private second = 0;

    /** `eachSecond` is called after every game second. */
    constructor(
        private readonly school: School,
        private readonly eachSecond?: () => void,
    ) {
        this.world = school.world;
        const ends = this.world.fetchSingle(NpcBehaviorEndCmdC);
        ends?.addModifyListener(() => {
            const { state = '', success } = ends.data.get() ?? {};
            const list = success ? this.today.done : this.today.failed;
            list[state] = (list[state] ?? 0) + 1;
        });
    }

    /** Runs the school until the day is over. */
    live(): Day {
        const { schoolTimeInfo: time } = this.world.single(TimelineC);
        const { ter: term, day } = time;
        const { add, cost } = this.world.single(CurrencyStoreC).info;
        this.today = { ...emptyDay(), term, day };
        while (time.day === day && time.ter === term) {
            this.school.run(FRAMES_A_SECOND);
            this.second++;
            this.checkEverybody();
            this.eachSecond?.();
            if (time.sec === EVENING) this.sumUp(add, cost);
        }
        return this.today;
    }

    private sumUp(add: number, cost: number) {
        const { today } = this;
        const money = this.world.single(CurrencyStoreC).info;
        const students = this.entitiesOf(NpcType.stu);
        Object.assign(today, {
            students: students.length,
            enrolled: today.done.enrolment ?? 0,
            refused: (today.done.paycost_used ?? 0) - (today.done.enrolment ?? 0),
            staff: [NpcType.tea, NpcType.che, NpcType.fin].flatMap((type) => this.entitiesOf(type)).length,
            mood: this.world.single(NpcTotalMoodC).info,
            earned: money.add - add,
            spent: money.cost - cost,
        });
    }

    entitiesOf(type: number): number[] {
        return [...this.world.fetchData(Entity, NpcTypeC).iter()]
            .filter(([, { ftype }]) => ftype === type)
            .map(([eid]) => eid);
    }

    private checkEverybody() {
        const mood = this.world.single(NpcTotalMoodC).info;
        this.today.lowestMood = Math.min(this.today.lowestMood, mood);
        for (const queue of this.world.fetchData(Entity, LineUpC).iter().values()) {
            const name = queue.listenState ?? '';
            if (queue.users.length > (this.today.queues[name] ?? 0)) this.today.queues[name] = queue.users.length;
        }
        const { sec } = this.world.single(TimelineC).schoolTimeInfo;
        this.today.problems.push(...findStranded(this.world).map((who) => `second ${sec}, ${who}`));
        for (const [eid] of this.world.fetchData(Entity, NpcTypeC).iter()) {
            const problem = this.findProblem(eid);
            if (!problem) continue;
            const name = this.world.single(PreferbEntytyIndex).getUnameByEntry(eid);
            this.today.problems.push(`second ${sec}, ${name}: ${problem}`);
        }
    }

    private findProblem(eid: number): string | undefined {
        const { world } = this;
        const tree = world.fetchData(Entity, BehaviorC).get(eid)?.tree;
        const [x, , z] = world.fetchData(Entity, PositionC).get(eid)?.value ?? [];
        const grid = world.fetchData(Entity, GridC).get(eid)?.grid;
        const place = grid?.rayCasterTerrainIDWithWorldPos(x, 0, z) ?? -1;
        const state = world.fetchData(Entity, BehaviorState).get(eid)?.get() ?? null;
        const habit = this.habits.get(eid);
        const activity = `${state} at ${x}, ${z}`;
        if (habit?.activity !== activity) this.habits.set(eid, { activity, since: this.second });
        if (!tree?.root) return `its behaviour tree has stopped in state ${state}`;
        if (!grid?.getCellByTerrainID(place)) return `stands in a wall at ${x}, ${z}`;
        const limit = state ? MAX_SECONDS_IN_PLACE : this.isExpected(eid) ? MAX_IDLE_SECONDS : Number.POSITIVE_INFINITY;
        if (habit?.activity === activity && this.second === habit.since + limit) return `is stuck: ${activity}`;
        return undefined;
    }

    private isExpected(eid: number) {
        const { world } = this;
        const data = world.fetchData(Entity, NpcFreeDataC).get(eid);
        const isStudent = world.fetchData(Entity, NpcTypeC).get(eid)?.ftype === NpcType.stu;
        return (
            isStudent && !!data && followsTheDay(data) && !AT_HOME.includes(world.single(GlobalSchoolState).get() ?? '')
        );
    }

    /** Finds enrolled students who have a desk but aren't sitting in class, except for truants. */
    findAbsent(): string[] {
        const { world } = this;
        return this.entitiesOf(NpcType.stu).flatMap((eid) => {
            const data = world.fetchData(Entity, NpcFreeDataC).get(eid);
            if (data?.getFreeData('enrolment') !== '1') return [];
            if (data.getSpecialState('notDesk') || data.getSpecialState('isTruancy')) return [];
            const state = world.fetchData(Entity, BehaviorState).get(eid)?.get();
            const sits = state === 'go_statrClass' && !world.fetchData(Entity, SpeedC).get(eid)?.moving;
            return sits ? [] : [`${world.single(PreferbEntytyIndex).getUnameByEntry(eid)} ${state}`];
        });
    }
}

const emptyDay = (): Day => ({
    term: 0,
    day: 0,
    students: 0,
    enrolled: 0,
    refused: 0,
    staff: 0,
    done: {},
    failed: {},
    queues: {},
    mood: 0,
    lowestMood: 100,
    earned: 0,
    spent: 0,
    problems: [],
});
