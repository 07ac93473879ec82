import { get, initLocalStore, write } from 'zu_common/store/local_store';
import { reportFailure } from 'zu_utils/util/failure';

const MODULE = 'zu_common/gate_way/offline_calls';

export interface StoredCall {
    /** The number that the frame bears. */
    id: number;
    name: string;
    buffer: Uint8Array;
}

/** Calls that wait for a line, in the order in which they were made. They outlive a restart, as one value. */
export class OfflineCalls {
    private calls: StoredCall[] = [];

    constructor(private readonly key: string) {}

    /** Calls of earlier runs come before those that were made since the start. Gives the highest number among them. */
    async open(): Promise<number> {
        await initLocalStore('localStore', 'game');
        const earlier = ((await get(this.key)) ?? []) as StoredCall[];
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
            await write(this.key, calls);
        } catch (error) {
            reportFailure(MODULE, error);
        }
    }
}
