import { F32, json, record, Str, U32 } from 'zu_utils/serialization/record';

/** Duration of an activity such as `class_sit`, in game seconds, with its effects and its animation. */
export const behavior_duration = record(
    'app_b/cfg/behavior_duration/behavior_duration.behavior_duration',
    { db: 'memory', primary: 'id' },
    { id: U32, cfgState: Str, duration: F32, des: Str, effectName: json<string[]>(), animaName: Str },
);
export type behavior_duration = InstanceType<typeof behavior_duration>;
