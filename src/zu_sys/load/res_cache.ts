import { FileLoadParam, SuffixType } from './fileload_base';

const COLLECT_INTERVAL_MS = 60000;

/** Files that were loaded in advance. Each can be taken out once. */
export class ResCache {
    readonly map = new Map<string, { data: Uint8Array; time: number }>();
    size = 0;

    constructor(
        readonly timeout: number,
        readonly limit: number,
    ) {}

    add(path: string, data: Uint8Array) {
        this.size += data.byteLength - (this.map.get(path)?.data.byteLength ?? 0);
        this.map.set(path, { data, time: Date.now() + this.timeout });
        ResCacheMap.startCollectTimer();
    }

    remove(path: string): Uint8Array | undefined {
        const entry = this.map.get(path);
        if (!entry) return undefined;
        this.map.delete(path);
        this.size -= entry.data.byteLength;
        return entry.data;
    }

    collectTime(now: number) {
        for (const [path, { time }] of this.map) if (time <= now) this.remove(path);
    }

    /** Removes the oldest entries until the cache is below its limit. Does nothing if there is only one entry. */
    collectSize() {
        if (this.map.size < 2) return;
        for (const path of this.map.keys()) {
            if (this.size < this.limit) return;
            this.remove(path);
        }
    }
}

const caches = new Map<string, ResCache>();
let isCollecting = false;

export const ResCacheMap = {
    getCache: (suffix: string) => caches.get(suffix),

    setResCache(suffix: string, timeout: number, limit: number) {
        FileLoadParam.suffixMap.set(suffix, SuffixType.RES);
        caches.set(suffix, new ResCache(timeout, limit));
    },

    /** Removes old entries from all caches. Returns whether the caches are empty. */
    collect(now: number) {
        for (const cache of caches.values()) {
            cache.collectTime(now);
            cache.collectSize();
        }
        return [...caches.values()].every(({ map }) => map.size === 0);
    },

    startCollectTimer() {
        if (isCollecting) return;
        ResCacheMap.collectTimer();
    },

    collectTimer() {
        isCollecting = !ResCacheMap.collect(Date.now());
        if (isCollecting) setTimeout(ResCacheMap.collectTimer, COLLECT_INTERVAL_MS);
    },
};
