import { ZUSYS } from 'zu_sys/index';
import { FileLoadParam } from 'zu_sys/load/fileload_base';
import { type Step, startProgress } from 'zu_sys/load/start_progress';
import { retry } from 'zu_sys/net/retry';
import type { DirDependInfo } from 'zu_sys/util/depend';
import { loadRemainingFonts } from './fonts';

/** Patterns of the assets that a new school shows first. */
const first = [
    /^psd\/(first|secretary)\./,
    /^res_3d\/(griddata|images\/tips|effects\/eff_(begin|ti))/,
    /^res_3d\/models\/(light|transparent)/,
    /^res_3d\/models\/v2\/(schoolbg|gua|hea|aff|fin|off|was|ele|cla(?!04)|\w+_plot\.)/,
];
/**
 * Patterns of the assets that are loaded once the school is open, in the order in which the first guide needs them.
 * `preloadRest` skips assets that match none of them.
 */
const later = [
    /^psd\/(common|staff|played)\./,
    /^res_3d\/models\/mod\//,
    /^psd\/facilities|^res_3d\/effects\//,
    /^res_3d\/models\/v2\/can/,
    /^res_3d\/models\/|^psd\/(rare|figures)\./,
];
const isHigherGrade = (path: string) => /_[2-9]\./.test(path);

const pathsBelow = ({ files, children }: DirDependInfo): string[] => [
    ...files.map(({ path }) => path),
    ...children.flatMap(pathsBelow),
];

const allPaths = () => ['psd/', 'res_3d/'].flatMap((folder) => pathsBelow(ZUSYS.Depend.getDir(folder)!));

const isInitial = (path: string) => first.some((kind) => kind.test(path)) && !isHigherGrade(path);

/** Returns the packages of the school (`last_load`), and the assets that a new school shows first. */
export const initialAssets = () => [...ZUSYS.Env.get<string[]>('last_load'), ...allPaths().filter(isInitial)];

const rankOf = (path: string) => {
    const rank = later.findIndex((kind) => kind.test(path));
    return rank >= 0 && isHigherGrade(path) ? later.length : rank;
};

/** Size at which a batch is full. Small enough that an urgent request doesn't wait for long. */
const BATCH_BYTES = 400_000;

/**
 * Returns the assets in `later` that `initialAssets` leaves out, in batches, in the order in which a new school needs
 * them.
 */
export function laterAssets(): string[][] {
    const batches: string[][] = [];
    let size = BATCH_BYTES;
    const paths = allPaths().filter((path) => rankOf(path) >= 0 && !isInitial(path));
    for (const path of paths.sort((a, b) => rankOf(a) - rankOf(b))) {
        if (size >= BATCH_BYTES) batches.push([]);
        if (size >= BATCH_BYTES) size = 0;
        batches.at(-1)!.push(path);
        size += ZUSYS.Depend.getFile(path)!.size;
    }
    return batches;
}

/**
 * Downloads the files that aren't cached, and loads the code and configuration in `paths`. Returns the download, whose
 * files may still be waiting to be stored.
 */
async function fetchFiles(paths: string[], onProgress?: (part: number) => void) {
    const { BatchLoad, LoadPolicy } = ZUSYS.BatchLoad;
    const batch = new BatchLoad(paths);
    batch.addProcess((_path, _kind, total, loaded) => onProgress?.(loaded / total));
    if (!(await batch.start(LoadPolicy.DownOnly, LoadPolicy.DownOnly))) throw new Error('the download has failed');
    onProgress?.(1);
    return batch.download;
}

const steps = new Map<Step, Promise<unknown>>();

/** Downloads the files for a step of the start, once for all callers. After a failure, the next call tries again. */
export function fetchStep(step: Step, paths: string[]) {
    const known = steps.get(step);
    if (known) return known;
    const fetching = fetchFiles(paths, (part) => startProgress.report(step, part));
    steps.set(step, fetching);
    fetching.catch(() => steps.delete(step));
    return fetching;
}

const POLL_INTERVAL_MS = 100;
/** Time without progress after which preloading no longer waits for other downloads. */
const STALL_TIMEOUT_MS = 2000;
const pause = () => new Promise((done) => setTimeout(done, POLL_INTERVAL_MS));

const downloadState = () => [...FileLoadParam.downLoadSet].map(({ loaded, total }) => `${loaded}/${total}`).join();

/**
 * Resolves when no download is running and `countMissing` returns 0, or when neither has changed for `stallTimeout`
 * milliseconds. `countMissing` counts what isn't loaded yet, since cached files load without a download.
 */
export async function whenDownloadsSettle(stallTimeout: number, countMissing = () => 0) {
    let before = '';
    for (let unchangedFor = 0; unchangedFor < stallTimeout; unchangedFor += POLL_INTERVAL_MS) {
        const now = downloadState() + (countMissing() || '');
        if (!now && !before) return;
        if (now !== before) unchangedFor = 0;
        before = now;
        await pause();
    }
}

/**
 * Downloads the files that the player will need later, in small portions, so that urgent requests go first. Stops when
 * a file can't be cached: the next start would have to download it again.
 */
export async function preloadRest() {
    await loadRemainingFonts();
    for (const paths of laterAssets()) {
        await whenDownloadsSettle(STALL_TIMEOUT_MS);
        if (FileLoadParam.localStore?.isFull) return;
        const download = await retry(
            () => fetchFiles(paths),
            () => true,
        );
        await download.settled;
    }
}
