/** Admits up to `capacity` clients at the same time; the others wait in the order in which they came. */
export class Queue<T> {
    private readonly admitted = new Set<T>();
    private readonly waiting = new Set<T>();
    private timer?: NodeJS.Timeout;

    constructor(
        private readonly capacity: number,
        /** Sends a client its place in the queue, counted from 1; 0 means that it has been admitted. */
        private readonly notify: (client: T, place: number) => void,
        private readonly addressOf: (client: T) => string | undefined,
        /** Closes the connection of an admitted client that is replaced by a newcomer. */
        private readonly dismiss: (client: T) => void,
        /** Delay in milliseconds before new places are sent, so that many departures cause one notice per client. */
        private readonly noticeDelay = 1000,
    ) {}

    /** Returns whether the client is admitted. */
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
        // Sent after the reply to the client's call: until then, the client ignores its place in the queue.
        setImmediate(() => this.waiting.has(client) && this.notify(client, place));
        return false;
    }

    /**
     * Returns the latest client of an address that holds more than a tenth of all places. Returns undefined if there is
     * none, or if the newcomer's address holds a tenth itself.
     */
    private findReplaceable(newcomer: T): T | undefined {
        const share = this.capacity / 10;
        const counts = new Map<string | undefined, number>();
        const countOf = (client: T) => counts.get(this.addressOf(client)) ?? 0;
        for (const client of this.admitted) counts.set(this.addressOf(client), countOf(client) + 1);
        return countOf(newcomer) < share
            ? [...this.admitted].reverse().find((client) => countOf(client) > share)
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
        if (this.waiting.size) this.timer ??= setTimeout(this.notifyPlaces, this.noticeDelay).unref();
    }

    private notifyPlaces = () => {
        this.timer = undefined;
        let place = 0;
        for (const client of this.waiting) this.notify(client, ++place);
    };
}
