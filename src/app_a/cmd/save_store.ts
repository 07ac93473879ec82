import { ZUSYS } from 'zu_sys/index';
import { now } from 'zu_utils/lang/time';

const MODULE = 'app_a/cmd/save_store';

type Handle = Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;
type Values = readonly (readonly [key: string, value: unknown])[];

interface Foundation {
    values: Values;
    landed: () => void;
}

/**
 * The keys of the save on the device. Writes go one after another in the background, of each key only the newest value.
 * What can't be read is never written over: it is kept under a name of its own first.
 */
export class SaveStore {
    private opening?: Promise<Handle>;
    private store?: Handle;
    /** Keys that couldn't be read. On some hosts a key that was never written can't be read either. */
    private readonly unread = new Set<string>();
    private readonly waiting = new Map<string, unknown>();
    private foundation?: Foundation;
    private isWriting = false;

    constructor(
        private readonly dbName: string,
        private readonly tabName: string,
    ) {}

    async open(): Promise<void> {
        this.opening ??= ZUSYS.Store.createStore(this.dbName, this.tabName);
        try {
            this.store = await this.opening;
        } catch (error) {
            this.opening = undefined;
            throw error;
        }
    }

    /** Nothing when the key has no value or can't be read. A failure gets a second chance. */
    async read(key: string): Promise<unknown> {
        const { store } = this;
        if (!store) return undefined;
        try {
            return await store.read(key).catch(() => store.read(key));
        } catch {
            this.unread.add(key);
            return undefined;
        }
    }

    write(key: string, value: unknown) {
        this.mustBeOpen();
        this.waiting.set(key, value);
        void this.work();
    }

    /**
     * Values that the other keys build on. They are written in their order and before anything else; until all of them
     * have landed nothing else is written, so a stop at any moment leaves keys that fit together.
     */
    writeFoundation(values: Values, landed: () => void) {
        this.mustBeOpen();
        this.foundation = { values, landed };
        void this.work();
    }

    /** Keeps the values of these keys under other names, and frees the keys. */
    async setAside(keys: readonly string[]): Promise<void> {
        const store = this.mustBeOpen();
        for (const key of keys) {
            const value = await store.read(key).catch(() => undefined);
            if (value !== undefined && value !== null) {
                await store.write(`${key}@${Math.floor(now())}`, value);
                await store.delete(key);
            }
            this.unread.delete(key);
        }
    }

    /** When everything that was asked for is written, or has failed. */
    async settled(): Promise<void> {
        while (this.isWriting) await new Promise((resolve) => setTimeout(resolve));
    }

    private mustBeOpen(): Handle {
        if (!this.store) throw new Error(`${this.dbName}/${this.tabName} is not open`);
        return this.store;
    }

    private async work() {
        if (this.isWriting) return;
        this.isWriting = true;
        try {
            while (await this.writeNext());
        } catch (error) {
            if (ZUSYS.Log.cc.error(MODULE)) ZUSYS.Log.log('save data error', error);
        } finally {
            this.isWriting = false;
        }
    }

    private async writeNext(): Promise<boolean> {
        const { foundation, waiting } = this;
        if (foundation) {
            for (const [key, value] of foundation.values) await this.keep(key, value);
            foundation.landed();
            if (this.foundation === foundation) this.foundation = undefined;
            return true;
        }
        for (const [key, value] of waiting) {
            waiting.delete(key);
            await this.keep(key, value);
            return true;
        }
        return false;
    }

    private async keep(key: string, value: unknown) {
        if (this.unread.has(key)) await this.setAside([key]);
        await this.mustBeOpen().write(key, value);
    }
}
