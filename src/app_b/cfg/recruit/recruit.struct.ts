import { json, record, Str, U32 } from 'zu_utils/serialization/record';

/**
 * A kind of staff. `beforeRoom` names the room that must be unlocked before a hire. For teachers it is a pattern, and
 * the school can have two teachers per unlocked room that matches.
 */
export const RecruitCfg = record(
    'app_b/cfg/recruit/recruit.RecruitCfg',
    { db: 'memory', primary: 'id' },
    {
        id: U32,
        name: Str,
        des: Str,
        limit: U32,
        cost: U32,
        salary: U32,
        photo: Str,
        npcType: U32,
        initState: Str,
        beforeRoom: Str,
        duty: json<string[]>(),
    },
);
export type RecruitCfg = InstanceType<typeof RecruitCfg>;
