import { CampC, HpC, TargetC } from 'app_b/fight/component/fight_c';
import { SkillLibC } from 'app_b/fight/component/skill';
import { SkillAttrKey } from 'app_b/fight/component/skill_con';
import { type Condition, Ext, ExtSkill, ruleOf } from 'app_b/fight/single/base_s';
import { Calc } from 'zu_common/util/calc';
import { Entity, type World } from 'zu_utils/util/ecs';
import { logInfo } from './fight_log';
import { select } from './skill_util';

/** Installs the rules for skills: chance, targets, number of casts and cooldown. */
export function installSkillRules(world: World) {
    const rules = world.single(ExtSkill);
    const ext = world.single(Ext);
    const calc = world.single(Calc);
    const entities = world.fetchData(Entity);
    const camps = world.fetchData(Entity, CampC);
    const hps = world.fetchData(Entity, HpC);
    const attacked = world.fetchData(Entity, TargetC);
    const libraries = world.fetchData(Entity, SkillLibC);

    /** Returns the living enemies that a fighter is attacking. Unlike `findEnemyId`, never chooses a new one. */
    const findAttacked = (fighter: number) => {
        const { arr = [], monomer = 0 } = attacked.get(fighter) ?? {};
        return (arr.length > 0 ? arr : [monomer]).filter(ext.isAlive);
    };

    rules.skillReleaseCalc = (skill) => {
        const rate = Number(skill.get(SkillAttrKey.releaseRate));
        return !rate || calc.rand.nextInt(1, 100) < rate;
    };

    rules.skillSelect = (skill, caster, command) => {
        const type = skill.get(SkillAttrKey.targetType);
        if (!type) return findAttacked(caster);
        const targets: number[] = [];
        const count = skill.get(SkillAttrKey.targetTypeArgs) || command.target2;
        select(caster, type, count, calc, ext, entities, camps, hps, targets);
        logInfo('技能', skill.id, '自带目标类型', type, ',结果', targets);
        return targets;
    };

    rules.targetCacl = (skill, targets) => {
        const condition = ruleOf<Condition>(ext, skill.get(SkillAttrKey.takeCondition_1));
        const value = skill.get(SkillAttrKey.takeCondition_value_1);
        return condition ? targets.filter((target) => condition(target, value)) : targets;
    };

    rules.skillCost = (skill, caster) => {
        if (skill.castConditionMax === 0) {
            libraries.get(caster)?.remove(skill.id);
            return false;
        }
        if (skill.castConditionMax > 0) skill.castConditionMax--;
        if (ext.isCooldown(caster, skill.nextTime)) return false;
        const cooldown = skill.get(SkillAttrKey.cooldown);
        if (cooldown) skill.nextTime = ext.getNextTime(caster, cooldown);
        return true;
    };

    rules.skillHitCalc = () => true;
}
