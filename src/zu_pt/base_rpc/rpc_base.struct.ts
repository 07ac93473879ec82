/*
 * Defines records, each from a full name, options and typed fields. Each constant shares its name
 * with the type of its instances, so one import serves both uses. `AccountTab` and `AccountMap`
 * also name a database and a primary key, and lead in opposite directions between `user` and
 * `uuid`.
 */
import { Bool, record, Str, Usize } from 'zu_utils/serialization/record';

export const AuthArg = record('zu_pt/base_rpc/rpc_base.AuthArg', {}, { user: Str, auth_token: Str });
export type AuthArg = InstanceType<typeof AuthArg>;

export const AuthReturn = record(
    'zu_pt/base_rpc/rpc_base.AuthReturn',
    {},
    { uuid: Str, auth_state: Bool, new_user: Bool, timestamp: Usize },
);
export type AuthReturn = InstanceType<typeof AuthReturn>;

export const ServiceTime = record('zu_pt/base_rpc/rpc_base.ServiceTime', {}, { start_time: Usize, timestamp: Usize });
export type ServiceTime = InstanceType<typeof ServiceTime>;

export const AccountKey = record('zu_pt/base_rpc/rpc_base.AccountKey', {}, { u_type: Str, user: Str });
export type AccountKey = InstanceType<typeof AccountKey>;

/**
 * The primary key is itself a record, so the same `user` under two values of `u_type` has two
 * different keys.
 */
export const AccountTab = record(
    'zu_pt/base_rpc/rpc_base.AccountTab',
    { db: 'logfile', primary: 'key' },
    { key: AccountKey, uuid: Str },
);
export type AccountTab = InstanceType<typeof AccountTab>;

export const AccountMapKey = record('zu_pt/base_rpc/rpc_base.AccountMapKey', {}, { u_type: Str, uuid: Str });
export type AccountMapKey = InstanceType<typeof AccountMapKey>;

export const AccountMap = record(
    'zu_pt/base_rpc/rpc_base.AccountMap',
    { db: 'logfile', primary: 'key' },
    { key: AccountMapKey, user: Str },
);
export type AccountMap = InstanceType<typeof AccountMap>;
