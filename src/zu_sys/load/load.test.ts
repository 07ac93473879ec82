import { createHash } from 'node:crypto';
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb';
import { beforeEach, expect, it, vi } from 'vitest';
import { pack } from '../../../server/files/pack.fixture';
import { makeRuntime } from '../store/runtime.fixture';
import type { DependEntry } from '../util/depend';

/** Files on the server. A request for any other fails. */
const served = new Map<string, string>();
let requested: string[] = [];

vi.mock('../net/http', () => ({
    HttpDownload: class {
        loaded = 0;

        constructor(
            _urls: string[],
            private readonly path: string,
        ) {}

        async start() {
            const { parseTree, rawParameter } = await import('../../../server/files/batch');
            const paths = parseTree(rawParameter(this.path, 'f')!);
            requested.push(...paths);
            if (!paths.every((path) => served.has(path))) throw new Error('no connection');
            const body = pack(paths.map((path) => ({ path, content: Buffer.from(served.get(path)!) })));
            return body.buffer.slice(body.byteOffset, body.byteOffset + body.byteLength);
        }
    },
}));

const whole = 'console.log("whole")';
const sign = createHash('sha256').update(whole).digest('hex').slice(0, 24);
const entry = (path: string): DependEntry => [path, 9, path.endsWith('.bin') ? `sign of ${path}` : sign, null];

/** Opens the loader as after a reload of the page, on the same device. */
const start = async (paths: string[]) => {
    vi.resetModules();
    requested = [];
    const { Depend } = await import('../util/depend');
    const { Load } = await import('./init');
    const { ResCacheMap } = await import('./res_cache');
    const { loadFile } = await import('./object_load');
    Depend.Init(paths.map(entry));
    ResCacheMap.setResCache('bin', 1000, 1000);
    await Load.init('files', ['http://localhost'], '/batch?');
    const read = async (path: string) => new TextDecoder().decode(await loadFile(path));
    const { Store } = await import('../store/store');
    return { read, store: Load.getStore()!, Store };
};

/** Waits until exactly these files are cached for the next start. */
const waitUntilCached = (store: Awaited<ReturnType<typeof start>>['store'], paths: string[]) =>
    vi.waitFor(async () => expect(Object.keys((await store.read<object>('')) ?? {}).sort()).toEqual(paths), 5000);

beforeEach(() => {
    vi.stubGlobal('indexedDB', new IDBFactory());
    vi.stubGlobal('IDBKeyRange', IDBKeyRange);
    vi.spyOn(console, 'error').mockImplementation(() => {});
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    served.clear();
    for (const path of ['a.bin', 'b.bin']) served.set(path, `text of ${path}`);
});

it('downloads a cached file again if it cannot be read or is missing', async () => {
    const first = await start(['a.bin', 'b.bin']);
    await Promise.all([first.read('a.bin'), first.read('b.bin')]);
    await waitUntilCached(first.store, ['a.bin', 'b.bin']);
    await first.store.delete('b.bin');

    const { read, store } = await start(['a.bin', 'b.bin']);
    vi.spyOn(store, 'read').mockRejectedValueOnce(new Error('the disk is old'));
    expect([await read('a.bin'), await read('b.bin')]).toEqual(['text of a.bin', 'text of b.bin']);
    expect(requested).toEqual(['a.bin', 'b.bin']);
});

it('downloads a file only once if it is needed again before it is stored', async () => {
    const { read, store } = await start(['a.bin']);
    const { BatchLoad } = await import('./batch_load');
    const { LoadPolicy } = await import('./batch_load_hook');
    let finish = () => {};
    vi.spyOn(store, 'write').mockReturnValueOnce(new Promise((done) => (finish = done)));
    await new BatchLoad(['a.bin']).start(LoadPolicy.DownOnly, LoadPolicy.DownOnly);
    // The first read takes the bytes that the batch has left in memory.
    expect([await read('a.bin'), await read('a.bin')]).toEqual(['text of a.bin', 'text of a.bin']);
    expect(requested).toEqual(['a.bin']);
    finish();
});

it('caches the files that have arrived even if others fail', async () => {
    const first = await start(['a.bin', 'long/b.bin']);
    const { FileLoadParam } = await import('./fileload_base');
    FileLoadParam.sizeLimit = 9;
    await Promise.allSettled([first.read('a.bin'), first.read('long/b.bin')]);
    await waitUntilCached(first.store, ['a.bin']);
    served.set('long/b.bin', 'now');

    const second = await start(['a.bin', 'long/b.bin']);
    expect([await second.read('a.bin'), await second.read('long/b.bin')]).toEqual(['text of a.bin', 'now']);
    expect(requested).toEqual(['long/b.bin']);
});

