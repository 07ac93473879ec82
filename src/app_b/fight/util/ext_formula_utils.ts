import { floatOperation } from 'app_a/util/tool';
import type { Buff } from 'app_b/fight/component/buff';
import { BeDamageC, DamageC } from 'app_b/fight/component/damage';
import { CampC, CombatDataC, FighterDataC, HpC, TargetC } from 'app_b/fight/component/fight_c';
import { type Condition, type Effect, Ext } from 'app_b/fight/single/base_s';
import { GlobalRound } from 'app_b/fight/single/round';
import { type Component, Entity, type Multi, type World } from 'zu_utils/util/ecs';
import { linesOf, logProblem } from './fight_log';

const battleOf = (world: World) => ({
    ext: world.single(Ext),
    round: world.single(GlobalRound),
    dealt: world.fetchData(Entity, DamageC),
    received: world.fetchData(Entity, BeDamageC),
    combat: world.fetchData(Entity, CombatDataC),
    fighters: world.fetchData(Entity, FighterDataC),
    targets: world.fetchData(Entity, TargetC),
    camps: world.fetchData(Entity, CampC),
    hps: world.fetchData(Entity, HpC),
});
type Battle = ReturnType<typeof battleOf>;
type Rule<F extends (...args: never[]) => unknown> = (battle: Battle, ...args: Parameters<F>) => ReturnType<F>;

function need<T extends Component>(store: Multi<T>, entity: number): T | undefined {
    const component = store.get(entity);
    if (!component) logProblem('error', `Component ${store.cTy.name} not find`);
    return component;
}

/** Returns an effect that changes the damage of an attack, in the components of both fighters. */
const correctBlow =
    (own: 'dealt' | 'received', others: 'dealt' | 'received'): Rule<Effect> =>
    (battle, _buff, holder, _type, factor) => {
        const blow = need<DamageC | BeDamageC>(battle[own], holder);
        if (!blow) return;
        blow.correct(factor);
        const other = battle[others].get(blow.action?.target ?? 0);
        if (other) other.value = blow.value;
    };

/** Effects that buff rows can refer to. */
export const effects: Record<string, Rule<Effect>> = {
    basic_attribute_gain: ({ combat }, _buff, holder, attribute, amount) =>
        need(combat, holder)?.gain(attribute, amount),
    finally_damage: correctBlow('dealt', 'received'),
    temporary_damage: correctBlow('dealt', 'received'),
    finally_bedamage: correctBlow('received', 'dealt'),
    kill: ({ hps }, _buff, holder) => need(hps, holder)?.kill(),
    hurt,
    attack_all({ ext, camps, targets }, _buff, holder) {
        const camp = camps.get(holder)?.value ?? 0;
        const enemies = [...camps.iter().keys()].filter(
            (id) => id !== holder && ext.isAlive(id) && !ext.isCamp(id, camp),
        );
        need(targets, holder)?.arr.push(...enemies);
    },
    attack_all_down({ targets }, _buff, holder) {
        const target = need(targets, holder);
        if (target) target.arr = [];
    },
    not_combat_skill: () => logProblem('warn', '不是一个正确的战斗技能'),
};

/** Damages the buff's holder. The damage depends on the fighter who cast the buff, not on the last attacker. */
function hurt({ ext, hps, fighters, round }: Battle, buff: Buff, holder: number, _type: string, factor: number) {
    const hp = need(hps, holder);
    if (!hp) return;
    const base = ext.getDamageValue(buff.fighter, holder);
    const amount = Math.max(base + Math.floor(floatOperation(base, factor, 'mul')), 0);
    hp.reduceHp(amount);
    const cast = `【${fighters.get(buff.fighter)?.name}】释放【${buff.skill.get('name')}】`;
    const result = `造成伤害【${amount}】,剩余血量【${hp.value}】`;
    linesOf(round.count).push(`${cast}对【${fighters.get(holder)?.name}】${result}`);
}

/** Conditions for the targets of skills. Skill rows refer to them by name. */
export const conditions: Record<string, Rule<Condition>> = {
    hp_less({ hps }, entity, value) {
        const hp = hps.get(entity);
        return !!hp && hp.max > 0 && floatOperation(hp.value, hp.max, 'div', 1) < value;
    },
    hp_lost({ hps }, entity, value) {
        const hp = hps.get(entity);
        if (!hp?.judgeTrigger(value)) return false;
        hp.triggerEvent();
        return true;
    },
};

/** Adds the effects and conditions to the rules, under the names that the tables use. */
export function installNamedRules(world: World) {
    const battle = battleOf(world);
    for (const [name, rule] of Object.entries({ ...effects, ...conditions })) {
        Object.assign(battle.ext, { [name]: (rule as (...args: unknown[]) => unknown).bind(null, battle) });
    }
}
