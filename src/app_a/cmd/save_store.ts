import { ZUSYS } from 'zu_sys/index';
import { finishFirst } from 'zu_sys/setup/leave';
import { now } from 'zu_utils/lang/time';
import { seal, unseal } from './seal';
import { takeFromOtherWindows } from './windows';

const MODULE = 'app_a/cmd/save_store';

type Handle = Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;
type Values = readonly (readonly [key: string, value: unknown])[];

interface Foundation {
    values: Values;
    landed: () => void;
}

/** What the player has to know. */
interface Troubles {
    /** From now on nothing more can be written, until there is room again. */
    unsaved(): void;
    /** The save is open in another window: nothing is written here any more. */
    taken(): void;
}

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
    private foundation?: Foundation;
    private readonly waiting = new Map<string, unknown>();
    /** What couldn't be written: it is tried again with the next write. */
    private readonly refused = new Map<string, unknown>();
    private working?: Promise<void>;
    private isFailing = false;
    private isTaken = false;

    constructor(
        private readonly dbName: string,
        private readonly tabName: string,
        private readonly tell: Troubles,
    ) {}

    async open(): Promise<void> {
        this.opening ??= this.create();
        try {
            this.store = await this.opening;
        } catch (error) {
            this.opening = undefined;
            throw error;
        }
    }

    private async create(): Promise<Handle> {
        const store = await ZUSYS.Store.createStore(this.dbName, this.tabName);
        finishFirst(() => this.settled());
        takeFromOtherWindows(`${this.dbName}/${this.tabName}`, () => {
            this.isTaken = true;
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
        if (!(value instanceof Uint8Array)) return value;
        const unsealed = unseal(value);
        if (unsealed) this.sealed.add(key);
        return unsealed ?? value;
    }

    write(key: string, value: unknown) {
        this.refused.delete(key);
        this.waiting.set(key, value);
        this.work();
    }

    /**
     * Values that the other keys build on. They are written in their order and before anything else; until all of them
     * have landed nothing else is written, so a stop at any moment leaves keys that fit together.
     */
    writeFoundation(values: Values, landed: () => void) {
        this.foundation = { values, landed };
        this.work();
    }

    /** Moves what stands under these keys to names of its own, before anything else is written. */
    async setAside(keys: readonly string[]): Promise<void> {
        for (const key of keys) this.damaged.add(key);
        this.work();
        await this.settled();
    }

    /** When everything that was asked for is written or has failed. */
    async settled(): Promise<void> {
        while (this.working) await this.working;
    }

    private work() {
        const { store } = this;
        if (!store) throw new Error(`${this.dbName}/${this.tabName} is not open`);
        if (!this.isTaken) this.working ??= this.writeAll(store);
    }

    private async writeAll(store: Handle) {
        for (const [key, value] of this.refused) this.waiting.set(key, value);
        this.refused.clear();
        try {
            for (let job = this.nextJob(store); job; job = this.nextJob(store)) await job;
            if (this.refused.size === 0) this.isFailing = false;
        } catch (error) {
            this.fail(error);
        } finally {
            this.working = undefined;
        }
    }

    /** Whatever fails before the last step comes again with the next write, and the rest waits for it. */
    private nextJob(store: Handle): Promise<unknown> | undefined {
        if (this.isTaken) return undefined;
        for (const key of this.damaged) return moveAside(store, key).then(() => this.damaged.delete(key));
        if (this.foundation) return this.layFoundation(store, this.foundation);
        for (const [key, value] of this.waiting) {
            this.waiting.delete(key);
            return this.keep(store, key, value).catch((error) => {
                if (!this.waiting.has(key)) this.refused.set(key, value);
                this.fail(error);
            });
        }
        return undefined;
    }

    private async layFoundation(store: Handle, foundation: Foundation) {
        for (const [key, value] of foundation.values) await this.keep(store, key, value);
        foundation.landed();
        if (this.foundation === foundation) this.foundation = undefined;
    }

    private async keep(store: Handle, key: string, value: unknown) {
        if (this.unread.has(key)) await moveAside(store, key);
        this.unread.delete(key);
        if (this.isTaken) return;
        await store.write(key, value instanceof Uint8Array ? seal(value) : value);
    }

    private fail(error: unknown) {
        if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('save data error', error);
        if (!this.isFailing) this.tell.unsaved();
        this.isFailing = true;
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
