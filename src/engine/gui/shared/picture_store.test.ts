import { ResMgr } from 'engine/cache/res_mgr';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PICTURES, PictureStore, type Pixels, type Retry } from './picture_store';

const pixels: Pixels = { alpha: true, format: -1, width: 10, height: 20, data: {}, bytes: 800 };

const retry: Retry = async (attempt, isWanted, failed) => {
    for (let tries = 0; ; tries++) {
        try {
            return await attempt();
        } catch (reason) {
            if (tries === 0) failed(reason);
            await new Promise((done) => setTimeout(done, 1000));
            if (!isWanted()) throw reason;
        }
    }
};

let requests: string[];
let answer: (source: string) => Pixels | undefined;
let reports: string[];
let released: unknown[];
let store: PictureStore;
let cache: ResMgr;

beforeEach(() => {
    vi.useFakeTimers();
    requests = [];
    reports = [];
    released = [];
    answer = () => pixels;
    cache = new ResMgr(1e6);
    cache.register(PICTURES, 0, 1e6, 60);
    const uploader = { upload: () => ({}), blank: () => ({}), release: (handle: unknown) => released.push(handle) };
    store = new PictureStore(
        cache,
        (source) => source.charCodeAt(0),
        uploader,
        (source, done, fail) => {
            requests.push(source);
            const found = answer(source);
            if (found) done(found);
            else fail(new Error('lost'));
        },
        retry,
        (source) => reports.push(source),
    );
});
afterEach(() => {
    vi.useRealTimers();
});

it('loads a picture once for all nodes, and keeps it while a node shows it', () => {
    store.hold('a', '');
    store.hold('a', '');
    store.get('a');
    expect([store.get('a')?.width, requests]).toEqual([10, ['a']]);
    store.hold('', 'a');
    cache.collect(1);
    expect(released).toHaveLength(0);
    store.hold('b', 'a');
    cache.collect(1);
    expect([released.length, store.has('a')]).toEqual([1, false]);
});

it('retries a missing picture while a node shows it, and reports it once', async () => {
    answer = () => undefined;
    store.hold('a', '');
    store.hold('b', '');
    store.get('a');
    store.get('b');
    await vi.advanceTimersByTimeAsync(600_000);
    expect(reports).toEqual(['a', 'b']);
    store.hold('', 'b');
    requests = [];
    const { epoch } = store;
    answer = () => pixels;
    await vi.advanceTimersByTimeAsync(60_000);
    expect([requests, store.get('a')?.height, store.epoch > epoch]).toEqual([['a'], 20, true]);
});
