import { json, record, Str, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

/** What the characters do in a school state: each gets a random `v` of the entries whose `k` is its type. */
export const school_state_conversion_cfg = record(
    'app_b/cfg/school_state_conversion/schoolState_conversion.school_state_conversion_cfg',
    notes,
    { id: U32, schoolState: Str, npcState: json<{ k: number; v: string }[]>() },
);
export type school_state_conversion_cfg = InstanceType<typeof school_state_conversion_cfg>;

export const school_schedule_cfg = record(
    'app_b/cfg/school_state_conversion/schoolState_conversion.school_schedule_cfg',
    notes,
    {
        id: U32,
        title: Str,
        schoolState: Str,
        imgname: Str,
        content: Str,
        time: Str,
        timeRange: json<[start: number, end: number]>(),
        timeStateShow: Str,
        taskAdvanceTime: U32,
        taskDelayTime: U32,
    },
);
export type school_schedule_cfg = InstanceType<typeof school_schedule_cfg>;

export const mood_state_cfg = record('app_b/cfg/school_state_conversion/schoolState_conversion.mood_state_cfg', notes, {
    id: U32,
    effectiveStatus: Str,
    time: U32,
});
export type mood_state_cfg = InstanceType<typeof mood_state_cfg>;
