import { Heap } from './heap';

export interface Indexed {
    /** The slot in the heap, or -1 outside of one. */
    _heapIndex: number;
}

/** A heap whose elements know where they are, so that taking one out needs no search. */
export class IndexHeap<T extends Indexed> extends Heap<T> {
    override remove(element: T) {
        if (element._heapIndex >= 0) this.removeByIndex(element._heapIndex);
    }

    protected override place(element: T, index: number) {
        super.place(element, index);
        element._heapIndex = index;
    }

    protected override left(element: T) {
        element._heapIndex = -1;
    }
}
