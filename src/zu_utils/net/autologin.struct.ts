/*
 * Defines the records for logging in automatically with a token and for keeping session values by
 * user. Each constant is a class, and the type of the same name stands for its instances, so one
 * import serves both uses. The two tables are declared with `id` as primary key and `memory` as
 * database; `autologin_new` reads and writes `SessionTab`.
 */
import { arr, map, record, Str, U32 } from 'zu_utils/serialization/record';

export const AutoLogin = record('zu_utils/net/autologin.AutoLogin', {}, { uid: Str, token: Str });
export type AutoLogin = InstanceType<typeof AutoLogin>;

export const AutoLoginResult = record('zu_utils/net/autologin.AutoLoginResult', {}, { code: U32 });
export type AutoLoginResult = InstanceType<typeof AutoLoginResult>;

export const GetToken = record('zu_utils/net/autologin.GetToken', {}, { uid: Str });
export type GetToken = InstanceType<typeof GetToken>;

export const Token = record('zu_utils/net/autologin.Token', {}, { code: U32, token: Str });
export type Token = InstanceType<typeof Token>;

export const Session = record('zu_utils/net/autologin.Session', {}, { key: Str, value: Str });
export type Session = InstanceType<typeof Session>;

/** Stored session values of a user, which `replaceSession` restores. */
export const SessionTab = record(
    'zu_utils/net/autologin.SessionTab',
    { primary: 'id', db: 'memory' },
    { id: Str, sessions: arr(Session) },
);
export type SessionTab = InstanceType<typeof SessionTab>;

/**
 * Holds the values as a map, while `SessionTab` keeps a list of `Session` records.
 */
export const SessionMapTab = record(
    'zu_utils/net/autologin.SessionMapTab',
    { primary: 'id', db: 'memory' },
    { id: Str, map: map(Str, Str) },
);
export type SessionMapTab = InstanceType<typeof SessionMapTab>;
