import { expect, test } from 'vitest';
import { ResMgr } from './res_mgr';

const GROUP = 65536;

function cacheOf(min: number, max: number, timeout: number, total = 1000) {
    const mgr = new ResMgr(total);
    mgr.register(GROUP, min, max, timeout);
    const dropped: number[] = [];
    const enter = (key: number, cost: number, group = GROUP) =>
        mgr.create(group, key, cost, { data: key, destroy: () => dropped.push(key) });
    return { mgr, dropped, enter };
}

test('keeps referenced resources, and drops others above the minimum, the longest unused first', () => {
    const { mgr, dropped, enter } = cacheOf(20, 100, 60);
    const [a, b, c] = [1, 2, 3].map((key) => enter(key, 10));
    const second = mgr.get(GROUP, 3);
    for (const reference of [c, b, a]) reference.free();
    c.free();
    mgr.collect(1);
    expect(dropped).toEqual([2]);
    expect(mgr.get(GROUP, 3)?.link.data).toBe(3);
    second?.free();
    expect(mgr.get(GROUP, 2)).toBeUndefined();
});

test('drops an unused resource after the timeout, which restarts with every use', () => {
    const { mgr, dropped, enter } = cacheOf(100, 100, 10);
    enter(1, 10).free();
    mgr.collect(1000);
    mgr.collect(1009);
    mgr.get(GROUP, 1)?.free();
    mgr.collect(1010);
    mgr.collect(1019);
    expect(dropped).toEqual([]);
    mgr.collect(1020);
    expect(dropped).toEqual([1]);
});

test('unreferenced resources exceed neither the limit of their group nor the total limit', () => {
    const { mgr, dropped, enter } = cacheOf(100, 100, 60, 150);
    mgr.register(7, 100, 100, 60);
    for (const key of [1, 2, 3]) enter(key, 40).free();
    expect(dropped).toEqual([1]);
    const held = enter(4, 90, 7);
    expect(dropped).toEqual([1, 2]);
    held.free();
    expect(dropped).toEqual([1, 2]);
});

test('rejects an existing key and an unknown group', () => {
    const { mgr, enter } = cacheOf(1, 1, 1);
    enter(1, 1);
    expect(() => enter(1, 1)).toThrow('resource exists');
    expect(() => mgr.get(3, 1)).toThrow('not registered');
});
