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

/** Stores that share the write transactions. */
interface WriteQueue {
    writing: number;
    waiting: Store[];
}

/** The most write transactions that a line has open at once. */
const parallelWriteCount = 2;
/** Bytes of a write transaction: on slow storage a save waits for those that are already running. */
const writeLimitSize = 128 * 1024;

/** What players have done is nowhere else. */
const playerWrites: WriteQueue = { writing: 0, waiting: [] };
/** Copies of the game's files can be had again, and are many: they wait until nothing else is written. */
const cacheWrites: WriteQueue = { writing: 0, waiting: [] };
let files: Store | undefined;

const canWriteNow = (line: WriteQueue) =>
    line.writing < parallelWriteCount && (line === playerWrites || playerWrites.writing === 0);

/** Players can forbid their browser to keep anything. The database only fails then, as one does that is busy. */
const isStorageBlocked = () => {
    try {
        void globalThis.localStorage;
        return false;
    } catch {
        return true;
    }
};
let hasDatabase = typeof indexedDB !== 'undefined' && !isStorageBlocked();

/** Stands in the place of a large file, whose bytes are stored in parts. */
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

/** A device that runs full clears what nobody has asked it to keep. */
const requestPersistence = () => {
    if (isPersistenceRequested) return;
    isPersistenceRequested = true;
    globalThis.navigator?.storage?.persist?.().catch(() => false);
};

/** Keeps values by name, over restarts too. Large numbers of writes are put together in few transactions. */
export class Store {
    private readonly writeWait: Batch[] = [];
    private connection?: Promise<IDBDatabase>;
    /** The store that has the game's own name holds its files. */
    private readonly line = this.dbName === Env.get('name') ? cacheWrites : playerWrites;
    /** Whether cached files were deleted in this run, to make room for player data. */
    private isCacheDisabled = false;
    /** Whether a file couldn't be cached in this run for lack of space. */
    isFull = false;

    private constructor(
        readonly dbName: string,
        readonly tabName: string,
        /** Holds the values of a store that forgets them at the end of the run. */
        private readonly memory?: Map<string, unknown>,
    ) {}

    /** Whether values outlive this run. */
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
            console.error('zu_sys, this browser keeps nothing over a restart, not even the game', error);
            return Store.createMemoryStore(dbName, tabName);
        }
        await opening;
        if (store.line === cacheWrites) files = store;
        requestPersistence();
        return store;
    }

    /** A store that forgets everything at the end of the run, for what can be had again. */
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
        return this.line === cacheWrites && isParted(value) ? (this.readParts(key, value.parts) as Promise<T>) : value;
    }

    /** Returns less than the whole file if parts are missing. The caller compares its checksum. */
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

    /** Whether a value stands under this name, also one that can't be read. */
    async has(key: string): Promise<boolean> {
        return this.memory ? this.memory.has(key) : (await resultOf((await this.table('readonly')).count(key))) > 0;
    }

    write(key: string, data: unknown): Promise<void> {
        if (this.memory) {
            this.memory.set(key, data);
            return Promise.resolve();
        }
        const isLarge = this.line === cacheWrites && data instanceof Uint8Array && data.length > writeLimitSize;
        return isLarge ? this.writeParts(key, data) : this.put(key, data);
    }

    private async writeParts(key: string, bytes: Uint8Array) {
        const writes: Promise<void>[] = [];
        for (let at = 0; at < bytes.length; at += writeLimitSize) {
            writes.push(this.put(partKey(key, writes.length), bytes.slice(at, at + writeLimitSize)));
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
            if (this.isCacheDisabled) reject(new Error('there is no room for copies'));
            else if (canWriteNow(this.line)) this.commit([entry]);
            else this.queue(entry, sizeOf(data));
        });
    }

    async delete(key: string): Promise<void> {
        if (this.memory) this.memory.delete(key);
        else await this.change((table) => this.remove(table, key));
    }

    private remove(table: IDBObjectStore, key: string) {
        table.delete(key);
        if (this.line === cacheWrites) table.delete(IDBKeyRange.bound(partKey(key, 0), `${key}#\uffff`));
    }

    async clear(): Promise<void> {
        if (this.memory) this.memory.clear();
        else await this.change((table) => table.clear());
    }

    /** Shows every record, then null; `callback` ends the walk early with false. */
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
                // Somebody deletes the database, and waits until nobody uses it.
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

    /** Browsers close the databases of pages in the background; the next use opens them again. */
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
            // Without a word the browser would wait for this page, which may be closing.
            table.transaction.commit?.();
        });
    }

    private queue(entry: Entry, size: number) {
        const last = this.writeWait.at(-1);
        if (last && last.size + size <= writeLimitSize) {
            last.entries.push(entry);
            last.size += size;
            return;
        }
        if (!last) this.line.waiting.push(this);
        this.writeWait.push({ entries: [entry], size });
    }

    private async commit(entries: Entry[]) {
        this.line.writing++;
        try {
            await this.change((table) => {
                for (const { key, data } of entries) table.put(data, key);
            });
            for (const { resolve } of entries) resolve();
        } catch (error) {
            for (const { reject } of entries) reject(error);
            if (isFull(error)) {
                if (this.line === playerWrites) files?.disableCache(error);
                else this.isFull = true;
            }
        }
        this.line.writing--;
        Store.writeWaiting(playerWrites);
        // A save writes its next key as soon as this one is stored: cached files must not get in between.
        if (this.line === playerWrites) setTimeout(() => Store.writeWaiting(cacheWrites));
        else Store.writeWaiting(cacheWrites);
    }

    private static writeWaiting(line: WriteQueue) {
        while (line.waiting.length && canWriteNow(line)) Store.writeNext(line.waiting);
    }

    /** Makes room for what can't be had again. The next start tries to keep copies anew. */
    private disableCache(reason: unknown) {
        if (this.isCacheDisabled) return;
        this.isCacheDisabled = true;
        this.isFull = true;
        cacheWrites.waiting.length = 0;
        for (const { entries } of this.writeWait.splice(0)) for (const { reject } of entries) reject(reason);
        this.clear().catch((error) => console.warn('zu_sys, the copies of files stay where they are', error));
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
