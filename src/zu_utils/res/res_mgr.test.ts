/*
 * Checks how owners share, release and replace cached values. The fake loader leaves its promises
 * in `pending`, so a test decides whether an owner lets go before or after the value arrives.
 * Registering `PICTURE` before each test creates a new `ResType` with its own group, so pictures
 * cached by earlier tests aren't found again under the same name.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import type { Kind } from './res';
import { RES_MGR, ResTab, register } from './res_mgr';

interface Picture {
    name: string;
}
const PICTURE: Kind<Picture> = 'TEST_PICTURE';
const FILE: Kind<Uint8Array> = 'TEST_FILE';

/** Pending loads, which the tests complete. */
let pending: { name: string; resolve(value: Picture): void; reject(error: unknown): void }[];
const destroy = vi.fn();
/**
 * `startLoad` calls the loader synchronously, so an entry is in `pending` as soon as `tab.load`
 * returns, and `arrive` needs no wait before it.
 */
const load = vi.fn(
    (_tab: ResTab, _kind: string, name: string) =>
        new Promise<Picture>((resolve, reject) => pending.push({ name, resolve, reject })),
);
const arrive = () => {
    // `splice(0)` empties the list while taking its entries, so a later call handles new loads
    // only.
    for (const { name, resolve } of pending.splice(0)) resolve({ name });
};
const collect = () => RES_MGR.inner.collect(1);

beforeEach(() => {
    pending = [];
    // This clears the recorded calls, but `load` keeps its implementation.
    vi.clearAllMocks();
    // Replacing is necessary because the kind stays registered between tests. The cost of 100 lies
    // between the limits of 10 and 1000.
    register(PICTURE, load, destroy, () => 100, true, 60, 10, 1000);
});

test('two owners of one image cause one request; after both have released it, it is destroyed once', async () => {
    const [a, b] = [new ResTab(), new ResTab()];
    const both = Promise.all([a.load(PICTURE, 'x'), b.load(PICTURE, 'x')]);
    arrive();
    const [first, second] = await both;
    expect(load).toHaveBeenCalledTimes(1);
    expect(first.link).toBe(second.link);
    a.clear();
    collect();
    expect(destroy).not.toHaveBeenCalled();
    // This needs no `arrive`: `b` still holds the picture, so it comes from the cache.
    const third = await new ResTab().load(PICTURE, 'x');
    b.clear();
    third.free();
    // The second call must not release the reference again.
    third.free();
    collect();
    collect();
    expect(destroy.mock.calls).toEqual([[{ name: 'x' }]]);
    expect(load).toHaveBeenCalledTimes(1);
});

test('a value that is loaded too late for its owner is destroyed, unless another owner waits for it', async () => {
    const [gone, stays] = [new ResTab(), new ResTab()];
    // For `shared`, `waiting` falls from 2 to 1 when `gone` fails, so the value survives and
    // `stays` caches it. For `alone` it falls from 1 to 0 with `kept` still false, so the value is
    // destroyed.
    const lost = [gone.load(PICTURE, 'alone'), gone.load(PICTURE, 'shared')];
    const kept = stays.load(PICTURE, 'shared');
    gone.clear();
    arrive();
    for (const load of lost) {
        // The prefix appears twice because `wait` throws this error inside its own `try`, whose
        // `catch` adds the prefix again.
        await expect(load).rejects.toThrow('res_mgr load failed, res_mgr load failed, resTab has released');
    }
    expect((await kept).link).toEqual({ name: 'shared' });
    // `discard` destroys the value in a `then` callback, so this gives it another microtask to
    // run.
    await Promise.resolve();
    expect(destroy.mock.calls).toEqual([[{ name: 'alone' }]]);
});

test('a failure rejects all waiting loads, and the next request tries again', async () => {
    const tab = new ResTab();
    const loads = [tab.load(PICTURE, 'x'), new ResTab().load(PICTURE, 'x')];
    // Both loads share one request, hence a single pending entry.
    pending[0].reject(new Error('no net'));
    for (const failed of loads) await expect(failed).rejects.toThrow('res_mgr load failed, no net');
    expect(tab.resList).toEqual([]);
    pending = [];
    const again = tab.load(PICTURE, 'x');
    arrive();
    expect((await again).link.name).toBe('x');
    expect(destroy).not.toHaveBeenCalled();
});

test('a value made by a caller is cached once, with the size of its file if its type defines none', () => {
    ZUSYS.Depend.Init([['test/a.bin', 40, 'sign', null]]);
    register(FILE, async () => new Uint8Array(), undefined, undefined, true);
    const tab = new ResTab();
    const bytes = new Uint8Array(1);
    const res = tab.createRes('test/a.bin', FILE, bytes);
    // The second array is ignored, as the name is already cached.
    expect(tab.createRes('test/a.bin', FILE, new Uint8Array(2)).link).toBe(bytes);
    expect(tab.get(FILE, 'test/a.bin')?.link).toBe(bytes);
    expect(tab.get(FILE, 'test/b.bin')).toBeUndefined();
    expect(() => tab.createRes('test/b.bin', FILE, bytes)).toThrow('the size of test/b.bin is unknown');
    // The setter changes the shared cache record, so other references to this file see the new
    // value too.
    res.link = new Uint8Array(3);
    expect(tab.get(FILE, 'test/a.bin')?.link).toHaveLength(3);
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    tab.clear();
    for (const seconds of [1, 1000]) RES_MGR.inner.collect(seconds);
    expect(log).toHaveBeenCalledWith(`${FILE}:test/a.bin`);
});

test('a type is registered once, with the limits from the environment', () => {
    expect(() => register(PICTURE, load)).toThrow('type has registered, type = TEST_PICTURE');
    // An unknown kind throws at once instead of rejecting, because `load` isn't async and checks
    // the kind first.
    expect(() => new ResTab().load('NO_KIND', 'x')).toThrow("type isn't registered, type = NO_KIND");
    const limits = vi.spyOn(RES_MGR.inner, 'register');
    ZUSYS.Env.set('res_cache_size', 1024);
    ZUSYS.Env.set('res_timeout', { TEST_PICTURE: 20000 });
    register(PICTURE, load, destroy, undefined, true);
    register(FILE, async () => new Uint8Array(), undefined, undefined, true);
    // The group id is dropped, as it depends on how many types were created before. The single
    // size applies to both kinds, but the timeout names just one, so `FILE` gets the default of
    // 60. The maximum is 10 × 2^20 = 10485760.
    expect(limits.mock.calls.map(([, ...rest]) => rest)).toEqual([
        [1024, 10485760, 20000],
        [1024, 10485760, 60],
    ]);
});
