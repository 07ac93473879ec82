/*
 * Checks the cache of downloaded files on the phone: the ledger that lists them, the copies made
 * for the host, and the stores. `start` loads the modules anew against a fake host whose files and
 * storage lie in `memory`, so calling it twice within a test acts as a restart of the game. What
 * the first run wrote is all that the second one can find. Downloads are answered from the list of
 * entries and recorded in `requested`, which shows whether a file came from the cache. Since files
 * and ledger are written with a delay, tests wait for them before they restart.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { DependEntry } from '../util/depend';
import { type Memory, makeDevice, settle, USER } from './device.fixture';

const MiB = 1024 * 1024;
const game = `${USER}/school`;
/**
 * The stored ledger. A restart before it exists would find cached files that nothing lists.
 */
const list = `${game}/depend_main.depend`;
/** Options for `vi.waitFor`: files are written with a delay, and tests that run in parallel may slow that down. */
const withLongTimeout = { timeout: 10_000 };

/**
 * Outlives the modules, but not the test. Tests also change it while the game runs, for example to
 * fill up the phone.
 */
let memory: Memory;
/** URLs that were requested. Requests whose URL contains a text in `failing` fail. */
let requested: string[];
let failing: string[];

/** Loads the modules as after a start of the game, on a phone with this `memory`. */
const start = async (entries: DependEntry[] = []) => {
    // Makes the imports below evaluate the modules again. Otherwise the ledger of the previous
    // start would still be in memory, and a restart would prove nothing about the stored one.
    vi.resetModules();
    const device = makeDevice(memory, () => new Uint8Array());
    // Has to be in place before the modules are imported, which is why `start` imports them
    // dynamically.
    vi.stubGlobal('wx', {
        ...device.calls,
        env: { USER_DATA_PATH: USER },
        getFileSystemManager: () => device.manager,
        getSystemInfoSync: () => ({ platform: 'ios' }),
        downloadFile(options: Parameters<typeof wx.downloadFile>[0]) {
            settle<{ statusCode: number; filePath?: string; tempFilePath?: string }>(options, async () => {
                // Recorded before the check for failure, so that failed attempts count too.
                requested.push(options.url);
                // Answers with a status instead of throwing, so the caller has to look at
                // `statusCode` to notice the failure.
                if (failing.some((part) => options.url.includes(part))) return { statusCode: 404 };
                const [, size = 0] = entries.find(([path]) => options.url.includes(`/${path}?`)) ?? [];
                const data = new ArrayBuffer(size);
                // Without a target path the data goes to a temporary file, whose path the caller
                // learns from the answer.
                if (!options.filePath) return { statusCode: 200, tempFilePath: device.lend(data) };
                await device.write(options.filePath, data);
                return { statusCode: 200, filePath: options.filePath };
            });
            return { abort() {} };
        },
    });
    const { localStorage } = await import('../code_adapter/local_storage.minigame');
    // Set before the remaining imports, so that modules find it when they are evaluated.
    vi.stubGlobal('localStorage', localStorage);
    const { Depend } = await import('../util/depend');
    const { Env } = await import('../util/env');
    const { ResCacheMap } = await import('../load/res_cache');
    const { FileSys } = await import('./filesys.minigame');
    const { WX_DEPEND_MGR: ledger } = await import('./wxdepend.minigame');
    const { localCopy } = await import('./main_area.minigame');
    const { Store } = await import('../store/store.minigame');
    Env.Init({ domains: ['https://a', 'https://b', 'https://c'], root_path: '/' });
    ResCacheMap.setResCache('png', 1000, 1000);
    Depend.Init(entries);
    FileSys.init();
    // Set before the path of the ledger is formatted, which is expected to lie in the folder of
    // this project.
    FileSys.projectName = 'school';
    ledger.mainDependFilePath = FileSys.formatMainPath('depend_main.depend');
    ledger.setMaxMainAllSize(30 * MiB);
    ledger.setMaxMainResSize(10 * MiB);
    // Comes last, as it needs the path set above. It brings back what an earlier start has stored
    // in `memory`.
    await ledger.readDependFile();
    const file = (path: string) => Depend.getFile(path)!;
    return { FileSys, ledger, localCopy, Store, file };
};

