import { record, Str, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

export const subjects_cfg = record('app_b/cfg/school_timeline/school_timeline.subjects_cfg', notes, {
    id: U32,
    subject: Str,
    name: Str,
});
export type subjects_cfg = InstanceType<typeof subjects_cfg>;

/**
 * Subjects of a lesson, one column for each of the four days of a term. A row is valid up to `time`, in game seconds of
 * the day.
 */
export const school_timetable_cfg = record('app_b/cfg/school_timeline/school_timeline.school_timetable_cfg', notes, {
    id: U32,
    time: U32,
    first: Str,
    second: Str,
    third: Str,
    last: Str,
});
export type school_timetable_cfg = InstanceType<typeof school_timetable_cfg>;

/** The school state `behaviorDaily` begins at `second` of the day. */
export const school_timeline_cfg = record('app_b/cfg/school_timeline/school_timeline.school_timeline_cfg', notes, {
    id: U32,
    second: U32,
    gameTime: Str,
    behaviorDaily: Str,
    stateName1: Str,
});
export type school_timeline_cfg = InstanceType<typeof school_timeline_cfg>;

/** Seconds of the day, shortly after each lesson, at which its effect on the students' moods is applied. */
export const getMoodShowTime = [272, 347, 467];
