import type { Store } from '../store/store';
import { BaseTools } from '../util/base_tools';
import type { FileDependInfo } from '../util/depend';
import type { CodeLoad } from './code_load';
import type { Download } from './down_load';
import type { FileLoad } from './file_load';
import type { LocalLoad } from './local_load';
import type { PackageLoad } from './package_load';

/** How a loaded file is used. */
export enum SuffixType {
    /** Run as a script. */
    CODE = 1,
    /** Handed to the handler of the suffix. */
    CFG,
    /** Turned into an image, sound or font on demand. */
    OBJ,
    /** Kept as bytes in a `ResCache`. */
    RES,
}

/** Settings and state that all loads share. */
export const FileLoadParam = {
    urls: [] as string[],
    batchPath: '',
    /** Approximate maximum length of the folder tree in one batch request, in characters. */
    limitLength: 924,
    /** Maximum size of one batch, in bytes. A larger file gets a batch of its own. */
    sizeLimit: 8 * 1024 * 1024,
    localStore: null as Store | null,
    /**
     * Signs of the cached files by path; null until the store is open. Mini-games only list files that were downloaded
     * in this run.
     */
    localSign: null as Record<string, string> | null,
    SIGN_KEY: '',
    suffixMap: new Map<string, SuffixType>(),
    codeLoadSet: new Set<CodeLoad>(),
    localLoadSet: new Set<LocalLoad>(),
    downLoadSet: new Set<Download>(),
    packageLoadSet: new Set<PackageLoad>(),
};

/** Returns the longest suffix of the file's name that has a type, and that type. */
export const getLoadSuffixInfo = (path: string): [string, SuffixType] | [null, null] => {
    for (let suffix = BaseTools.filePseudoSuffix(path); suffix; suffix = BaseTools.filePseudoSuffix(suffix)) {
        const type = FileLoadParam.suffixMap.get(suffix);
        if (type) return [suffix, type];
    }
    return [null, null];
};

/**
 * Whether the game can't run without the file. That is true for code and configuration, but not for images and models.
 */
export const isEssential = (path: string) => {
    const [, type] = getLoadSuffixInfo(path);
    return type === SuffixType.CODE || type === SuffixType.CFG;
};

export const setCodeObjSuffix = (codeSuffixes: string[], objectSuffixes: (string | [string, number])[]) => {
    for (const suffix of codeSuffixes) FileLoadParam.suffixMap.set(suffix, SuffixType.CODE);
    for (const entry of objectSuffixes) {
        FileLoadParam.suffixMap.set(Array.isArray(entry) ? entry[0] : entry, SuffixType.OBJ);
    }
};

/** Lists the load in `active` until `work` settles. Failures are reported through the load's own result. */
export const waitLoad = async <L extends FileLoad, T>(
    load: L,
    active: Set<L>,
    work: Promise<T>,
): Promise<T | undefined> => {
    active.add(load);
    try {
        return await work;
    } catch {
        return undefined;
    } finally {
        active.delete(load);
    }
};

/** Returns the running load that contains this file. */
export const findLoad = <L extends FileLoad>(file: FileDependInfo, active: Set<L>): L | undefined => {
    for (const load of active) if (load.files.has(file.path)) return load;
    return undefined;
};

/** Returns the file's bytes from the load in `active` that contains it, or undefined if none does. */
export const checkWaitLoad = (
    file: FileDependInfo,
    active: Set<FileLoad>,
): Promise<Uint8Array | undefined> | undefined => {
    const load = findLoad(file, active);
    if (!load) return undefined;
    return new Promise((resolve, reject) => {
        load.addResult((bytes, error) => (error ? reject(error) : resolve(bytes?.get(file.path))));
    });
};

export const downingCount = () => FileLoadParam.downLoadSet.size;
export const loadingCount = () => FileLoadParam.localLoadSet.size;
export const codeingCount = () => FileLoadParam.codeLoadSet.size;
