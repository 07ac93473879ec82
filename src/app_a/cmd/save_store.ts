import { ZUSYS } from 'zu_sys/index';
import { finishFirst } from 'zu_sys/setup/leave';
import { isFull } from 'zu_sys/store/full';
import { now } from 'zu_utils/lang/time';
import { seal, unseal } from './seal';
import { takeFromOtherWindows } from './windows';

const MODULE = 'app_a/cmd/save_store';

type Handle = Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;

interface Writing {
    value: unknown;
    landed?: () => void;
}

/** Callbacks for save problems that the player must know about. */
interface SaveNotices {
    /** Called every `RETRY_INTERVAL_MS` while writes fail or hang. `hasNoRoom`: the last one failed for lack of space. */
    unsaved(hasNoRoom: boolean): void;
    /** Called when there isn't enough space to open the save. */
    full(): void;
    /** Called when another window has opened the save. This one writes nothing any more. */
    taken(): void;
}

const RETRY_INTERVAL_MS = 3000;
/** Timer ticks after which a running write counts as hanging. Slow phones need 12 seconds at the start. */
const HANGING_CHECKS = 10;

/** Thrown when a key can't be read but may hold an intact value, which must be backed up before the key is written. */
export class Unreadable extends Error {}

/**
 * Writes the save in the background, one key at a time and only the newest value of each. Moves an unreadable value to a
 * backup key before its key is written.
 */
export class SaveStore {
    private opening?: Promise<Handle>;
    private store?: Handle;
    /** Keys whose value was read and had its seal. Older saves have none. */
    readonly sealed = new Set<string>();
    private readonly unread = new Set<string>();
    private readonly damaged = new Set<string>();
    private readonly waiting = new Map<string, Writing>();
    /** Last stored value by key. Restores the save if the browser's data is cleared while the game is open. */
    private readonly kept = new Map<string, unknown>();
    private working?: Promise<void>;
    private watch?: ReturnType<typeof setInterval>;
    /** Number of timer ticks since the last successful write. */
    private checks = 0;
    private isTaken = false;
    /** Why the last write failed; undefined once one has succeeded. */
    private failure: unknown;

    /**
     * @param keys in the order in which they are written. Later keys build on earlier ones, so the stored values fit
     * together whenever the game stops. The first key exists as long as the save.
     */
    constructor(
        private readonly dbName: string,
        private readonly tabName: string,
        private readonly keys: readonly string[],
        private readonly notices: SaveNotices,
    ) {}

    async open(): Promise<void> {
        this.opening ??= this.create();
        try {
            this.store = await this.opening;
        } catch (error) {
            this.opening = undefined;
            if (isFull(error)) this.notices.full();
            throw error;
        }
    }

    private async create(): Promise<Handle> {
        const store = await ZUSYS.Store.createStore(this.dbName, this.tabName);
        finishFirst(() => this.finish());
        takeFromOtherWindows(`${this.dbName}/${this.tabName}`, () => {
            this.isTaken = true;
            this.rest();
            this.notices.taken();
        });
        return store;
    }

    /** Returns undefined for a key without a value. Throws `Unreadable`, or another error if the bytes are damaged. */
    async read(key: string): Promise<unknown> {
        const { store } = this;
        if (!store || this.damaged.has(key)) return undefined;
        let value: unknown;
        try {
            value = await readValue(store, key);
        } catch (error) {
            this.unread.add(key);
            throw error;
        }
        this.unread.delete(key);
        if (value instanceof ArrayBuffer) value = new Uint8Array(value);
        const unsealed = value instanceof Uint8Array ? unseal(value) : undefined;
        if (unsealed) this.sealed.add(key);
        const read = unsealed ?? value;
        if (read === undefined || read === null) this.kept.delete(key);
        else this.kept.set(key, read);
        return read;
    }

    write(key: string, value: unknown, landed?: () => void) {
        this.waiting.set(key, { value, landed });
        this.work();
    }

    /** Moves the values of these keys to backup keys, before anything else is written. */
    async setAside(keys: readonly string[]): Promise<void> {
        for (const key of keys) {
            this.damaged.add(key);
            this.kept.delete(key);
        }
        this.work();
        await this.settled();
    }

    /** Resolves when no write is running: all are done, or one has failed and the rest wait for the next retry. */
    async settled(): Promise<void> {
        while (this.working) await this.working;
    }

    private async finish() {
        await this.settled();
        if (this.isTaken) return;
        if (this.waiting.size || !ZUSYS.Store.check()) throw new Error(`${this.dbName}/${this.tabName} isn't kept`);
    }

    private work() {
        const { store } = this;
        if (!store) throw new Error(`${this.dbName}/${this.tabName} is not open`);
        if (this.isTaken) return;
        this.watch ??= setInterval(() => this.retry(), RETRY_INTERVAL_MS);
        this.working ??= this.writeAll(store);
    }

    /** Stops at the first failure, because later keys build on earlier ones. */
    private async writeAll(store: Handle) {
        const isAnew = this.waiting.has(this.keys[0]);
        try {
            for (let job = this.nextJob(store); job; job = this.nextJob(store)) {
                await job;
                this.checks = 0;
                this.failure = undefined;
            }
            this.rest();
            if (!isAnew) this.bringBack(store);
        } catch (error) {
            this.failure = error;
            if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('save data error', error);
        } finally {
            this.working = undefined;
        }
    }

    private nextJob(store: Handle): Promise<unknown> | undefined {
        if (this.isTaken) return undefined;
        for (const key of this.damaged) return moveAside(store, key).then(() => this.damaged.delete(key));
        const key = this.keys.find((name) => this.waiting.has(name));
        return key === undefined ? undefined : this.keep(store, key, this.waiting.get(key)!);
    }

    private async keep(store: Handle, key: string, writing: Writing) {
        const { value, landed } = writing;
        if (this.unread.has(key)) await moveAside(store, key);
        this.unread.delete(key);
        if (this.isTaken) return;
        await store.write(key, value instanceof Uint8Array ? seal(value) : value);
        this.kept.set(key, value);
        if (this.waiting.get(key) === writing) this.waiting.delete(key);
        landed?.();
    }

    /** Writes the whole save again if the player has cleared the browser's data while the game is open. */
    private async bringBack(store: Handle) {
        const [first] = this.keys;
        if (!this.kept.has(first) || (await store.has(first).catch(() => true))) return;
        for (const [key, value] of this.kept) if (!this.waiting.has(key)) this.waiting.set(key, { value });
        this.work();
    }

    /** Retries pending writes. The first round doesn't notify: after a phone wakes up, its writes only need a moment. */
    private retry() {
        const { failure } = this;
        if (this.checks++ > (failure ? 0 : HANGING_CHECKS)) this.notices.unsaved(!!failure && isFull(failure));
        this.work();
    }

    private rest() {
        clearInterval(this.watch);
        this.watch = undefined;
        this.checks = 0;
    }
}

/** Reads twice before it fails. On some hosts, reading a key that was never written fails too: returns undefined then. */
async function readValue(store: Handle, key: string): Promise<unknown> {
    try {
        return await store.read(key).catch(() => store.read(key));
    } catch (cause) {
        if (await store.has(key).catch(() => true)) throw new Unreadable(`${key} can't be read`, { cause });
        return undefined;
    }
}

async function moveAside(store: Handle, key: string) {
    const value = await readValue(store, key);
    if (value === undefined || value === null) return;
    await store.write(`${key}@${Math.floor(now())}`, value);
    await store.delete(key);
}
