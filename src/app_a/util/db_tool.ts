import { RoleAdDb, RoleDb, RoleGuideDb, RoleOnlineDb } from 'app_a/struct/sdb_role.struct';
import { MEMORY_NAME, WARE_NAME } from 'zu_common/constant';
import { ZUSYS } from 'zu_sys/index';
import type { Item, Key } from 'zu_utils/db/db';
import type { Tr } from 'zu_utils/db/mgr_impl';
import type { Fields, FieldsOf, RecordClass } from 'zu_utils/serialization/record';
import { type EnumType, type StructInfo, Type } from 'zu_utils/serialization/sinfo';
import { type Struct, structMgr } from 'zu_utils/serialization/struct_mgr';

const MODULE = 'app_a/util/db_tool';

// biome-ignore lint/suspicious/noExplicitAny: any record type has a table
type AnyRecord = RecordClass<any>;
type Values = Record<string, unknown>;

const EMPTY_VALUES: Partial<Record<Type, () => unknown>> = {
    [Type.Bool]: () => false,
    [Type.Str]: () => '',
    [Type.Arr]: () => [],
    [Type.Map]: () => new Map(),
};

function emptyValue({ type }: EnumType): unknown {
    const make = EMPTY_VALUES[type];
    if (make) return make();
    if (type > Type.BigI) throw new Error(`no default value for type ${Type[type]}`);
    return 0;
}

/**
 * Creates a record from an object with some of its fields, or from the value of its first field. All other fields start
 * empty.
 */
export function initialTab<F extends Fields>(
    type: RecordClass<F>,
    value?: Partial<FieldsOf<F>> | Key | null,
): Struct & FieldsOf<F> {
    const given = (typeof value === 'object' ? value : null) as Values | null;
    const made = new type() as unknown as Values;
    type._$info.fields.forEach(({ name, ftype }, place) => {
        if (place === 0 && value !== undefined && typeof value !== 'object') made[name] = value;
        else if (ftype.type === Type.Struct) made[name] = initialTab(recordOf(ftype), given?.[name] as Values);
        else made[name] = given?.[name] || emptyValue(ftype);
    });
    return made as unknown as Struct & FieldsOf<F>;
}

function recordOf(type: EnumType): AnyRecord {
    return structMgr.getConstructor((type.structType as StructInfo).name_hash) as unknown as AnyRecord;
}

/** Initial rows of the role tables, until the server sends others. */
const initialRows = new Map<string, (key: Key) => Struct>([
    [RoleDb._$info.name, (key) => initialTab(RoleDb, { account: key as string })],
    [RoleAdDb._$info.name, (key) => initialTab(RoleAdDb, { rid: key as number })],
    [RoleGuideDb._$info.name, (key) => initialTab(RoleGuideDb, { rid: key as number })],
    [RoleOnlineDb._$info.name, (key) => initialTab(RoleOnlineDb, { rid: key as number, accumulative: 1 })],
]);

function initialRow(table: string, key: Key): Struct {
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('parseTab----->', table);
    const make = initialRows.get(table);
    if (!make) throw new Error(`no initial row for table ${table}`);
    return make(key);
}

/** Returns the first row of a table; null if it is empty. `key` and `descending` have no effect. */
export async function getBaseByDb(tr: Tr, key: Key, table: string, descending: boolean): Promise<unknown> {
    const first = tr.iter(WARE_NAME, table, key, descending, null).next();
    return first.done ? null : first.value[1];
}

export async function queryBaseByDb(tr: Tr, key: Key, table: string, ware = WARE_NAME): Promise<unknown> {
    const [row] = await tr.query([{ ware, tab: table, key }], 1000, false);
    return row.value || initialRow(table, key);
}

export async function queryBaseCfgByTr(tr: Tr, key: Key, table: string): Promise<unknown> {
    const [row] = await tr.query([{ ware: MEMORY_NAME, tab: table, key }], 1000, false);
    return row.value || null;
}

export function getAllBaseCfgByTr(tr: Tr, table: string, asMap: true): Promise<Map<Key, unknown>>;
export function getAllBaseCfgByTr(tr: Tr, table: string, asMap?: false): Promise<unknown[]>;
export async function getAllBaseCfgByTr(tr: Tr, table: string, asMap = false) {
    const rows = new Map(tr.iter(MEMORY_NAME, table, null, false, null));
    return asMap ? rows : [...rows.values()];
}

/** Returns the items with their values. Missing rows of role tables are replaced by initial ones. */
export async function queryMore(tr: Tr, items: Item[]): Promise<Item[]> {
    const rows = await tr.query(items, 1000, false);
    return rows.map((row) => (row.value ? row : { ...row, value: initialRow(row.tab, row.key) }));
}
