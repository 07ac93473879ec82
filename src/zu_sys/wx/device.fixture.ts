/*
 * Simulates in memory the file system and the key-value storage of a mini-game host. What outlives
 * a restart sits in a `Memory` that the caller owns, so a second `makeDevice` on the same object
 * continues with what the first one left there. Callback calls go through `settle`, which runs
 * their work in a later task, while `Sync` calls run at once and let errors reach the caller as
 * exceptions. Both kinds share the helpers that check paths and limits.
 */
import type { Answer, HostFiles, MiniGameHost } from '../host/minigame';

/** Data that a phone stores between two starts of a mini-game. */
export interface Memory {
    files: Map<string, Uint8Array>;
    /**
     * The values are JSON texts, as `setItem` writes them.
     */
    storage: Map<string, string>;
    /** Maximum total size in bytes. Applies to `files` and to `storage` separately. */
    room: number;
}

type StorageCall =
    `${'get' | 'set' | 'remove'}Storage` | `${'get' | 'set' | 'remove'}StorageSync` | `getStorageInfo${'' | 'Sync'}`;

export const USER = 'wxfile://usr';
const TEMPORARY = 'wxfile://tmp';
const storageLimit = 10 * 1024 * 1024;
/** Bytes per millisecond. */
const WRITE_SPEED = 1000;
/**
 * Taken once, when the module loads: fake timers that are installed later don't affect the delays
 * here.
 */
const { TextDecoder, TextEncoder, setTimeout } = globalThis;

const sleep = (time: number) => new Promise<void>((done) => setTimeout(done, time));

/** Runs `work` and passes its result to the callbacks of a host call, never before the call has returned. */
export const settle = <T>(options: Answer<T> | undefined, work: () => T | Promise<T>) => {
    // The work starts inside the promise chain, so an exception from synchronous work also ends in
    // `fail`. The two callbacks share one `then`, so an error thrown by `success` isn't passed on
    // to `fail`.
    sleep(0)
        .then(work)
        .then(
            (value) => options?.success?.(value),
            (error) => options?.fail?.({ errMsg: String(error?.message ?? error) }),
        )
        .then(() => options?.complete?.());
};

const parentOf = (path: string) => path.slice(0, path.lastIndexOf('/'));
const clean = (path: string) => path.replace(/\/$/, '');
/**
 * The added slash keeps `usr/a` from matching `usr/ab/c.txt`.
 */
const below = (path: string, names: Iterable<string>) => [...names].filter((name) => name.startsWith(`${path}/`));

/**
 * Files and storage of a mini-game host. Until a write has ended, a file has only the first half of its new content,
 * and a stored value is the old one. If the game is closed before the end, they stay in this state.
 *
 * @param readPackage returns a file of the game's package
 */
