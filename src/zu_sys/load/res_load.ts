import type { FileDependInfo } from '../util/depend';
import { Download } from './down_load';
import { findUnstored } from './down_load_hook';
import { checkWaitLoad, FileLoadParam, getLoadSuffixInfo, waitLoad } from './fileload_base';
import { LocalLoad } from './local_load';
import { ResCacheMap } from './res_cache';
import { checkLocalSign } from './sign';

/** Single files that are requested within this time share one download. */
const GROUP_DELAY_MS = 34;

let pending: Download | undefined;

const startPending = () => {
    const download = pending!;
    pending = undefined;
    waitLoad(download, FileLoadParam.downLoadSet, download.start());
};

const downloadGrouped = (file: FileDependInfo) => {
    if (!pending) {
        pending = new Download();
        setTimeout(startPending, GROUP_DELAY_MS);
    }
    if (!pending.files.has(file.path)) pending.add(file);
    return checkWaitLoad(file, new Set([pending]))!;
};

const readLocal = (file: FileDependInfo) => {
    const joined = checkWaitLoad(file, FileLoadParam.localLoadSet);
    if (joined) return joined;
    const load = new LocalLoad();
    load.add(file);
    const result = checkWaitLoad(file, new Set([load]))!;
    waitLoad(load, FileLoadParam.localLoadSet, load.start());
    return result;
};

/** Returns the bytes of a file: from memory, from the device, or from a server. */
export const loadRes = async (file: FileDependInfo): Promise<Uint8Array> => {
    const [suffix] = getLoadSuffixInfo(file.path);
    const cached = suffix && ResCacheMap.getCache(suffix)?.remove(file.path);
    if (cached) return cached;
    const bytes =
        (checkLocalSign(file, file.path) && (await readLocal(file))) ||
        findUnstored(file) ||
        (await (checkWaitLoad(file, FileLoadParam.downLoadSet) ?? downloadGrouped(file)));
    if (!bytes) throw new Error(`no server has ${file.path}`);
    return bytes;
};
