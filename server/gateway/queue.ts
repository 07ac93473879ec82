/** Lets so many in at once; the others wait in the order in which they came. */
export class Queue<T> {
    private readonly admitted = new Set<T>();
    private readonly waiting = new Set<T>();
    private timer?: NodeJS.Timeout;

    constructor(
        private readonly capacity: number,
        /** Tells somebody their place in the line, counted from 1; 0 means that it is their turn. */
        private readonly notify: (client: T, place: number) => void,
        private readonly addressOf: (guest: T) => string | undefined,
        /** Closes the connection of a guest whose place is given to somebody else. */
        private readonly dismiss: (guest: T) => void,
        /** All hear at once of what has changed in so many milliseconds: a thousand can leave in one of them. */
        private readonly pause = 1000,
    ) {}

    /** True when the guest is in. */
    enter(client: T): boolean {
        if (this.admitted.has(client)) return true;
        if (this.waiting.has(client)) return false;
        if (this.admitted.size < this.capacity && !this.waiting.size) {
            this.admitted.add(client);
            return true;
        }
        const replaced = this.findReplaceable(client);
        if (replaced) {
            this.admitted.delete(replaced);
            this.admitted.add(client);
            this.dismiss(replaced);
            return true;
        }
        this.waiting.add(client);
        const place = this.waiting.size;
        // Who doesn't know yet that there is a line wouldn't hear it.
        setImmediate(() => this.waiting.has(client) && this.notify(client, place));
        return false;
    }

    /** Returns the latest guest of an address with more than a tenth of all places, unless the newcomer's has as many. */
    private findReplaceable(newcomer: T): T | undefined {
        const share = this.capacity / 10;
        const counts = new Map<string | undefined, number>();
        const countOf = (guest: T) => counts.get(this.addressOf(guest)) ?? 0;
        for (const guest of this.admitted) counts.set(this.addressOf(guest), countOf(guest) + 1);
        return countOf(newcomer) < share
            ? [...this.admitted].reverse().find((guest) => countOf(guest) > share)
            : undefined;
    }

    leave(client: T): void {
        if (!this.waiting.delete(client) && !this.admitted.delete(client)) return;
        for (const next of this.waiting) {
            if (this.admitted.size >= this.capacity) break;
            this.waiting.delete(next);
            this.admitted.add(next);
            this.notify(next, 0);
        }
        if (this.waiting.size) this.timer ??= setTimeout(this.notifyPlaces, this.pause).unref();
    }

    private notifyPlaces = () => {
        this.timer = undefined;
        let place = 0;
        for (const client of this.waiting) this.notify(client, ++place);
    };
}
