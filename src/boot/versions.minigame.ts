import type { DependEntry } from 'zu_sys/util/depend';
import { FileSys } from 'zu_sys/wx/filesys.minigame';
import { loadJson, type Version } from './versions';

const versionTimeout = 8000;
const listTimeout = 10000;

/** Past every cache on the way. */
const fresh = (path: string) => `${path}?${Math.random()}`;

const readKept = async (file: string): Promise<DependEntry[] | undefined> => {
    try {
        return JSON.parse(await FileSys.readFile<string>(file, 'utf8'));
    } catch {
        return undefined;
    }
};

/** Which version the servers have, and the list of its files; without a connection those of the last start. */
export const findVersion = async (name: string, domains: string[], root: string, versionPath: string) => {
    const file = `${name}/.depend`;
    const key = `${name}_version`;
    const keptName = localStorage.getItem(key);
    const keep = async (list: DependEntry[], depend: string) => {
        // Until the new list is whole the old name must not stand for it.
        localStorage.removeItem(key);
        await FileSys.writeFile(file, JSON.stringify(list), 'utf8');
        localStorage.setItem(key, depend);
    };
    try {
        const version: Version = await loadJson(domains, fresh(root + versionPath), versionTimeout);
        const kept = version.depend === keptName && (await readKept(file));
        if (kept) return { version, list: kept };
        const list: DependEntry[] = await loadJson(domains, fresh(root + version.depend), listTimeout);
        keep(list, version.depend).catch((error) => console.warn('the file list cannot be kept', error));
        return { version, list };
    } catch (error) {
        const list = keptName && (await readKept(file));
        if (!list) throw error;
        console.warn('the version cannot be had, going on with the last one', error);
        return { version: { depend: keptName }, list };
    }
};
