import { Bool, json, record, Str, U32 } from 'zu_utils/serialization/record';

// `regexp` is tested against the unique names of nodes; the first row that matches decides.

const notes = { db: 'memory', primary: 'id' } as const;

/**
 * Nodes that send characters to a free facility. Characters only wait for one if `hasPoint` is true. An empty `typeId`
 * stands for the node's name up to its last "$".
 */
export const lineup_preformed_matching = record(
    'app_b/cfg/preformed_matching/preformed_matching.lineup_preformed_matching',
    notes,
    {
        id: U32,
        regexp: Str,
        identity: Str,
        typeId: Str,
        capacity: U32,
        listenType: Str,
        hasPoint: Bool,
        uname: Str,
    },
);
export type lineup_preformed_matching = InstanceType<typeof lineup_preformed_matching>;

/** Nodes that characters use. A use takes as long as the activity `usedName`. */
export const byused_preformed_matching = record(
    'app_b/cfg/preformed_matching/preformed_matching.byused_preformed_matching',
    notes,
    { id: U32, regexp: Str, identity: Str, typeId: Str, usedName: Str },
);
export type byused_preformed_matching = InstanceType<typeof byused_preformed_matching>;

/** Where a character looks while it uses the node. */
export const byused_direction_matching = record(
    'app_b/cfg/preformed_matching/preformed_matching.byused_direction_matching',
    notes,
    { id: U32, regexp: Str, direction: json<[x: number, y: number, z: number]>(), target: Str },
);
export type byused_direction_matching = InstanceType<typeof byused_direction_matching>;
