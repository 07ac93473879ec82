import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';

/** Storage of the device. Its content survives a restart. */
const disk = new Map<string, unknown>();
/** Number of reads and writes that will fail, by key. */
const failing = { read: new Map<string, number>(), write: new Map<string, number>() };
/** Called before a write; a test can stop the game here. */
let beforeWrite: (key: string) => void = () => {};

function failIfAsked(failures: Map<string, number>, key: string) {
    const left = failures.get(key) ?? 0;
    if (left === 0) return;
    failures.set(key, left - 1);
    throw new Error(`${key} fails`);
}

/** State of a seeded random generator. */
let random = 1;
/** Number of calls of `respond`. */
let requests = 0;
let pending = 0;
/** Waits for 0 to 6 ms, as a real storage does: the game continues during a read or a write. */
async function respond() {
    requests++;
    pending++;
    random = (random * 48271) % 2147483647;
    await new Promise((done) => setTimeout(done, random % 7));
    pending--;
}

const device = {
    read: async (key: string) => {
        await respond();
        failIfAsked(failing.read, key);
        return disk.get(key);
    },
    write: async (key: string, value: unknown) => {
        failIfAsked(failing.write, key);
        beforeWrite(key);
        await respond();
        disk.set(key, structuredClone(value));
    },
    has: async (key: string) => {
        await respond();
        return disk.has(key);
    },
    delete: async (key: string) => {
        disk.delete(key);
    },
};

/** Starts the game with new modules, but with the same `disk`. */
async function start(newerStores: string[] = []) {
    vi.resetModules();
    const { ZUSYS } = await import('zu_sys/index');
    vi.spyOn(ZUSYS.Store, 'createStore').mockResolvedValue(device as never);
    vi.spyOn(ZUSYS.Store, 'check').mockReturnValue(true);
    const { save_con } = await import('./data_con');
    const { init } = await import('zu_common/scene/util/init_util');
    const { FrameTime } = await import('zu_common/scene/single/global');
    const { BonBuffer } = await import('zu_utils/serialization/bon');

    /** Replaces a store of the game, and holds one number. */
    class Money {
        constructor(public amount: number) {}
        bonEncode(buffer: InstanceType<typeof BonBuffer>) {
            return buffer.writeInt(this.amount);
        }
        bonDecode(buffer: InstanceType<typeof BonBuffer>) {
            this.amount = buffer.readInt();
        }
    }
    class Cards extends Money {}

    const world = init();
    const [money, cards] = [new Money(3000), new Cards(0)];
    world.registerSingle(money, 'currencyStoreC');
    world.registerSingle(cards, 'cardInfoSingle');
    for (const key of newerStores) world.registerSingle(new (class Newer extends Money {})(5), key);
    const notifyDamaged = vi.spyOn(save_con, 'notifyDamaged').mockResolvedValue();
    const notifyUnsaved = vi.spyOn(save_con, 'notifyUnsaved').mockReturnValue();
    const notifyOpenElsewhere = vi.spyOn(save_con, 'notifyOpenElsewhere').mockReturnValue();
    await save_con.readSnapShotFromFile(world);
    await save_con.restoreCards(world);
    const time = world.single(FrameTime);

    return {
        save_con,
        world,
        time,
        money,
        cards,
        onDamaged: notifyDamaged,
        onUnsaved: notifyUnsaved,
        onOpenElsewhere: notifyOpenElsewhere,
        BonBuffer,
        /** Changes the stores, then saves the snapshot and the log as `SchoolSaveSys` does. */
        saveAll(frame: number, amount: number, cardCount = 0) {
            Object.assign(time, { count: frame });
            Object.assign(money, { amount });
            Object.assign(cards, { amount: cardCount });
            save_con.saveSnapShotToFile(world);
            save_con.saveCmdListToFile(new BonBuffer().writeUtf8(`log since ${frame}`));
        },
    };
}

