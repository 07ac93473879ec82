import { json, record, Str, U32 } from 'zu_utils/serialization/record';

/** Fighters for test battles that developers start from the browser's console. */
export const fight_test = record(
    'app_b/fight/xls/fight_base/fight_base.fight_test',
    { db: 'memory', primary: 'id' },
    { id: U32, troops: U32, attack: U32, defense: U32, skills: json<number[]>(), camp: U32, name: Str },
);
export type fight_test = InstanceType<typeof fight_test>;

export const getInitMaxHp = (defense: number, troops: number) => Math.round((defense * troops) / 3);

/** Returns the share of the damage that the defense absorbs. A negative defense counts as 0. */
export function getInjuryReduction(defense: number): number {
    const weight = 0.001 * Math.max(defense, 0);
    return Math.round((weight / (1 + weight)) * 10_000) / 10_000;
}

export const getHurt = (attack: number, injuryReduction: number) => Math.round(attack * (1 - injuryReduction));
