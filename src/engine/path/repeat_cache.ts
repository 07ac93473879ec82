/**
 * Cache of fixed size for values by numeric key. Keeps a value only if the last key offered for its slot was the same:
 * a value that is needed once takes no memory.
 */
export class RepeatCache<T> {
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

    offer(key: number, value: T) {
        const slot = this.slotOf(key);
        this.values[slot] = this.keys[slot] === key ? value : undefined;
        this.keys[slot] = key;
    }

    private slotOf(key: number): number {
        // Modulo a prime, so that keys at regular intervals are also spread over the slots.
        return (key % 1_000_003) & (this.size - 1);
    }
}
