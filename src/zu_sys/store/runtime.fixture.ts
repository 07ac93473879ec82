import type { WindowsFiles, WindowsHost } from '../host/windows';

type Bytes = Uint8Array<ArrayBuffer>;

/** Bytes per millisecond. */
const WRITE_SPEED = 1000;
const { setTimeout } = globalThis;

const sleepFor = ({ byteLength }: ArrayBuffer) =>
    new Promise<void>((done) => setTimeout(done, byteLength / WRITE_SPEED));

const clean = (path: string) => path.replace(/\/$/, '');

/**
 * Returns fake files and tables of the Windows runtime. `files` contains both: the names of table items begin with
 * "table:". Until a write has ended, a file has only the first half of its new content, and a table item keeps its old
 * value.
 */
export const makeRuntime = (
    files: Map<string, Bytes>,
): Pick<WindowsHost, 'getFileSystemManager' | 'createStoreTable'> => {
    const folders = new Set<string>();
    const below = (path: string) => [...files.keys(), ...folders].filter((name) => name.startsWith(`${clean(path)}/`));
    const addFolders = (path: string) => {
        const parts = clean(path).split('/');
        for (let i = 1; i <= parts.length; i++) folders.add(parts.slice(0, i).join('/'));
    };
    for (const path of files.keys()) if (!path.startsWith('table:')) addFolders(path.slice(0, path.lastIndexOf('/')));

    const manager: WindowsFiles = {
        access: async (path) => files.has(path) || folders.has(clean(path)),
        mkdir: async (path) => addFolders(path),
        async readFile(path) {
            const bytes = files.get(path);
            if (!bytes) throw new Error(`no such file: ${path}`);
            return bytes.slice().buffer;
        },
        readdir: async (path) => [
            ...new Set(below(path).map((name) => name.slice(clean(path).length + 1).split('/')[0])),
        ],
        async rmdir(path) {
            if (below(path).length) throw new Error(`the folder is not empty: ${path}`);
            folders.delete(clean(path));
        },
        stat: async (path) => ({ kind: files.has(path) ? 1 : 2, size: files.get(path)?.length ?? 0 }),
        async unlink(path) {
            if (!files.delete(path)) throw new Error(`no such file: ${path}`);
        },
        async writeFile(path, data) {
            if (!folders.has(path.slice(0, path.lastIndexOf('/')))) throw new Error(`no such folder: ${path}`);
            const bytes = new Uint8Array(data.slice(0));
            const half = bytes.slice(0, bytes.length / 2);
            files.set(path, half);
            await sleepFor(data);
            // The file may have been deleted or written again.
            if (files.get(path) === half) files.set(path, bytes);
        },
    };

    const createStoreTable = (path: string) => {
        const start = `table:${path}:`;
        const keys = () =>
            [...files.keys()].filter((name) => name.startsWith(start)).map((name) => name.slice(start.length));
        return {
            getInfo: async () => ({ keys: keys() }),
            getItem: async (key: string) => files.get(start + key)!.slice().buffer,
            async setItem(key: string, data: ArrayBuffer) {
                const bytes = new Uint8Array(data.slice(0));
                await sleepFor(data);
                files.set(start + key, bytes);
            },
            remove: async (key: string) => files.delete(start + key),
            async clear() {
                for (const key of keys()) files.delete(start + key);
            },
        };
    };

    return { getFileSystemManager: () => manager, createStoreTable };
};
