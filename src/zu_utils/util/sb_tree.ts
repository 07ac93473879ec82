/**
 * Implements an ordered map as a binary search tree that is balanced by the sizes of its branches.
 * Nodes are never changed: an insertion or deletion rebuilds the nodes on the path from the root
 * to the key, and balances them on the way back up. The sizes also serve to convert between keys
 * and positions without visiting all entries. Lookups, changes and iteration rely on the same
 * comparison function, which must order the keys consistently for the whole life of a tree and its
 * successors.
 */
interface Node<K, V> {
    readonly key: K;
    readonly value: V;
    readonly size: number;
    readonly left?: Node<K, V>;
    readonly right?: Node<K, V>;
}
type Branch<K, V> = Node<K, V> | undefined;

export interface Entry<K, V> {
    key: K;
    value: V;
}

/** Result of an action: 0 keeps the entry, 1 deletes it, an object sets its value. */
export type ActionResult<V> = 0 | 1 | { value: V };

const sizeOf = <K, V>(node: Branch<K, V>) => (node ? node.size : 0);

/**
 * Creates a node with the entry of an existing node or a new one. The size is computed from the
 * branches, so these must be complete before the call.
 */
function join<K, V>(entry: Entry<K, V>, left: Branch<K, V>, right: Branch<K, V>): Node<K, V> {
    return { key: entry.key, value: entry.value, size: sizeOf(left) + sizeOf(right) + 1, left, right };
}

/**
 * Lifts the right child to the top. The child must exist. Its left branch lies between the two
 * keys, so it moves under the old top.
 */
function rotateLeft<K, V>(node: Node<K, V>): Node<K, V> {
    const right = node.right as Node<K, V>;
    return join(right, join(node, node.left, right.left), right.right);
}

function rotateRight<K, V>(node: Node<K, V>): Node<K, V> {
    const left = node.left as Node<K, V>;
    return join(left, left.left, join(node, left.right, node.right));
}

/** Restores the balance after the left side has grown or the right side has shrunk. */
function balanceLeft<K, V>(node: Node<K, V>): Node<K, V> {
    const { left, right } = node;
    if (!left) return node;
    if (!right) return left.size > 1 ? rotateRight(node) : node;
    // The outer grandchild is too large: one rotation lifts it by a level.
    if (sizeOf(left.left) > right.size) return rotateRight(node);
    // The inner grandchild is too large. A single rotation would only move it to the other side at
    // the same depth, so it is first lifted above `left` and then to the top. With an inner size
    // of 2 and a right size of 1, for example, both rotations run.
    return sizeOf(left.right) > right.size ? rotateRight(join(node, rotateLeft(left), right)) : node;
}

/** Restores the balance after the right side has grown or the left side has shrunk. */
function balanceRight<K, V>(node: Node<K, V>): Node<K, V> {
    const { left, right } = node;
    if (!right) return node;
    if (!left) return right.size > 1 ? rotateLeft(node) : node;
    if (sizeOf(right.right) > left.size) return rotateLeft(node);
    return sizeOf(right.left) > left.size ? rotateLeft(join(node, left, rotateRight(right))) : node;
}

/** Joins two branches. All keys of the first must be smaller than those of the second. */
function merge<K, V>(left: Branch<K, V>, right: Branch<K, V>): Branch<K, V> {
    if (!left || !right) return left ?? right;
    // The root of the larger branch becomes the new root, and the smaller branch sinks into its
    // inner side. That side grows, so it is the one to check.
    return left.size > right.size
        ? balanceRight(join(left, left.left, merge(left.right, right)))
        : balanceLeft(join(right, merge(left, right.left), right.right));
}

/**
 * Visits the nodes in key order, with the path kept in an array instead of recursion. `isBefore`
 * must be true for a leading part of the keys, as whole branches are skipped because of it.
 */
function* walk<K, V>(root: Branch<K, V>, isBefore?: (key: K) => boolean): Generator<Node<K, V>, null> {
    const path: Node<K, V>[] = [];
    let node = root;
    while (node || path.length !== 0) {
        if (node) {
            // If this key is too small, so are those in its left branch. With the root 20, the
            // children 10 and 30, and a start at 15, node 10 is skipped, then 20 and 30 follow.
            if (isBefore?.(node.key)) {
                node = node.right;
                continue;
            }
            path.push(node);
            node = node.left;
        } else {
            const next = path.pop() as Node<K, V>;
            yield next;
            node = next.right;
        }
    }
    return null;
}

/** An immutable ordered map. Each change returns a new tree, which shares most nodes with the old one. */
export class Tree<K, V> {
    constructor(
        readonly cmp: (a: K, b: K) => number,
        readonly root?: Node<K, V>,
    ) {}

    empty() {
        return !this.root;
    }

    size() {
        return sizeOf(this.root);
    }

    has(key: K) {
        return !!this.find(key);
    }

    get(key: K): V | undefined {
        return this.find(key)?.value;
    }

    smallest(): Entry<K, V> | undefined {
        return this.byRank(1);
    }

    largest(): Entry<K, V> | undefined {
        return this.byRank(this.size());
    }

