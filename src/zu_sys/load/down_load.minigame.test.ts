import { createHash } from 'node:crypto';
import { beforeEach, expect, it, vi } from 'vitest';
import type { DependEntry } from '../util/depend';

/** All requests of the test, each with its idle timeout and a function that ends the request. */
let transfers: { idleTimeout: number; end(error?: Error): void }[];

vi.mock('../net/http', () => ({
    HttpDownload: class {
        loaded = 0;

        constructor(
            _urls: string[],
            private readonly path: string,
            private readonly idleTimeout: number,
        ) {}

        async start() {
            const { parseTree, rawParameter } = await import('../../../server/files/batch');
            const { pack } = await import('../../../server/files/pack.fixture');
            const paths = parseTree(rawParameter(this.path, 'f')!);
            await new Promise<void>((resolve, reject) => {
                transfers.push({ idleTimeout: this.idleTimeout, end: (error) => (error ? reject(error) : resolve()) });
            });
            const body = pack(paths.map((path) => ({ path, content })));
            return body.buffer.slice(body.byteOffset, body.byteOffset + body.byteLength);
        }
    },
}));

vi.mock('../wx/filesys.minigame', async (load) => ({
    ...(await load<object>()),
    FileSys: { projectName: 'school', deleteFile: async () => {}, writeFile: async () => {}, writeFileSync() {} },
}));

/** Needed when other tests use the whole machine. */
const withLongTimeout = { timeout: 10_000 };

const content = Buffer.alloc(10);
const sign = createHash('sha256').update(content).digest('hex').slice(0, 24);
const entries: DependEntry[] = ['a', 'b'].map((name) => [`${name}.jcfg`, content.length, sign, null]);

const start = async () => {
    const { Depend } = await import('../util/depend');
    const { FileLoadParam, SuffixType } = await import('./fileload_base');
    const { Store } = await import('../store/store.minigame');
    const { Download } = await import('./down_load.minigame');
    const { WX_DEPEND_MGR: ledger } = await import('../wx/wxdepend.minigame');
    Depend.Init(entries);
    const store = await Store.createStore('school');
    store.useForRes = true;
    FileLoadParam.suffixMap.set('jcfg', SuffixType.CFG);
    Object.assign(FileLoadParam, { localStore: store, localSign: {}, sizeLimit: 10 });
    ledger.setMaxMainAllSize(25);
    const load = new Download();
    for (const [path] of entries) load.add(Depend.getFile(path)!);
    return { load, ledger };
};

beforeEach(() => {
    vi.resetModules();
    transfers = [];
    vi.stubGlobal('localStorage', { getItem: () => null, setItem() {} });
    vi.spyOn(console, 'error').mockImplementation(() => {});
});

it('releases the reserved space of each file once, also if it arrives after another has failed', async () => {
    const { load, ledger } = await start();
    const outcome = new Promise((done) => load.addResult((_files, error) => done(error)));
    load.start();
    await vi.waitFor(() => expect(transfers).toHaveLength(2), withLongTimeout);
    expect(ledger.checkRequireMainSize(6)).toBe(false);
    transfers[0].end(new Error('lost'));
    expect(await outcome).toMatchObject({ message: 'lost' });
    transfers[1].end();
    await vi.waitFor(() => expect(ledger.readMainSize()).toBe(10), withLongTimeout);
    // 10 of 25 bytes are used, and nothing is reserved any more.
    await vi.waitFor(() => expect(ledger.checkRequireMainSize(14)).toBe(true), withLongTimeout);
    expect(ledger.checkRequireMainSize(15)).toBe(false);
});

it('allows enough time for a slow connection if the host reports no progress', async () => {
    entries[0][1] = 2_000_000;
    const { load, ledger } = await start();
    ledger.setMaxMainAllSize(5_000_000);
    load.start();
    await vi.waitFor(() => expect(transfers).toHaveLength(2), withLongTimeout);
    // The timeout of the small file is shorter than that of the large one.
    expect(transfers.map(({ idleTimeout }) => idleTimeout > 100_000).sort()).toEqual([false, true]);
});
