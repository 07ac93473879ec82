/*
 * Checks the two heaps and the balanced tree against simple models: a sorted array for the heap
 * and a Map for the tree. Random operations run on both sides, and the contents are then compared.
 * For the indexed heap, the index stored in each element must match its place in the array. The
 * tree's updates return a tree instead of changing the old one, so its tests also look at the tree
 * from before the update.
 */
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { Heap } from './heap';
import { IndexHeap } from './index_heap';
import { Tree } from './sb_tree';

const ascending = (a: number, b: number) => a - b;
/**
 * Empties the heap, which lets the property below use the same heap for all its runs.
 */
const drain = <T>(heap: Heap<T>) => {
    const out: T[] = [];
    while (!heap.empty()) out.push(heap.pop() as T);
    return out;
};

test('a heap returns its elements in order, even after removals', () => {
    const heap = new Heap(ascending);
    // Set directly, so it must already be in heap order. Removing 25 moves the last element, 15,
    // to index 3, where it is smaller than its parent 17 and has to rise.
    heap.array = [5, 17, 6, 25, 27, 23, 15];
    heap.remove(25);
    expect(heap.array).toEqual([5, 15, 6, 17, 27, 23]);
    heap.remove(99);
    // 6 is the length, one past the last index, and findIndex gives -1.
    for (const nowhere of [6, heap.findIndex((x) => x > 99)]) expect(heap.removeByIndex(nowhere)).toBeUndefined();
    expect(drain(heap)).toEqual([5, 6, 15, 17, 23, 27]);
    fc.assert(
        fc.property(fc.array(fc.nat(50)), fc.array(fc.nat(50)), fc.nat(4), (numbers, taken, divisor) => {
            for (const number of numbers) heap.insert(number);
            const rest = [...numbers];
            for (const number of taken) {
                heap.remove(number);
                // Takes out one occurrence, as heap.remove does when there are duplicates.
                if (rest.includes(number)) rest.splice(rest.indexOf(number), 1);
            }
            heap.filter((number) => number % (divisor + 1) === 0);
            expect(drain(heap)).toEqual(rest.filter((number) => number % (divisor + 1) === 0).sort(ascending));
        }),
    );
});

test('elements of an indexed heap store their index, and -1 after removal', () => {
    const heap = new IndexHeap<{ due: number; _heapIndex: number }>((a, b) => a.due - b.due);
    const timers = [9, 3, 7, 1, 5, 8].map((due) => ({ due, _heapIndex: -1 }));
    // Each stored index must equal the position of its element.
    const check = () => expect(heap.array.map((timer) => timer._heapIndex)).toEqual([...heap.array.keys()]);
    for (const timer of timers) heap.insert(timer);
    check();
    heap.remove(timers[2]);
    // The second removal finds index -1 and does nothing. A stale index would take out some other
    // timer.
    heap.remove(timers[2]);
    heap.filter(({ due }) => due !== 5);
    check();
    expect([timers[2]._heapIndex, timers[4]._heapIndex]).toEqual([-1, -1]);
    expect(drain(heap).map(({ due, _heapIndex }) => [due, _heapIndex])).toEqual([1, 3, 8, 9].map((due) => [due, -1]));
    heap.insert(timers[0]);
    heap.clear();
    expect([heap.empty(), timers[0]._heapIndex]).toEqual([true, -1]);
});

type Node = Tree<number, unknown>['root'];
/**
 * Counts nodes, so an empty tree has depth 0.
 */
const depth = (node: Node): number => (node ? 1 + Math.max(depth(node.left), depth(node.right)) : 0);
/**
 * set returns the resulting tree, which reduce hands to the next step.
 */
const treeOf = (keys: number[]) =>
    keys.reduce((tree, key) => tree.set(key, `v${key}`), new Tree<number, string>(ascending));

test('a tree behaves like a sorted map, and stays balanced', () => {
    // Keys go up to 60 and the probe up to 62, so the probe can lie beyond the largest key.
    const steps = fc.array(fc.tuple(fc.nat(60), fc.boolean()), { maxLength: 200 });
    fc.assert(
        fc.property(steps, fc.nat(62), (changes, probe) => {
            const model = new Map<number, number>();
            let tree = new Tree<number, number>(ascending);
            changes.forEach(([key, adds], i) => {
                const before = tree;
                const entries = [...before.items()];
                tree = adds ? tree.set(key, i) : tree.delete(key);
                // An update must leave the earlier tree as it was.
                expect([...before.items()]).toEqual(entries);
                if (adds) model.set(key, i);
                else model.delete(key);
            });
            const keys = [...model.keys()].sort(ascending);
            expect([...tree.keys()]).toEqual(keys);
            expect([...tree.values(probe)]).toEqual(keys.filter((key) => key >= probe).map((key) => model.get(key)));
            expect(tree.size()).toBe(keys.length);
            // Ranks start at 1. A missing key gives the negative of the place it would take: with
            // keys 10 and 20, probing 15 gives -2.
            const place = keys.filter((key) => key < probe).length + 1;
            expect(tree.rank(probe)).toBe(model.has(probe) ? place : -place);
            expect(keys.map((_, i) => tree.byRank(i + 1))).toEqual([...tree.items()]);
            expect([tree.byRank(0), tree.byRank(keys.length + 1)]).toEqual([undefined, undefined]);
            expect([tree.smallest()?.key, tree.largest()?.key]).toEqual([keys[0], keys[keys.length - 1]]);
            // A plain search tree could degrade into a list as deep as its number of keys; this
            // bound grows with the logarithm.
            expect(depth(tree.root)).toBeLessThanOrEqual(2 * Math.log2(keys.length + 1) + 1);
        }),
    );
    // Ten levels are the minimum for 1000 keys, since nine hold at most 511, so ascending
    // insertion must give a tree of the least possible depth.
    expect(depth(treeOf(Array.from({ length: 1000 }, (_, i) => i + 1)).root)).toBe(10);
});

test('updates of a tree respect existing entries', () => {
    const tree = treeOf([10, 20, 30]);
    // Storing an equal value returns the same tree object, so callers can detect that nothing
    // changed.
    expect(tree.set(10, 'v10')).toBe(tree);
    expect(tree.delete(5)).toBe(tree);
    expect(tree.remove(5)).toBeUndefined();
    expect(tree.remove(20)).toMatchObject({ key: 20, value: 'v20' });
    expect(() => tree.insert(10, '')).toThrow('key_exists:10');
    expect(() => tree.update(11, '')).toThrow('key_not_found:11');
    // Starts at the first key from 15 upwards. The spread goes on where next() stopped, because
    // the iterator iterates over itself.
    const items = tree.items(15);
    expect([items.next(), [...items], items.next()]).toEqual([
        { done: false, value: { key: 20, value: 'v20' } },
        [{ key: 30, value: 'v30' }],
        { done: true, value: null },
    ]);
    // The callback's result decides: 0 keeps the entry, 1 deletes it, and an object stores its
    // value. Deleting the missing key 11 changes nothing.
    const act = (key: number, result: 0 | 1 | { value: string }) => [
        ...tree.action(key, () => result, null).tree.keys(),
    ];
    expect(tree.action(10, (arg, key, value) => ({ value: `${arg}${key}${value}` }), 'a').tree.get(10)).toBe('a10v10');
    expect([act(10, 0), act(10, 1), act(11, 1), act(11, { value: '' })]).toEqual([
        [10, 20, 30],
        [20, 30],
        [10, 20, 30],
        [10, 11, 20, 30],
    ]);
});
