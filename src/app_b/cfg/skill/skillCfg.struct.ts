import { F32, json, record, Str, U32 } from 'zu_utils/serialization/record';

/** Skills that improve lessons do so for the subjects in `subType`. `parameter` is a skill's chance, from 0 to 1. */
export const skillCfg = record(
    'app_b/cfg/skill/skillCfg.skillCfg',
    { db: 'memory', primary: 'id' },
    {
        id: U32,
        skillType: U32,
        order: U32,
        skillName: Str,
        des: Str,
        jobType: U32,
        subType: json<string[]>(),
        value: F32,
        parameter: F32,
        eventName: Str,
        addType: U32,
    },
);
export type skillCfg = InstanceType<typeof skillCfg>;
