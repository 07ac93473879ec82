import type { HostStats } from '../host/minigame';
import type { FileDependInfo } from '../util/depend';
import { callHost } from './call_host.minigame';
import { FileSys } from './filesys.minigame';
import { EFileStatus, isResource, WX_DEPEND_MGR } from './wxdepend.minigame';

/** Delay before the ledger is written. If the game is closed earlier, unlisted files are downloaded again. */
const LEDGER_DELAY_MS = 1000;

/** Removes the entry of a file, and subtracts the file's size from the used space. Doesn't delete the file. */
export const removeFromMain = (path: string) => {
    const listed = WX_DEPEND_MGR.readMain(path);
    if (!listed) return;
    WX_DEPEND_MGR.updateMainSize(-listed.size, isResource(path));
    WX_DEPEND_MGR.deleteMain(path);
    WX_DEPEND_MGR.writeDepend(LEDGER_DELAY_MS);
};

/** Enters a newly stored file in the ledger. Replaces the entry of its previous version. */
export const addToMain = (file: FileDependInfo) => {
    removeFromMain(file.path);
    WX_DEPEND_MGR.updateMainSize(file.size, isResource(file.path));
    WX_DEPEND_MGR.addMain(file);
    WX_DEPEND_MGR.writeDepend(LEDGER_DELAY_MS);
};

/** Deletes unlisted files from a folder of the game: since they aren't in the ledger, their space isn't counted. */
export const removeUnlisted = async (folder: string): Promise<void> => {
    const dirPath = FileSys.fullLocalPath(FileSys.formatMainPath(folder));
    const { files } = await callHost<{ files: string[] }>((answer) => FileSys.fs.readdir({ dirPath, ...answer }));
    const check = async (path: string) => {
        // Keeps the ledger itself, and the list of all game files.
        if (WX_DEPEND_MGR.readMain(path) || path.endsWith('.depend')) return;
        const { stats } = await FileSys.getFileInfo(FileSys.formatMainPath(path));
        await (stats.isDirectory() ? removeUnlisted(`${path}/`) : FileSys.deleteFile(FileSys.formatMainPath(path)));
    };
    await Promise.all(files.map((name) => check(folder + name)));
};

/** Downloads a file to the host's temporary files. */
export const fetchToTemp = async (file: FileDependInfo) => {
    const path = await FileSys.download(file, false);
    WX_DEPEND_MGR.changeTempPath(file, path);
    return path;
};

/**
 * Downloads a file into the game's folder. If that fails, for example because the phone is full, downloads it to the
 * host's temporary files.
 */
export const fetchToMain = async (file: FileDependInfo) => {
    let path: string;
    try {
        path = await FileSys.download(file, true);
    } catch {
        return fetchToTemp(file);
    }
    addToMain(file);
    return path;
};

const { HAS_CHANGE, NEED_WRITE, CAN_USE } = EFileStatus;

const findOrFetch = async (file: FileDependInfo): Promise<string> => {
    const { path } = file;
    const full = FileSys.fullLocalPath(FileSys.formatMainPath(path));
    // A file in the ledger may be missing or incomplete: players clean up their phones, or switch them off during a
    // write.
    const listed = WX_DEPEND_MGR.readMain(path);
    if (listed && (FileSys.getFileInfoSync(full) as Partial<HostStats>).size !== listed.size) removeFromMain(path);
    const [main, temp] = WX_DEPEND_MGR.check(file, isResource(path));
    if (main === CAN_USE) return full;
    if (main & NEED_WRITE) return fetchToMain(file);
    if (main === HAS_CHANGE) {
        FileSys.deleteFile(full).then(
            () => removeFromMain(path),
            (error) => console.warn('zu_sys, an old file cannot be removed', error),
        );
    }
    return temp === CAN_USE ? WX_DEPEND_MGR.readTemp(path)!.path : fetchToTemp(file);
};

const pendingCopies = new Map<string, Promise<string>>();

/** Returns the local path of a file's current version. Downloads that version if necessary. */
export const localCopy = (file: FileDependInfo): Promise<string> => {
    let copy = pendingCopies.get(file.path);
    if (!copy) {
        copy = findOrFetch(file).finally(() => pendingCopies.delete(file.path));
        pendingCopies.set(file.path, copy);
    }
    return copy;
};
