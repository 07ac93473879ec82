import type { Buff, BuffActionType } from 'app_b/fight/component/buff';
import type { Skill, SkillCmd, UseSkill } from 'app_b/fight/component/skill';
import type { SkillCastState } from 'app_b/fight/component/skill_con';

/** Effect that buff rows refer to by name. */
export type Effect = (buff: Buff, holder: number, type: string, args: number, phase?: BuffActionType) => void;
/** Condition for the targets of a skill. Skill rows refer to it by name. */
export type Condition = (entity: number, value: number) => boolean;

/**
 * Default rules of a battle. Setting up a battle replaces most of them, and adds the effects and conditions that the
 * tables refer to.
 */
export class Ext {
    /** Whether the times of buffs are in rounds. */
    isRound = false;
    isCooldown = (_entity: number, _frame: number): boolean => true;
    getNextTime = (_entity: number, _ms: number): number => 0;
    isRoundCooldown = (_entity: number, _round: number): boolean => true;
    getRoundNextTime = (_entity: number, _rounds: number): number => 0;
    getRoundOrder = (_entity: number): number => 0;
    isAlive = (_entity: number): boolean => true;
    isCamp = (_entity: number, _camp: number): boolean => true;
    findEnemyId = (_entity: number): number[] => [];
    getDamageValue = (_attacker: number, _target: number): number => 0;
    getBuffs = (_skill: Skill, _caster: number, _target: number, _step: SkillCastState): Buff[] | undefined =>
        undefined;
    /** Whether a cast that is due may be performed. */
    skillCast = (_entity: number, _cast: UseSkill): boolean => true;
    /** Whether a buff may fire at a step of a cast or an attack. */
    execCondition = (_entity: number, _buff: Buff): boolean => true;
    autoSkill = (_entity: number): void => undefined;
}

/** Returns the effect or condition that a table refers to by this name. */
export const ruleOf = <R extends Effect | Condition>(ext: Ext, name: string): R | undefined =>
    (ext as unknown as Partial<Record<string, R>>)[name];

export class ExtAction {
    /** The normal attack. */
    damage = (_attacker: number, _target: number): void => undefined;
}

export class ExtSkill {
    skillReleaseCalc = (_skill: Skill): boolean => true;
    skillSelect = (_skill: Skill, _caster: number, _command: SkillCmd): number[] => [];
    targetCacl = (_skill: Skill, _targets: number[]): number[] => [];
    skillCost = (_skill: Skill, _caster: number): boolean => true;
    skillHitCalc = (_skill: Skill): boolean => true;
}