    /** Returns the position of a key, from 1. For a missing key, returns the position that it would have, negated. */
    rank(key: K): number {
        // Counts the keys before the current branch, plus one. With the root 20 and the children
        // 10 and 30, going right adds 2, so 30 has rank 3, and the missing 25 gives -3.
        let count = 1;
        let node = this.root;
        while (node) {
            const order = this.cmp(key, node.key);
            if (order === 0) return count + sizeOf(node.left);
            if (order > 0) count += sizeOf(node.left) + 1;
            node = order > 0 ? node.right : node.left;
        }
        return -count;
    }

    byRank(n: number): Entry<K, V> | undefined {
        // The number of entries to skip within the current branch. A rank below 1 or above the
        // size runs off the tree and gives undefined, which also covers an empty tree.
        let rest = n - 1;
        let node = this.root;
        while (node) {
            const before = sizeOf(node.left);
            if (rest === before) return { key: node.key, value: node.value };
            if (rest < before) {
                node = node.left;
            } else {
                rest -= before + 1;
                node = node.right;
            }
        }
        return undefined;
    }

    insert(key: K, value: V): Tree<K, V> {
        if (this.has(key)) throw new Error(`key_exists:${key}`);
        return this.set(key, value);
    }

    update(key: K, value: V): Tree<K, V> {
        if (!this.has(key)) throw new Error(`key_not_found:${key}`);
        return this.set(key, value);
    }

    set(key: K, value: V): Tree<K, V> {
        const found = this.find(key);
        // An identical value returns the same tree, so callers can detect a change by comparing
        // trees. The stored key is then kept too, while a new value also replaces the key.
        if (found && found.value === value) return this;
        return this.with(this.insertNode(this.root, { key, value }));
    }

    delete(key: K): Tree<K, V> {
        return this.remove(key)?.tree ?? this;
    }

    remove(key: K): (Entry<K, V> & { tree: Tree<K, V> }) | undefined {
        const found = this.find(key);
        // Returns the stored key, which can be another object than the argument if the two compare
        // as equal.
        return found && { key: found.key, value: found.value, tree: this.with(this.deleteNode(this.root, key)) };
    }

    /** Calls `fn` with the key and its value, if any. The result keeps, deletes or sets the entry. */
    action<A, R extends ActionResult<V>>(
        key: K,
        fn: (arg: A, key: K, value: V | undefined) => R,
        arg: A,
    ): { result: R; tree: Tree<K, V> } {
        const found = this.find(key);
        // The function receives the stored key if there is one. Deleting a missing key afterwards
        // has no effect.
        const result = fn(arg, found ? found.key : key, found?.value);
        if (result === 0) return { result, tree: this };
        if (result === 1) return { result, tree: this.delete(key) };
        return { result, tree: this.set(key, (result as { value: V }).value) };
    }

    /**
     * Starts at the first key that is not less than `from`, or at the smallest key without it. The
     * result can be traversed once, and still shows this tree after later changes.
     */
    keys(from?: K) {
        return this.iterate(from, ({ key }) => key);
    }

    values(from?: K) {
        return this.iterate(from, ({ value }) => value);
    }

    items(from?: K) {
        return this.iterate(from, ({ key, value }): Entry<K, V> => ({ key, value }));
    }

    private with(root: Branch<K, V>): Tree<K, V> {
        return new Tree(this.cmp, root);
    }

    private find(key: K): Branch<K, V> {
        let node = this.root;
        while (node) {
            const order = this.cmp(key, node.key);
            if (order === 0) return node;
            node = order > 0 ? node.right : node.left;
        }
        return undefined;
    }

    private insertNode(node: Branch<K, V>, entry: Entry<K, V>): Node<K, V> {
        if (!node) return join(entry, undefined, undefined);
        const order = this.cmp(entry.key, node.key);
        if (order === 0) return join(entry, node.left, node.right);
        const [left, right] =
            order > 0
                ? [node.left, this.insertNode(node.right, entry)]
                : [this.insertNode(node.left, entry), node.right];
        const next = join(node, left, right);
        // An equal size means that an existing entry was replaced. The shape is the same, so there
        // is nothing to balance.
        if (next.size === node.size) return next;
        return order > 0 ? balanceRight(next) : balanceLeft(next);
    }

    private deleteNode(node: Branch<K, V>, key: K): Branch<K, V> {
        if (!node) return undefined;
        const order = this.cmp(key, node.key);
        if (order === 0) return merge(node.left, node.right);
        // Removing from one side can leave the other too large, so the opposite side to that of an
        // insertion is checked.
        return order > 0
            ? balanceLeft(join(node, node.left, this.deleteNode(node.right, key)))
            : balanceRight(join(node, this.deleteNode(node.left, key), node.right));
    }

    /** Creates an iterator. Its value at the end is null, also if `next` is called again. */
    private iterate<T>(from: K | undefined, pick: (node: Node<K, V>) => T) {
        const nodes = walk(this.root, from === undefined ? undefined : (key) => this.cmp(key, from) < 0);
        return {
            next(): IteratorResult<T, null> {
                // A finished generator gives undefined as its value when asked again, so null is
                // set here explicitly.
                const step = nodes.next();
                return step.done ? { done: true, value: null } : { done: false, value: pick(step.value) };
            },
            [Symbol.iterator]() {
                return this;
            },
        };
    }
}
