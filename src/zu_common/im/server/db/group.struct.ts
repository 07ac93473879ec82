/*
 * Declares the stored records of groups and of their members, with the numbers for their kinds and
 * roles. Each record shares its name with its instance type, so one import serves as both value
 * and type.
 */
import { arr, record, Str, U8, U32, Usize } from 'zu_utils/serialization/record';

export enum JOIN_METHOD {
    FREE_ACCESS = 0,
    NEED_PERMISSION = 1,
    DISABLE_APPLY = 2,
}

export enum GROUP_TYPE {
    DEFAULT = 0,
    PUBLIC = 1,
}

export enum ROLE {
    OWNER = 0,
    ADMIN = 1,
    USER = 2,
}

export const GroupInfo = record(
    'zu_common/im/server/db/group.GroupInfo',
    { primary: 'gid', db: 'logfile', dbMonitor: 'true' },
    {
        gid: U32,
        gtype: U8,
        name: Str,
        ownerid: U32,
        create_time: Usize,
        dissolve_time: Usize,
        join_method: U8,
        note: Str,
        avatar: Str,
        max_group: U32,
    },
);
export type GroupInfo = InstanceType<typeof GroupInfo>;

/**
 * Keyed by a list of numbers, where `GroupInfo` has a single number as its key.
 */
export const GroupUserLink = record(
    'zu_common/im/server/db/group.GroupUserLink',
    { primary: 'guid', db: 'logfile', dbMonitor: 'true' },
    { guid: arr(U32), userAlias: Str, join_time: Usize, role: U8, group: U32 },
);
export type GroupUserLink = InstanceType<typeof GroupUserLink>;
