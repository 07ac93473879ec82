import { I32, json, record, Str, U32 } from 'zu_utils/serialization/record';

/**
 * `skillCastPriority` is the `ActionState` that triggers the skill. If `releaseRate` is 0, the skill never fails by
 * chance; if `castConditionMax` is 0, the number of casts isn't limited.
 */
export const SkillModel = record(
    'app_b/fight/xls/skill/skill.SkillModel',
    { db: 'memory', primary: 'id' },
    {
        id: I32,
        name: Str,
        releaseRate: I32,
        castBuffID: json<number[]>(),
        beCastBuffID: json<number[]>(),
        hitBuffID: json<number[]>(),
        beHitBuffID: json<number[]>(),
        skillWay: Str,
        skillType: Str,
        skillGroup: I32,
        targetType: Str,
        targetTypeArgs: U32,
        skillCastPriority: U32,
        castConditionMax: U32,
        takeCondition_1: Str,
        takeCondition_value_1: U32,
    },
);
export type SkillModel = InstanceType<typeof SkillModel>;
