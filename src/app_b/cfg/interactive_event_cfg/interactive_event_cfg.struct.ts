import { json, record, Str, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

/**
 * Events of students. Every `intervalTime` game seconds, an event may start, unless `max` of its type are running. The
 * chance is `eventProbability` percent, and higher if the students' mood is bad.
 */
export const interactive_event_cfg = record(
    'app_b/cfg/interactive_event_cfg/interactive_event_cfg.interactive_event_cfg',
    notes,
    {
        id: U32,
        eventType: Str,
        max: U32,
        durationTime: U32,
        intervalTime: U32,
        eventPeople: Str,
        eventProbability: U32,
        addProbability: U32,
        addperson: json<unknown>(),
    },
);
export type interactive_event_cfg = InstanceType<typeof interactive_event_cfg>;

/**
 * Effects shown when the player taps the icon over a student, by type of event or task. The table has no key, so its
 * rows are numbered from 0.
 */
export const interactive_event_after = record(
    'app_b/cfg/interactive_event_cfg/interactive_event_cfg.interactive_event_after',
    { db: 'memory' },
    { id: U32, eventType: Str, afterModel: Str },
);
export type interactive_event_after = InstanceType<typeof interactive_event_after>;

/** Percentage points that the students' average mood adds to the chance of an event. Row 1 is for the best mood. */
export const add_mood_porbability = record(
    'app_b/cfg/interactive_event_cfg/interactive_event_cfg.add_mood_porbability',
    notes,
    { id: U32, section: json<unknown>(), cou_injured_pro: U32, play_truant_pro: U32 },
);
export type add_mood_porbability = InstanceType<typeof add_mood_porbability>;

/** Whether a type of event involves one student. Fights and love involve two. */
export function isSingleEventType(type: string): boolean {
    return type === 'doze_off' || type === 'cou_injured' || type === 'play_truant';
}