/** Resolves once no request is pending and none has arrived for 10 ms. */
async function written() {
    for (let before = -1; pending > 0 || before !== requests; ) {
        before = requests;
        await new Promise((resolve) => setTimeout(resolve, 10));
    }
}
const backupKeys = () => [...disk.keys()].filter((key) => key.includes('@')).map((key) => key.split('@')[0]);

// Compiles the modules outside of the first test, which would time out on a busy machine.
beforeAll(() => import('./data_con'), 120_000);

// Uses fake timers, so that a game that has ended doesn't retry its writes.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] }));
afterEach(() => void vi.useRealTimers());

beforeEach(() => {
    disk.clear();
    failing.read.clear();
    failing.write.clear();
    beforeWrite = () => {};
    vi.spyOn(console, 'error').mockImplementation(() => {});
});

test('a first start finds no save, and its seed is kept', async () => {
    const first = await start();
    expect([first.time.count, first.money.amount]).toEqual([0, 3000]);
    expect((await first.save_con.readCmdListFromFile()).getBuffer()).toHaveLength(0);
    expect(await first.save_con.readOffTimeAndMoney(5)).toBeUndefined();
    const seed = await first.save_con.getRandomSeed();
    await written();
    expect(seed).toBeGreaterThan(0);
    expect(await (await start()).save_con.getRandomSeed()).toBe(seed);
    expect(first.onDamaged).not.toHaveBeenCalled();
});

test('a save that is cleared while the school is open is restored by the next write', async () => {
    const { save_con, saveAll, BonBuffer } = await start();
    const seed = await save_con.getRandomSeed();
    const command = async (text: string) => {
        await save_con.saveCmdListToFile(new BonBuffer().writeUtf8(text));
        await written();
    };
    const find = async () => {
        const next = await start();
        const log = (await next.save_con.readCmdListFromFile()).readUtf8();
        expect(next.onDamaged).not.toHaveBeenCalled();
        return [next.money.amount, next.cards.amount, log, await next.save_con.getRandomSeed()];
    };
    await written();
    disk.clear();
    await command('the first guide');
    expect(await find()).toEqual([3000, 0, 'the first guide', seed]);

    saveAll(20000, 4500, 7);
    await written();
    disk.clear();
    await command('what came then');
    expect(await find()).toEqual([4500, 7, 'what came then', seed]);
});

test('restores the school with its cards, its log and the time of leaving', async () => {
    const { save_con, saveAll } = await start();
    saveAll(20000, 4500, 7);
    save_con.saveOffTimeAndMoney(1766700000000.5, 20010, -3);
    await written();

    const next = await start();
    expect([next.time.count, next.money.amount, next.cards.amount]).toEqual([20000, 4500, 7]);
    expect((await next.save_con.readCmdListFromFile()).readUtf8()).toBe('log since 20000');
    const left = { time: 1766700000000, fram: 20010, money: -3 };
    expect(await next.save_con.readOffTimeAndMoney(20011)).toEqual({ ...left, flag: true });
    expect(await next.save_con.readOffTimeAndMoney(20010)).toEqual({ ...left, flag: false });
});

test('ignores snapshots of up to three bytes, and restores the frame from one without stores', async () => {
    disk.set('snap', new Uint8Array([0x11, 0x11]));
    expect((await start()).money.amount).toBe(3000);
    disk.set('snap', new Uint8Array([0x26, 0x70, 0x11, 0x01, 0x00]));
    const { time, money } = await start();
    expect([time.count, money.amount]).toEqual([70000, 3000]);
});

test('a store that is newer than the save keeps its initial values, and the others are restored', async () => {
    const { saveAll } = await start();
    saveAll(100, 1000);
    await written();
    const { world, money, onDamaged } = await start(['taskStoreC']);
    expect([money.amount, world.fetchByKey('taskStoreC')]).toMatchObject([1000, { data: { amount: 5 } }]);
    expect(onDamaged).not.toHaveBeenCalled();
});

