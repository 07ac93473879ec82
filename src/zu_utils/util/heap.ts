/** A binary heap: `cmp` is negative when its first argument must come out before the second. */
export class Heap<T> {
    /**
     * The children of index i are at 2 * i + 1 and 2 * i + 2, and neither may come out before
     * their parent. Code that assigns the array directly must keep this order.
     */
    array: T[] = [];

    constructor(public cmp: (a: T, b: T) => number) {}

    empty() {
        return this.array.length === 0;
    }

    get(): T | undefined {
        return this.array[0];
    }

    getImpl() {
        // Returns the live array, so changing its order would break the heap.
        return this.array;
    }

    insert(element: T) {
        // Makes room at the end; siftUp then writes the element to its final place through setAt.
        this.array.push(element);
        this.siftUp(element, this.array.length - 1);
    }

    pop(): T | undefined {
        return this.removeByIndex(0);
    }

    remove(element: T) {
        // Searches the whole array by identity and takes the first match.
        const index = this.array.indexOf(element);
        if (index >= 0) this.removeByIndex(index);
    }

    removeByIndex(index: number): T | undefined {
        const { array, cmp } = this;
        if (index < 0 || index >= array.length) return undefined;
        const removed = array[index];
        const last = array.pop() as T;
        if (index < array.length) {
            // The last element may come from another branch and be smaller than the parent here,
            // so it can have to move either way.
            if (index > 0 && cmp(last, array[(index - 1) >> 1]) < 0) this.siftUp(last, index);
            else this.siftDown(last, index);
        }
        this.onRemoved(removed);
        return removed;
    }

    filter(test: (element: T) => boolean) {
        const kept: T[] = [];
        for (const element of this.array) {
            if (test(element)) kept.push(element);
            else this.onRemoved(element);
        }
        this.array = kept;
        // Includes the leaves, although they can't sink, because siftDown calls setAt for them and
        // so renews the indexes stored by IndexHeap.
        for (let i = kept.length - 1; i >= 0; i--) this.siftDown(kept[i], i);
    }

    findIndex(test: (element: T, index: number, array: T[]) => boolean, thisArg?: unknown) {
        return this.array.findIndex(test, thisArg);
    }

    clear() {
        for (const element of this.array) this.onRemoved(element);
        this.array.length = 0;
    }

    /**
     * The sift methods write through here, so that a subclass can track positions.
     */
    protected setAt(element: T, index: number) {
        this.array[index] = element;
    }

    /** Called for each element that leaves the heap. */
    protected onRemoved(_element: T) {}

    /**
     * Moves parents down and writes the element once, instead of swapping at each level.
     */
    private siftUp(element: T, from: number) {
        const { array, cmp } = this;
        let index = from;
        while (index > 0) {
            const parent = (index - 1) >> 1;
            if (cmp(element, array[parent]) >= 0) break;
            this.setAt(array[parent], index);
            index = parent;
        }
        this.setAt(element, index);
    }

    private siftDown(element: T, from: number) {
        const { array, cmp } = this;
        const { length } = array;
        let index = from;
        for (let child = 2 * index + 1; child < length; child = 2 * index + 1) {
            // Takes the child that comes out first, since it becomes the parent of the other.
            if (child + 1 < length && cmp(array[child + 1], array[child]) < 0) child++;
            if (cmp(element, array[child]) <= 0) break;
            this.setAt(array[child], index);
            index = child;
        }
        this.setAt(element, index);
    }
}
