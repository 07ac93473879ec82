import { ResMgr } from 'engine/cache/res_mgr';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PICTURES, PictureStore, type Pixels } from './picture_store';

const pixels: Pixels = { alpha: true, format: -1, width: 10, height: 20, data: {}, bytes: 800 };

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
        (source) => reports.push(source),
    );
});
afterEach(() => {
    vi.useRealTimers();
});

it('loads a picture once for all who show it, and keeps it for as long as they do', () => {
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

it('asks again for a picture that failed, a few times, and then names it', () => {
    answer = () => undefined;
    store.hold('a', '');
    store.get('a');
    vi.advanceTimersByTime(60_000);
    store.get('a');
    expect([requests.length, reports]).toEqual([4, ['a']]);
});

it('shows a picture that comes at the second try, and none that nobody wants any more', () => {
    answer = () => undefined;
    store.hold('a', '');
    store.hold('b', '');
    store.get('a');
    store.get('b');
    answer = () => pixels;
    store.hold('', 'b');
    const { epoch } = store;
    vi.advanceTimersByTime(60_000);
    expect([requests, store.get('a')?.height, store.epoch > epoch]).toEqual([['a', 'b', 'a'], 20, true]);
});
