/*
 * Declares a record in the `memory` database, keyed by a signed `id`.
 */
import { I32, record, Str } from 'zu_utils/serialization/record';

export const Card = record(
    'zu_common/fight/xls/buffs/Card.Card',
    { db: 'memory', primary: 'id' },
    { id: I32, name: Str, skill: I32, desc: Str },
);
export type Card = InstanceType<typeof Card>;
