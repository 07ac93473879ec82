import { record, Str, U32 } from 'zu_utils/serialization/record';

export const UnlockConditionCfg = record(
    'app_c/cfg/unlockConditions/unlock_conditions.UnlockConditionCfg',
    { db: 'memory', primary: 'id' },
    { id: U32, conditionType: Str, desc: Str },
);
export type UnlockConditionCfg = InstanceType<typeof UnlockConditionCfg>;
