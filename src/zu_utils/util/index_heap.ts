import { Heap } from './heap';

export interface Indexed {
    /** Index in the heap, or -1. */
    _heapIndex: number;
}

/** A heap whose elements store their index, so that they can be removed without a search. */
export class IndexHeap<T extends Indexed> extends Heap<T> {
    override remove(element: T) {
        if (element._heapIndex >= 0) this.removeByIndex(element._heapIndex);
    }

    protected override setAt(element: T, index: number) {
        super.setAt(element, index);
        element._heapIndex = index;
    }

    protected override onRemoved(element: T) {
        element._heapIndex = -1;
    }
}
