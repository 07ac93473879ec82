/** Object pool: hands out returned objects again. */
export class Pool<T> {
    private readonly spare: T[] = [];

    constructor(private readonly make: () => T) {}

    take(): T {
        return this.spare.pop() ?? this.make();
    }

    give(item: T) {
        this.spare.push(item);
    }
}
