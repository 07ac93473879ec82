import type { WindowsFiles, WindowsHost, WindowsTable } from '../host/windows';
import { Env } from '../util/env';
import { utf8Decode, utf8Encode } from '../util/utf8';

export enum StoreType {
    /** Values are stored in a table of the runtime. */
    Data,
    /** Each value is a file. */
    File,
}

type Key = string | number;
type Callback = (record: { key: string; value: unknown } | null) => unknown;

const root = '../../bin/store_root/';
const host = globalThis as unknown as WindowsHost;

const bufferOf = (bytes: Uint8Array) => bytes.slice().buffer as ArrayBuffer;
const textOf = (buffer: ArrayBuffer) => utf8Decode(buffer);

/** Functions that encode and decode values, by kind. */
const kinds: Record<
    string,
    { fits(value: unknown): boolean; encode(value: never): ArrayBuffer; decode(buffer: ArrayBuffer): unknown }
> = {
    Uint8Array: {
        fits: (value) => value instanceof Uint8Array,
        encode: (value: Uint8Array) => bufferOf(value),
        decode: (buffer) => new Uint8Array(buffer),
    },
    String: {
        fits: (value) => typeof value === 'string',
        encode: (value: string) => bufferOf(utf8Encode(value)),
        decode: textOf,
    },
    Number: {
        fits: (value) => typeof value === 'number',
        encode: (value: number) => bufferOf(utf8Encode(String(value))),
        decode: (buffer) => Number(textOf(buffer)),
    },
    Object: {
        fits: (value) => typeof value === 'object' && value !== null,
        encode: (value: object) => bufferOf(utf8Encode(JSON.stringify(value))),
        decode: (buffer) => JSON.parse(textOf(buffer)),
    },
};

const kindOf = (value: unknown) => {
    const kind = Object.keys(kinds).find((name) => kinds[name].fits(value));
    if (!kind) throw new Error('Store.write failed!!, data format is invalid!!');
    return kind;
};

const isFolder = async (files: WindowsFiles, path: string) => (await files.stat(path)).kind === 2;

/** Deletes the content of a folder. */
const emptyFolder = async (files: WindowsFiles, path: string) => {
    for (const name of await files.readdir(path)) {
        const inner = `${path}/${name}`;
        if (await isFolder(files, inner)) await removeFolder(files, inner);
        else await files.unlink(inner);
    }
};

const removeFolder = async (files: WindowsFiles, path: string) => {
    await emptyFolder(files, path);
    await files.rmdir(path);
};

const makeMemoryTable = (): WindowsTable => {
    const values = new Map<string, ArrayBuffer>();
    return {
        getInfo: async () => ({ keys: [...values.keys()] }),
        getItem: async (key) => values.get(key)!,
        setItem: async (key, data) => values.set(key, data),
        remove: async (key) => values.delete(key),
        clear: async () => values.clear(),
    };
};

/** Stores values by key. */
export class Store {
    private readonly files = host.getFileSystemManager();

    private constructor(
        readonly dbName: string,
        readonly tabName: string,
        /** Kind of each value by key. */
        private readonly types: WindowsTable,
        private readonly values?: WindowsTable,
    ) {}

    private get filePath() {
        return `${root}${this.dbName}/${this.tabName}/`;
    }

    static check() {
        return true;
    }

    /** The store with the game's own name holds its downloaded files, and stores each value as a file. */
    static async createStore(
        dbName: string,
        tabName = '_db',
        style = dbName === Env.get('name') ? StoreType.File : StoreType.Data,
    ): Promise<Store> {
        const folder = `${root}${dbName}/${tabName}/`;
        const values = style === StoreType.Data ? await host.createStoreTable(folder) : undefined;
        const store = new Store(dbName, tabName, await host.createStoreTable(`${folder}type`), values);
        if (!values && !(await store.files.access(folder))) await store.files.mkdir(folder);
        return store;
    }

    /** Returns a store that only exists during this run. */
    static createMemoryStore(dbName: string, tabName = '_db') {
        return new Store(dbName, tabName, makeMemoryTable(), makeMemoryTable());
    }

    static async deleteStore(dbName: string) {
        await removeFolder(host.getFileSystemManager(), root + dbName);
    }

    async read<T = unknown>(key: Key): Promise<T | undefined> {
        const name = String(key);
        const buffer = await this.readBytes(name);
        if (!buffer) return undefined;
        const kind = textOf(await this.types.getItem(name));
        if (!Object.hasOwn(kinds, kind)) throw new Error('Store.read failed!!!, format is invalid!!!!');
        return kinds[kind].decode(buffer) as T;
    }

    /** Whether the key has a value, even an unreadable one. Checks the kind, which is written last. */
    async has(key: string): Promise<boolean> {
        return (await this.types.getInfo()).keys.includes(key);
    }

    async write(key: Key, value: unknown): Promise<void> {
        const name = String(key);
        const kind = kindOf(value);
        const buffer = kinds[kind].encode(value as never);
        if (this.values) await this.values.setItem(name, buffer);
        else await this.writeFile(this.fileOf(name), buffer);
        await this.types.setItem(name, bufferOf(utf8Encode(kind)));
    }

    async delete(key: Key): Promise<void> {
        const name = String(key);
        await this.types.remove(name);
        if (this.values) await this.values.remove(name);
        else if (await this.files.access(this.fileOf(name))) await this.files.unlink(this.fileOf(name));
    }

    async clear(): Promise<void> {
        await this.types.clear();
        if (this.values) await this.values.clear();
        else await emptyFolder(this.files, this.filePath.slice(0, -1));
    }

    /** Calls `callback` with the key and the bytes of each value, then with null. Ends early if it returns false. */
    async iterate(callback: Callback, onError?: (reason: unknown) => void): Promise<void> {
        try {
            for (const key of (await this.types.getInfo()).keys) {
                const buffer = await this.readBytes(key);
                if (buffer && callback({ key, value: new Uint8Array(buffer) }) === false) return;
            }
            callback(null);
        } catch (error) {
            if (!onError) throw error;
            onError(error);
        }
    }

    /**
     * Returns the path of a value's file. Keys can come from the server's lists, and must not lead out of the store's
     * folder.
     */
    private fileOf(key: string) {
        if (key.split(/[\\/]/).includes('..')) throw new Error(`${key} is not a valid file name`);
        return this.filePath + (key || '_');
    }

    private async readBytes(key: string): Promise<ArrayBuffer | undefined> {
        if (this.values) {
            const { keys } = await this.values.getInfo();
            return keys.includes(key) ? this.values.getItem(key) : undefined;
        }
        const file = this.fileOf(key);
        if (!(await this.files.access(file))) return undefined;
        return (await this.files.stat(file)).size ? this.files.readFile(file) : new ArrayBuffer(0);
    }

    private async writeFile(file: string, buffer: ArrayBuffer) {
        if (!(await this.files.access(file))) {
            // `mkdir` also creates the parent folders, and only those are needed.
            await this.files.mkdir(file);
            await this.files.rmdir(file);
        }
        await this.files.writeFile(file, buffer);
    }
}
