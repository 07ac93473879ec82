import { Depend } from '../util/depend';
import * as Log from '../util/log';
import { callHost } from '../wx/call_host.minigame';
import { FileSys } from '../wx/filesys.minigame';
import { removeFromMain } from '../wx/main_area.minigame';
import { WriteFileQueue } from '../wx/write_file_queue.minigame';
import { WX_DEPEND_MGR } from '../wx/wxdepend.minigame';

type Bytes = Uint8Array<ArrayBuffer>;
type Callback = (record: { key: string; value: unknown } | null) => unknown;

interface Writing {
    done: Promise<void>;
    resolve: () => void;
}

/** Maximum number of bytes converted in one call, since hosts limit the number of arguments. */
const MAX_ARGUMENTS = 8192;

const textOf = (bytes: Uint8Array) => {
    const parts: string[] = [];
    for (let at = 0; at < bytes.length; at += MAX_ARGUMENTS) {
        parts.push(String.fromCharCode(...bytes.subarray(at, at + MAX_ARGUMENTS)));
    }
    return parts.join('');
};

/** Converts a value to text, since the host stores JSON, which has no byte arrays. Each byte becomes one character. */
export const encode = (value: unknown) => {
    const isBytes = value instanceof Uint8Array;
    return JSON.stringify({ type: isBytes ? 'Uint8Array' : 'string', data: isBytes ? textOf(value) : value });
};

export const decode = (stored: unknown): unknown => {
    if (typeof stored !== 'string') return stored;
    try {
        const { type, data } = JSON.parse(stored);
        return type === 'Uint8Array' ? Uint8Array.from(data, (sign: string) => sign.charCodeAt(0)) : data;
    } catch {
        return stored;
    }
};

const listKeys = async () => (await callHost<{ keys: string[] }>((answer) => wx.getStorageInfo(answer))).keys;

const logInfo = (message: string, key: string) => Log.cc.info('zu_sys/store/store') && Log.log(message, key);

const logged = async <T>(call: string, key: string, work: Promise<T>): Promise<T> => {
    try {
        const answer = await work;
        logInfo(`${call} success`, key);
        return answer;
    } catch (error) {
        logInfo(`${call} fail`, key);
        throw error;
    }
};

const makeWriting = (): Writing => {
    let resolve = () => {};
    const done = new Promise<void>((end) => {
        resolve = end;
    });
    return { done, resolve };
};

/**
 * Stores values by key in the host's storage. With `useForRes`, the store is the game's folder of downloaded files: new
 * values are written in the background, and read from memory until the game is closed.
 */
export class Store {
    useForRes = false;
    readonly fileBufferMap = new Map<string, unknown>();
    /** Files that are being written or wait to be written. */
    private readonly writings = new Map<string, Writing>();
    readonly writeFileQueue = WriteFileQueue.create(
        (key) => this.formatStorePath(key),
        (key, isWritten) => this.writeFileSuccHook(key, isWritten),
    );
    /** Whether a file couldn't be cached in this run. */
    isFull = false;

    private constructor(
        readonly dbName: string,
        readonly tabName: string,
    ) {}

    static async createStore(dbName: string, tabName = '') {
        return new Store(dbName, tabName);
    }

    static deleteStore(dbName: string) {
        return FileSys.clearDir(dbName);
    }

    /** Whether values are still there after a restart: true on every mini-game host. */
    static check() {
        return true;
    }

    formatStorePath(key: string) {
        return [this.dbName, this.tabName, key].filter((part, i) => part || i === 2).join('/');
    }

    async read<T = unknown>(key: string): Promise<T | undefined> {
        if (this.useForRes && !Depend.getFile(key)) throw `no such file ${key}`;
        if (this.fileBufferMap.has(key)) return this.fileBufferMap.get(key) as T;
        if (this.useForRes) return new Uint8Array(await FileSys.readFile(this.formatStorePath(key))) as T;
        const reading = callHost<{ data: unknown }>((answer) => wx.getStorage({ key, ...answer }));
        return decode((await logged('getStorage', key, reading)).data) as T;
    }

