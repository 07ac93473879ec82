/*
 * Declares a record of the shared `buffFields` with an unsigned `fireMaxTimes`, which has to
 * follow the spread to replace the signed one.
 */
import { buffFields } from 'zu_common/fight/xls/fields';
import { record, U32 } from 'zu_utils/serialization/record';

export const BuffModel = record(
    'zu_common/fight/xls/round_skill/buffModel.BuffModel',
    { db: 'memory', primary: 'id' },
    { ...buffFields, fireMaxTimes: U32 },
);
export type BuffModel = InstanceType<typeof BuffModel>;
