import { BaseTools } from '../util/base_tools';
import type { BinMap } from './file_load';
import { FileLoadParam, getLoadSuffixInfo, SuffixType } from './fileload_base';
import { ResCacheMap } from './res_cache';

/** Processes a config file. Resolves with false if the file must not be processed again. */
export type CfgHandler = (path: string, bytes: Uint8Array) => Promise<unknown>;

/** Handler for the files of each suffix; null until one is set. */
export const handlerMap = new Map<string, CfgHandler | null>();
/** Results of the running handlers by path. A handler that resolves with false keeps its entry. */
export const cfgMap = new Map<string, Promise<unknown>>();
/** Files that wait for a handler of their suffix. They stay here if that handler fails or resolves with false. */
export const cfgTempMap = new Map<string, Uint8Array>();

const hasSuffix = (path: string, suffix: string) => {
    for (let part = BaseTools.filePseudoSuffix(path); part; part = BaseTools.filePseudoSuffix(part)) {
        if (part === suffix) return true;
    }
    return false;
};

export const setCfgHandler = async (suffix: string, handler: CfgHandler | null): Promise<void> => {
    FileLoadParam.suffixMap.set(suffix, SuffixType.CFG);
    handlerMap.set(suffix, handler);
    if (!handler) return;
    const waiting = [...cfgTempMap].filter(([path]) => hasSuffix(path, suffix));
    await Promise.all(
        waiting.map(async ([path, bytes]) => {
            if ((await handler(path, bytes)) !== false) cfgTempMap.delete(path);
        }),
    );
};

export const handleCfg = async (path: string, bytes: Uint8Array, suffix: string): Promise<void> => {
    const handler = handlerMap.get(suffix);
    if (!handler) {
        cfgTempMap.set(path, bytes);
        return;
    }
    let work = cfgMap.get(path);
    if (!work) {
        work = handler(path, bytes);
        cfgMap.set(path, work);
        // Removes the entry after a failure too, so that the file can be loaded again.
        const removeEntry = (result: unknown) => result !== false && cfgMap.delete(path);
        work.then(removeEntry, removeEntry);
    }
    await work;
};

/** Passes loaded files to the handler or the cache for their suffix. */
export const handleBinMap = async (files: BinMap | null | undefined): Promise<void> => {
    if (!files) {
        console.error('zu_sys, handleBinMap, map = null');
        throw new Error('zu_sys, handleBinMap, map = null');
    }
    const works: Promise<void>[] = [];
    for (const [path, bytes] of files) {
        const [suffix, type] = getLoadSuffixInfo(path);
        if (type === SuffixType.CFG) works.push(handleCfg(path, bytes, suffix!));
        else if (type === SuffixType.RES || type === SuffixType.OBJ) ResCacheMap.getCache(suffix!)?.add(path, bytes);
    }
    await Promise.all(works);
};
