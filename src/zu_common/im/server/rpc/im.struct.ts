/*
 * Declares the messages that the calls of the messaging system exchange. Their options are empty:
 * unlike the database records, they name neither a primary key nor a database. Kinds, classes and
 * roles travel as plain bytes, so both sides have to agree on the numbers.
 */
import { arr, Bool, record, Str, U8, U32 } from 'zu_utils/serialization/record';

export const UidList = record('zu_common/im/server/rpc/im.UidList', {}, { list: arr(U32) });
export type UidList = InstanceType<typeof UidList>;

export const GroupMember = record('zu_common/im/server/rpc/im.GroupMember', {}, { gid: U32, members: arr(U32) });
export type GroupMember = InstanceType<typeof GroupMember>;

export const JoinGroup = record('zu_common/im/server/rpc/im.JoinGroup', {}, { gid: U32, note: Str });
export type JoinGroup = InstanceType<typeof JoinGroup>;

export const ChangeGroupOwner = record('zu_common/im/server/rpc/im.ChangeGroupOwner', {}, { gid: U32, owner: U32 });
export type ChangeGroupOwner = InstanceType<typeof ChangeGroupOwner>;

/**
 * `gid` and `uid` together name the application, and `action` is a boolean, so there are just two
 * possible answers to it.
 */
export const GroupApplication = record(
    'zu_common/im/server/rpc/im.GroupApplication',
    {},
    { gid: U32, uid: U32, action: Bool },
);
export type GroupApplication = InstanceType<typeof GroupApplication>;

/**
 * `role` is a byte, as it is in `GroupUserLink`, so the same numbering has to be used in both.
 */
export const SetGroupMemberRole = record(
    'zu_common/im/server/rpc/im.SetGroupMemberRole',
    {},
    { gid: U32, uid: U32, role: U8 },
);
export type SetGroupMemberRole = InstanceType<typeof SetGroupMemberRole>;

export const SetGroupMemberNameCard = record(
    'zu_common/im/server/rpc/im.SetGroupMemberNameCard',
    {},
    { gid: U32, uid: U32, name: Str },
);
export type SetGroupMemberNameCard = InstanceType<typeof SetGroupMemberNameCard>;

/**
 * Holds sender, receiver and kind of conversation as separate fields, while a stored message has a
 * list of numbers as its key. There is no time in it, although the stored records have one.
 */
export const MsgLog = record(
    'zu_common/im/server/rpc/im.MsgLog',
    {},
    { conv_type: U8, from: U32, to: U32, mtype: U8, msg: Str, msg_class: U8 },
);
export type MsgLog = InstanceType<typeof MsgLog>;

/**
 * `conv` is a list of numbers that doesn't tell by itself which kind of conversation it belongs
 * to, so `conv_type` goes with it.
 */
export const SetMessageRead = record(
    'zu_common/im/server/rpc/im.SetMessageRead',
    {},
    { conv_type: U8, conv: arr(U32) },
);
export type SetMessageRead = InstanceType<typeof SetMessageRead>;

export const C2CHistoryMessageList = record(
    'zu_common/im/server/rpc/im.C2CHistoryMessageList',
    {},
    { uid: U32, count: U32, last_key: arr(U32), msg_class: U8 },
);
export type C2CHistoryMessageList = InstanceType<typeof C2CHistoryMessageList>;

/**
 * Has the same fields as `C2CHistoryMessageList`, with `gid` in place of `uid`. A change to how
 * history is paged has to be made in both.
 */
export const GroupHistoryMessageList = record(
    'zu_common/im/server/rpc/im.GroupHistoryMessageList',
    {},
    { gid: U32, count: U32, last_key: arr(U32), msg_class: U8 },
);
export type GroupHistoryMessageList = InstanceType<typeof GroupHistoryMessageList>;
