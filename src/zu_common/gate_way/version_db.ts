import { compareObject, tableOf, toType } from 'zu_common/gateway/util';
import { ZUSYS } from 'zu_sys/index';
import type { Item, Key } from 'zu_utils/db/db';
import type { Mgr } from 'zu_utils/db/mgr_impl';
import type { StructInfo } from 'zu_utils/serialization/sinfo';
import { Struct } from 'zu_utils/serialization/struct_mgr';

const MODULE = 'zu_common/gate_way/version_db';
const WARES = ['memory', 'logfile'];
const LIMIT = 10;

interface Versions {
    serverVersion: number;
    clientVersion: number;
}

let databases: Mgr;
const versions = new Map<string, Versions>();

const versionsOf = ({ ware, tab, key }: Item): Versions => {
    const name = `${ware}.${tab}.${key}`;
    const known = versions.get(name) ?? { serverVersion: 0, clientVersion: 0 };
    versions.set(name, known);
    return known;
};

const warn = (text: string, value: unknown): true => {
    if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(text, value);
    return true;
};

/** Starts to count the writes of each row. `updateCDB` compares the count with how often the server sent the row. */
export const init = (dbMgr: Mgr): void => {
    databases = dbMgr;
    dbMgr.addListener('__$version_mgr', {
        listen(items) {
            for (const item of items) versionsOf(item).clientVersion++;
        },
    });
};

/**
 * Writes a row from the server, unless a local change is newer. Returns true if the row was written or belongs to no
 * table, false if it only confirms the last local change, undefined if it is outdated.
 */
export const updateCDB = (row: unknown): boolean | undefined => {
    if (!(row instanceof Struct)) return warn('updateCDB fail, it is not Struct, obj: ', toType(row));
    const info = (row.constructor as unknown as { _$info: StructInfo })._$info;
    const primary = info.notes?.get('primary');
    if (!primary) return warn('updateCDB fail, primary is not exist, info:', info.name);
    const ware = info.notes?.get('db') ?? '';
    const tab = tableOf(row);
    if (!WARES.includes(ware) || !databases.isExist(ware, tab)) return true;

    const item = { ware, tab, key: (row as unknown as Record<string, Key>)[primary] };
    const entry = versionsOf(item);
    entry.serverVersion++;
    const { serverVersion, clientVersion } = entry;
    if (ZUSYS.Log.cc.debug(MODULE)) {
        ZUSYS.Log.log('updateCDB=======serverVersion:', serverVersion, 'clientVersion:', clientVersion);
    }
    if (serverVersion < clientVersion) return undefined;
    if (serverVersion === clientVersion) {
        const [stored] = databases.read_sync((tr) => tr.query_sync([item], LIMIT));
        if (compareObject(row, stored.value)) return false;
    }
    // The write below adds 1, because it counts as a local change.
    entry.clientVersion = serverVersion - 1;
    databases.write_sync((tr) => tr.modify_sync([{ ...item, value: row }], LIMIT));
    return true;
};
