import { getLoadSuffixInfo, SuffixType } from '../load/fileload_base';
import type { FileDependInfo } from '../util/depend';
import { FileSys } from './filesys.minigame';
import { EFileStatus, WX_DEPEND_MGR } from './wxdepend.minigame';

/** Pictures, models and sounds share a smaller quota, so that the configuration always finds room. */
export const isResource = (path: string) => {
    const [, type] = getLoadSuffixInfo(path);
    return type === SuffixType.RES || type === SuffixType.OBJ;
};

/** Promises room in the game's folder to a file that is about to come; false when there isn't enough. */
export const reserveRoom = ({ path, size }: FileDependInfo) =>
    isResource(path) ? WX_DEPEND_MGR.requireMainResSize(size) : WX_DEPEND_MGR.requireMainSize(size);

export const returnRoom = (path: string, size: number) =>
    isResource(path) ? WX_DEPEND_MGR.returnMainResSize(size) : WX_DEPEND_MGR.returnMainSize(size);

/** Takes a file out of the ledger; its room is free again. */
export const forgetMain = (path: string) => {
    const kept = WX_DEPEND_MGR.readMain(path);
    if (!kept) return;
    WX_DEPEND_MGR.updateMainSize(-kept.size, isResource(path));
    WX_DEPEND_MGR.deleteMain(path);
    WX_DEPEND_MGR.writeDepend();
};

/** Fetches a file to where the host keeps its own temporary ones. */
export const fetchToTemp = async (file: FileDependInfo) => {
    const path = await FileSys.download(file, false);
    WX_DEPEND_MGR.changeTempPath(file, path);
    return path;
};

/** Fetches a file into the game's folder. The phone may be fuller than the game's share tells: then the host lends room. */
export const fetchToMain = async (file: FileDependInfo) => {
    let path: string;
    try {
        path = await FileSys.download(file, true);
    } catch {
        return fetchToTemp(file);
    }
    forgetMain(file.path);
    WX_DEPEND_MGR.updateMainSize(file.size, isResource(file.path));
    WX_DEPEND_MGR.addMain(file);
    WX_DEPEND_MGR.writeDepend();
    return path;
};

const { HAS_CHANGE, NEED_WRITE, CAN_USE } = EFileStatus;

const findOrFetch = async (file: FileDependInfo): Promise<string> => {
    const { path } = file;
    const full = FileSys.fullLocalPath(FileSys.formatMainPath(path));
    // Players clean up their phones: what the ledger lists may be gone.
    if (WX_DEPEND_MGR.readMain(path) && !FileSys.isFileExist(full)) forgetMain(path);
    const [main, temp] = WX_DEPEND_MGR.check(file, isResource(path));
    if (main === CAN_USE) return full;
    if (main & NEED_WRITE) return fetchToMain(file);
    if (main === HAS_CHANGE) {
        FileSys.deleteFile(full).then(
            () => forgetMain(path),
            (error) => console.warn('zu_sys, an old file cannot be removed', error),
        );
    }
    return temp === CAN_USE ? WX_DEPEND_MGR.readTemp(path)!.path : fetchToTemp(file);
};

const underWay = new Map<string, Promise<string>>();

/** Where the device has the current copy of this file: the host itself reads it there. It is fetched when it isn't. */
export const localCopy = (file: FileDependInfo): Promise<string> => {
    let copy = underWay.get(file.path);
    if (!copy) {
        copy = findOrFetch(file).finally(() => underWay.delete(file.path));
        underWay.set(file.path, copy);
    }
    return copy;
};
