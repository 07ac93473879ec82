/*
 * Runs renewTables on a real Cfg that holds one table, tasks, by loading a first version and then
 * renewing it with a second. The order of the checks matters, since the first read of a changed
 * field uses up its change.
 */
import { expect, it } from 'vitest';
import { Cfg } from 'zu_utils/util/cfg';
import { renewTables } from './tables';
import { UnusedChanges } from './unused';

const open = () => {
    const cfg = new Cfg();
    const load =
        (name: string, more: object[] = []) =>
        async () =>
            cfg.setArr('tasks', [{ name, pays: [1] }, ...more]);
    return { cfg, load };
};

it('changes the rows that the game holds, and notices when they are read', async () => {
    const { cfg, load } = open();
    await load('sweep')();
    const held = cfg.get('tasks')!.get(0) as { name: string; pays: number[] };
    const unused = new UnusedChanges();
    await renewTables(cfg, load('rake'), unused);
    // Both versions have [1] here, so pays stays a plain field, and reading it leaves the change
    // of name unused.
    expect(held.pays).toEqual([1]);
    expect(unused.isEmpty).toBe(false);
    expect(held.name).toBe('rake');
    expect(unused.isEmpty).toBe(true);
    expect(cfg.get('tasks')!.get(0)).toBe(held);
});

it('adds rows to the table that the game holds, and notices when they are read', async () => {
    const { cfg, load } = open();
    await load('sweep')();
    const held = cfg.get('tasks')!;
    const unused = new UnusedChanges();
    await renewTables(cfg, load('sweep', [{ name: 'rake', pays: [2] }]), unused);
    // Reading the size touches no field of the new row, so its change is still unused.
    expect([held.size, unused.isEmpty]).toEqual([2, false]);
    expect((held.get(1) as { name: string }).name).toBe('rake');
    expect(unused.isEmpty).toBe(true);
});

it('rejects a table that has lost rows: the game may hold them', async () => {
    const { cfg, load } = open();
    await load('sweep', [{ name: 'rake' }])();
    // The second version has only key 0, so key 1 is missing.
    await expect(renewTables(cfg, load('sweep'), new UnusedChanges())).rejects.toThrow('lost rows');
});
