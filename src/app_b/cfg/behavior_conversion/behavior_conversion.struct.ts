import { record, Str, U32 } from 'zu_utils/serialization/record';

/**
 * Maps configured states to behaviour states, by character type. Rows of type 1 apply to all types in the table; "null"
 * means no state.
 */
export const behavior_conversion_cfg = record(
    'app_b/cfg/behavior_conversion/behavior_conversion.behavior_conversion_cfg',
    { db: 'memory', primary: 'id' },
    { id: U32, cfgState: Str, behaviorState: Str, npcType: U32, des: Str },
);
export type behavior_conversion_cfg = InstanceType<typeof behavior_conversion_cfg>;
