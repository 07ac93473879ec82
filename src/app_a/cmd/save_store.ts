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

/** What the player has to know. */
interface Troubles {
    /** Called again and again while writes fail (`isSlow` is false), or while one neither lands nor fails. */
    unsaved(isSlow: boolean): void;
    /** There isn't even room to open the save. */
    full(): void;
    /** The save is open in another window: nothing is written here any more. */
    taken(): void;
}

/** Milliseconds. So often somebody looks after what isn't written yet, and tries again. */
const PATIENCE = 3000;
/** Rounds of `look` that a write may take. Slow phones need 12 seconds at the start. */
const SLOW = 10;

/** What stands under a key can't be had just now. It may well be whole: nothing takes its place. */
export class Unreadable extends Error {}

/**
 * The keys of the save on the device. Writes go one after another in the background, of each key only the newest value.
 * What can't be read is never written over: it is kept under a name of its own first.
 */
export class SaveStore {
    private opening?: Promise<Handle>;
    private store?: Handle;
    /** Keys whose value was read and had its seal. Older saves have none. */
    readonly sealed = new Set<string>();
    private readonly unread = new Set<string>();
    private readonly damaged = new Set<string>();
    private readonly waiting = new Map<string, Writing>();
    /** What the device has, unless the player clears it. */
    private readonly kept = new Map<string, unknown>();
    private working?: Promise<void>;
    private watch?: ReturnType<typeof setInterval>;
    /** So often somebody has looked since something was written. */
    private looks = 0;
    private isTaken = false;
    private hasFailed = false;

    /**
     * @param keys as they build on each other: none is written before what stands ahead of it, so a stop at any moment
     * leaves values that fit together. The first is there as long as the save.
     */
    constructor(
        private readonly dbName: string,
        private readonly tabName: string,
        private readonly keys: readonly string[],
        private readonly tell: Troubles,
    ) {}

    async open(): Promise<void> {
        this.opening ??= this.create();
        try {
            this.store = await this.opening;
        } catch (error) {
            this.opening = undefined;
            if (isFull(error)) this.tell.full();
            throw error;
        }
    }

    private async create(): Promise<Handle> {
        const store = await ZUSYS.Store.createStore(this.dbName, this.tabName);
        finishFirst(() => this.finish());
        takeFromOtherWindows(`${this.dbName}/${this.tabName}`, () => {
            this.isTaken = true;
            this.rest();
            this.tell.taken();
        });
        return store;
    }

    /** Nothing when the key has no value. Throws `Unreadable` when it can't be read, and other errors for damaged bytes. */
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

    /** Moves what stands under these keys to names of its own, before anything else is written. */
    async setAside(keys: readonly string[]): Promise<void> {
        for (const key of keys) {
            this.damaged.add(key);
            this.kept.delete(key);
        }
        this.work();
        await this.settled();
    }

    /** When everything that was asked for is written or has failed. */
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
        this.watch ??= setInterval(() => this.look(), PATIENCE);
        this.working ??= this.writeAll(store);
    }

    /** Whatever fails comes again, and the rest waits for it. */
    private async writeAll(store: Handle) {
        const isAnew = this.waiting.has(this.keys[0]);
        try {
            for (let job = this.nextJob(store); job; job = this.nextJob(store)) {
                await job;
                this.looks = 0;
                this.hasFailed = false;
            }
            this.rest();
            if (!isAnew) this.bringBack(store);
        } catch (error) {
            this.hasFailed = true;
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

    /** Players can clear what their browser keeps while the save is open: then all of it is written anew. */
    private async bringBack(store: Handle) {
        const [first] = this.keys;
        if (!this.kept.has(first) || (await store.has(first).catch(() => true))) return;
        for (const [key, value] of this.kept) if (!this.waiting.has(key)) this.waiting.set(key, { value });
        this.work();
    }

    /** A phone that has slept finds its writes unfinished: they have a moment more. */
    private look() {
        const patience = this.hasFailed ? 0 : SLOW;
        if (this.looks++ > patience) this.tell.unsaved(!this.hasFailed);
        this.work();
    }

    private rest() {
        clearInterval(this.watch);
        this.watch = undefined;
        this.looks = 0;
    }
}

/** A failure gets a second chance. On some hosts a key that was never written can't be read either. */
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
