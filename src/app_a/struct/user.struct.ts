import { record, U32 } from 'zu_utils/serialization/record';

export const UserBaseDb = record(
    'app_a/struct/user.UserBaseDb',
    { primary: 'channel', db: 'logfile' },
    { channel: U32, content: U32 },
);
export type UserBaseDb = InstanceType<typeof UserBaseDb>;

export const UserBaseMemoryDb = record(
    'app_a/struct/user.UserBaseMemoryDb',
    { primary: 'channel', db: 'memory' },
    { channel: U32, content: U32 },
);
export type UserBaseMemoryDb = InstanceType<typeof UserBaseMemoryDb>;
