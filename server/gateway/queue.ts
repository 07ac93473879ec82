/** Lets so many in at once; the others wait in the order in which they came. */
export class Queue<T> {
    private readonly inside = new Set<T>();
    private readonly waiting: T[] = [];

    constructor(
        private readonly capacity: number,
        /** Tells somebody their place in the line, counted from 1; 0 means that it is their turn. */
        private readonly tell: (guest: T, place: number) => void,
    ) {}

    /** True when the guest is in. */
    enter(guest: T): boolean {
        if (this.inside.has(guest)) return true;
        if (this.waiting.includes(guest)) return false;
        if (this.inside.size < this.capacity && !this.waiting.length) {
            this.inside.add(guest);
            return true;
        }
        this.waiting.push(guest);
        this.tell(guest, this.waiting.length);
        return false;
    }

    leave(guest: T): void {
        const place = this.waiting.indexOf(guest);
        if (place >= 0) this.waiting.splice(place, 1);
        else if (!this.inside.delete(guest)) return;
        while (this.inside.size < this.capacity && this.waiting.length) {
            const next = this.waiting.shift()!;
            this.inside.add(next);
            this.tell(next, 0);
        }
        this.waiting.forEach((other, i) => {
            this.tell(other, i + 1);
        });
    }
}
