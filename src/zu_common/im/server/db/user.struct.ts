/*
 * Declares the stored profile of a user and the user's lists of friends, groups and blocked users.
 * Both records are keyed by `uid`, so the same number finds a user in either table.
 */
import { arr, record, Str, U8, U32 } from 'zu_utils/serialization/record';

export enum SEX {
    UNKNOWN = 0,
    FAMALE = 1,
    MALE = 2,
}

export const UserInfo = record(
    'zu_common/im/server/db/user.UserInfo',
    { primary: 'uid', db: 'logfile', dbMonitor: 'true' },
    { uid: U32, name: Str, avatar: Str, sex: U8, tel: Str, note: Str },
);
export type UserInfo = InstanceType<typeof UserInfo>;

export const Contact = record(
    'zu_common/im/server/db/user.Contact',
    { primary: 'uid', db: 'logfile', dbMonitor: 'true' },
    { uid: U32, friends: arr(U32), groups: arr(U32), blacks: arr(U32) },
);
export type Contact = InstanceType<typeof Contact>;
