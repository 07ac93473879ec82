import type { HostStats } from '../host/minigame';
import type { FileDependInfo } from '../util/depend';
import { callHost } from './call_host.minigame';
import { FileSys } from './filesys.minigame';
import { EFileStatus, isResource, WX_DEPEND_MGR } from './wxdepend.minigame';

/** Who ends the game in the middle of a download loses no more than this of it. */
const LEDGER_DELAY_MS = 1000;

/** Takes a file out of the ledger; its room is free again. */
export const forgetMain = (path: string) => {
    const kept = WX_DEPEND_MGR.readMain(path);
    if (!kept) return;
    WX_DEPEND_MGR.updateMainSize(-kept.size, isResource(path));
    WX_DEPEND_MGR.deleteMain(path);
    WX_DEPEND_MGR.writeDepend(LEDGER_DELAY_MS);
};

/** Lists a file that lies in its place now, instead of what lay there before. */
export const keepMain = (file: FileDependInfo) => {
    forgetMain(file.path);
    WX_DEPEND_MGR.updateMainSize(file.size, isResource(file.path));
    WX_DEPEND_MGR.addMain(file);
    WX_DEPEND_MGR.writeDepend(LEDGER_DELAY_MS);
};

/** Removes from a folder of the game's what the list doesn't name: it would take up room unseen. */
export const removeUnlisted = async (folder: string): Promise<void> => {
    const dirPath = FileSys.fullLocalPath(FileSys.formatMainPath(folder));
    const { files } = await callHost<{ files: string[] }>((answer) => FileSys.fs.readdir({ dirPath, ...answer }));
    const check = async (path: string) => {
        // The list itself, and the one of all files that the game has.
        if (WX_DEPEND_MGR.readMain(path) || path.endsWith('.depend')) return;
        const { stats } = await FileSys.getFileInfo(FileSys.formatMainPath(path));
        await (stats.isDirectory() ? removeUnlisted(`${path}/`) : FileSys.deleteFile(FileSys.formatMainPath(path)));
    };
    await Promise.all(files.map((name) => check(folder + name)));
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
    keepMain(file);
    return path;
};

const { HAS_CHANGE, NEED_WRITE, CAN_USE } = EFileStatus;

const findOrFetch = async (file: FileDependInfo): Promise<string> => {
    const { path } = file;
    const full = FileSys.fullLocalPath(FileSys.formatMainPath(path));
    // Players clean up their phones, or switch them off in the middle of a write: what the ledger lists may be gone.
    const kept = WX_DEPEND_MGR.readMain(path);
    if (kept && (FileSys.getFileInfoSync(full) as Partial<HostStats>).size !== kept.size) forgetMain(path);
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

const pendingCopies = new Map<string, Promise<string>>();

/** Where the device has the current copy of this file: the host itself reads it there. It is fetched when it isn't. */
export const localCopy = (file: FileDependInfo): Promise<string> => {
    let copy = pendingCopies.get(file.path);
    if (!copy) {
        copy = findOrFetch(file).finally(() => pendingCopies.delete(file.path));
        pendingCopies.set(file.path, copy);
    }
    return copy;
};