describe('a stop between two writes', () => {
    /** Saves twice, but stops the game `nth` writes after the first save. Returns what the next start finds. */
    async function stopBefore(nth: number, isLogWaiting = false) {
        disk.clear();
        const { save_con, saveAll, BonBuffer } = await start();
        saveAll(100, 1000, 1);
        await written();
        let left = nth;
        beforeWrite = () => {
            if (left-- <= 0) throw new Error('stopped');
        };
        if (isLogWaiting) {
            save_con.saveOffTimeAndMoney(1, 2, 3);
            save_con.saveCmdListToFile(new BonBuffer().writeUtf8('log since 100'));
        }
        saveAll(200, 2000, 2);
        await written();
        beforeWrite = () => {};
        const next = await start();
        expect(next.onDamaged).not.toHaveBeenCalled();
        const log = (await next.save_con.readCmdListFromFile()).readUtf8();
        return [next.time.count, next.money.amount, next.cards.amount, log];
    }

    const before = [100, 1000, 1, 'log since 100'];

    test('leaves cards and snapshot of one moment, and never a log without its snapshot', async () => {
        expect(await stopBefore(0)).toEqual(before);
        expect(await stopBefore(1)).toEqual(before);
        expect(await stopBefore(2)).toEqual([200, 2000, 2, 'log since 100']);
        expect(await stopBefore(3)).toEqual([200, 2000, 2, 'log since 200']);
    });

    test('never leaves a log without its snapshot, also if an older log was waiting to be written', async () => {
        // The first write stores the time of leaving. Until it ends, the log waits.
        expect(await stopBefore(2, true)).toEqual(before);
        expect(await stopBefore(3, true)).toEqual([200, 2000, 2, 'log since 100']);
        expect(await stopBefore(4, true)).toEqual([200, 2000, 2, 'log since 200']);
    });
});

describe('a save during a write', () => {
    test('is written after it', async () => {
        const { saveAll } = await start();
        beforeWrite = (key) => {
            if (key !== 'snap') return;
            beforeWrite = () => {};
            saveAll(200, 2000, 2);
        };
        saveAll(100, 1000, 1);
        await written();
        const next = await start();
        expect([next.time.count, next.money.amount, next.cards.amount]).toEqual([200, 2000, 2]);
    });

    test('is not replaced by an older one when a cleared storage is filled again', async () => {
        const { save_con, saveAll, BonBuffer } = await start();
        await save_con.getRandomSeed();
        saveAll(100, 1000, 1);
        await written();
        disk.clear();
        // The save looks for its first key to find out whether the storage was cleared.
        vi.spyOn(device, 'has').mockImplementationOnce(async () => {
            saveAll(200, 2000, 2);
            return false;
        });
        save_con.saveCmdListToFile(new BonBuffer().writeUtf8('log since 100'));
        await written();
        const next = await start();
        expect([next.time.count, next.money.amount, next.cards.amount]).toEqual([200, 2000, 2]);
    });
});

test('a stop before the very first snapshot is written is not reported as damage', async () => {
    const { saveAll } = await start();
    failing.write.set('snap', 1);
    saveAll(100, 1000, 1);
    await written();
    const next = await start();
    expect([disk.has('cards'), next.money.amount, next.onDamaged.mock.calls.length]).toEqual([true, 3000, 0]);
});

test('a log is written only after the snapshot that it builds on', async () => {
    const { save_con, saveAll, BonBuffer } = await start();
    saveAll(100, 1000);
    await written();
    failing.write.set('snap', 1);
    saveAll(200, 2000);
    await written();
    expect(new BonBuffer(disk.get('cmdsave') as Uint8Array).readUtf8()).toBe('log since 100');
    save_con.saveCmdListToFile(new BonBuffer().writeUtf8('one more command'));
    await written();
    const next = await start();
    expect([next.time.count, (await next.save_con.readCmdListFromFile()).readUtf8()]).toEqual([
        200,
        'one more command',
    ]);
});

