import { ZUSYS } from 'zu_sys/index';
import { reportFailure } from 'zu_utils/util/failure';

const MODULE = 'zu_common/gate_way/offline_calls';

export interface StoredCall {
    /** The number that the frame bears. */
    id: number;
    name: string;
    buffer: Uint8Array;
}

/** As it is stored: some hosts keep nothing but texts, numbers and lists of them. */
type Kept = Omit<StoredCall, 'buffer'> & { buffer: number[] };

type Handle = Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;

/** Calls that can't be read are reported and given up: those of this run don't wait for them. */
async function readKept(store: Handle, key: string): Promise<Kept[]> {
    try {
        return ((await store.read(key)) ?? []) as Kept[];
    } catch (error) {
        // Some hosts also fail for a key that was never written.
        if (await store.has(key).catch(() => true)) reportFailure(MODULE, error);
        return [];
    }
}

/** Calls that wait for a line, in the order in which they were made. They outlive a restart, as one value. */
export class OfflineCalls {
    private calls: StoredCall[] = [];
    private store?: Handle;

    constructor(private readonly key: string) {}

    /** Brings the calls of earlier runs, and gives the highest number among them. Nothing is added before. */
    async open(): Promise<number> {
        this.store = await ZUSYS.Store.createStore('localStore', 'game');
        const kept = await readKept(this.store, this.key);
        this.calls = kept.map((call) => ({ ...call, buffer: Uint8Array.from(call.buffer) }));
        return Math.max(0, ...this.calls.map(({ id }) => id));
    }

    add(calls: StoredCall[]): Promise<void> {
        const known = new Set(this.calls.map(({ id }) => id));
        return this.keep([...this.calls, ...calls.filter(({ id }) => !known.has(id))]);
    }

    list(): readonly StoredCall[] {
        return this.calls;
    }

    remove(gone: readonly StoredCall[]): Promise<void> {
        return this.keep(this.calls.filter((call) => !gone.includes(call)));
    }

    /** What can't be written is kept until the game is closed. */
    private async keep(calls: StoredCall[]): Promise<void> {
        this.calls = calls;
        try {
            const kept: Kept[] = calls.map((call) => ({ ...call, buffer: [...call.buffer] }));
            await this.store?.write(this.key, kept);
        } catch (error) {
            reportFailure(MODULE, error);
        }
    }
}
