/*
 * Declares a record of the shared `skillFields`, registered under a different path than its
 * namesake in `skill`.
 */
import { skillFields } from 'zu_common/fight/xls/fields';
import { record } from 'zu_utils/serialization/record';

export const SkillModel = record(
    'zu_common/fight/xls/round_skill/skillModel.SkillModel',
    { db: 'memory', primary: 'id' },
    skillFields,
);
export type SkillModel = InstanceType<typeof SkillModel>;