describe('what cannot be read', () => {
    test('is read again', async () => {
        const { saveAll } = await start();
        saveAll(100, 1000);
        await written();
        failing.read.set('snap', 1);
        expect((await start()).money.amount).toBe(1000);
    });

    test.each([['snap'], ['cards'], ['cmdsave'], ['seed']])('keeps the school closed: %s', async (key) => {
        const first = await start();
        await first.save_con.getRandomSeed();
        first.saveAll(100, 1000, 7);
        await written();
        const whole = structuredClone(disk);
        failing.read.set(key, Number.POSITIVE_INFINITY);
        const open = async () => {
            const { save_con } = await start();
            await save_con.readCmdListFromFile();
            await save_con.getRandomSeed();
        };
        await expect(open()).rejects.toThrow(`${key} can't be read`);
        await written();
        expect(disk).toEqual(whole);
    });

    test('is not moved to a backup key if a second attempt in the same run can read it', async () => {
        (await start()).saveAll(100, 1000, 7);
        await written();
        const { save_con, world } = await start();
        failing.read.set('cards', 2);
        await expect(save_con.readSnapShotFromFile(world)).rejects.toThrow("cards can't be read");
        await save_con.readSnapShotFromFile(world);
        failing.write.set('cards', Number.POSITIVE_INFINITY);
        save_con.saveSnapShotToFile(world);
        await written();
        expect([(await start()).cards.amount, backupKeys()]).toEqual([7, []]);
    });

    test('is never overwritten', async () => {
        disk.set('offline', new Uint8Array([0xff]));
        failing.read.set('offline', 6);
        const { save_con, saveAll } = await start();
        expect(await save_con.readOffTimeAndMoney(5)).toBeUndefined();
        for (const frame of [1, 2]) {
            save_con.saveOffTimeAndMoney(frame, frame, 3);
            saveAll(frame, 1000);
            await written();
        }
        expect(disk.get('offline')).toEqual(new Uint8Array([0xff]));
        save_con.saveOffTimeAndMoney(4, 5, 6);
        await written();
        expect([backupKeys(), disk.size]).toEqual([['offline'], 5]);
    });

    test('counts as missing on hosts where reading a missing key fails', async () => {
        for (const key of ['snap', 'cards', 'cmdsave', 'seed']) failing.read.set(key, Number.POSITIVE_INFINITY);
        const { save_con, saveAll } = await start();
        await save_con.readCmdListFromFile();
        await save_con.getRandomSeed();
        saveAll(100, 1000);
        await written();
        expect([...disk.keys()].sort()).toEqual(['cards', 'cmdsave', 'seed', 'snap']);
    });

    test.each([
        ['damaged', 2, () => disk.set('snap', new Uint8Array([0x24, 0x64, 0xff, 0xff]))],
        ['gone', 2, () => disk.delete('snap')],
        ['gone after the very first save', 1, () => disk.delete('snap')],
        ['cut off behind a store', 2, () => disk.set('snap', (disk.get('snap') as Uint8Array).slice(0, -8))],
    ])('a snapshot that is %s opens a new school after a notice, and is backed up', async (_, saves, damage) => {
        const first = await start();
        for (let i = 1; i <= saves; i++) {
            first.saveAll(100 * i, 1000 * i, i);
            await written();
        }
        damage();

        const next = await start();
        expect([next.time.count, next.money.amount, next.cards.amount]).toEqual([0, 3000, 0]);
        expect(next.onDamaged).toHaveBeenCalledOnce();
        expect((await next.save_con.readCmdListFromFile()).getBuffer()).toHaveLength(0);
        expect(backupKeys()).toEqual(expect.arrayContaining(['cmdsave', 'cards']));

        next.saveAll(300, 3500);
        await written();
        const again = await start();
        expect([again.money.amount, again.onDamaged.mock.calls.length]).toEqual([3500, 0]);
    });

    test('a snapshot that can only be read in part is ignored as a whole', async () => {
        const { BonBuffer } = await start();
        disk.set('snap', Uint8Array.of(...new BonBuffer().writeInt(100).writeInt(1000).getBuffer(), 0xff));
        const { time, money } = await start(['taskStoreC']);
        expect([time.count, money.amount]).toEqual([0, 3000]);
    });

    test('a single wrong bit anywhere in the snapshot is detected', async () => {
        const first = await start();
        first.saveAll(70000, 1_000_000, 7);
        await written();
        const whole = disk.get('snap') as Uint8Array;
        for (let at = 0; at < whole.length; at++) {
            const bytes = whole.slice();
            bytes[at] ^= 1;
            disk.set('snap', bytes);
            const { time, money, cards, onDamaged } = await start();
            const isNotified = onDamaged.mock.calls.length === 1;
            expect([time.count, money.amount, cards.amount]).toEqual(isNotified ? [0, 3000, 0] : [70000, 1_000_000, 7]);
            for (const key of backupKeys()) disk.delete(key);
            first.saveAll(70000, 1_000_000, 7);
            await written();
        }
    });

    test('a log with a single wrong bit is moved to a backup key', async () => {
        const { saveAll } = await start();
        saveAll(100, 1000);
        await written();
        const log = disk.get('cmdsave') as Uint8Array;
        log[5] ^= 1;
        const next = await start();
        expect((await next.save_con.readCmdListFromFile()).getBuffer()).toHaveLength(0);
        expect([backupKeys(), next.money.amount]).toEqual([['cmdsave'], 1000]);
        expect(next.onDamaged).toHaveBeenCalledOnce();
    });

    test('is ignored, but not overwritten, if there is no space for a backup', async () => {
        const { saveAll } = await start();
        saveAll(100, 1000);
        await written();
        disk.set('snap', new Uint8Array([0x24, 0x64, 0xff, 0xff]));
        beforeWrite = () => {
            throw new Error('the disk is full');
        };
        const next = await start();
        expect((await next.save_con.readCmdListFromFile()).getBuffer()).toHaveLength(0);
        next.saveAll(300, 3500);
        await written();
        expect(disk.get('snap')).toEqual(new Uint8Array([0x24, 0x64, 0xff, 0xff]));
    });

    test('a damaged album or time of leaving affects nothing else, and only the album is reported to the player', async () => {
        const { saveAll } = await start();
        saveAll(100, 1000, 7);
        await written();
        disk.set('cards', new Uint8Array([0xff]));
        disk.set('offline', new Uint8Array([0xff]));
        const next = await start();
        expect([next.money.amount, next.cards.amount]).toEqual([1000, 0]);
        expect(await next.save_con.readOffTimeAndMoney(1)).toBeUndefined();
        expect(backupKeys()).toEqual(['cards', 'offline']);
        expect(next.onDamaged.mock.calls).toEqual([[expect.stringContaining('卡册')]]);
    });

    test('a log that cannot be replayed is backed up before the next one is written', async () => {
        const { save_con, saveAll, BonBuffer } = await start();
        saveAll(100, 1000);
        await written();
        save_con.setCmdListAside();
        save_con.saveCmdListToFile(new BonBuffer().writeUtf8('new log'));
        await written();
        expect(backupKeys()).toEqual(['cmdsave']);
        expect(new BonBuffer(disk.get('cmdsave') as Uint8Array).readUtf8()).toBe('new log');
    });
});

