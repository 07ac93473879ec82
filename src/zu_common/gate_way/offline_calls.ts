import { get, initLocalStore, write } from 'zu_common/store/local_store';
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

/** Calls that wait for a line, in the order in which they were made. They outlive a restart, as one value. */
export class OfflineCalls {
    private calls: StoredCall[] = [];

    constructor(private readonly key: string) {}

    /** Calls of earlier runs come before those that were made since the start. Gives the highest number among them. */
    async open(): Promise<number> {
        await initLocalStore('localStore', 'game');
        const kept = ((await get(this.key)) ?? []) as Kept[];
        const earlier = kept.map((call) => ({ ...call, buffer: Uint8Array.from(call.buffer) }));
        this.calls = [...earlier, ...this.calls];
        return Math.max(0, ...earlier.map(({ id }) => id));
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
            await write(this.key, kept);
        } catch (error) {
            reportFailure(MODULE, error);
        }
    }
}
