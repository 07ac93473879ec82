import { record, Str, U32 } from 'zu_utils/serialization/record';

export const prop = record(
    'app_c/cfg/prop/prop.prop',
    { db: 'memory', primary: 'id' },
    { id: U32, des: Str, photo: Str },
);
export type prop = InstanceType<typeof prop>;