describe('what cannot be written', () => {
    /** Lets this number of retry intervals pass. */
    const wait = async (times: number) => {
        for (let i = 0; i < times; i++) {
            vi.advanceTimersByTime(3000);
            await written();
        }
    };

    test.each([
        ['a full browser', new DOMException('no room', 'QuotaExceededError'), true],
        ['a full mini-game host', { errMsg: 'setStorage:fail exceed storage max size 10Mb' }, true],
        ['a busy database', new DOMException('try later', 'AbortError'), false],
    ])('is reported as long as it lasts, and written as soon as possible: %s', async (_, reason, hasNoRoom) => {
        const { save_con, saveAll, onUnsaved } = await start();
        const { finish } = await import('zu_sys/setup/shutdown');
        beforeWrite = () => {
            throw reason;
        };
        const seed = await save_con.getRandomSeed();
        saveAll(100, 1000);
        await written();
        await wait(1);
        expect(onUnsaved).not.toHaveBeenCalled();
        await wait(3);
        expect([disk.size, onUnsaved.mock.calls, await finish()]).toEqual([0, Array(3).fill([hasNoRoom]), false]);
        beforeWrite = () => {};
        await wait(5);
        expect(await finish()).toBe(true);
        const next = await start();
        expect([next.time.count, await next.save_con.getRandomSeed()]).toEqual([100, seed]);
        expect(onUnsaved).toHaveBeenCalledTimes(4);
    });

    test('is reported if a write hangs, but not after a single failure', async () => {
        const { saveAll, onUnsaved } = await start();
        failing.write.set('snap', 1);
        saveAll(100, 1000);
        await wait(4);
        expect([(await start()).time.count, onUnsaved.mock.calls.length]).toEqual([100, 0]);
        vi.spyOn(device, 'write').mockReturnValueOnce(new Promise(() => {}));
        saveAll(200, 1000);
        await wait(10);
        expect(onUnsaved).not.toHaveBeenCalled();
        await wait(3);
        expect(onUnsaved.mock.calls).toEqual([[false], [false]]);
    });

    test('is shown to the player once the school is open, and again every 30 seconds', async () => {
        const [popTip, showNotice] = [vi.fn(), vi.fn()];
        vi.doMock('zu_sys/render/notice', () => ({ showNotice }));
        vi.stubGlobal('_$zu', {
            _modules: new Map([['app_a/util/open', { isDef: true }]]),
            require: () => ({ popTip }),
        });
        const { save_con, world, onUnsaved } = await start();
        onUnsaved.mockRestore();
        let hasNoRoom = true;
        const opening = { state: false };
        world.registerSingle(opening, 'loginMainEndCmd');
        save_con.world = world;
        const notifyFor = (seconds: number) => {
            for (let i = 0; i < seconds; i++) {
                vi.advanceTimersByTime(1000);
                save_con.notifyUnsaved(hasNoRoom);
            }
            return [showNotice, popTip].map((notice) => notice.mock.calls.length);
        };
        expect(notifyFor(40)).toEqual([0, 0]);
        opening.state = true;
        expect([notifyFor(1), notifyFor(28), notifyFor(32)]).toEqual([
            [1, 0],
            [1, 0],
            [1, 2],
        ]);
        hasNoRoom = false;
        notifyFor(30);
        const texts = [...showNotice.mock.calls, ...popTip.mock.calls].map((call) => JSON.stringify(call));
        expect(texts.map((text) => text.includes('清理'))).toEqual([true, true, true, false]);
        vi.doUnmock('zu_sys/render/notice');
        vi.unstubAllGlobals();
    });
});

