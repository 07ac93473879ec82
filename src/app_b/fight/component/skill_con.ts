/** A text for each name, which is the name itself. */
export const named = <K extends string>(...names: K[]) =>
    Object.fromEntries(names.map((name) => [name, name])) as { [N in K]: N };

/** What has just happened to a fighter. It puts forward the skills that wait for it. */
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

/** The steps of a cast and of a blow. Buffs name the one at which they fire. */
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

/** What the rules read of a skill. */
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

/** Whom a skill is cast at. The own side is the friends and the caster; each side has the same choices, 20 apart. */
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
