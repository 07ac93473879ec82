import type { CampC, HpC } from 'app_b/fight/component/fight_c';
import { SkillTargetType } from 'app_b/fight/component/skill_con';
import type { Ext } from 'app_b/fight/single/base_s';
import type { Calc } from 'zu_common/util/calc';
import type { Entitys, Multi } from 'zu_utils/util/ecs';

interface Choice {
    hpOf: (entity: number) => number;
    count: number;
    calc: Calc;
}

/** Returns the best entity as a list, the first of equal ones. The list is empty for an empty group. */
const best = (group: number[], isBetter: (entity: number, than: number) => boolean) =>
    group.length ? [group.reduce((found, entity) => (isBetter(entity, found) ? entity : found))] : [];

/** How a skill chooses its targets from the living members of a side. The keys are the target types for friends. */
const CHOICES: Partial<Record<number, (group: number[], choice: Choice) => number[]>> = {
    [SkillTargetType.friendAll]: (group) => group,
    [SkillTargetType.friendMinHp]: (group, { hpOf }) => best(group, (entity, than) => hpOf(entity) < hpOf(than)),
    [SkillTargetType.friendMaxHp]: (group, { hpOf }) => best(group, (entity, than) => hpOf(entity) > hpOf(than)),
    [SkillTargetType.friend1]: (group, { calc }) =>
        group.length > 1 ? [group[calc.rand.nextInt(0, group.length - 1)]] : group,
    [SkillTargetType.friendN]: (group, { count }) => group.slice(0, count),
};

/** Difference between a target type of one side and that of the next, such as `friendAll` and `ownSideAll`. */
const SIDE_STEP = 20;

/** Adds the targets of a skill to `result`. */
export function select(
    caster: number,
    targetType: string,
    count: number,
    calc: Calc,
    ext: Ext,
    entities: Entitys,
    camps: Multi<CampC>,
    hps: Multi<HpC>,
    result: number[],
) {
    const type = SkillTargetType[targetType as keyof typeof SkillTargetType];
    if (type === SkillTargetType.self) {
        result.push(caster);
        return;
    }
    const side = Math.floor((type - SkillTargetType.friendAll) / SIDE_STEP);
    const choose = CHOICES[type - side * SIDE_STEP];
    if (!choose) return;

    const camp = camps.get(caster)?.value ?? 0;
    const isOnSide = [
        (entity: number) => ext.isCamp(entity, camp) && entity !== caster,
        (entity: number) => ext.isCamp(entity, camp),
        (entity: number) => !ext.isCamp(entity, camp),
    ][side];
    const group = [...entities.iter()].filter((entity) => isOnSide(entity) && ext.isAlive(entity));
    result.push(...choose(group, { hpOf: (entity) => hps.get(entity)?.value ?? 0, count, calc }));
}
