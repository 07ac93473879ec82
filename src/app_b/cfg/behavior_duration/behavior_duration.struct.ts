import { F32, json, record, Str, U32 } from 'zu_utils/serialization/record';

/** How long a behaviour state lasts, in game seconds, and what is shown meanwhile. */
export const behavior_duration = record(
    'app_b/cfg/behavior_duration/behavior_duration.behavior_duration',
    { db: 'memory', primary: 'id' },
    { id: U32, cfgState: Str, duration: F32, des: Str, effectName: json<string[]>(), animaName: Str },
);
export type behavior_duration = InstanceType<typeof behavior_duration>;
