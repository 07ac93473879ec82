import type { Cfg } from 'zu_utils/util/cfg';
import type { UnusedChanges } from './unused';

/** Loads tables again with `load`, and copies the changes into the tables and rows that the game holds. */
export const renewTables = async (cfg: Cfg, load: () => Promise<unknown>, unused: UnusedChanges) => {
    const before = new Map(cfg.map);
    await load();
    for (const [name, table] of cfg.map) {
        const known = before.get(name);
        if (known === table) continue;
        if (!known) throw new Error(`${name} is a new table`);
        if ([...known.keys()].some((key) => !table.has(key))) throw new Error(`${name} has lost rows`);
        const rows = new Map(known);
        known.clear();
        for (const [key, row] of table) {
            const held = rows.get(key);
            if (held) unused.update(held, held, row);
            else unused.write(row, { ...row });
            known.set(key, held ?? row);
        }
        cfg.map.set(name, known);
    }
};
