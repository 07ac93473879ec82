/*
 * Tests when waiting for downloads ends and when preloading stops. The first test runs on
 * simulated time and changes the shared `FileLoadParam.downLoadSet` by hand. The second needs real
 * time and replaces the file lists and the batch loader, so nothing is downloaded. `afterEach`
 * resets the shared state, which would otherwise leak into the next test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import { FileLoadParam } from 'zu_sys/load/fileload_base';
import { preloadRest, whenDownloadsSettle } from './preload';

vi.mock('./fonts', () => ({ loadRemainingFonts: async () => {} }));

const STALL_TIMEOUT_MS = 5000;

beforeEach(() => void vi.useFakeTimers());

afterEach(() => {
    vi.useRealTimers();
    FileLoadParam.downLoadSet.clear();
    FileLoadParam.localStore = null;
    vi.restoreAllMocks();
});

/** Number of milliseconds until the wait ends, while `step` runs every second. */
const timeOf = async (countMissing: () => number, step: (second: number) => void = () => {}) => {
    let isOver = false;
    const start = Date.now();
    whenDownloadsSettle(STALL_TIMEOUT_MS, countMissing).then(() => {
        isOver = true;
    });
    // The result is a multiple of 1000, since the end is noticed only between steps. The limit
    // ends the loop after 59 simulated seconds if the wait never does.
    for (let second = 1; !isOver && second < 60; second++) {
        await vi.advanceTimersByTimeAsync(1000);
        step(second);
    }
    return Date.now() - start;
};

it('waits for missing things while files are downloaded for them, and stops waiting when no download advances', async () => {
    expect(await timeOf(() => 0)).toBeLessThanOrEqual(1000);
    expect(await timeOf(() => 1)).toBeLessThanOrEqual(STALL_TIMEOUT_MS + 1000);

    const download = { loaded: 0, total: 20 };
    let missing = 1;
    const load = (second: number) => {
        // Nothing is requested in the first seconds, as between the download of a model and of the files it refers to.
        if (second === 2) FileLoadParam.downLoadSet.add(download as never);
        // From here the state changes every second, such as from `3/20` to `4/20`, so the 5
        // seconds without progress are never reached.
        download.loaded = second;
        if (second === 20) missing = 0;
        if (second === 20) FileLoadParam.downLoadSet.clear();
    };
    const time = await timeOf(() => missing, load);
    expect(time).toBeGreaterThanOrEqual(20_000);
    expect(time).toBeLessThanOrEqual(22_000);
});

it('stops preloading once a file could not be cached', async () => {
    vi.useRealTimers();
    // Each file fills a batch of 400,000 bytes by itself, so there are eight batches to download.
    const files = Array.from({ length: 8 }, (_, i) => ({ path: `psd/common.${i}.png`, size: 400_000 }));
    vi.spyOn(ZUSYS.Depend, 'getDir').mockImplementation(
        (folder) => ({ files: folder === 'psd/' ? files : [], children: [] }) as never,
    );
    vi.spyOn(ZUSYS.Depend, 'getFile').mockReturnValue({ size: 400_000 } as never);
    const store = { isFull: false };
    FileLoadParam.localStore = store as never;
    const downloads: string[][] = [];
    class Batch {
        download = { settled: new Promise<void>((done) => setTimeout(done, 10)) };
        constructor(paths: string[]) {
            downloads.push(paths);
            this.download.settled.then(() => {
                // This callback is registered before `preloadRest` awaits `settled`, so the store
                // is already full when the loop checks it before a fourth batch.
                store.isFull = downloads.length === 3;
            });
        }
        addProcess = () => {};
        /**
         * Any truthy result counts as success; otherwise `fetchFiles` would throw and the batch
         * would be retried.
         */
        start = async () => [];
    }
    vi.spyOn(ZUSYS.BatchLoad, 'BatchLoad').mockImplementation(Batch as never);
    await preloadRest();
    expect(downloads).toHaveLength(3);
});
