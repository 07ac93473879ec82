import { IDBFactory, IDBKeyRange, IDBObjectStore } from 'fake-indexeddb';
import { beforeEach, describe, expect, it, vi } from 'vitest';

const openStore = async (name = 'db') => {
    vi.resetModules();
    return (await import('./store')).Store.createStore(name);
};

beforeEach(() => {
    vi.stubGlobal('indexedDB', new IDBFactory());
    vi.stubGlobal('IDBKeyRange', IDBKeyRange);
});

const countWrites = () => {
    const transaction = vi.spyOn(IDBDatabase.prototype, 'transaction');
    return () => transaction.mock.calls.filter(([, mode]) => mode === 'readwrite').length;
};

describe('the store', () => {
    it('returns stored values after a restart', async () => {
        await (await openStore()).write('', { a: 1 });
        const store = await openStore();
        await store.write('b', new Uint8Array([1, 2]));
        const seen: unknown[] = [];
        await store.iterate((record) => seen.push(record));
        expect(seen).toEqual([{ key: '', value: { a: 1 } }, { key: 'b', value: new Uint8Array([1, 2]) }, null]);
        const failures = vi.fn();
        const failing = (record: unknown) => {
            throw record;
        };
        await store.iterate(failing, failures);
        expect(failures.mock.calls).toEqual([[{ key: '', value: { a: 1 } }]]);
        await expect(store.iterate(failing)).rejects.toEqual({ key: '', value: { a: 1 } });
        await store.iterate(() => false, failures);
        await store.delete('');
        expect(await Promise.all([store.read(''), store.has(''), store.has('b')])).toEqual([undefined, false, true]);
        await store.clear();
        expect(await store.read('b')).toBeUndefined();
    });

    it('requests the list of databases until Safari can open one', async () => {
        vi.stubGlobal('navigator', {
            userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 14_6) AppleWebKit/605.1.15 Mobile/15E148',
        });
        const { databases, open } = IDBFactory.prototype;
        const listDatabases = vi.spyOn(indexedDB, 'databases');
        listDatabases.mockImplementation(() =>
            listDatabases.mock.calls.length < 3 ? new Promise(() => {}) : databases.call(indexedDB),
        );
        vi.spyOn(indexedDB, 'open').mockImplementation((...values) => {
            if (listDatabases.mock.calls.length < 3) return {} as IDBOpenDBRequest;
            return open.apply(indexedDB, values);
        });
        const store = await openStore();
        await store.write('a', 1);
        expect(await store.read('a')).toBe(1);
        vi.unstubAllGlobals();
    });

    it('reopens a database that the browser has closed, and closes one that is being deleted', async () => {
        const open = vi.spyOn(indexedDB, 'open');
        const store = await openStore();
        await store.write('a', 1);
        open.mock.results[0].value.result.close();
        await Promise.all([store.write('b', 2), store.write('c', 3)]);
        expect(await Promise.all(['a', 'b', 'c'].map((key) => store.read(key)))).toEqual([1, 2, 3]);
        expect(open).toBeCalledTimes(2);
        await (await import('./store')).Store.deleteStore('db');
        expect(await store.read('a')).toBeUndefined();
    });

    it('combines many writes into few transactions', async () => {
        const { IDBDatabase } = await import('fake-indexeddb');
        vi.stubGlobal('IDBDatabase', IDBDatabase);
        const store = await openStore();
        const writes = countWrites();
        const values = Array.from({ length: 10 }, (_, i) => new Uint8Array(200_000).fill(i));
        await Promise.all(values.map((value, i) => store.write(`${i}`, value)));
        expect(writes()).toBe(4);
        expect((await store.read<Uint8Array>('9'))?.[0]).toBe(9);
    });

    /** Opens the store of cached files, and one for player data. */
    const openBoth = async () => {
        vi.resetModules();
        const { Env } = await import('../util/env');
        Env.set('name', 'school');
        const { Store } = await import('./store');
        return [await Store.createStore('school'), await Store.createStore('save')];
    };

    it('writes player data before cached files', async () => {
        const [files, save] = await openBoth();
        const written: string[] = [];
        const write = (store: typeof files, name: string, count: number) =>
            Array.from({ length: count }, async (_, i) => {
                await store.write(`${i}`, new Uint8Array(200000));
                written.push(name);
            });
        await Promise.all([...write(files, 'copy', 10), ...write(save, 'deed', 4)]);
        expect(written).toEqual([...Array(4).fill('deed'), ...Array(10).fill('copy')]);
    });

    it('writes all keys of a save, one after another, before the waiting files', async () => {
        const [files, save] = await openBoth();
        const written: string[] = [];
        const caching = Array.from({ length: 8 }, async (_, i) => {
            await files.write(`${i}`, new Uint8Array(100_000));
            written.push('file');
        });
        for (const key of ['seed', 'cards', 'snap', 'log']) {
            await save.write(key, 1);
            written.push(key);
        }
        await Promise.all(caching);
        // Two files were being written already.
        expect(written.slice(6)).toEqual(Array(6).fill('file'));
    });

    it('writes a large file in small transactions, and reads and deletes it whole', async () => {
        const [files] = await openBoth();
        const { put: write } = IDBObjectStore.prototype;
        const put = vi.spyOn(IDBObjectStore.prototype, 'put');
        const bytes = Uint8Array.from({ length: 300_000 }, (_, i) => i % 251);
        await files.write('large.js', bytes);
        const sizes = put.mock.calls.map(([value]) => (value as Uint8Array).length ?? 0);
        expect(Math.max(...sizes)).toBe(128 * 1024);
        expect(await files.read('large.js')).toEqual(bytes);
        await files.delete('large.js');
        expect(await files.read('large.js')).toBeUndefined();

        put.mockImplementation(function (this: IDBObjectStore, value, key) {
            if (key === 'large.js#2') throw new DOMException('no room', 'QuotaExceededError');
            return write.call(this, value, key);
        });
        await expect(files.write('large.js', bytes)).rejects.toThrow('no room');
        const left = vi.fn();
        await files.iterate(left);
        expect(left.mock.calls).toEqual([[null]]);
        put.mockRestore();
    });

    it('reports a full cache, and keeps the files that are stored', async () => {
        const [files] = await openBoth();
        await files.write('a', 1);
        expect(files.isFull).toBe(false);
        const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
            throw new DOMException('no room', 'QuotaExceededError');
        });
        await expect(files.write('b', 1)).rejects.toThrow('no room');
        put.mockRestore();
        expect([files.isFull, await files.read('a')]).toEqual([true, 1]);
    });

    it('deletes the cached files if there is no space for player data', async () => {
        const [files, save] = await openBoth();
        await files.write('a', new Uint8Array(10));
        const { put } = IDBObjectStore.prototype;
        const putSpy = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
            this: IDBObjectStore,
            ...value
        ) {
            if (this.transaction.db.name === 'save') throw new DOMException('no room', 'QuotaExceededError');
            return put.apply(this, value);
        });
        const copying = Promise.allSettled(
            Array.from({ length: 5 }, (_, i) => files.write(`${i}`, new Uint8Array(10))),
        );
        await expect(save.write('b', 1)).rejects.toThrow('no room');
        putSpy.mockRestore();
        expect((await copying).filter(({ status }) => status === 'rejected')).toHaveLength(3);
        await expect(files.write('c', 1)).rejects.toThrow('no room');
        await save.write('b', 1);
        expect([await files.read('a'), await files.read('0'), await save.read('b')]).toEqual([undefined, undefined, 1]);
    });

    it('logs an error without a database, and then works in memory', async () => {
        vi.stubGlobal('indexedDB', {
            open: () => {
                throw new Error('not here');
            },
        });
        const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
        const store = await openStore();
        await store.write('a', 1);
        expect(await store.read('a')).toBe(1);
        expect(logged).toBeCalledTimes(1);
        const { Store } = await import('./store');
        expect(Store.check()).toBe(false);
    });

    it('opens no database if the player has blocked site data', async () => {
        Object.defineProperty(globalThis, 'localStorage', {
            configurable: true,
            get() {
                throw new Error('Access is denied for this document.');
            },
        });
        const open = vi.spyOn(indexedDB, 'open');
        const store = await openStore();
        Reflect.deleteProperty(globalThis, 'localStorage');
        await store.write('a', 1);
        const { Store } = await import('./store');
        expect([await store.read('a'), open.mock.calls.length, Store.check()]).toEqual([1, 0, false]);
    });
});
