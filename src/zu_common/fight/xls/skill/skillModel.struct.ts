/*
 * Declares a skill record that lists its own fields. Unlike the shared `skillFields`, it has
 * `hitRate1` and no `targetType`, so changes to the shared fields don't reach it.
 */
import { Bool, I32, json, record, Str, U32 } from 'zu_utils/serialization/record';

export const SkillModel = record(
    'zu_common/fight/xls/skill/skillModel.SkillModel',
    { db: 'memory', primary: 'id' },
    {
        id: I32,
        name: Str,
        castPreDelay: U32,
        castAfterDelay: U32,
        targetReSelect: Bool,
        hitRate1: json<unknown>(),
        castBuffID: json<number[]>(),
        hitBuffID: json<number[]>(),
        beHitBuffID: json<number[]>(),
        skillWay: Str,
        skillType: Str,
        skillGroup: I32,
    },
);
export type SkillModel = InstanceType<typeof SkillModel>;
