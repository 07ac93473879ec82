/*
 * Keeps session values in two places: the session of the current environment and a row for the
 * user in the `SessionTab` table. `setSession` writes to both if it knows the user,
 * `replaceSession` copies the row back into the session, and `getSession` reads the session alone.
 * The database is reached through `dbMgr` of the environment.
 */
import { ZUSYS } from 'zu_sys/index';
import type { Tr } from 'zu_utils/db/mgr_impl';
import { reach } from 'zu_utils/util/reach';
import { Session as Entry, SessionTab } from './autologin.struct';
import { Session } from './session_new';

const MODULE = 'zu_utils/net/autologin_new';
const USER = '_$user';
const TIMEOUT_MS = 1000;
const TABLE = { ware: 'memory', tab: SessionTab._$info.name };

const environment = () => reach('zu_common/util/env')?.getEnv();

/** Returns the session from the environment. Without one, logs this and returns undefined. */
function sessionFor(operation: string): Session | undefined {
    const session = environment()?.get('session');
    if (session instanceof Session) return session;
    if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(`${operation} fail, session is not exist`);
    return undefined;
}

function required<T>(value: T | undefined, name: string): T {
    if (value === undefined) throw new Error(`there is no ${name}`);
    return value;
}

const databases = () => required(environment(), 'environment').dbMgr;

/** Sets session values. If the user is known, also stores them, so that `replaceSession` can restore them. */
export async function setSession(pairs: [key: string, value: string][], user?: string): Promise<void> {
    const session = required(sessionFor('setSession'), 'session');
    // Read before the pairs are set, so a user id among them doesn't count for this call.
    const id = user ?? session.get(USER);
    // Runs before the first `await`, so the session has the values as soon as the call returns its
    // promise.
    for (const [key, value] of pairs) session.set(key, value);
    if (!id) return;
    const known = await databases().read((tr) => querySessionTable(tr, id));
    // Write a new row, since listeners and readers may still use the old one.
    const sessions = [...(known?.sessions ?? [])];
    for (const [key, value] of pairs) {
        // Replaces an entry in place or adds it at the end: [a, b] with new values for b and c
        // becomes [a, b, c], and of duplicate keys in `pairs` the last wins.
        const place = sessions.findIndex((entry) => entry.key === key);
        sessions.splice(place < 0 ? sessions.length : place, 1, new Entry({ key, value }));
    }
    const row = { ...TABLE, key: id, value: new SessionTab({ id, sessions }) };
    await databases().write((tr) => tr.modify_sync([row], TIMEOUT_MS));
}

/** Restores the stored session values of a user. */
export async function replaceSession(user: string): Promise<void> {
    const session = sessionFor('replaceSession');
    const entries = await getCacheSession(user);
    // The session is required inside the loop, so a user without stored values causes no error
    // when it is missing.
    for (const { key, value } of entries) required(session, 'session').set(key, value);
}

export const getSession = (key: string): string | undefined => sessionFor('getSession')?.get(key);

export async function querySessionTable(tr: Tr, user: string): Promise<SessionTab | undefined> {
    const [found] = await tr.query([{ ...TABLE, key: user }], TIMEOUT_MS);
    return found.value as SessionTab | undefined;
}

export async function getCacheSession(user: string, key?: string): Promise<Entry[]> {
    const row = await databases().read((tr) => querySessionTable(tr, user));
    const entries = row?.sessions ?? [];
    // Without a key, this is the row's own list, so callers shouldn't change it.
    return key === undefined ? entries : entries.filter((entry) => entry.key === key);
}
