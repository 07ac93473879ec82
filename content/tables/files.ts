import { cfgMgr } from 'zu_utils/util/cfg';
import { tables } from './all';
import { cellsOf, type Table } from './rows';

const nameOf = ({ type }: Table): string => type._$info.name;

/** Rows by source file, then by table. */
type ConfigFile = Record<string, Record<string, unknown[][]>>;

/** Returns the configuration files that the game loads, by path: one for each package. */
export function makeConfigFiles(): Record<string, ConfigFile> {
    const files: Record<string, ConfigFile> = {};
    for (const table of tables) {
        const name = nameOf(table);
        const folder = name.slice(0, name.indexOf('/'));
        const path = `${folder}/${folder}.jcfg`;
        const source = `${name.slice(0, name.indexOf('.'))}.cfg.json`;
        files[path] = {
            ...files[path],
            [source]: { ...files[path]?.[source], [name]: table.rows.map((row) => cellsOf(table, row)) },
        };
    }
    return files;
}

/** Fills the game's configuration directly from the sources, for tests and simulations that run without files. */
export function loadTables() {
    for (const table of tables) {
        cfgMgr.setArr(
            nameOf(table),
            table.rows.map((row) => table.type.__create(cellsOf(table, row))),
        );
    }
}
