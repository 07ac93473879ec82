import { BuffGroupC } from 'app_b/fight/component/buff';
import { BeDamageC, DamageC } from 'app_b/fight/component/damage';
import { FighterDataC, HpC } from 'app_b/fight/component/fight_c';
import { ActionState, SkillCastState } from 'app_b/fight/component/skill_con';
import { Ext, ExtAction } from 'app_b/fight/single/base_s';
import { GlobalRound } from 'app_b/fight/single/round';
import { Entity, type World } from 'zu_utils/util/ecs';
import { fireBuff } from './buff_util';
import { linesOf, logInfo } from './fight_log';

/** Installs the normal attack. */
export function installAttack(world: World) {
    const ext = world.single(Ext);
    const round = world.single(GlobalRound);
    const dealt = world.fetchData(Entity, DamageC);
    const received = world.fetchData(Entity, BeDamageC);
    const hps = world.fetchData(Entity, HpC);
    const fighters = world.fetchData(Entity, FighterDataC);
    const groups = world.fetchData(Entity, BuffGroupC);

    const fire = (holder: number, step: SkillCastState) => {
        const group = groups.get(holder);
        if (group) fireBuff(ext, holder, group, step);
    };

    world.single(ExtAction).damage = (attacker, target) => {
        const blow = dealt.get(attacker);
        const wound = received.get(target);
        const hp = hps.get(target);
        if (!blow || !wound || !hp) return;
        const enter = (own: ActionState, others: ActionState) => {
            blow.action = { action: own, target };
            wound.action = { action: others, target: attacker };
        };

        enter(ActionState.damage_before, ActionState.be_damage_before);
        blow.value = ext.getDamageValue(attacker, target);
        wound.value = blow.value;
        logInfo('初始伤害值', blow.value);
        logInfo('初始被伤害值', wound.value);
        fire(attacker, SkillCastState.calcDamage);
        logInfo('攻击者buff激发后伤害值', blow.value);
        fire(target, SkillCastState.beCalcDamage);
        logInfo('被攻击着buff激发后被伤害值', wound.value);

        hp.reduceHp(wound.value);
        blow.value = wound.value;
        enter(ActionState.damage_after, ActionState.be_damage_after);
        fire(attacker, SkillCastState.damage);
        fire(target, SkillCastState.beDamage);

        const names = `【${fighters.get(attacker)?.name}】对【${fighters.get(target)?.name}】`;
        const result = `伤害值【${blow.value}】点,剩余血量【${hp.value}】`;
        linesOf(round.count).push(`${names}进行普攻,${result}${hp.value === 0 ? ',目标死亡;' : ''}`);
        if (hp.value > 0) return;
        enter(ActionState.kill, ActionState.dead);
        fire(attacker, SkillCastState.kill);
        fire(target, SkillCastState.dead);
    };
}
