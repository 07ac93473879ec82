import { Env } from '../util/env';
import { isFull } from './full';
import { whenDatabasesReady } from './safari_databases';

interface Entry {
    key: string;
    data: unknown;
    resolve: () => void;
    reject: (reason: unknown) => void;
}

type Callback = (record: { key: string; value: unknown } | null) => unknown;

interface Batch {
    entries: Entry[];
    size: number;
}

/** Number of running write transactions, and the stores that wait for one. */
interface WriteQueue {
    writing: number;
    waiting: Store[];
}

/** Maximum number of write transactions that a queue runs in parallel. */
const parallelWriteCount = 2;
/** Size in bytes up to which writes of player data share a transaction. */
const writeLimitSize = 1024 * 1024;
/**
 * Size in bytes up to which writes of cached files share a transaction. Larger files are stored in parts of this size.
 * Small, because on slow storage a save waits for the transactions that are already running.
 */
const cachePartSize = 128 * 1024;

/** Player data is written first: unlike cached files it can't be downloaded again. */
const playerWrites: WriteQueue = { writing: 0, waiting: [] };
/** Cached files wait until no player data is being written. */
const cacheWrites: WriteQueue = { writing: 0, waiting: [] };
let cacheStore: Store | undefined;

const canWriteNow = (queue: WriteQueue) =>
    queue.writing < parallelWriteCount && (queue === playerWrites || playerWrites.writing === 0);

/**
 * Whether the player has blocked site data. Opening a database fails then, but also when the database is only busy;
 * access to `localStorage` throws only if it is blocked.
 */
const isStorageBlocked = () => {
    try {
        void globalThis.localStorage;
        return false;
    } catch {
        return true;
    }
};
let hasDatabase = typeof indexedDB !== 'undefined' && !isStorageBlocked();

/** Value under the key of a large file, whose bytes are stored in parts. */
interface Parted {
    parts: number;
}

const partKey = (key: string, index: number) => `${key}#${index}`;

const isParted = (value: unknown): value is Parted => typeof (value as Parted | undefined)?.parts === 'number';

const sizeOf = (data: unknown) => {
    if (typeof data === 'string') return data.length * 2;
    return (data as ArrayBufferView | null)?.byteLength ?? 0;
};

const resultOf = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = reject;
    });

