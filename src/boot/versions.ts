import { Store } from 'zu_sys/store/store';
import type { DependEntry } from 'zu_sys/util/depend';
import { loadJson } from './load_json';

export interface Version {
    depend: string;
    /** Hash of the record formats in which the server's tables are encoded. */
    form?: string;
    imageDepend?: Record<string, string>;
}

export interface Known {
    version: Version;
    list: DependEntry[];
}

/** Stores the version and the file list for the next start. */
interface Memory {
    read(): Promise<Known | undefined>;
    write(known: Known): Promise<unknown>;
}

const STORE_KEY = 'list';
const VERSION_TIMEOUT_MS = 8000;
const LIST_TIMEOUT_MS = 10000;

/** Adds a random query, so that no cache answers the request. */
const uncached = (path: string) => `${path}?${Math.random()}`;

/**
 * Returns the server's version and its file list; without a connection those of the last start. Returns undefined if
 * the server has tables that this game can't read; nothing is stored in that case.
 *
 * @param form hash of the record formats of this game, if its code comes from somewhere else than the tables
 */
export const requestVersion = async (
    memory: Memory,
    domains: string[],
    root: string,
    versionPath: string,
    form?: string,
): Promise<Known | undefined> => {
    const response: Promise<Version> = loadJson(domains, uncached(root + versionPath), VERSION_TIMEOUT_MS);
    response.catch(() => {});
    const known = await memory.read().catch(() => undefined);
    try {
        const version = await response;
        if (form && version.form && version.form !== form) return undefined;
        const isKnown = known?.version.depend === version.depend && known.version.form === version.form;
        if (isKnown) return { version, list: known.list };
        const list: DependEntry[] = await loadJson(domains, uncached(root + version.depend), LIST_TIMEOUT_MS);
        memory.write({ version, list }).catch((error) => console.warn('the file list could not be stored', error));
        return { version, list };
    } catch (error) {
        // The host may have updated the game since the last start, so that it can't read the old tables. Lists stored
        // by early versions of the game have no `form`, and are rejected too.
        if (!known || (form && known.version.form !== form)) throw error;
        console.warn('the version could not be loaded, using the last one', error);
        return known;
    }
};

const openStore = async (name: string) => {
    try {
        return await Store.createStore(name);
    } catch {
        return Store.createMemoryStore(name);
    }
};

export const findVersion = (name: string, domains: string[], root: string, versionPath: string) => {
    const store = openStore(`${name}_version`);
    const memory = {
        read: async () => (await store).read<Known>(STORE_KEY),
        write: async (known: Known) => (await store).write(STORE_KEY, known),
    };
    return requestVersion(memory, domains, root, versionPath);
};
