import { ZUSYS } from 'zu_sys/index';
import { requireLoadedModule } from 'zu_sys/load/package_load';
import { structMgr } from 'zu_utils/serialization/struct_mgr';
import { murmurhash3_32s } from 'zu_utils/util/hash';
import { cfgMgr } from './cfg';
import { parseJson } from './util';

/** Table rows by the full name of their record type. */
export type Tables = Record<string, unknown[][]>;
/** Tables of several source files, by file name. */
export type TableFiles = Record<string, Tables>;

/** Registers the handlers for configuration files. They also process the files that are already loaded. */
export function registerCfgHandler() {
    ZUSYS.setCfgHandler('cfg.json', handlerOf(parseCfg));
    ZUSYS.setCfgHandler('jcfg', handlerOf(parseJCfg));
}

/**
 * Creates the handler for a type of file. Decoding and building are separate tasks, so that a frame can be drawn in
 * between.
 */
function handlerOf<T>(parse: (content: T) => Promise<unknown>) {
    return async (_path: string, bytes: Uint8Array): Promise<void> => {
        const content = await schedule(() => parseJson<T>(bytes));
        await schedule(() => parse(content));
    };
}

function schedule<T>(work: () => T | Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
        _$zu.exec(() => {
            try {
                resolve(work());
            } catch (error) {
                reject(error);
            }
        });
    });
}

export async function parseCfg(tables: Tables): Promise<void> {
    await Promise.all(Object.entries(tables).map(([name, rows]) => buildTable(name, rows)));
}

export async function parseJCfg(files: TableFiles): Promise<void> {
    await Promise.all(Object.values(files).map(parseCfg));
}

export async function parseErlJCfg(text: string): Promise<void> {
    await parseJCfg(JSON.parse(text));
}

interface RowClass {
    new (key: unknown, notes: Map<unknown, unknown>): object;
    __create?(row: unknown[]): object;
}

async function buildTable(name: string, rows: unknown[][]) {
    const type = await findType(name);
    if (type.__create) {
        const create = type.__create;
        cfgMgr.setArr(
            name,
            rows.map((row) => create(row)),
        );
        return;
    }
    const pairs = rows.map(([key, notes]) => new type(key, new Map(notes as [unknown, unknown][])));
    cfgMgr.update(name, new Map(pairs.entries()));
}

/** Returns the record type of that name. If its module isn't loaded yet, waits for it. */
async function findType(name: string): Promise<RowClass> {
    const known = structMgr.lookup(murmurhash3_32s(name));
    if (known) return known.construct as RowClass;
    const dot = name.indexOf('.');
    const exports = dot < 0 ? {} : await findModule(`${name.slice(0, dot)}.struct`);
    const type = exports[name.slice(dot + 1)];
    if (!type) throw new Error(`no record type for the table ${name}`);
    return type;
}

async function findModule(name: string) {
    await requireLoadedModule(name);
    return ZUSYS.Module.requireAsync(name);
}