const openDatabase = (dbName: string, tabName: string) => {
    const request = indexedDB.open(dbName, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(tabName);
    return resultOf(request);
};

let isPersistenceRequested = false;

/** Requests persistent storage. Without it, the browser may delete the data when the device is full. */
const requestPersistence = () => {
    if (isPersistenceRequested) return;
    isPersistenceRequested = true;
    globalThis.navigator?.storage?.persist?.().catch(() => false);
};

/** Stores values by key in a database of the browser. Combines many writes into few transactions. */
export class Store {
    private readonly writeWait: Batch[] = [];
    private connection?: Promise<IDBDatabase>;
    /** The store with the game's own name holds its cached files. */
    private readonly writeQueue = this.dbName === Env.get('name') ? cacheWrites : playerWrites;
    /** Whether cached files were deleted in this run, to make room for player data. */
    private isCacheDisabled = false;
    /** Whether there was too little space for cached files in this run. */
    isFull = false;

    private constructor(
        readonly dbName: string,
        readonly tabName: string,
        /** Values of a store that only exists during this run. */
        private readonly memory?: Map<string, unknown>,
    ) {}

    /** Whether values are still there after a restart. */
    static check() {
        return hasDatabase;
    }

    static async createStore(dbName: string, tabName = '_db'): Promise<Store> {
        if (hasDatabase) await whenDatabasesReady();
        if (!hasDatabase) return Store.createMemoryStore(dbName, tabName);
        const store = new Store(dbName, tabName);
        let opening: Promise<unknown>;
        try {
            opening = store.connect();
        } catch (error) {
            hasDatabase = false;
            console.error('zu_sys, this browser stores nothing, so the game cannot be saved', error);
            return Store.createMemoryStore(dbName, tabName);
        }
        await opening;
        if (store.writeQueue === cacheWrites) cacheStore = store;
        requestPersistence();
        return store;
    }

    /** Returns a store that only exists during this run. */
    static createMemoryStore(dbName: string, tabName = '_db') {
        return new Store(dbName, tabName, new Map());
    }

    static async deleteStore(dbName: string) {
        await resultOf(indexedDB.deleteDatabase(dbName));
    }

    async read<T = unknown>(key: string): Promise<T | undefined> {
        if (this.memory) return this.memory.get(key) as T | undefined;
        const table = await this.table('readonly');
        const value = await resultOf(table.get(key));
        return this.writeQueue === cacheWrites && isParted(value)
            ? (this.readParts(key, value.parts) as Promise<T>)
            : value;
    }

    /** Returns less than the whole file if parts are missing. `isIntact` then rejects code and configuration. */
    private async readParts(key: string, count: number): Promise<Uint8Array> {
        const table = await this.table('readonly');
        const reads = Array.from({ length: count }, (_, i) =>
            resultOf<Uint8Array | undefined>(table.get(partKey(key, i))),
        );
        const parts = (await Promise.all(reads)).map((part) => part ?? new Uint8Array());
        const bytes = new Uint8Array(parts.reduce((sum, { length }) => sum + length, 0));
        let at = 0;
        for (const part of parts) {
            bytes.set(part, at);
            at += part.length;
        }
        return bytes;
    }

    /** Whether the key has a value, even an unreadable one. */
    async has(key: string): Promise<boolean> {
        return this.memory ? this.memory.has(key) : (await resultOf((await this.table('readonly')).count(key))) > 0;
    }

    write(key: string, data: unknown): Promise<void> {
        if (this.memory) {
            this.memory.set(key, data);
            return Promise.resolve();
        }
        const isLarge = this.writeQueue === cacheWrites && data instanceof Uint8Array && data.length > cachePartSize;
        return isLarge ? this.writeParts(key, data) : this.put(key, data);
    }

    private async writeParts(key: string, bytes: Uint8Array) {
        const writes: Promise<void>[] = [];
        for (let at = 0; at < bytes.length; at += cachePartSize) {
            writes.push(this.put(partKey(key, writes.length), bytes.slice(at, at + cachePartSize)));
        }
        try {
            await Promise.all(writes);
            await this.put(key, { parts: writes.length });
        } catch (error) {
            // Parts without the rest would only take up space.
            await Promise.allSettled(writes);
            await this.delete(key).catch(() => {});
            throw error;
        }
    }

    private put(key: string, data: unknown): Promise<void> {
        return new Promise((resolve, reject) => {
            const entry = { key, data, resolve, reject };
            if (this.isCacheDisabled) reject(new Error('there is no room for cached files'));
            else if (canWriteNow(this.writeQueue)) this.commit([entry]);
            else this.queue(entry, sizeOf(data));
        });
    }

    async delete(key: string): Promise<void> {
        if (this.memory) this.memory.delete(key);
        else await this.change((table) => this.remove(table, key));
    }

    private remove(table: IDBObjectStore, key: string) {
        table.delete(key);
        if (this.writeQueue === cacheWrites) table.delete(IDBKeyRange.bound(partKey(key, 0), `${key}#\uffff`));
    }

    async clear(): Promise<void> {
        if (this.memory) this.memory.clear();
        else await this.change((table) => table.clear());
    }

    /** Calls `callback` with each record, then with null. Ends early if it returns false. */
    async iterate(callback: Callback, onError?: (reason: unknown) => void): Promise<void> {
        try {
            await (this.memory ? this.iterateMemory(this.memory, callback) : this.iterateTable(callback));
        } catch (error) {
            if (!onError) throw error;
            onError(error);
        }
    }

    private async iterateMemory(memory: Map<string, unknown>, callback: Callback) {
        await Promise.resolve();
        for (const [key, value] of memory) if (callback({ key, value }) === false) return;
        callback(null);
    }

    private async iterateTable(callback: Callback) {
        const request = (await this.table('readonly')).openCursor();
        for (let cursor = await resultOf(request); cursor; cursor = await resultOf(request)) {
            if (callback({ key: String(cursor.key), value: cursor.value }) === false) return;
            cursor.continue();
        }
        callback(null);
    }

    private connect(): Promise<IDBDatabase> {
        if (this.connection) return this.connection;
        const connection = openDatabase(this.dbName, this.tabName);
        connection.then(
            (db) => {
                db.onclose = () => this.dropConnection(connection);
                // The database is being deleted, which waits until all connections are closed.
                db.onversionchange = () => db.close();
            },
            () => this.dropConnection(connection),
        );
        this.connection = connection;
        return connection;
    }

    private dropConnection(connection: Promise<IDBDatabase>) {
        if (this.connection === connection) this.connection = undefined;
    }

    /** Opens a transaction. Reconnects if the browser has closed the database, as can happen in the background. */
    private async table(mode: IDBTransactionMode): Promise<IDBObjectStore> {
        const connection = this.connect();
        const start = (db: IDBDatabase) => db.transaction(this.tabName, mode).objectStore(this.tabName);
        try {
            return start(await connection);
        } catch (error) {
            if ((error as DOMException).name !== 'InvalidStateError') throw error;
            this.dropConnection(connection);
            return start(await this.connect());
        }
    }

    private async change(work: (table: IDBObjectStore) => void) {
        const table = await this.table('readwrite');
        await new Promise<void>((resolve, reject) => {
            table.transaction.oncomplete = () => resolve();
            table.transaction.onerror = reject;
            table.transaction.onabort = reject;
            work(table);
            // Commit explicitly: an automatic commit waits until this page has handled the results, and a closing page
            // may never do so.
            table.transaction.commit?.();
        });
    }

    private queue(entry: Entry, size: number) {
        const last = this.writeWait.at(-1);
        const limit = this.writeQueue === cacheWrites ? cachePartSize : writeLimitSize;
        if (last && last.size + size <= limit) {
            last.entries.push(entry);
            last.size += size;
            return;
        }
        if (!last) this.writeQueue.waiting.push(this);
        this.writeWait.push({ entries: [entry], size });
    }

    private async commit(entries: Entry[]) {
        this.writeQueue.writing++;
        try {
            await this.change((table) => {
                for (const { key, data } of entries) table.put(data, key);
            });
            for (const { resolve } of entries) resolve();
        } catch (error) {
            for (const { reject } of entries) reject(error);
            if (isFull(error)) {
                if (this.writeQueue === playerWrites) cacheStore?.disableCache(error);
                else this.isFull = true;
            }
        }
        this.writeQueue.writing--;
        Store.writeWaiting(playerWrites);
        // A save writes its next key as soon as this one is stored: cached files must not get in between.
        if (this.writeQueue === playerWrites) setTimeout(() => Store.writeWaiting(cacheWrites));
        else Store.writeWaiting(cacheWrites);
    }

    private static writeWaiting(queue: WriteQueue) {
        while (queue.waiting.length && canWriteNow(queue)) Store.writeNext(queue.waiting);
    }

    /** Deletes all cached files to make room for player data. The next start caches files again. */
    private disableCache(reason: unknown) {
        if (this.isCacheDisabled) return;
        this.isCacheDisabled = true;
        this.isFull = true;
        cacheWrites.waiting.length = 0;
        for (const { entries } of this.writeWait.splice(0)) for (const { reject } of entries) reject(reason);
        this.clear().catch((error) => console.warn('zu_sys, the cached files could not be deleted', error));
    }

    private static writeNext(waiting: Store[]) {
        const at = Math.floor(Math.random() * waiting.length);
        const store = waiting[at];
        const { entries } = store.writeWait.shift()!;
        if (!store.writeWait.length) {
            const last = waiting.pop()!;
            if (last !== store) waiting[at] = last;
        }
        store.commit(entries);
    }
}
