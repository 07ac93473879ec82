import { ZUSYS } from 'zu_sys/index';
import { addShutdownTask } from 'zu_sys/setup/shutdown';
import { isFull } from 'zu_sys/store/full';
import { now } from 'zu_utils/lang/time';
import { appendChecksum, removeChecksum } from './checksum';
import { takeWindowLock } from './window_lock';

const MODULE = 'app_a/cmd/save_store';

type Handle = Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;

interface Writing {
    value: unknown;
    onWritten?: () => void;
}

/** Callbacks for save problems that the player must know about. */
interface SaveNotices {
    /** Called every `RETRY_INTERVAL_MS` while writes keep failing or hang. `hasNoRoom` means a lack of space. */
    unsaved(hasNoRoom: boolean): void;
    /** Called when there isn't enough space to open the save. */
    full(): void;
    /** Called when another window has opened the save. This one writes nothing any more. */
    openElsewhere(): void;
}

const RETRY_INTERVAL_MS = 3000;
/** A write counts as hanging once `checks` exceeds this. At the start, slow phones need 12 seconds for a write. */
const HANGING_CHECKS = 10;

/** Thrown when a key can't be read but may hold an intact value, which must be backed up before the key is written. */
export class UnreadableError extends Error {}

/**
 * Writes the save in the background, one key at a time and only the newest value of each. Moves an unreadable value to
 * a backup key before its key is written.
 */
export class SaveStore {
    private opening?: Promise<Handle>;
    private store?: Handle;
    /** Keys whose value was read and had a checksum. Older saves have none. */
    readonly checksummed = new Set<string>();
    private readonly unread = new Set<string>();
    private readonly damaged = new Set<string>();
    private readonly pending = new Map<string, Writing>();
    /** Last stored value by key. Restores the save if the browser's data is cleared while the game is open. */
    private readonly stored = new Map<string, unknown>();
    private writing?: Promise<void>;
    private timer?: ReturnType<typeof setInterval>;
    /** Number of timer ticks since the last successful write. */
    private checks = 0;
    private isOpenElsewhere = false;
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
        addShutdownTask(() => this.finish());
        takeWindowLock(`${this.dbName}/${this.tabName}`, () => {
            this.isOpenElsewhere = true;
            this.stopTimer();
            this.notices.openElsewhere();
        });
        return store;
    }

    /**
     * Returns undefined for a key without a value. Throws `UnreadableError` if the value can't be read, and another
     * error if its checksum is wrong.
     */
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
        const withoutChecksum = value instanceof Uint8Array ? removeChecksum(value) : undefined;
        if (withoutChecksum) this.checksummed.add(key);
        const read = withoutChecksum ?? value;
        if (read === undefined || read === null) this.stored.delete(key);
        else this.stored.set(key, read);
        return read;
    }

    write(key: string, value: unknown, onWritten?: () => void) {
        this.pending.set(key, { value, onWritten });
        this.startWriting();
    }

    /** Moves the values of these keys to backup keys, before anything else is written. */
    async moveToBackup(keys: readonly string[]): Promise<void> {
        for (const key of keys) {
            this.damaged.add(key);
            this.stored.delete(key);
        }
        this.startWriting();
        await this.whenIdle();
    }

    /** Resolves when no write is running. After a failure, the remaining values wait for the next retry. */
    async whenIdle(): Promise<void> {
        while (this.writing) await this.writing;
    }

    private async finish() {
        await this.whenIdle();
        if (this.isOpenElsewhere) return;
        if (this.pending.size || !ZUSYS.Store.check()) throw new Error(`${this.dbName}/${this.tabName} isn't saved`);
    }

    private startWriting() {
        const { store } = this;
        if (!store) throw new Error(`${this.dbName}/${this.tabName} is not open`);
        if (this.isOpenElsewhere) return;
        this.timer ??= setInterval(() => this.retry(), RETRY_INTERVAL_MS);
        this.writing ??= this.writeAll(store);
    }

    /** Stops at the first failure, because later keys build on earlier ones. */
    private async writeAll(store: Handle) {
        const isNewSave = this.pending.has(this.keys[0]);
        try {
            for (let job = this.writeNext(store); job; job = this.writeNext(store)) {
                await job;
                this.checks = 0;
                this.failure = undefined;
            }
            this.stopTimer();
            if (!isNewSave) this.restoreCleared(store);
        } catch (error) {
            this.failure = error;
            if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('save data error', error);
        } finally {
            this.writing = undefined;
        }
    }

    private writeNext(store: Handle): Promise<unknown> | undefined {
        if (this.isOpenElsewhere) return undefined;
        for (const key of this.damaged) return moveKeyToBackup(store, key).then(() => this.damaged.delete(key));
        const key = this.keys.find((name) => this.pending.has(name));
        return key === undefined ? undefined : this.writeKey(store, key, this.pending.get(key)!);
    }

    private async writeKey(store: Handle, key: string, writing: Writing) {
        const { value, onWritten } = writing;
        if (this.unread.has(key)) await moveKeyToBackup(store, key);
        this.unread.delete(key);
        if (this.isOpenElsewhere) return;
        await store.write(key, value instanceof Uint8Array ? appendChecksum(value) : value);
        this.stored.set(key, value);
        if (this.pending.get(key) === writing) this.pending.delete(key);
        onWritten?.();
    }

    /** Writes the whole save again if the player has cleared the browser's data while the game is open. */
    private async restoreCleared(store: Handle) {
        const [first] = this.keys;
        if (!this.stored.has(first) || (await store.has(first).catch(() => true))) return;
        for (const [key, value] of this.stored) if (!this.pending.has(key)) this.pending.set(key, { value });
        this.startWriting();
    }

    /**
     * Retries pending writes. The first retry doesn't notify: after a phone wakes up, its writes only need a moment.
     */
    private retry() {
        const { failure } = this;
        if (this.checks++ > (failure ? 0 : HANGING_CHECKS)) this.notices.unsaved(!!failure && isFull(failure));
        this.startWriting();
    }

    private stopTimer() {
        clearInterval(this.timer);
        this.timer = undefined;
        this.checks = 0;
    }
}

/** Tries twice to read a key. Returns undefined if it has no value: on some hosts, reading such a key fails. */
async function readValue(store: Handle, key: string): Promise<unknown> {
    try {
        return await store.read(key).catch(() => store.read(key));
    } catch (cause) {
        if (await store.has(key).catch(() => true)) throw new UnreadableError(`${key} can't be read`, { cause });
        return undefined;
    }
}

async function moveKeyToBackup(store: Handle, key: string) {
    const value = await readValue(store, key);
    if (value === undefined || value === null) return;
    await store.write(`${key}@${Math.floor(now())}`, value);
    await store.delete(key);
}
