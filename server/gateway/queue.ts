/** Lets so many in at once; the others wait in the order in which they came. */
export class Queue<T> {
    private readonly inside = new Set<T>();
    private readonly waiting = new Set<T>();
    private timer?: NodeJS.Timeout;

    constructor(
        private readonly capacity: number,
        /** Tells somebody their place in the line, counted from 1; 0 means that it is their turn. */
        private readonly tell: (guest: T, place: number) => void,
        private readonly addressOf: (guest: T) => string | undefined,
        /** Closes the connection of a guest whose place is given to somebody else. */
        private readonly dismiss: (guest: T) => void,
        /** All hear at once of what has changed in so many milliseconds: a thousand can leave in one of them. */
        private readonly pause = 1000,
    ) {}

    /** True when the guest is in. */
    enter(guest: T): boolean {
        if (this.inside.has(guest)) return true;
        if (this.waiting.has(guest)) return false;
        if (this.inside.size < this.capacity && !this.waiting.size) {
            this.inside.add(guest);
            return true;
        }
        const replaced = this.findReplaceable(guest);
        if (replaced) {
            this.inside.delete(replaced);
            this.inside.add(guest);
            this.dismiss(replaced);
            return true;
        }
        this.waiting.add(guest);
        const place = this.waiting.size;
        // Who doesn't know yet that there is a line wouldn't hear it.
        setImmediate(() => this.waiting.has(guest) && this.tell(guest, place));
        return false;
    }

    /** Returns the latest guest of an address with more than a tenth of all places, unless the newcomer's has as many. */
    private findReplaceable(newcomer: T): T | undefined {
        const share = this.capacity / 10;
        const counts = new Map<string | undefined, number>();
        const countOf = (guest: T) => counts.get(this.addressOf(guest)) ?? 0;
        for (const guest of this.inside) counts.set(this.addressOf(guest), countOf(guest) + 1);
        return countOf(newcomer) < share
            ? [...this.inside].reverse().find((guest) => countOf(guest) > share)
            : undefined;
    }

    leave(guest: T): void {
        if (!this.waiting.delete(guest) && !this.inside.delete(guest)) return;
        for (const next of this.waiting) {
            if (this.inside.size >= this.capacity) break;
            this.waiting.delete(next);
            this.inside.add(next);
            this.tell(next, 0);
        }
        if (this.waiting.size) this.timer ??= setTimeout(this.tellPlaces, this.pause).unref();
    }

    private tellPlaces = () => {
        this.timer = undefined;
        let place = 0;
        for (const guest of this.waiting) this.tell(guest, ++place);
    };
}
