/*
 * Declares a record made of the shared `buffFields` alone, so changes there alter it too.
 */
import { buffFields } from 'zu_common/fight/xls/fields';
import { record } from 'zu_utils/serialization/record';

export const BuffModel = record(
    'zu_common/fight/xls/buffs/buffModel.BuffModel',
    { db: 'memory', primary: 'id' },
    buffFields,
);
export type BuffModel = InstanceType<typeof BuffModel>;
