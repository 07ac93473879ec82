import { Bool, json, record, Str, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

/**
 * Requests of students for something that is still locked. `style` defines what it is. `k` 1: the facility whose name
 * the student's free data stores under `v`; 2: the room with the lock `v`; 3: the facility `v` of the student's
 * classroom, or the first missing one if `v` is empty.
 */
export const guide_unlock_behavior = record('app_b/cfg/guide_unlock/guide_unlock.guide_unlock_behavior', notes, {
    id: U32,
    behavior: Str,
    next: Str,
    enable: Bool,
    priority: U32,
    style: json<{ k: 1 | 2 | 3; v: string }>(),
    images: Str,
    special: Bool,
    desc: json<string[]>(),
});
export type guide_unlock_behavior = InstanceType<typeof guide_unlock_behavior>;

/** Order in which the students of a classroom ask for facilities. Only row 1 is used. */
export const guide_unlock_priority = record('app_b/cfg/guide_unlock/guide_unlock.guide_unlock_priority', notes, {
    id: U32,
    scene: Str,
    priority: json<string[]>(),
});
export type guide_unlock_priority = InstanceType<typeof guide_unlock_priority>;

export const rest_unlock = record('app_b/cfg/guide_unlock/guide_unlock.rest_unlock', notes, {
    id: U32,
    facility: Str,
    images: Str,
    desc: json<string[]>(),
});
export type rest_unlock = InstanceType<typeof rest_unlock>;
