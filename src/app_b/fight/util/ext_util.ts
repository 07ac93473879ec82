import { Buff } from 'app_b/fight/component/buff';
import { CampC, CombatDataC, FighterDataC, HpC, IndexC, TargetC } from 'app_b/fight/component/fight_c';
import { RoundCountC, RoundOrderC } from 'app_b/fight/component/round';
import type { Skill } from 'app_b/fight/component/skill';
import type { SkillCastState } from 'app_b/fight/component/skill_con';
import { Ext } from 'app_b/fight/single/base_s';
import { BuffLib } from 'app_b/fight/single/global';
import { getHurt } from 'app_b/fight/xls/fight_base/fight_base.struct';
import { FrameTime } from 'zu_common/scene/single/global';
import { Calc } from 'zu_common/util/calc';
import { Entity, type World } from 'zu_utils/util/ecs';
import { logInfo, logProblem } from './fight_log';

/** Columns of a skill row that list buffs, by step of the cast. */
const BUFF_LISTS = {
    cast: 'castBuffID',
    beCast: 'beCastBuffID',
    hit: 'hitBuffID',
    beHit: 'beHitBuffID',
} as const;

const listOf = (step: SkillCastState) => (BUFF_LISTS as Partial<Record<SkillCastState, keyof Skill['model']>>)[step];

/** Installs the rules for rounds, life, camps, targets, cooldowns, buffs and damage. */
export function installRules(world: World) {
    const ext = world.single(Ext);
    const frame = world.single(FrameTime);
    const calc = world.single(Calc);
    const library = world.single(BuffLib);
    const entities = world.fetchData(Entity);
    const hps = world.fetchData(Entity, HpC);
    const camps = world.fetchData(Entity, CampC);
    const indexes = world.fetchData(Entity, IndexC);
    const targets = world.fetchData(Entity, TargetC);
    const fighters = world.fetchData(Entity, FighterDataC);
    const combat = world.fetchData(Entity, CombatDataC);
    const rounds = world.fetchData(Entity, RoundCountC);
    const orders = world.fetchData(Entity, RoundOrderC);

    const roundOf = (entity: number) => rounds.get(entity)?.value ?? 0;
    const indexOf = (entity: number) => indexes.get(entity)?.value ?? 0;

    ext.isRound = true;
    ext.isCooldown = (_entity, until) => frame.count < until;
    ext.getNextTime = (_entity, ms) => Math.trunc(frame.count + ms / frame.frameInterval);
    ext.isRoundCooldown = (entity, round) => roundOf(entity) < round;
    ext.getRoundNextTime = (entity, count) => roundOf(entity) + count;
    ext.getRoundOrder = (entity) => orders.get(entity)?.value ?? 0;
    ext.isAlive = (entity) => (hps.get(entity)?.value ?? 0) > 0;
    ext.isCamp = (entity, camp) => camps.get(entity)?.value === camp;

    ext.findEnemyId = (entity) => {
        const target = targets.get(entity);
        if (!target) return [];
        if (target.arr.length > 0) return target.arr;
        if (!target.monomer || !ext.isAlive(target.monomer)) {
            target.monomer = chooseEnemy(entity);
            const name = target.monomer && fighters.get(target.monomer)?.name;
            if (name) logInfo(fighters.get(entity)?.name, '目标是', name);
        }
        return target.monomer ? [target.monomer] : [];
    };

    /** Returns the enemy at the same position. If there is none, returns the next one before or after it, at random. */
    function chooseEnemy(entity: number): number | undefined {
        const camp = camps.get(entity)?.value ?? 0;
        const enemies = [...entities.iter()].filter((id) => id !== entity && ext.isAlive(id) && !ext.isCamp(id, camp));
        const index = indexOf(entity);
        const opposite = enemies.filter((id) => indexOf(id) === index).at(-1);
        if (opposite) return opposite;
        enemies.sort((a, b) => indexOf(a) - indexOf(b));
        const lower = enemies.filter((id) => indexOf(id) < index).at(-1);
        const upper = enemies.find((id) => indexOf(id) > index);
        return lower && upper ? (calc.rand.nextF64() > 0.5 ? lower : upper) : (lower ?? upper);
    }

    ext.getDamageValue = (attacker, target) => {
        const [dealt, received] = [combat.get(attacker), combat.get(target)];
        // The attack of a weakened fighter can be negative, but it must not heal.
        return dealt && received ? Math.max(getHurt(dealt.attack, received.injuryReduction), 0) : 0;
    };

    ext.getBuffs = (skill, caster, _target, step) => {
        const list = listOf(step);
        const ids = list && (skill.get(list) as number[] | undefined);
        return ids?.flatMap((id) => {
            const row = library.map.get(id);
            if (row) return [new Buff(row, caster, skill)];
            logProblem('warn', `skill ${skill.id}: there is no buff ${id}`);
            return [];
        });
    };
}
