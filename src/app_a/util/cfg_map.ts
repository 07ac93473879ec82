import { getAllBaseCfgByTr } from 'app_a/util/db_tool';
import type { Tr } from 'zu_utils/db/mgr_impl';
import type { Fields, RecordClass } from 'zu_utils/serialization/record';
import { cfgMgr } from 'zu_utils/util/cfg';

/** Rows of a table in their order, by primary key or, if the table has none, by row number. */
export type Rows<R> = ReadonlyMap<number, R>;

// biome-ignore lint/suspicious/noExplicitAny: any record type has a table
type AnyRecord = RecordClass<any>;

export function tableNameAddKey(name: string, primary?: string | null): string {
    return name && primary ? `${name}#${primary}` : name;
}

function tableName({ _$info: { name, notes } }: AnyRecord): string {
    return tableNameAddKey(name, notes?.get('primary'));
}

/** Returns a table of the configuration, or its row with the given key. A name must come from `tableNameAddKey`. */
export function getMap<F extends Fields>(table: RecordClass<F>): Rows<InstanceType<RecordClass<F>>> | undefined;
export function getMap<F extends Fields>(table: RecordClass<F>, key: number): InstanceType<RecordClass<F>> | undefined;
export function getMap<R extends object>(table: string): Rows<R> | undefined;
export function getMap<R extends object>(table: string, key: number): R | undefined;
export function getMap(table: AnyRecord | string, key?: number) {
    const rows = cfgMgr.get(typeof table === 'string' ? table : tableName(table));
    return key === undefined || key === null ? rows : rows?.get(key);
}

/** Returns a table, from the client database if a transaction is given. */
export async function getCfgMap(table: AnyRecord | string, tr?: Tr) {
    if (!tr) return getMap(table as string);
    return getAllBaseCfgByTr(tr, typeof table === 'string' ? table : table._$info.name, true);
}
