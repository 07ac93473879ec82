/*
 * Declares the stored records of a messaging system: messages, last message ids and read
 * positions, each in a version for users and one for groups. The two versions are built from the
 * same field objects, so a change to one of those objects changes both tables.
 */
import { arr, I32, record, Str, U8, U32, Usize } from 'zu_utils/serialization/record';

export enum CONV_TYPE {
    CONV_C2C = 0,
    CONV_GROUP = 1,
}

export enum MSG_CLASS {
    MSG = 1,
    RECALL = 2,
    MANAGE = 3,
}

/** The first digit is the `MSG_CLASS`. */
export enum MSG_TYPE {
    /**
     * Members without a number count up from the one before: `IMG` is 102 and `UNADMIN_GROUP` is
     * 312. Inserting a member in the middle of a run therefore renumbers the rest of that run.
     */
    TXT = 101,
    IMG,
    VOICE,
    VIDEO,
    REDENVELOPE,
    ARTICLE,
    NAMECARD,
    MAIL,
    RECALL = 201,
    RENOTICE,
    NOTICE = 301,
    ADD_USER,
    ADD_USER_OK,
    ADD_USER_REFUSE,
    ADD_GROUP,
    JOIN_GROUP,
    REJECT_JOIN_GROUP,
    INVITE_GROUP,
    LEAVE_GROUP,
    KICK_GROUP,
    ADMIN_GROUP,
    UNADMIN_GROUP,
}

const stored = { primary: 'key', db: 'logfile' } as const;
/**
 * Adds `dbMonitor` to the options. The two cursor tables use `stored` and go without it.
 */
const followed = { ...stored, dbMonitor: 'true' } as const;
const message = { key: arr(U32), send: U32, mtype: U8, msg: Str, time: Usize };
const lastId = { key: arr(U32), id: U32.default(0) };
/**
 * Signed, unlike the ids in `lastId`, so a cursor can also hold a negative number.
 */
const cursor = { key: arr(U32), cursor: I32.default(0) };

export const UserMsgLog = record('zu_common/im/server/db/message.UserMsgLog', followed, message);
export type UserMsgLog = InstanceType<typeof UserMsgLog>;

export const GroupMsgLog = record('zu_common/im/server/db/message.GroupMsgLog', followed, message);
export type GroupMsgLog = InstanceType<typeof GroupMsgLog>;

export const MsgId = record('zu_common/im/server/db/message.MsgId', followed, lastId);
export type MsgId = InstanceType<typeof MsgId>;

export const GroupMsgId = record('zu_common/im/server/db/message.GroupMsgId', followed, lastId);
export type GroupMsgId = InstanceType<typeof GroupMsgId>;

export const UserMsgCursor = record('zu_common/im/server/db/message.UserMsgCursor', stored, cursor);
export type UserMsgCursor = InstanceType<typeof UserMsgCursor>;

export const GroupMsgCursor = record('zu_common/im/server/db/message.GroupMsgCursor', stored, cursor);
export type GroupMsgCursor = InstanceType<typeof GroupMsgCursor>;
