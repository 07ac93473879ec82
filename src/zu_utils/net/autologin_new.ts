import { ZUSYS } from 'zu_sys/index';
import type { Tr } from 'zu_utils/db/mgr_impl';
import { reach } from 'zu_utils/util/reach';
import { Session as Entry, SessionTab } from './autologin.struct';
import { Session } from './session_new';

const MODULE = 'zu_utils/net/autologin_new';
const USER = '_$user';
const LIMIT = 1000;
const TABLE = { ware: 'memory', tab: SessionTab._$info.name };

const environment = () => reach('zu_common/util/env')?.getEnv();

/** The session of the environment, if whoever installed it has put one there. */
function sessionFor(operation: string): Session | undefined {
    const session = environment()?.get('session');
    if (session instanceof Session) return session;
    if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(`${operation} fail, session is not exist`);
    return undefined;
}

function need<T>(value: T | undefined, name: string): T {
    if (value === undefined) throw new Error(`there is no ${name}`);
    return value;
}

const databases = () => need(environment(), 'environment').dbMgr;

/** Sets pairs, and keeps them for the user's next login. */
export async function setSession(pairs: [key: string, value: string][], user?: string): Promise<void> {
    const session = need(sessionFor('setSession'), 'session');
    const id = user ?? session.get(USER);
    for (const [key, value] of pairs) session.set(key, value);
    if (!id) return;
    const known = await databases().read((tr) => querySessionTable(tr, id));
    // A new row: listeners and readers may hold the old one.
    const sessions = [...(known?.sessions ?? [])];
    for (const [key, value] of pairs) {
        const place = sessions.findIndex((entry) => entry.key === key);
        sessions.splice(place < 0 ? sessions.length : place, 1, new Entry({ key, value }));
    }
    const row = { ...TABLE, key: id, value: new SessionTab({ id, sessions }) };
    await databases().write((tr) => tr.modify_sync([row], LIMIT));
}

/** Takes up again what is kept of a user. */
export async function replaceSession(user: string): Promise<void> {
    const session = sessionFor('replaceSession');
    const entries = await getCacheSession(user);
    for (const { key, value } of entries) need(session, 'session').set(key, value);
}

export const getSession = (key: string): string | undefined => sessionFor('getSession')?.get(key);

export async function querySessionTable(tr: Tr, user: string): Promise<SessionTab | undefined> {
    const [found] = await tr.query([{ ...TABLE, key: user }], LIMIT);
    return found.value as SessionTab | undefined;
}

export async function getCacheSession(user: string, key?: string): Promise<Entry[]> {
    const row = await databases().read((tr) => querySessionTable(tr, user));
    const entries = row?.sessions ?? [];
    return key === undefined ? entries : entries.filter((entry) => entry.key === key);
}