/** Simulates a browser whose windows are notified of each other's writes, unless they are asleep. */
function openBrowser() {
    const stored = new Map<string, string>();
    const listeners = new Map<string, Set<() => void>>();
    const browser = {
        isAsleep: false,
        dispatch(event: string) {
            for (const listener of [...(listeners.get(event) ?? [])]) listener();
        },
    };
    vi.stubGlobal('document', {});
    // The save must not need a BroadcastChannel: it doesn't reach sleeping pages, and older phones have none.
    vi.stubGlobal('BroadcastChannel', undefined);
    vi.stubGlobal('localStorage', {
        getItem: (key: string) => stored.get(key) ?? null,
        setItem(key: string, value: string) {
            stored.set(key, value);
            if (!browser.isAsleep) browser.dispatch('storage');
        },
    });
    vi.stubGlobal('addEventListener', (event: string, listener: () => void) => {
        listeners.set(event, (listeners.get(event) ?? new Set()).add(listener));
    });
    vi.stubGlobal('removeEventListener', (event: string, listener: () => void) => {
        listeners.get(event)?.delete(listener);
    });
    return browser;
}

test.each([
    ['is open beside it', false],
    ['slept until the player went back to it', true],
])('a school that is opened in another window ends in the one that %s', async (_state, isAsleep) => {
    const browser = Object.assign(openBrowser(), { isAsleep });
    const first = await start();
    first.saveAll(100, 1000);
    await written();
    const second = await start();
    second.saveAll(200, 2000);
    await written();
    if (isAsleep) browser.dispatch('visibilitychange');
    expect([first, second].map(({ onOpenElsewhere }) => onOpenElsewhere.mock.calls.length)).toEqual([1, 0]);
    first.saveAll(300, 3000);
    await first.save_con.setCmdListAside();
    expect((await start()).time.count).toBe(200);
    vi.unstubAllGlobals();
});

