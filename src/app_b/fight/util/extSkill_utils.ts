import { CampC, HpC } from 'app_b/fight/component/fight_c';
import { SkillLibC } from 'app_b/fight/component/skill';
import { type Condition, Ext, ExtSkill, ruleOf } from 'app_b/fight/single/base_s';
import { Calc } from 'zu_common/util/calc';
import { Entity, type World } from 'zu_utils/util/ecs';
import { tell } from './fight_log';
import { select } from './skill_util';

/** Whether a skill goes off, at whom, and what it costs. */
export function installSkillRules(world: World) {
    const rules = world.fetchData(ExtSkill).data;
    const ext = world.fetchData(Ext).data;
    const calc = world.fetchData(Calc).data;
    const entities = world.fetchData(Entity);
    const camps = world.fetchData(Entity, CampC);
    const hps = world.fetchData(Entity, HpC);
    const libraries = world.fetchData(Entity, SkillLibC);

    rules.skillReleaseCalc = (skill) => {
        const rate = Number(skill.get('releaseRate'));
        return !rate || calc.rand.nextInt(1, 100) < rate;
    };

    rules.skillSelect = (skill, caster, command) => {
        const type = skill.get('targetType');
        if (!type) return ext.findEnemyId(caster).filter(ext.isAlive);
        const targets: number[] = [];
        const count = skill.get('targetTypeArgs') || command.target2;
        select(caster, type, count, calc, ext, entities, camps, hps, targets);
        tell('技能', skill.id, '自带目标类型', type, ',结果', targets);
        return targets;
    };

    rules.targetCacl = (skill, targets) => {
        const condition = ruleOf<Condition>(ext, skill.get('takeCondition_1'));
        const value = skill.get('takeCondition_value_1');
        return condition ? targets.filter((target) => condition(target, value)) : targets;
    };

    rules.skillCost = (skill, caster) => {
        if (skill.castConditionMax === 0) {
            libraries.get(caster)?.remove(skill.id);
            return false;
        }
        if (skill.castConditionMax > 0) skill.castConditionMax--;
        if (ext.isCooldown(caster, skill.nextTime)) return false;
        const cooldown = skill.get('cooldown');
        if (cooldown) skill.nextTime = ext.getNextTime(caster, cooldown);
        return true;
    };

    rules.skillHitCalc = () => true;
}
