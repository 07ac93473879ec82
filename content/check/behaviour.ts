import { behavior_conversion_cfg } from 'app_b/cfg/behavior_conversion/behavior_conversion.struct';
import { npc_preformed_basis } from 'app_b/cfg/npc_preformed_cfg/npc_preformed.struct';
import { RecruitCfg } from 'app_b/cfg/recruit/recruit.struct';
import {
    school_schedule_cfg,
    school_state_conversion_cfg,
} from 'app_b/cfg/school_state_conversion/schoolState_conversion.struct';
import { school_timeline_cfg, school_timetable_cfg } from 'app_b/cfg/school_timeline/school_timeline.struct';
import { NpcType } from 'app_b/constant/npc_con';
import { statesOfRoles } from 'app_b/tempdata/bt_data';
import type { Check, School } from './school';

/** Returns the states that a role's behaviour tree handles. */
function statesOf(school: School, type: number): (string | null)[] {
    const row = school.rowsOf(npc_preformed_basis).find(({ npcType }) => npcType === type);
    return statesOfRoles[type === NpcType.stu ? 'student' : (row?.beheaviorName ?? '')] ?? [];
}

const roleName = (type: number) => Object.entries(NpcType).find(([, value]) => value === type)?.[0] ?? String(type);

export const rolesKnowTheirStates: Check = function* (school) {
    const conversions = school.rowsOf(behavior_conversion_cfg);
    const everyone = new Map(
        conversions.filter(({ npcType }) => npcType === NpcType.god).map((row) => [row.cfgState, row.behaviorState]),
    );
    if (everyone.size === 0) yield 'behavior_conversion_cfg: at least one row must hold for everybody (npcType 1)';
    for (const row of school.rowsOf(school_state_conversion_cfg)) {
        for (const { k, v } of row.npcState) {
            const where = `school_state_conversion_cfg ${row.id} (${row.schoolState}), role ${roleName(k)}`;
            const own = conversions.filter(({ npcType }) => npcType === k);
            // Visitors of type `rew` always leave by the school gate, whatever the table says.
            const state =
                k === NpcType.rew && v === 'leaveSchool'
                    ? 'go_schoolgate'
                    : (own.length && everyone.get(v)) || own.find(({ cfgState }) => cfgState === v)?.behaviorState;
            if (!state) yield `${where}: behavior_conversion_cfg has no row for "${v}"`;
            else if (state !== 'null' && !statesOf(school, k).includes(state)) {
                yield `${where}: its behaviour tree has no state "${state}"; it has ${statesOf(school, k).join(', ')}`;
            }
        }
    }
    for (const { id, npcType, initState } of school.rowsOf(RecruitCfg)) {
        const takes = statesOf(school, npcType);
        if (initState && !takes.includes(initState)) {
            yield `RecruitCfg ${id}: role ${roleName(npcType)} can't start in state "${initState}"; it has ${takes.join(', ')}`;
        }
    }
};

/** Start and end of each lesson in game seconds. Rules depend on them, for example to update moods after a lesson. */
const lessons = [
    [225, 270],
    [300, 345],
    [420, 465],
];

const dayEnd = 720;

export const dayIsComplete: Check = function* (school) {
    const timeline = school.rowsOf(school_timeline_cfg);
    const states = new Set(school.rowsOf(school_state_conversion_cfg).map(({ schoolState }) => schoolState));
    for (const row of timeline) {
        const next = timeline.find(({ second }) => second > row.second);
        if (!states.has(row.behaviorDaily)) {
            yield `school_timeline_cfg ${row.id}: school_state_conversion_cfg has no row for "${row.behaviorDaily}"`;
        }
        if (next?.behaviorDaily === row.behaviorDaily) {
            yield `school_timeline_cfg ${next.id}: "${next.behaviorDaily}" follows itself, so nothing would begin at ${next.second}`;
        }
    }
    for (const [from, to] of lessons) {
        if (!timeline.some(({ second, behaviorDaily }) => second === from && behaviorDaily === 'have_class')) {
            yield `school_timeline_cfg: a lesson must begin at ${from}`;
        }
        if (!timeline.some(({ second }) => second === to))
            yield `school_timeline_cfg: the lesson of ${from} must end at ${to}`;
    }
    const at = (second: number) => timeline.find((row) => row.second === second)?.behaviorDaily;
    if (at(375) === 'dinner_time' || !at(375))
        yield 'school_timeline_cfg: second 375 needs a state of its own, not "dinner_time"';
    if (at(645) !== 'leave_school')
        yield 'school_timeline_cfg: "leave_school" must begin at 645, when reports are ready';
    const last = Math.max(0, ...school.rowsOf(school_timetable_cfg).map(({ time }) => time));
    if (last < 419) yield `school_timetable_cfg: the last row ends at ${last}; the third lesson looks up second 419`;

    const schedule = school.rowsOf(school_schedule_cfg);
    for (const [i, { id, time }] of schedule.entries()) {
        if (id !== i + 1) yield `school_schedule_cfg ${id}: the ids must run 1, 2, 3 ...; this row is number ${i + 1}`;
        if (!time)
            yield `school_schedule_cfg ${id}: every row needs a time, or the screen shows the time of another row`;
    }
    const covers = (second: number) =>
        schedule.some(({ timeRange: [from, to] }) =>
            from < to ? from <= second && second < to : second >= from || second < to,
        );
    const open = Array.from({ length: dayEnd }, (_, second) => second).find((second) => !covers(second));
    if (open !== undefined) yield `school_schedule_cfg: no item holds at second ${open}`;
    if (schedule.length < 15) yield `school_schedule_cfg: screens need 15 items; there are ${schedule.length}`;
};
