/*
 * Gives the game promise-based and synchronous access to its folder on the host, and downloads
 * game files into it. `init` has to run first, since it sets the file system manager and the root
 * that the other methods use. Paths may be relative to the root or full, because `fullLocalPath`
 * brings them to one form before they reach the host. Writes create the parent folders through
 * `prepareDir`, and downloads try one server after another while a timer watches for stalled
 * transfers.
 */
import type { Answer, HostError, HostFiles, HostStats } from '../host/minigame';
import { transfers } from '../net/http';
import { reportRequest } from '../net/retry';
import { CONFLICT, reportOutdatedFiles } from '../setup/update_notice';
import type { FileDependInfo } from '../util/depend';
import { Env } from '../util/env';
import * as Log from '../util/log';
import { callHost } from './call_host.minigame';
import { WX_DEPEND_MGR } from './wxdepend.minigame';

const name = 'zu_sys/wx/filesys';

const CHECK_INTERVAL_MS = 1000;
const IDLE_TIMEOUT_MS = 15_000;
/** Bytes per millisecond of the slowest usable connection. */
const MIN_BYTES_PER_MS = 20;

/**
 * Returns the time without progress after which a download fails, in milliseconds. It grows with the size, since some
 * hosts report no progress during a download.
 */
export const idleTimeoutFor = (size: number) => IDLE_TIMEOUT_MS + size / MIN_BYTES_PER_MS;

/**
 * Host errors carry `errMsg`, while JavaScript errors carry `message`.
 */
const messageOf = (error: unknown) => (error as HostError).errMsg ?? (error as Error).message;

/** Calls the host for one file, and adds its path to an error. */
const callForPath = async <T>(path: string, call: (answer: Answer<T>) => void): Promise<T> => {
    try {
        return await callHost(call);
    } catch (error) {
        // Extends the error object itself instead of wrapping it, so its `errMsg` stays readable
        // for callers.
        throw Object.assign(error as HostError, { path });
    }
};

interface Downloaded {
    /**
     * A response with an error status also arrives through `success`, so the caller has to check
     * this.
     */
    statusCode: number;
    filePath?: string;
    tempFilePath?: string;
}

/** Makes the host download a file. Aborts the download if it hangs, since the host's own timeout is a minute. */
const download = (url: string, target: { filePath?: string }, size: number) =>
    new Promise<Downloaded>((success, fail) => {
        // `task` is assigned further down. That works because `abort` is only called later, after
        // the host has returned the task.
        const transfer = { lastActive: Date.now(), abort: () => task.abort() };
        // A file of 1,000,000 bytes may stay idle for 15,000 + 50,000 = 65,000 ms. Aborting
        // doesn't settle the promise by itself: that happens when the host calls `fail`.
        const check = () => Date.now() - transfer.lastActive > idleTimeoutFor(size) && task.abort();
        const timer = setInterval(check, CHECK_INTERVAL_MS);
        // Runs after success and failure alike. Without it, the timer would go on and the transfer
        // would stay in the shared set.
        const complete = () => {
            clearInterval(timer);
            transfers.delete(transfer);
        };
        transfers.add(transfer);
        const task = wx.downloadFile({ url, ...target, success, fail, complete });
        // Some hosts lack this method. Then nothing here renews `lastActive`, and the idle limit
        // applies to the whole download.
        task.onProgressUpdate?.(() => {
            transfer.lastActive = Date.now();
        });
    });

/** Whether the game runs in the host's developer tool, which can only create one folder at a time. */
const isDevTool = () =>
    `${Env.get('user_agent') ?? ''}`.toLowerCase().includes('devtools') ||
    wx.getSystemInfoSync().platform === 'devtools';

