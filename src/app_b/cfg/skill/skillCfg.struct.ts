import { F32, json, record, Str, U32 } from 'zu_utils/serialization/record';

/** `subType` lists the subjects in whose lessons the skill works, `parameter` is its chance from 0 to 1. */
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