it('returns a file that is requested just when its load ends', async () => {
    const { read } = await start(['a.bin', 'b.bin']);
    const { Depend } = await import('../util/depend');
    const { Download } = await import('./down_load');
    const { FileLoadParam, waitLoad } = await import('./fileload_base');
    const load = new Download();
    for (const path of ['a.bin', 'b.bin']) load.add(Depend.getFile(path)!);
    const answer = new Promise<unknown>((resolve) => load.addResult(resolve)).then(() => read('b.bin'));
    waitLoad(load, FileLoadParam.downLoadSet, load.start());
    expect(await answer).toBe('text of b.bin');
    expect(requested).toHaveLength(2);
});

it('reports an error at the start of a batch to its callbacks', async () => {
    await start(['a.bin']);
    const { Depend } = await import('../util/depend');
    const { BatchLoad } = await import('./batch_load');
    vi.spyOn(Depend, 'getFile').mockImplementation(() => {
        throw new Error('an old browser');
    });
    const batch = new BatchLoad(['a.bin']);
    const outcome = new Promise((resolve) => batch.addResult((_results, error) => resolve(error)));
    await batch.start();
    expect(String(await outcome)).toContain('an old browser');
});

it('rejects a sound that cannot be decoded', async () => {
    class Context {
        decodeAudioData = () => Promise.reject(new Error('unknown format'));
    }
    vi.stubGlobal('AudioContext', Context);
    await start(['a.bin']);
    const { loadAudio } = await import('./object_load');
    await expect(loadAudio('a.bin')).rejects.toThrow('unknown format');
    vi.unstubAllGlobals();
});

it('starts without cached files if the cache cannot be read', async () => {
    const { Store } = await start([]);
    vi.spyOn(Store.prototype, 'read').mockRejectedValue(new Error('the disk is old'));
    const { Load } = await import('./init');
    const { FileLoadParam } = await import('./fileload_base');
    FileLoadParam.localSign = null;
    await Load.init('files', [], '');
    expect(FileLoadParam.localSign).toEqual({});
});

it('downloads the files again only once after their list was truncated', async () => {
    const files = new Map<string, Uint8Array<ArrayBuffer>>();
    for (const [call, func] of Object.entries(makeRuntime(files))) vi.stubGlobal(call, func);
    vi.doMock('../store/store', () => vi.importActual('../store/store.windows'));
    const use = async () => {
        const { read, store } = await start(['a.bin']);
        expect(await read('a.bin')).toBe('text of a.bin');
        await waitUntilCached(store, ['a.bin']);
        return requested;
    };
    expect(await use()).toEqual(['a.bin']);
    const list = [...files.keys()].find((name) => new TextDecoder().decode(files.get(name)).startsWith('{'))!;
    files.set(list, files.get(list)!.slice(0, -5));
    expect(await use()).toEqual(['a.bin']);
    expect(await use()).toEqual([]);
    vi.doUnmock('../store/store');
    vi.unstubAllGlobals();
});

it('rejects WebAssembly whose sign differs from the file list', async () => {
    served.set('a.wasm', whole.slice(0, 9));
    const { read } = await start(['a.wasm']);
    await expect(read('a.wasm')).rejects.toThrow('damaged');
    served.set('a.wasm', whole);
    expect(await read('a.wasm')).toBe(whole);
});

it.each([
    ['a.js', 'computes', crypto],
    ['a.jcfg', 'does not compute', {}],
])('neither caches nor uses a damaged %s if the browser %s digests', async (path, _, found) => {
    vi.stubGlobal('crypto', found);
    /** Reloads the page, and returns the content that the game uses. */
    const use = async () => {
        const { store } = await start([path]);
        const { BatchLoad } = await import('./batch_load');
        const { setCfgHandler } = await import('./cfg_tools');
        const used: string[] = [];
        setCfgHandler(path.slice(2), async (_path, bytes) => used.push(new TextDecoder().decode(bytes)));
        await new BatchLoad([path]).start();
        return { store, used, requested };
    };
    served.set(path, whole.slice(0, 9));
    expect(await use()).toMatchObject({ used: [], requested: [path] });
    served.set(path, whole);
    const { store, ...first } = await use();
    expect(first).toEqual({ used: [whole], requested: [path] });
    await waitUntilCached(store, [path]);
    expect(await use()).toMatchObject({ used: [whole], requested: [] });
    await store.write(path, new TextEncoder().encode(whole.slice(0, 9)));
    expect(await use()).toMatchObject({ used: [whole], requested: [path] });
    vi.unstubAllGlobals();
});
