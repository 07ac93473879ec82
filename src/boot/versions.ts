import { HttpDownload } from 'zu_sys/net/http';
import { Store } from 'zu_sys/store/store';
import type { DependEntry } from 'zu_sys/util/depend';
import { utf8Decode } from 'zu_sys/util/utf8';

export interface Version {
    depend: string;
    imageDepend?: Record<string, string>;
}

interface Kept {
    version: Version;
    list: DependEntry[];
}

const keptKey = 'list';
const versionTimeout = 8000;
const listTimeout = 10000;

export const loadJson = async (domains: string[], path: string, timeout: number) =>
    JSON.parse(utf8Decode(await new HttpDownload(domains, path, timeout).start()));

/** Past every cache on the way. */
const fresh = (path: string) => `${path}?${Math.random()}`;

const openStore = async (name: string) => {
    try {
        return await Store.createStore(name);
    } catch {
        return Store.createMemoryStore(name);
    }
};

/** Which version the servers have, and the list of its files; without a connection those of the last start. */
export const findVersion = async (
    name: string,
    domains: string[],
    root: string,
    versionPath: string,
): Promise<Kept> => {
    const store = await openStore(`${name}_version`);
    const kept = await store.read<Kept>(keptKey).catch(() => undefined);
    try {
        const version: Version = await loadJson(domains, fresh(root + versionPath), versionTimeout);
        if (kept?.version.depend === version.depend) return { version, list: kept.list };
        const list: DependEntry[] = await loadJson(domains, fresh(root + version.depend), listTimeout);
        store.write(keptKey, { version, list }).catch((error) => console.warn('the file list cannot be kept', error));
        return { version, list };
    } catch (error) {
        if (!kept) throw error;
        console.warn('the version cannot be had, going on with the last one', error);
        return kept;
    }
};
