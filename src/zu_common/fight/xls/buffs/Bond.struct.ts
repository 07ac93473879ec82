/*
 * Declares two records in the `memory` database, both keyed by `id`: one holds fighting values,
 * the other two pairs of a count and a buff.
 */
import { record, Str, U32 } from 'zu_utils/serialization/record';

export const Armys = record(
    'zu_common/fight/xls/buffs/Bond.Armys',
    { db: 'memory', primary: 'id' },
    { id: U32, name: Str, hp: U32, attack: U32, counter: U32, defence: U32 },
);
export type Armys = InstanceType<typeof Armys>;

export const Bond = record(
    'zu_common/fight/xls/buffs/Bond.Bond',
    { db: 'memory', primary: 'id' },
    { id: U32, count1: U32, buff1: U32, count2: U32, buff2: U32, name: Str, desc: Str },
);
export type Bond = InstanceType<typeof Bond>;
