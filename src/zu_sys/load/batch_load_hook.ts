import type { FileDependInfo } from '../util/depend';
import * as Log from '../util/log';
import type { BatchLoad } from './batch_load';
import { cfgMap, cfgTempMap } from './cfg_tools';
import { FileLoadParam, getLoadSuffixInfo, SuffixType } from './fileload_base';
import { ResCacheMap } from './res_cache';
import { getSign } from './sign';

/** What a batch does with the files of one type. */
export enum LoadPolicy {
    /** Doesn't load the files. */
    No = 1,
    /** Downloads files that aren't cached or are outdated, but doesn't read cached files. */
    DownOnly,
    All,
}

const name = 'zu_sys/load/batch_load_hook';

/**
 * Reads the cached file if it is current; otherwise downloads it. Joins a running load that contains the file. With
 * `downOnly`, doesn't read cached files.
 */
const downOrload = (batch: BatchLoad, file: FileDependInfo, downOnly: boolean) => {
    if (file.sign !== getSign(file.path)) batch.joinOrAdd(file, FileLoadParam.downLoadSet, batch.download);
    else if (!downOnly) batch.joinOrAdd(file, FileLoadParam.localLoadSet, batch.localLoad);
};

const decisions: Record<SuffixType, (batch: BatchLoad, file: FileDependInfo, suffix: string) => void> = {
    [SuffixType.CFG](batch, file) {
        const handling = cfgMap.get(file.path);
        if (handling) batch.waitFor(handling);
        else if (!cfgTempMap.has(file.path) && batch.cfgLoadPolicy > LoadPolicy.No) {
            downOrload(batch, file, batch.cfgLoadPolicy === LoadPolicy.DownOnly);
        }
    },
    [SuffixType.CODE](batch, file) {
        if (batch.codeLoadPolicy === LoadPolicy.All) batch.joinOrAdd(file, FileLoadParam.codeLoadSet, batch.codeLoad);
    },
    [SuffixType.RES](batch, file, suffix) {
        if (ResCacheMap.getCache(suffix)?.map.has(file.path) || batch.resLoadPolicy === LoadPolicy.No) return;
        downOrload(batch, file, batch.resLoadPolicy === LoadPolicy.DownOnly);
    },
    [SuffixType.OBJ](batch, file, suffix) {
        if (ResCacheMap.getCache(suffix)?.map.has(file.path) || batch.objectLoadPolicy === LoadPolicy.No) return;
        downOrload(batch, file, batch.objectLoadPolicy === LoadPolicy.DownOnly);
    },
};

/** Decides whether and how the batch loads a file. */
export const decide = (batch: BatchLoad, file: FileDependInfo) => {
    if (file.size === 0) return;
    const [suffix, type] = getLoadSuffixInfo(file.path);
    if (type) decisions[type](batch, file, suffix!);
    else if (Log.cc.warn(name)) Log.log(`batch load, invalid suffix, file: ${file.path}`);
};
