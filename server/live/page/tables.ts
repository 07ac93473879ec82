import type { Cfg } from 'zu_utils/util/cfg';
import { isSame, type Unused } from './unused';

/** Reads tables anew with `load`, and brings what has changed into the rows that the game knows. */
export const renewTables = async (cfg: Cfg, load: () => Promise<unknown>, unused: Unused) => {
    const before = new Map(cfg.map);
    await load();
    for (const [name, table] of cfg.map) {
        const known = before.get(name);
        if (known === table) continue;
        if (!known || !isSame([...known.keys()], [...table.keys()])) throw new Error(`${name} has other rows`);
        for (const [key, row] of table) unused.update(known.get(key)!, known.get(key)!, row);
        cfg.map.set(name, known);
    }
};
