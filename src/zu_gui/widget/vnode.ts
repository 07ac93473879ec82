/*
 * Creates virtual nodes and blocks, and passes on the functions that place, find and replace them.
 * A block is a node whose `indexs` can list the dynamic nodes below it. `openBlock` puts a list on
 * a stack, `createVNode1` adds dynamic nodes to the top list, and `createBlock1` takes the list
 * off for its block. A block must therefore be opened before its children are created.
 */
import { type Children, type Descriptor, NodeType, VNode } from './node';
import type { Data } from './widget';

export { create, createNode, insertNode, make, remove } from './create';
export { replaceBlock } from './diff';
export * from './node';
export { findNextAndParent } from './place';
export { findNodeByAttr, findNodeByTag, getAttribute } from './search';

const TRACKED = NodeType.Attr | NodeType.Style | NodeType.Class | NodeType.Content;

export const createDesc = (
    tag: string,
    clazz?: Descriptor['clazz'],
    classes?: Descriptor['class'],
    style?: Descriptor['style'],
    events?: Descriptor['events'],
    attrs?: Descriptor['attrs'],
    content?: unknown,
): Descriptor => ({ tag, attrs, style, events, clazz, class: classes, content, propsHash: undefined });

export const createVNode = (desc: Descriptor | undefined, children: Children, type: number) =>
    new VNode(desc, children, type);

export function createBlock(desc: Descriptor | undefined, children: Children, type: number, indexs?: VNode[] | null) {
    const block = new VNode(desc, children, type);
    block.indexs = indexs;
    return block;
}

type Each = (value: Data, key: Data, index?: number) => VNode;

/** Returns the items that `make` creates for each entry of a collection, or for each number from 1 to `collection`. */
export function list(collection: unknown, make: Each): VNode[] {
    if (Array.isArray(collection) || typeof collection === 'string')
        return Array.from(collection, (one, i) => make(one, i));
    // For 2, `make` gets (1, 0) and then (2, 1): values start at 1, keys at 0.
    if (typeof collection === 'number') return Array.from({ length: collection }, (_, i) => make(i + 1, i));
    if (typeof collection !== 'object' || collection === null) return [];
    // A Map also ends up here, so `make` gets a [key, value] pair as the value and the position as
    // the key.
    if (Symbol.iterator in collection)
        return Array.from(collection as Iterable<unknown>, (one, index) => make(one, index));
    return Object.entries(collection).map(([key, value], index) => make(value, key, index));
}

const tracks: (VNode[] | null)[] = [];

/**
 * Starts to collect the dynamic nodes that are created until `closeBlock`. With `track` false, nothing is collected,
 * and `createVNode1` throws an error for a dynamic node.
 */
export const openBlock = (track = true) => tracks.push(track ? [] : null);
export const closeBlock = () => tracks.pop();

export function createVNode1(desc: Descriptor | undefined, children: Children, type: number) {
    const node = new VNode(desc, children, type);
    // Nodes without a tracked flag skip the stack, so they can be created with no block open.
    if (type & TRACKED) tracks[tracks.length - 1]!.push(node);
    return node;
}

export function createBlock1(desc: Descriptor | undefined, children: Children, type: number) {
    // Takes this block's own list off first, so that the push below reaches the list of the
    // enclosing block. An outermost block has none and is only returned.
    const block = createBlock(desc, children, type, closeBlock());
    tracks[tracks.length - 1]?.push(block);
    return block;
}
