import { expect, it } from 'vitest';
import { Cfg } from 'zu_utils/util/cfg';
import { renewTables } from './tables';
import { Unused } from './unused';

const open = () => {
    const cfg = new Cfg();
    const load =
        (name: string, more: object[] = []) =>
        async () =>
            cfg.setArr('tasks', [{ name, pays: [1] }, ...more]);
    return { cfg, load };
};

it('changes the rows that the game holds, and knows when it has looked at them', async () => {
    const { cfg, load } = open();
    await load('sweep')();
    const held = cfg.get('tasks')!.get(0) as { name: string; pays: number[] };
    const unused = new Unused();
    await renewTables(cfg, load('rake'), unused);
    expect(held.pays).toEqual([1]);
    expect(unused.isEmpty).toBe(false);
    expect(held.name).toBe('rake');
    expect(unused.isEmpty).toBe(true);
    expect(cfg.get('tasks')!.get(0)).toBe(held);
});

it('refuses rows that come or go: the game may have counted them', async () => {
    const { cfg, load } = open();
    await load('sweep')();
    await expect(renewTables(cfg, load('sweep', [{ name: 'rake' }]), new Unused())).rejects.toThrow('other rows');
});
