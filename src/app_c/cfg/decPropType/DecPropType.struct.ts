import { record, Str, U32 } from 'zu_utils/serialization/record';

/** Facility attributes; `propT` is 1 for income, 2 for mood, 3 for time. */
export const DecPropTypeCfg = record(
    'app_c/cfg/decPropType/DecPropType.DecPropTypeCfg',
    { db: 'memory', primary: 'id' },
    { id: U32, name: Str, prop: Str, propT: U32 },
);
export type DecPropTypeCfg = InstanceType<typeof DecPropTypeCfg>;