    /** Whether the key has a value, even an unreadable one. `read` rejects for both missing and unreadable values. */
    async has(key: string): Promise<boolean> {
        if (this.fileBufferMap.has(key)) return true;
        if (this.useForRes) return key in WX_DEPEND_MGR.mainInfo || key in WX_DEPEND_MGR.tempInfo;
        return (await listKeys()).includes(key);
    }

    async write(key: string, value: unknown): Promise<void> {
        if (this.useForRes) return this.writeFile(key, value as Bytes);
        this.fileBufferMap.set(key, value);
        try {
            const writing = callHost((answer) => wx.setStorage({ key, data: encode(value), ...answer }));
            await logged('setStorage', key, writing);
        } catch (error) {
            // The value would be gone after the next start, so it must not count as stored.
            if (this.fileBufferMap.get(key) === value) this.fileBufferMap.delete(key);
            throw error;
        }
    }

    async delete(key: string): Promise<void> {
        if (this.useForRes) return this.deleteFile(key);
        this.fileBufferMap.delete(key);
        await callHost((answer) => wx.removeStorage({ key, ...answer }));
    }

    async clear(): Promise<void> {
        const keys = [...this.fileBufferMap.keys()];
        // Other values in the host's storage may belong to other stores.
        if (!this.useForRes) return void (await Promise.all(keys.map((key) => this.delete(key))));
        this.fileBufferMap.clear();
        await FileSys.clearDir(this.formatStorePath(''));
        WX_DEPEND_MGR.clearMain();
        WX_DEPEND_MGR.clearMainSize();
    }

    /** Calls `callback` with each record, then with null. Ends early if it returns false. */
    async iterate(callback: Callback, onError?: (reason: unknown) => void): Promise<void> {
        try {
            await (this.useForRes ? this.iterateFiles(callback) : this.iterateStorage(callback));
        } catch (error) {
            if (!onError) throw error;
            onError(error);
        }
    }

    /** Resolves when all writes under this key have ended, successfully or not. */
    queryWritingFile(key: string): Promise<void> | undefined {
        return this.writings.get(key)?.done;
    }

    /**
     * Queues the file without writing it. After each download, `writeSigns` starts the queue by writing a key that
     * isn't a file. The queue also starts when a file is written again before it is stored.
     */
    private async writeFile(key: string, bytes: Bytes) {
        const file = Depend.getFile(key);
        const earlier = this.writings.get(key);
        if (file) {
            if (!earlier) this.writings.set(key, makeWriting());
            this.fileBufferMap.set(key, bytes);
            this.writeFileQueue.add(file, bytes);
        }
        if (!file || earlier) this.writeFileQueue.start();
        await earlier?.done;
    }

    private writeFileSuccHook(key: string, isWritten: boolean) {
        if (!isWritten) this.isFull = true;
        // The file may have been queued again while it was being written.
        if (this.writeFileQueue.queue.has(key)) return;
        this.writings.get(key)?.resolve();
        this.writings.delete(key);
    }

    private async deleteFile(key: string) {
        if (!Depend.getFile(key)) throw `no such file ${key}`;
        this.fileBufferMap.delete(key);
        if (!WX_DEPEND_MGR.readMain(key)) return WX_DEPEND_MGR.deleteTemp(key);
        await FileSys.deleteFile(this.formatStorePath(key));
        removeFromMain(key);
    }

    private async iterateFiles(callback: Callback) {
        await Promise.resolve();
        for (const [key, value] of this.fileBufferMap) if (callback({ key, value }) === false) return;
        const stored = Object.keys(WX_DEPEND_MGR.mainInfo).map((path) => this.formatStorePath(path));
        const temporary = Object.values(WX_DEPEND_MGR.tempInfo).map((entry) => entry!.path);
        for (const key of [...stored, ...temporary]) {
            const value = new Uint8Array(await FileSys.readFile(key));
            if (callback({ key, value }) === false) return;
        }
        callback(null);
    }

    private async iterateStorage(callback: Callback) {
        const keys = await listKeys();
        const values = await Promise.all(keys.map((key) => this.read(key)));
        for (const [i, key] of keys.entries()) if (callback({ key, value: values[i] }) === false) return;
        callback(null);
    }
}