/** Files in the folder that the host keeps for this game. */
export const FileSys = {
    fs: undefined as unknown as HostFiles,
    root: '',
    /** Start of all full paths, including those of the host's temporary files. */
    localFlag: '',
    projectName: '',

    init() {
        FileSys.fs = wx.getFileSystemManager();
        FileSys.root = `${wx.env.USER_DATA_PATH}/`;
        FileSys.localFlag = `${FileSys.root.split(':')[0]}://`;
    },

    formatDir: (dir: string) => (dir.endsWith('/') ? dir : `${dir}/`),
    formatMainPath: (path: string): string => `${FileSys.projectName}/${path}`,

    fullLocalPath(path: string): string {
        const plain = path.startsWith('/') ? path.slice(1) : path;
        return plain.includes(FileSys.localFlag) ? plain : FileSys.root + plain;
    },

    // The host reports a missing path by throwing, and any other error counts as missing as well.
    // `prepareDir` relies on this check for folders too.
    isFileExist(path: string): boolean {
        try {
            FileSys.fs.accessSync(FileSys.fullLocalPath(path));
            return true;
        } catch {
            return false;
        }
    },

    /** Creates the parent folders of a file. */
    prepareDir(path: string) {
        const inner = path.replace(FileSys.root, '');
        const make = (end: number, isDeep: boolean) => {
            const dir = FileSys.fullLocalPath(inner.slice(0, end));
            if (!FileSys.isFileExist(dir)) FileSys.fs.mkdirSync(dir, isDeep);
        };
        const last = inner.lastIndexOf('/');
        // A file directly in the root needs no folder.
        if (last <= 0) return;
        if (!isDevTool()) return make(last, true);
        // For `a/b/c.txt` this creates `a` and then `a/b`. The order matters, since each call
        // needs an existing parent.
        for (let end = inner.indexOf('/', 1); end > 0; end = inner.indexOf('/', end + 1)) make(end, false);
    },

    async clearDir(dir?: string): Promise<void> {
        const { fs } = FileSys;
        const full = FileSys.fullLocalPath(dir ?? FileSys.root);
        const removeDir = (dirPath: string) => callHost((answer) => fs.rmdir({ dirPath, recursive: true, ...answer }));
        // `formatDir` makes the comparison independent of a final slash. The root itself is kept,
        // and only its entries are removed.
        if (FileSys.formatDir(full) !== FileSys.root) {
            await removeDir(full);
            return;
        }
        const { files } = await callHost<{ files: string[] }>((answer) => fs.readdir({ dirPath: full, ...answer }));
        const remove = async (path: string) => {
            const { stats } = await FileSys.getFileInfo(path);
            await (stats.isDirectory() ? removeDir(path) : FileSys.deleteFile(path));
        };
        // The entries are removed in parallel. The first failure rejects the result, but removals
        // that have already started continue.
        await Promise.all(files.map((file) => remove(FileSys.root + file)));
    },

    // Unlike `clearDir`, this logs an error instead of passing it on. The first error also ends
    // the loop, so later entries of the root stay.
    clearDirSync(dir?: string): void {
        const { fs } = FileSys;
        const full = FileSys.fullLocalPath(dir ?? FileSys.root);
        try {
            const isRoot = FileSys.formatDir(full) === FileSys.root;
            if (!isRoot) fs.rmdirSync(full, true);
            for (const file of isRoot ? fs.readdirSync(full) : []) {
                const path = FileSys.root + file;
                if (fs.statSync(path).isDirectory()) fs.rmdirSync(path, true);
                else fs.unlinkSync(path);
            }
        } catch (error) {
            console.warn('clearDirSync:', full, error);
        }
    },

    /** Lists the folders and files below `dir`, at any depth. */
    listUserFiles(dir?: string) {
        // The paths start with `dir` as it was passed: `a` gives `a/b.txt`, while the default
        // gives full paths.
        const found = { dir: [] as string[], file: [] as string[], err: undefined as unknown };
        const list = (folder: string) => {
            // Each folder catches its own error, so an unreadable subfolder doesn't stop the
            // listing of its parent. `err` keeps the last error only.
            try {
                for (const entry of FileSys.fs.readdirSync(FileSys.fullLocalPath(folder))) {
                    const path = folder + entry;
                    const isFolder = FileSys.fs.statSync(FileSys.fullLocalPath(path)).isDirectory();
                    found[isFolder ? 'dir' : 'file'].push(path);
                    if (isFolder) list(`${path}/`);
                }
            } catch (error) {
                found.err = error;
            }
        };
        list(FileSys.formatDir(dir ?? FileSys.root));
        return found;
    },

    // Never throws for a failed read: the caller has to look at `status` before using `data`.
    readFileSync(path: string, encoding?: string) {
        try {
            return { data: FileSys.fs.readFileSync(FileSys.fullLocalPath(path), encoding), status: 'OK' as const };
        } catch (error) {
            return { status: 'ERR' as const, msg: messageOf(error) };
        }
    },

    // `T` isn't checked at run time. It should be `string` exactly when `encoding` is passed.
    async readFile<T extends ArrayBuffer | string = ArrayBuffer>(path: string, encoding?: 'utf8'): Promise<T> {
        const filePath = FileSys.fullLocalPath(path);
        const options = encoding ? { filePath, encoding } : { filePath };
        const read = (answer: Answer<{ data: T }>) =>
            FileSys.fs.readFile({ ...options, ...(answer as Answer<{ data: ArrayBuffer | string }>) });
        return (await callForPath(filePath, read)).data;
    },

    async getFileInfo(path: string): Promise<{ path: string; stats: HostStats }> {
        const full = FileSys.fullLocalPath(path);
        const call = (answer: Answer<{ stats: HostStats }>) => FileSys.fs.stat({ path: full, ...answer });
        return { path: full, stats: (await callForPath(full, call)).stats };
    },

    // Returns the error instead of throwing it. An error has no `size`, so a comparison with an
    // expected size fails for a missing file, which `findOrFetch` uses.
    getFileInfoSync(path: string): HostStats | HostError {
        try {
            return FileSys.fs.statSync(FileSys.fullLocalPath(path));
        } catch (error) {
            return error as HostError;
        }
    },

    async writeFile(path: string, data: ArrayBuffer | string, encoding?: string): Promise<unknown> {
        const filePath = FileSys.fullLocalPath(path);
        try {
            // Inside the `try`, so that a folder that can't be created is logged like a failed
            // write.
            FileSys.prepareDir(filePath);
            const options = { filePath, data, encoding: typeof data === 'string' ? encoding : 'binary' };
            return await callHost((answer) => FileSys.fs.writeFile({ ...options, ...answer }));
        } catch (error) {
            console.warn(`异步写文件失败 ${path}`);
            console.warn(`已记录写文件大小 ${WX_DEPEND_MGR.readMainSize()}`);
            // Callers depend on the rejection: `WriteFileQueue` enters a file in the ledger only
            // if this succeeds.
            throw error;
        }
    },

    writeFileSync(path: string, data: ArrayBuffer | string): void {
        const full = FileSys.fullLocalPath(path);
        FileSys.prepareDir(full);
        FileSys.fs.writeFileSync(full, data);
    },

    deleteFile: (path: string): Promise<unknown> =>
        callHost((answer) => FileSys.fs.unlink({ filePath: FileSys.fullLocalPath(path), ...answer })),

    deleteFileSync: (path: string): void => FileSys.fs.unlinkSync(FileSys.fullLocalPath(path)),

    /**
     * Downloads a game file from the first server that has it, into the game's folder or to the host's temporary files.
     * Returns the full path.
     */
    async download(file: FileDependInfo, toMain: boolean, from = 0): Promise<string> {
        const { path, sign, size } = file;
        const domains = Env.get<string[]>('domains');
        const root = Env.get<string>('root_path');
        // Without `filePath`, the host chooses a temporary path and returns it as `tempFilePath`.
        const target = toMain ? { filePath: FileSys.fullLocalPath(FileSys.formatMainPath(path)) } : {};
        // An error here rejects at once, before any server is tried. `fetchToMain` then falls back
        // to temporary files.
        if (target.filePath) FileSys.prepareDir(target.filePath);
        // `from` skips that many servers at the start of the list.
        for (const domain of domains.slice(from)) {
            const url = `${domain}${root}${path}?${sign}`;
            if (Log.cc.info(name)) Log.log(`download : ${url}`);
            try {
                const answer = await download(url, target, size);
                // Any response counts as a successful request, even one with an error status.
                reportRequest(true);
                const saved = answer.filePath ?? answer.tempFilePath;
                if (answer.statusCode === 200 && saved) return saved;
                // Reports the file as outdated, but still tries the remaining servers.
                if (answer.statusCode === CONFLICT) reportOutdatedFiles([file]);
            } catch (error) {
                console.warn(error);
            }
        }
        // Reached when no server delivered the file. The thrown value is a string with the URL on
        // the last server, not an `Error`, so it has no `message`.
        throw `${domains.at(-1)}${root}${path}?${sign}, `;
    },
};
