import { SkillCastState, SkillTargetType } from 'app_b/fight/component/skill_con';
import { conditions, effects } from 'app_b/fight/util/ext_formula_utils';
import { BuffModel } from 'app_b/fight/xls/buff/buff.struct';
import { fight_test } from 'app_b/fight/xls/fight_base/fight_base.struct';
import { SkillModel } from 'app_b/fight/xls/skill/skill.struct';
import type { Check } from './school';

/** Checks the ids and names in the battle tables. A battle doesn't fail on unknown ones, but skips them. */
export const fightersKnowTheirSkills: Check = function* (school) {
    const skills = school.rowsOf(SkillModel);
    const buffs = school.rowsOf(BuffModel);
    const skillIds = new Set(skills.map(({ id }) => id));
    const buffIds = new Set(buffs.map(({ id }) => id));
    for (const fighter of school.rowsOf(fight_test)) {
        for (const id of fighter.skills)
            if (!skillIds.has(id)) yield `fight_test ${fighter.id}: there is no skill ${id}`;
    }
    for (const skill of skills) {
        const where = `SkillModel ${skill.id} (${skill.name})`;
        const lists = [skill.castBuffID, skill.beCastBuffID, skill.hitBuffID, skill.beHitBuffID];
        for (const id of lists.flat()) if (!buffIds.has(id)) yield `${where}: there is no buff ${id}`;
        const { targetType, takeCondition_1: condition } = skill;
        if (targetType && !(targetType in SkillTargetType)) yield `${where}: there is no target type "${targetType}"`;
        if (condition && !conditions[condition]) yield `${where}: there is no condition "${condition}"`;
    }
    for (const buff of buffs) {
        const where = `BuffModel ${buff.id} (${buff.name})`;
        const { fireType } = buff;
        if (fireType && fireType !== 'round' && !(fireType in SkillCastState)) {
            yield `${where}: nothing fires at "${fireType}"`;
        }
        for (const name of [buff.upEffectFunc, buff.fireEffectFunc, buff.downEffectFunc]) {
            if (name && !effects[name]) yield `${where}: there is no effect "${name}"`;
        }
    }
};
