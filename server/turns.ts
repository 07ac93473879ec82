import { setImmediate as nextPass } from 'node:timers/promises';

/** Maximum number of unfinished tasks per address, for example responses that nobody reads. Further tasks wait. */
const MAX_UNFINISHED = 128;

interface Address {
    /** Number of tasks that wait, run or have just finished. */
    tasks: number;
    unfinished: number;
    /** Resolves when the next task may start. */
    turn: Promise<unknown>;
    onFinish?: () => void;
}

/** Starts one task of each address per pass of the event loop, so that no address can block the others. */
export class Turns {
    private readonly addresses = new Map<string, Address>();

    async run(name = '', task: () => unknown): Promise<void> {
        const address = this.addresses.get(name) ?? { tasks: 0, unfinished: 0, turn: Promise.resolve() };
        this.addresses.set(name, address);
        address.tasks++;
        const { turn } = address;
        address.turn = turn.then(nextPass).then(async () => {
            if (address.unfinished >= MAX_UNFINISHED) await new Promise<void>((done) => (address.onFinish = done));
        });
        await turn;
        address.unfinished++;
        try {
            await task();
        } finally {
            address.unfinished--;
            address.onFinish?.();
            setImmediate(() => --address.tasks || this.addresses.delete(name));
        }
    }
}
