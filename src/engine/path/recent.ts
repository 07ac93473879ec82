/** Keeps what was worked out for a number, until another number needs the room. It never grows, so nobody waits for it. */
export class Recent<T> {
    private readonly keys: Float64Array;
    private readonly values: (T | undefined)[];

    /** `size` is a power of two. */
    constructor(private readonly size: number) {
        this.keys = new Float64Array(size);
        this.values = new Array(size).fill(undefined);
    }

    get(key: number): T | undefined {
        const slot = this.slotOf(key);
        return this.keys[slot] === key ? this.values[slot] : undefined;
    }

    set(key: number, value: T) {
        const slot = this.slotOf(key);
        this.keys[slot] = key;
        this.values[slot] = value;
    }

    clear() {
        this.values.fill(undefined);
    }

    private slotOf(key: number): number {
        // A prime apart, so that keys in a row and keys in a column both spread.
        return (key % 1_000_003) & (this.size - 1);
    }
}
