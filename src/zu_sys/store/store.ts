interface Entry {
    key: string;
    data: unknown;
    resolve: () => void;
    reject: (reason: unknown) => void;
}

interface Batch {
    entries: Entry[];
    size: number;
}

/** The most write transactions that are open at once, over all stores. */
const parallelWriteCount = 2;
const writeLimitSize = 1024 * 1024;

let writing = 0;
const waitingStores: Store[] = [];
let hasDatabase = typeof indexedDB !== 'undefined';

const sizeOf = (data: unknown) => {
    if (typeof data === 'string') return data.length * 2;
    return (data as ArrayBufferView | null)?.byteLength ?? 0;
};

const settle = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = reject;
    });

/** Keeps values by name, over restarts too. Large numbers of writes are put together in few transactions. */
export class Store {
    private readonly memory = new Map<string, unknown>();
    private readonly writeWait: Batch[] = [];

    private constructor(
        readonly dbName: string,
        readonly tabName: string,
        private readonly db?: IDBDatabase,
    ) {}

    /** Whether values outlive this run. */
    static check() {
        return hasDatabase;
    }

    static async createStore(dbName: string, tabName = '_db'): Promise<Store> {
        if (!hasDatabase) return new Store(dbName, tabName);
        let request: IDBOpenDBRequest;
        try {
            request = indexedDB.open(dbName, 1);
        } catch (error) {
            hasDatabase = false;
            console.error('zu_sys, this browser keeps nothing over a restart, not even the game', error);
            return new Store(dbName, tabName);
        }
        request.onupgradeneeded = () => request.result.createObjectStore(tabName);
        return new Store(dbName, tabName, await settle(request));
    }

    /** A store that forgets everything at the end of the run, for what can be had again. */
    static createMemoryStore(dbName: string, tabName = '_db') {
        return new Store(dbName, tabName);
    }

    static async deleteStore(dbName: string) {
        await settle(indexedDB.deleteDatabase(dbName));
    }

    async read<T = any>(key: string): Promise<T | undefined> {
        return this.db ? settle(this.table('readonly').get(key)) : (this.memory.get(key) as T | undefined);
    }

    write(key: string, data: unknown): Promise<void> {
        if (!this.db) {
            this.memory.set(key, data);
            return Promise.resolve();
        }
        return new Promise((resolve, reject) => {
            const entry = { key, data, resolve, reject };
            if (writing >= parallelWriteCount) return this.queue(entry, sizeOf(data));
            writing++;
            this.commit([entry]);
        });
    }

    async delete(key: string): Promise<void> {
        if (this.db) await this.change((table) => table.delete(key));
        else this.memory.delete(key);
    }

    async clear(): Promise<void> {
        if (this.db) await this.change((table) => table.clear());
        else this.memory.clear();
    }

    /** Shows every record, then null; `callback` ends the walk early with false. */
    iterate(
        callback: (record: { key: string; value: any } | null) => unknown,
        onError?: (reason: unknown) => void,
    ): Promise<void> {
        return this.db ? this.walkTable(callback, onError) : this.walkMemory(callback);
    }

    private async walkMemory(callback: (record: { key: string; value: unknown } | null) => unknown) {
        await Promise.resolve();
        for (const [key, value] of this.memory) if (callback({ key, value }) === false) return;
        callback(null);
    }

    private walkTable(
        callback: (record: { key: string; value: unknown } | null) => unknown,
        onError?: (reason: unknown) => void,
    ) {
        return new Promise<void>((resolve) => {
            const request = this.table('readonly').openCursor();
            request.onerror = (event) => {
                onError?.(event);
                resolve();
            };
            request.onsuccess = () => {
                const cursor = request.result;
                if (cursor && callback({ key: String(cursor.key), value: cursor.value }) !== false) {
                    return cursor.continue();
                }
                if (!cursor) callback(null);
                resolve();
            };
        });
    }

    private table(mode: IDBTransactionMode) {
        return this.db!.transaction(this.tabName, mode).objectStore(this.tabName);
    }

    private change(work: (table: IDBObjectStore) => void) {
        return new Promise<void>((resolve, reject) => {
            const table = this.table('readwrite');
            table.transaction.oncomplete = () => resolve();
            table.transaction.onerror = reject;
            table.transaction.onabort = reject;
            work(table);
        });
    }

    private queue(entry: Entry, size: number) {
        const last = this.writeWait.at(-1);
        if (last && last.size + size <= writeLimitSize) {
            last.entries.push(entry);
            last.size += size;
            return;
        }
        if (!last) waitingStores.push(this);
        this.writeWait.push({ entries: [entry], size });
    }

    private async commit(entries: Entry[]) {
        try {
            await this.change((table) => {
                for (const { key, data } of entries) table.put(data, key);
            });
            for (const { resolve } of entries) resolve();
        } catch (error) {
            for (const { reject } of entries) reject(error);
        }
        Store.writeNext();
    }

    private static writeNext() {
        if (!waitingStores.length) {
            writing--;
            return;
        }
        const at = Math.floor(Math.random() * waitingStores.length);
        const store = waitingStores[at];
        const { entries } = store.writeWait.shift()!;
        if (!store.writeWait.length) {
            const last = waitingStores.pop()!;
            if (last !== store) waitingStores[at] = last;
        }
        store.commit(entries);
    }
}
