/** Returns an object that maps each name to itself. */
export const named = <K extends string>(...names: K[]) =>
    Object.fromEntries(names.map((name) => [name, name])) as { [N in K]: N };

/** Events of a fighter. Each triggers the skills with its number as `skillCastPriority`, unless the fighter is dead. */
export enum ActionState {
    fight_creat = 1,
    select_before,
    damage_before,
    be_damage_before,
    damage_after,
    be_damage_after,
    kill,
    dead,
}

/** Steps of a cast and of an attack. A buff whose `fireType` is one of them fires at that step. */
export const SkillCastState = named(
    'none',
    'cast',
    'beCast',
    'hit',
    'beHit',
    'miss',
    'dodge',
    'calcDamage',
    'beCalcDamage',
    'damage',
    'beDamage',
    'kill',
    'dead',
);
export type SkillCastState = keyof typeof SkillCastState;

export const SkillAttrKey = named(
    'id',
    'cooldown',
    'BuffID',
    'releaseRate',
    'targetType',
    'targetTypeArgs',
    'skillCastPriority',
    'castConditionMax',
    'takeCondition_1',
    'takeCondition_value_1',
);

/**
 * Targets of a skill: a side, and which of its members. `ownSide` includes the caster, `friend` doesn't. The value for
 * the same members of the next side is 20 higher.
 */
export enum SkillTargetType {
    self = 1,
    friendAll = 11,
    friendMinHp = 12,
    friendMaxHp = 13,
    friend1 = 21,
    friendN = 29,
    ownSideAll = 31,
    ownSideMinHp = 32,
    ownSideMaxHp = 33,
    ownSide1 = 41,
    ownSideN = 49,
    enemyAll = 51,
    enemyMinHp = 52,
    enemyMaxHp = 53,
    enemy1 = 61,
    enemyN = 69,
}
