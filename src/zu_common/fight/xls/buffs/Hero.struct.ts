/*
 * Declares a record in the `memory` database, keyed by `id`, that holds fighting values and a list
 * of numbers stored as JSON.
 */
import { I32, json, record, Str, U32 } from 'zu_utils/serialization/record';

export const Hero = record(
    'zu_common/fight/xls/buffs/Hero.Hero',
    { db: 'memory', primary: 'id' },
    {
        id: I32,
        name: Str,
        hp: U32,
        attack: U32,
        attacktime: U32,
        magicAttack: U32,
        defence: U32,
        skillList: json<number[]>(),
        Forces: U32,
        Arms: U32,
        desc: Str,
    },
);
export type Hero = InstanceType<typeof Hero>;