test('a save that opens only at a later attempt keeps its lock, and a full device is reported', async () => {
    openBrowser();
    const { ZUSYS } = await import('zu_sys/index');
    const create = vi.spyOn(ZUSYS.Store, 'createStore');
    create.mockRejectedValueOnce(new Error('busy'));
    const event = { target: { error: new DOMException('no room', 'QuotaExceededError') } };
    create.mockRejectedValueOnce(event).mockResolvedValue(device as never);
    const { SaveStore } = await import('./save_store');
    const [full, openElsewhere] = [vi.fn(), vi.fn()];
    const store = new SaveStore('loc2', 'later try', ['seed'], { unsaved() {}, full, openElsewhere });
    await expect(store.open()).rejects.toThrow('busy');
    expect(full).not.toHaveBeenCalled();
    await expect(store.open()).rejects.toBe(event);
    await store.open();
    await written();
    expect([full, openElsewhere].map((notice) => notice.mock.calls.length)).toEqual([1, 0]);
    vi.unstubAllGlobals();
});

test('nothing is written before the store is open', async () => {
    vi.resetModules();
    const { save_con } = await import('./data_con');
    expect(() => save_con.saveOffTimeAndMoney(1, 2, 3)).toThrow('not open');
    expect(await save_con.readOffTimeAndMoney(1)).toBeUndefined();
});

test.each(Array.from({ length: 40 }, (_, i) => i + 1))(
    'restores the newest complete save, whenever the game stops or its storage is cleared (seed %i)',
    async (seed) => {
        random = seed * 7919;
        const isCleared = seed % 2 === 1;
        const steps = isCleared ? 12 : 3 + (seed % 10);
        const { saveAll, save_con, BonBuffer } = await start();
        await save_con.getRandomSeed();
        for (let i = 1; i <= steps; i++) {
            if (i % 3) saveAll(1000 * i, 10 * i, i);
            else save_con.saveCmdListToFile(new BonBuffer().writeUtf8(`log since ${1000 * (i - 1)}`));
            if (i === 9 && isCleared) disk.clear();
            for (let pauses = random % 8; pauses > 0; pauses--) await respond();
        }
        if (isCleared) await written();
        beforeWrite = () => {
            throw new Error('the game has ended');
        };
        await written();
        const next = await start();
        const log = (await next.save_con.readCmdListFromFile()).getBuffer();
        const since = log.length ? Number(/\d+/.exec(new BonBuffer(log).readUtf8())![0]) : 0;
        expect(next.money.amount).toBe(next.time.count ? next.time.count / 100 : 3000);
        expect(next.cards.amount).toBe(next.time.count / 1000);
        expect(since).toBeLessThanOrEqual(next.time.count);
        if (isCleared) expect([next.time.count, since]).toEqual([11000, 11000]);
    },
);