export const makeDevice = (memory: Memory, readPackage: (path: string) => Uint8Array) => {
    const { files, storage } = memory;
    const folders = new Set([USER, TEMPORARY]);
    for (const path of files.keys()) {
        for (let folder = parentOf(path); folder.length > USER.length; folder = parentOf(folder)) folders.add(folder);
    }
    let downloads = 0;

    // This never returns, which lets it stand behind `??` or `||` where a value is expected.
    const fail = (call: string, path: string) => {
        throw new Error(`${call}:fail no such file or directory, ${path}`);
    };
    const read = (path: string): Uint8Array =>
        (path.includes('://') ? files.get(path) : readPackage(path)) ?? fail('readFile', path);

    // Makes both checks before anything is stored, so a rejected write leaves the old file
    // untouched. The previous version of the same file isn't counted: with room for 100 bytes and
    // 60 in other files, 40 new bytes fit and 41 fail. The data is copied, so the caller may reuse
    // its buffer.
    const prepare = (path: string, data: ArrayBuffer | string) => {
        if (!folders.has(parentOf(path))) fail('writeFile', path);
        const bytes = typeof data === 'string' ? new TextEncoder().encode(data) : new Uint8Array(data.slice(0));
        const others = [...files].filter(([name]) => name !== path && name.startsWith(USER));
        const used = others.reduce((sum, [, { length }]) => sum + length, bytes.length);
        if (used > memory.room)
            throw new Error('writeFile:fail the maximum size of the file storage limit is exceeded');
        return bytes;
    };

    const write = async (path: string, data: ArrayBuffer | string) => {
        const bytes = prepare(path, data);
        // The fraction is dropped: of 5 bytes, the first 2 are stored. `slice` creates a new
        // array, whose identity later shows whether the file still belongs to this write.
        const half = bytes.slice(0, bytes.length / 2);
        files.set(path, half);
        await sleep(bytes.length / WRITE_SPEED);
        // The file may have been deleted or written again.
        if (files.get(path) === half) files.set(path, bytes);
    };

    /** Stores a temporary file of the host, which doesn't count towards the limit. */
    const storeTemporary = (data: ArrayBuffer) => {
        const path = `${TEMPORARY}/${downloads++}`;
        files.set(path, new Uint8Array(data));
        return path;
    };

    const makeFolder = (path: string, isDeep?: boolean) => {
        // Creates the parents from the top down, and stops below the root. An existing folder
        // isn't an error.
        if (isDeep && parentOf(path).length > USER.length) makeFolder(parentOf(path), true);
        if (!folders.has(parentOf(path))) fail('mkdir', path);
        folders.add(path);
    };

    const remove = (path: string) => void (files.delete(path) || fail('unlink', path));

    // Deletes the content at any depth, whether or not the call asks for `recursive`. The root
    // folder of the game is emptied but stays.
    const removeFolder = (path: string) => {
        if (!folders.has(clean(path))) fail('rmdir', path);
        for (const name of below(clean(path), files.keys())) files.delete(name);
        for (const name of [clean(path), ...below(clean(path), folders)]) if (name !== USER) folders.delete(name);
    };

    // Returns the names of direct children only. For `usr/a`, both the folder `usr/a/b` and the
    // file `usr/a/b/c.txt` give `b`, which the set reduces to one entry.
    const list = (path: string) => {
        const inside = [...below(clean(path), files.keys()), ...below(clean(path), folders)];
        return [...new Set(inside.map((name) => name.slice(clean(path).length + 1).split('/')[0]))];
    };

    const statOf = (path: string) => {
        // An empty file is still an object, so it counts as a file of size 0.
        const bytes = files.get(path);
        if (!bytes && !folders.has(clean(path))) fail('stat', path);
        return { size: bytes?.length ?? 0, isFile: () => !!bytes, isDirectory: () => !bytes };
    };

    // Any encoding gives text decoded as UTF-8. Without one, the caller gets a copy and can't
    // change the stored file through it.
    const decode = (bytes: Uint8Array, encoding?: string) =>
        encoding ? new TextDecoder().decode(bytes) : (bytes.slice().buffer as ArrayBuffer);

    const manager: HostFiles = {
        accessSync: (path) => void statOf(path),
        mkdirSync: makeFolder,
        readdir: (options) => settle(options, () => ({ files: list(options!.dirPath) })),
        readdirSync: list,
        readFile: (options) => settle(options, () => ({ data: decode(read(options!.filePath), options!.encoding) })),
        readFileSync: (path, encoding) => decode(read(path), encoding),
        rmdir: (options) => settle(options, () => removeFolder(options!.dirPath)),
        rmdirSync: removeFolder,
        stat: (options) => settle(options, () => ({ stats: statOf(options!.path) })),
        statSync: statOf,
        unlink: (options) => settle(options, () => remove(options!.filePath)),
        unlinkSync: remove,
        // `settle` waits for the promise of `write`, so `success` comes only after the second half
        // is stored.
        writeFile: (options) => settle(options, () => write(options!.filePath, options!.data)),
        // Stores the full content in one step, without the half-written state.
        writeFileSync: (path, data) => void files.set(path, prepare(path, data)),
    };

    const getItem = (key: string) => {
        const text = storage.get(key);
        if (text === undefined) throw new Error('getStorage:fail data not found');
        return { data: JSON.parse(text) as unknown };
    };

    const setItem = (key: string, data: unknown) => {
        const text = JSON.stringify(data);
        // The old value of the key counts as 0 because it is replaced. The lengths are those of
        // the JSON texts, without the keys.
        const used = [...storage].reduce((sum, [name, { length }]) => sum + (name === key ? 0 : length), text.length);
        if (used > Math.min(storageLimit, memory.room)) throw new Error('setStorage:fail exceed storage max size 10Mb');
        storage.set(key, text);
    };

    /** Encrypted values can only be read with `encrypt`. */
    const nameFor = ({ key, encrypt }: { key: string; encrypt?: boolean }) => (encrypt ? `encrypted ${key}` : key);

    const calls: Pick<MiniGameHost, StorageCall> = {
        getStorage: (options) => settle(options, () => getItem(nameFor(options!))),
        // An unknown key gives an empty string here, whereas `getStorage` fails.
        getStorageSync: (key) => (storage.has(key) ? getItem(key).data : ''),
        setStorage: (options) =>
            settle(options, async () => {
                // The old value stays readable during this delay, and remains if `setItem` then
                // exceeds the limit.
                await sleep(JSON.stringify(options!.data).length / WRITE_SPEED);
                setItem(nameFor(options!), options!.data);
            }),
        setStorageSync: setItem,
        removeStorage: (options) => settle(options, () => void storage.delete(options!.key)),
        removeStorageSync: (key) => void storage.delete(key),
        getStorageInfo: (options) => settle(options, () => ({ keys: [...storage.keys()] })),
        getStorageInfoSync: () => ({ keys: [...storage.keys()] }),
    };

    return { manager, calls, read, write, lend: storeTemporary };
};