beforeEach(() => {
    memory = { files: new Map(), storage: new Map(), room: 100 * MiB };
    requested = [];
    failing = [];
    // The delayed writes need timers that really run.
    vi.useRealTimers();
    for (const method of ['warn', 'error', 'info'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});

describe('the ledger of cached files', () => {
    // Sign and place of the cached file, free space in MiB, and the expected flags for the game's folder and for the
    // host's temporary files.
    it.each([
        ['uses a current file', 'new', 'main', 0, [4, 0]],
        ['replaces an outdated file', 'old', 'main', 1, [3, 0]],
        ['deletes an outdated file if there is no space for the new one', 'old', 'main', 0, [1, 2]],
        ['uses a current temporary file', 'new', 'temp', 0, [0, 4]],
        ['downloads an outdated temporary file again', 'old', 'temp', 1, [0, 1]],
        ['downloads a temporary file again that the host has deleted', 'new', 'gone', 1, [0, 2]],
        ['downloads a missing file to the game\u2019s folder', '', '', 1, [2, 0]],
        ['downloads a missing file to the temporary files if there is no space', '', '', 0, [0, 2]],
    ])('%s', async (_what, sign, place, free, answer) => {
        const { ledger, file } = await start([['a.jcfg', MiB, 'new', null]]);
        // Uses up the limit of 30 MiB except for `free`. With 1 the file of 1 MiB just fits, with
        // 0 nothing does.
        ledger.updateMainSize((30 - free) * MiB, false);
        const entry = { size: 5, sign };
        if (place === 'main') ledger.initMain({ 'a.jcfg': entry });
        else if (place) ledger.initTemp({ 'a.jcfg': { ...entry, path: 'wxfile://tmp/1' } });
        // For `gone` the ledger gets the same entry, but the file is left out, as if the host had
        // removed it.
        if (place === 'temp') memory.files.set('wxfile://tmp/1', new Uint8Array(5));
        expect(ledger.check(file('a.jcfg'), false)).toEqual(answer);
        // A reservation must leave some space free.
        expect(ledger.checkRequireMainSize(free * MiB)).toBe(false);
    });

    it('is stored over a restart, and determines the used space', async () => {
        const entries: DependEntry[] = [
            ['a.png', 9, 'one', null],
            ['b.jcfg', 5, 'one', null],
        ];
        const first = await start(entries);
        for (const path of ['a.png', 'b.jcfg']) await first.localCopy(first.file(path));
        // The files are there before the ledger is. Restarting earlier would lose their entries.
        await vi.waitFor(() => expect(memory.files.has(list)).toBe(true), withLongTimeout);
        // A stored size of 20 MiB that contradicts the ledger. The used space must come from the
        // listed files instead: 9 + 5 = 14.
        memory.storage.set('school_dbSize', '"20971520"');
        const second = await start(entries);
        expect([second.ledger.readMainSize(), second.ledger.getUsedMainResSize()]).toEqual([14, 9]);
        expect(await second.localCopy(second.file('a.png'))).toBe(`${game}/a.png`);
        // Both requests stem from the first start, so the second one used the cached file.
        expect(requested).toHaveLength(2);
    });

    // The last value is the size left in the ledger. A truncated list loses both entries, whereas
    // one bad entry costs only `a.png` and keeps the 5 bytes of `b.jcfg`.
    it.each([
        ['truncated', (text: string) => text.slice(0, -9), 0],
        ['damaged in one entry', (text: string) => text.replace('"size":9', '"size":null'), 5],
    ])('can be %s: the files are then downloaded again, and there is space for them', async (_what, damage, left) => {
        const entries: DependEntry[] = [
            ['a.png', 9, 'one', null],
            ['b.jcfg', 5, 'one', null],
        ];
        const first = await start(entries);
        for (const path of ['a.png', 'b.jcfg']) await first.localCopy(first.file(path));
        await vi.waitFor(() => expect(memory.files.has(list)).toBe(true), withLongTimeout);
        memory.files.set(list, new TextEncoder().encode(damage(new TextDecoder().decode(memory.files.get(list)))));
        const { ledger, localCopy, file } = await start(entries);
        const { Load } = await import('../load/init.minigame');
        await Load.init('school', [], '');
        // A file without a valid entry is deleted, as it would otherwise take up space that the
        // ledger doesn't count.
        expect([memory.files.has(`${game}/a.png`), ledger.readMainSize()]).toEqual([false, left]);
        expect(await localCopy(file('a.png'))).toBe(`${game}/a.png`);
    });
});

describe('a file that the host reads itself', () => {
    it('is downloaded from the first server that has it', async () => {
        const { localCopy, file } = await start([['a.png', 9, 'one', null]]);
        // The slashes tie each text to a server's name, so that it can't match the path of a file.
        failing = ['//a/', '//b/'];
        await localCopy(file('a.png'));
        // Servers are tried in the order of `domains`, with the file's sign as the query.
        expect(requested).toEqual(['https://a/a.png?one', 'https://b/a.png?one', 'https://c/a.png?one']);
    });

    it('rejects with the last URL that failed', async () => {
        const { FileSys, file } = await start([['a.png', 9, 'one', null]]);
        // Occurs in each URL, so all three servers fail.
        failing = ['//'];
        await expect(FileSys.download(file('a.png'), true)).rejects.toBe('https://c/a.png?one, ');
        expect(requested).toHaveLength(3);
    });

    it('is downloaded again if it is truncated or deleted, and to the temporary files if the phone is full', async () => {
        const { localCopy, file, ledger } = await start([['a.png', 9, 'one', null]]);
        const path = await localCopy(file('a.png'));
        // Leaves 4 of 9 bytes. The entry in the ledger is still current, so only the size of the
        // file on the phone gives the damage away.
        memory.files.set(path, new Uint8Array(4));
        await localCopy(file('a.png'));
        expect([requested.length, memory.files.get(path)?.length]).toEqual([2, 9]);
        memory.files.delete(path);
        // With no room left the copy can't be stored in the game's folder, and the caller gets a
        // temporary path instead.
        memory.room = 0;
        expect(await localCopy(file('a.png'))).toMatch(/^wxfile:\/\/tmp\//);
        // The 9 bytes of the deleted file must be given back, or the ledger would count space that
        // nothing uses.
        expect(ledger.readMainSize()).toBe(0);
    });
});

describe('the store of downloaded files', () => {
    const bytes = (...values: number[]) => new Uint8Array(values);
    const open = async (entries: DependEntry[]) => {
        const opened = await start(entries);
        const store = await opened.Store.createStore('school');
        // Makes the store put the game's files into its folder and the ledger. The tests of plain
        // values at the end leave it unset.
        store.useForRes = true;
        return { ...opened, store };
    };

    it('writes each file once, with its last content, and is read from memory until then', async () => {
        const { store, ledger } = await open([['a.jcfg', 2, 'one', null]]);
        await store.write('a.jcfg', bytes(1, 1));
        // The first write resolves before the file is on the phone, so the read below has to be
        // served from memory.
        expect(memory.files.has(`${game}/a.jcfg`)).toBe(false);
        expect(await store.read('a.jcfg')).toEqual(bytes(1, 1));
        // When this second write of the same file resolves, the file is stored, and with the newer
        // bytes.
        await store.write('a.jcfg', bytes(2, 2));
        expect(memory.files.get(`${game}/a.jcfg`)).toEqual(bytes(2, 2));
        // The size is counted once: 2 bytes, not 4 for two writes.
        expect([ledger.readMain('a.jcfg'), ledger.readMainSize()]).toEqual([{ size: 2, sign: 'one' }, 2]);
        await expect(store.read('unknown')).rejects.toBe('no such file unknown');
    });

    it('keeps only complete files when the game is closed while they are written', async () => {
        const entries = Array.from({ length: 60 }, (_, i): DependEntry => [`res/${i}.jcfg`, 2, 'one', null]);
        const first = await open(entries);
        for (const [path] of entries) await first.store.write(path, bytes(1, 1));
        await first.store.write('', {});
        // Stops somewhere in the middle of the 60 files, so that some may be stored but not yet
        // listed.
        await vi.waitFor(() => expect(memory.files.size).toBeGreaterThan(40), withLongTimeout);
        // The next start only finds what is stored at this moment.
        memory = { ...memory, files: new Map(memory.files), storage: new Map(memory.storage) };
        // One byte instead of two, like a file whose writing was cut off.
        memory.files.set(`${game}/res/59.jcfg`, bytes(1));
        const { ledger } = await start(entries);
        const { Load } = await import('../load/init.minigame');
        await Load.init('school', [], '');
        const stored = [...memory.files.keys()].filter((path) => path !== list);
        // Without this, the checks below would also pass for an empty cache.
        expect(stored.length).toBeGreaterThan(5);
        // Files and entries must match one to one, and in the same order.
        expect(stored).toEqual(Object.keys(ledger.mainInfo).map((path) => `${game}/${path}`));
        expect(ledger.readMainSize()).toBe(2 * stored.length);
    });

    it('continues writing when the game is restarted in the same run', async () => {
        const entries = Array.from({ length: 10 }, (_, i): DependEntry => [`${i}.jcfg`, 2, 'one', null]);
        const { ledger } = await start(entries);
        const { Load } = await import('../load/init.minigame');
        await Load.init('school', [], '');
        for (const [path] of entries) await Load.localStore!.write(path, bytes(1, 1));
        await Load.localStore!.write('', {});
        // More than 5 bytes means that at least three of the ten files are counted when the game
        // starts again.
        await vi.waitFor(() => expect(ledger.readMainSize()).toBeGreaterThan(5), withLongTimeout);
        // The modules aren't reset here, so writes that are still pending meet the second
        // initialization.
        await Load.init('school', [], '');
        await Promise.all(entries.map(([path]) => Load.localStore!.queryWritingFile(path)));
        // Ten files of 2 bytes make 20. A file that was lost or counted twice would change one of
        // the numbers.
        expect([ledger.readMainSize(), Object.keys(ledger.mainInfo).length]).toEqual([20, 10]);
    });

    it('skips a file for which there is no space, and continues with the others', async () => {
        const { store, ledger } = await open([
            ['a.jcfg', 9, 'one', null],
            ['b.jcfg', 2, 'two', null],
        ]);
        ledger.setMaxMainAllSize(10);
        // Leaves 5 of 10 bytes: too few for the 9 of `a.jcfg`, enough for the 2 of `b.jcfg`.
        ledger.updateMainSize(5, false);
        await store.write('a.jcfg', new Uint8Array(9));
        await store.write('b.jcfg', bytes(3, 3));
        await store.write('', {});
        expect(await store.queryWritingFile('a.jcfg')).toBeUndefined();
        await store.queryWritingFile('b.jcfg');
        expect(memory.files.has(`${game}/a.jcfg`)).toBe(false);
        expect(memory.files.get(`${game}/b.jcfg`)).toEqual(bytes(3, 3));
        // The skipped file can still be read, although it isn't on the phone.
        expect((await store.read<Uint8Array>('a.jcfg'))?.length).toBe(9);
        // Remains set even though the smaller file was stored afterwards.
        expect(store.isFull).toBe(true);
    });

    it('deletes the old version of a file if there is no space for the new one', async () => {
        const first = await open([['a.jcfg', 2, 'one', null]]);
        await first.store.write('a.jcfg', bytes(1, 1));
        await first.store.write('a.jcfg', bytes(1, 1));
        await vi.waitFor(() => expect(memory.files.has(list)).toBe(true), withLongTimeout);
        // The new sign makes the stored file outdated, and its new size of 9 exceeds the limit of
        // 5 even once the old 2 bytes are freed.
        const { store, ledger } = await open([['a.jcfg', 9, 'two', null]]);
        ledger.setMaxMainAllSize(5);
        await store.write('a.jcfg', new Uint8Array(9));
        await store.write('a.jcfg', new Uint8Array(9));
        await vi.waitFor(() => expect(memory.files.has(`${game}/a.jcfg`)).toBe(false));
        expect(ledger.readMainSize()).toBe(0);
    });
});

it('deletes cached files that the game no longer has', async () => {
    const first = await start([
        ['a.png', 9, 'one', null],
        ['b.png', 9, 'one', null],
    ]);
    for (const path of ['a.png', 'b.png']) await first.localCopy(first.file(path));
    await vi.waitFor(() => expect(memory.files.has(list)).toBe(true), withLongTimeout);
    // The second list lacks `b.png`, while the ledger still has an entry for it.
    const { ledger } = await start([['a.png', 9, 'one', null]]);
    const { Load } = await import('../load/init.minigame');
    await Load.init('school', [], '');
    // The deletion may end after `init` has resolved, hence the wait.
    await vi.waitFor(() => expect(memory.files.has(`${game}/b.png`)).toBe(false));
    expect([memory.files.has(`${game}/a.png`), ledger.readMainSize()]).toEqual([true, 9]);
});

describe('a store of values', () => {
    it.each([new Uint8Array([0, 1, 255]), 'text', 3.5, { a: [1] }])('returns %j after a restart', async (value) => {
        await (await (await start()).Store.createStore('any')).write('key', value);
        // Opened under another name on purpose: the value is found by its key alone.
        const store = await (await start()).Store.createStore('other');
        expect(await store.read('key')).toEqual(value);
    });

    it('rejects if a value was never written, or if there is no space for it', async () => {
        const store = await (await start()).Store.createStore('any');
        // Rejects with an error object that has `errMsg`, unlike the plain string for an unknown
        // file of the game.
        await expect(store.read('key')).rejects.toMatchObject({ errMsg: expect.stringContaining('not found') });
        expect(await store.has('key')).toBe(false);
        await store.write('key', 'old');
        expect(await (await start()).Store.createStore('any').then((again) => again.has('key'))).toBe(true);
        memory.room = 0;
        await expect(store.write('key', 'new')).rejects.toMatchObject({ errMsg: expect.stringContaining('exceed') });
        // A failed write must leave the previous value intact.
        expect(await store.read('key')).toBe('old');
    });
});
