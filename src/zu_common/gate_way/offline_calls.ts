import { ZUSYS } from 'zu_sys/index';
import { reportFailure } from 'zu_utils/util/failure';

const MODULE = 'zu_common/gate_way/offline_calls';

export interface StoredCall {
    /** Id of the call. It is part of `buffer` too. */
    id: number;
    name: string;
    buffer: Uint8Array;
}

/** Stored form of a call. `buffer` is a list of numbers, since some hosts store JSON, which has no byte arrays. */
type SerializedCall = Omit<StoredCall, 'buffer'> & { buffer: number[] };

type Handle = Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;

/** Returns the stored calls. If they can't be read, reports it and returns an empty list. */
async function readCalls(store: Handle, key: string): Promise<SerializedCall[]> {
    try {
        return ((await store.read(key)) ?? []) as SerializedCall[];
    } catch (error) {
        // Some hosts also throw for a key that was never written, which is no failure.
        if (await store.has(key).catch(() => true)) reportFailure(MODULE, error);
        return [];
    }
}

/** Calls to send after the next login, in the order in which they were added. Stored so that they survive a restart. */
export class OfflineCalls {
    private calls: StoredCall[] = [];
    private store?: Handle;

    constructor(private readonly key: string) {}

    /** Loads the calls of earlier runs and returns the highest id among them. Must finish before `add` is called. */
    async open(): Promise<number> {
        this.store = await ZUSYS.Store.createStore('localStore', 'game');
        const kept = await readCalls(this.store, this.key);
        this.calls = kept.map((call) => ({ ...call, buffer: Uint8Array.from(call.buffer) }));
        return Math.max(0, ...this.calls.map(({ id }) => id));
    }

    add(calls: StoredCall[]): Promise<void> {
        const known = new Set(this.calls.map(({ id }) => id));
        return this.save([...this.calls, ...calls.filter(({ id }) => !known.has(id))]);
    }

    list(): readonly StoredCall[] {
        return this.calls;
    }

    remove(gone: readonly StoredCall[]): Promise<void> {
        return this.save(this.calls.filter((call) => !gone.includes(call)));
    }

    /** Replaces all calls. If the new ones can't be stored, they are only kept in memory. */
    private async save(calls: StoredCall[]): Promise<void> {
        this.calls = calls;
        try {
            const kept: SerializedCall[] = calls.map((call) => ({ ...call, buffer: [...call.buffer] }));
            await this.store?.write(this.key, kept);
        } catch (error) {
            reportFailure(MODULE, error);
        }
    }
}
