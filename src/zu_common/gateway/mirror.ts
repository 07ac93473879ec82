import { MEMORY_NAME, ROLE_ID, SEED, WARE_NAME } from 'zu_common/constant';
import { PEnv, PSession } from 'zu_common/util/env';
import { CDB, CSession } from 'zu_utils/db/client';
import { Mgr } from 'zu_utils/db/mgr_impl';
import { cfgMgr } from 'zu_utils/util/cfg';
import { CDB_VERSION, DB_VERSION } from './constant';
import type { Subscription } from './mqtt_mgr/mqtt_client_mgr';
import { compareObject, encodeKey, type RecordType } from './util';
import { VersionMgr } from './version_mgr';

/**
 * A row of the mirror or of the copy of the config tables: database, full name of the record type, key, and record.
 * Only keys of the mirror are hexadecimal.
 */
export interface MirrorRow {
    ware: string;
    tab: string;
    key: string;
    value: object;
}

const META = '_init';
const FILL_LIMIT = 1000;
const FILL_TIMEOUT_MS = 2000;

const versions = new VersionMgr();
const mirror = new CDB();
const config = new CDB();
const observedTables = new Set<string>();
let env: PEnv | undefined;
/** Set while the gateway writes to the mirror, so that its writes don't count as local changes. */
let isWriting = false;

export const isMirrored = (table: string): boolean => env?.dbMgr.isExist(WARE_NAME, table) ?? false;

/**
 * Fills the mirror of the role's server tables and the copy of the config tables. Called again after a reconnect, so it
 * keeps counters and listeners.
 */
export const fillMirror = (rid: number, seed: number, rows: MirrorRow[], subs: Map<string, Subscription>): void => {
    for (const { tab } of rows) versions.initDBVersion(tab);
    isWriting = true;
    try {
        fill(mirror, rows);
    } finally {
        isWriting = false;
    }
    for (const { tab } of rows) observeTable(tab, subs.get(`${WARE_NAME}.${tab}.${encodeKey(rid)}`));
    fill(config, configRows());
    env = environmentOf(rid, seed);
};

const fill = (db: CDB, rows: MirrorRow[]): void => {
    const session = new CSession();
    session.open(db);
    session.write((transaction) => {
        for (const tab of new Set(rows.map((row) => row.tab))) transaction.alter(tab, META);
        transaction.upsert(rows, FILL_LIMIT);
    }, FILL_TIMEOUT_MS);
    session.close();
};

/** Passes local changes to the subscriber too, and counts them: the server confirms each one with a push. */
const observeTable = (tab: string, subscription?: Subscription): void => {
    if (!subscription || observedTables.has(tab)) return;
    observedTables.add(tab);
    mirror.addTabListener(tab, ([change]) => {
        if (isWriting) return;
        subscription.cb(change.value as object | null);
        versions.upgradeVersion(CDB_VERSION, tab);
    });
};

const configRows = (): MirrorRow[] => {
    const rows: MirrorRow[] = [];
    for (const [name, table] of cfgMgr.entries()) {
        if (name.includes('zu_pt/')) continue;
        const [tab] = name.split('#');
        for (const [key, value] of table) rows.push({ ware: MEMORY_NAME, tab, key: key as string, value });
    }
    return rows;
};

const environmentOf = (rid: number, seed: number): PEnv => {
    const dbMgr = new Mgr();
    dbMgr.register(WARE_NAME, mirror);
    dbMgr.register(MEMORY_NAME, config);
    const session = new PSession();
    session.set(null, ROLE_ID, rid);
    session.set(null, SEED, seed);
    const fresh = new PEnv(dbMgr);
    fresh.set('session', session);
    return fresh;
};

export const proxyEnv = (): PEnv | undefined => env;

/**
 * Writes a pushed row to the mirror, or skips it and returns false. The server confirms each local change with a push:
 * pushes before the last confirmation are outdated, and the last one is skipped if it changes nothing.
 */
export const takePush = (table: string, key: string, row: object | null): boolean => {
    versions.upgradeVersion(DB_VERSION, table);
    const pushes = versions.getTabVersion(table, DB_VERSION);
    const changes = versions.getTabVersion(table, CDB_VERSION);
    if (pushes < changes) return false;
    if (pushes === changes && row && compareObject(row, readRow(table, key))) return false;
    isWriting = true;
    try {
        env!.dbMgr.write_sync((tr) => tr.modify_sync([{ ware: WARE_NAME, tab: table, key, value: row }]));
    } finally {
        isWriting = false;
    }
    return true;
};

const readRow = (tab: string, key: string): object | undefined =>
    env?.dbMgr.read_sync((tr) => tr.query_sync([{ ware: WARE_NAME, tab, key }], FILL_LIMIT))[0]?.value ?? undefined;

export const getData = (type: RecordType, key: string): object | undefined => readRow(type._$info.name, key);
