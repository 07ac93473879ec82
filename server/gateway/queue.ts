/** Lets so many in at once; the others wait in the order in which they came. */
export class Queue<T> {
    private readonly inside = new Set<T>();
    private readonly waiting = new Set<T>();
    private timer?: NodeJS.Timeout;

    constructor(
        private readonly capacity: number,
        /** Tells somebody their place in the line, counted from 1; 0 means that it is their turn. */
        private readonly tell: (guest: T, place: number) => void,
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
        this.waiting.add(guest);
        const place = this.waiting.size;
        // Who doesn't know yet that there is a line wouldn't hear it.
        setImmediate(() => this.waiting.has(guest) && this.tell(guest, place));
        return false;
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
