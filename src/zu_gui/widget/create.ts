/*
 * Turns a tree of nodes into elements, from the last sibling to the first. `create` descends
 * through the tree and chooses by node type; a node without an element of its own puts its
 * children straight into the surrounding element. The shared state is the position:
 * `insertElement` sets its `next` to the element just inserted, so the following one lands before
 * it. Items of a block can also be stored in a map by identity, to be found again in the next
 * render.
 */
import type { Element } from 'zu_gui/engine/element';
import { type InsertPosition, NodeType, VNode } from './node';
import { childrenOf, hasElement } from './node_kind';
import type { Painter } from './painter';
import type { Widget } from './widget';

const { Static, For, KEY } = NodeType;

/** Creates the elements of a node and of everything below it. */
export function create(widget: Widget, parent: VNode | null | undefined, node: VNode, position: InsertPosition) {
    node.widget = widget;
    node.parent = parent;
    if (hasElement(node)) createElement(widget, node, position);
    else if (node.type & For) createItems(widget, node, node.children as VNode[], position);
    else createChildren(widget, node, position);
}

/** Creates an element and its children, and only then inserts the element into the tree. */
function createElement(widget: Widget, node: VNode, position: InsertPosition) {
    createNode(node, position);
    // Without an element, the children aren't created either and nothing is inserted.
    if (!node.realNode) return;
    if (node.children) {
        // The children get a position of their own. Its `next` starts as null, so the last child
        // is appended, and the outer position isn't moved by them.
        createChildren(widget, node, { node: node.realNode, next: null, painter: position.painter });
    }
    insertNode(node, position);
}

function createChildren(widget: Widget, node: VNode, position: InsertPosition) {
    const { children } = node;
    if (Array.isArray(children)) {
        // Created in reverse order, since each element is inserted before the one created previously.
        for (let i = children.length - 1; i >= 0; i--) {
            // The result must be stored, because a static child is replaced by its copy.
            children[i] = createChild(widget, node, children[i], position);
            children[i].offset = i;
        }
    } else if (children) {
        node.children = createChild(widget, node, children, position);
    }
}

function createChild(widget: Widget, parent: VNode, child: VNode, position: InsertPosition): VNode {
    if (child.type & Static) return make(widget, parent, child, position);
    create(widget, parent, child, position);
    return child;
}

/** Creates a copy of a static node, because all renders of the template share the original. */
export function make(
    widget: Widget,
    parent: VNode | null | undefined,
    original: VNode,
    position: InsertPosition,
): VNode {
    const { children } = original;
    // The array is copied too, because `createChildren` writes the new children into it and would
    // otherwise change the shared original.
    const copy = new VNode(original.desc, Array.isArray(children) ? children.slice() : children, original.type);
    copy.sid = original.sid;
    create(widget, parent, copy, position);
    return copy;
}

export function createItems(widget: Widget, block: VNode, items: VNode[], position: InsertPosition) {
    for (let i = items.length - 1; i >= 0; i--) {
        create(widget, block, items[i], position);
        items[i].offset = i;
    }
    // Cleared first, so that no old map remains if the items have no identity. Without KEY, the
    // first item alone decides whether a map is made, and an empty list gets none.
    block.didMap = undefined;
    if (!(block.type & KEY) && !items[0]?.did) return;
    block.didMap = new Map();
    for (const item of items) remember(block, item);
}

/** Returns what identifies an item in the next render. */
export function identityOf(block: VNode, item: VNode): unknown {
    return block.type & KEY ? (item.desc ?? childrenOf(item)[0]?.desc)?.attrs?.key : item.did;
}

/**
 * Needs an existing `didMap`. Items without an identity are left out, and if two share one, the
 * item remembered last replaces the other.
 */
export function remember(block: VNode, item: VNode) {
    const identity = identityOf(block, item);
    if (identity) block.didMap!.set(identity, item);
}

export const createNode = (node: VNode, position: InsertPosition) => position.painter.createNode(node, position);

export function insertNode(node: VNode, position: InsertPosition) {
    if (node.realNode) insertElement(node.realNode, position);
}

/**
 * For A, B and C, created in reverse: C is appended, B goes before C, A goes before B, and `next`
 * ends at A.
 */
export function insertElement(element: Element, position: InsertPosition) {
    position.node.insertBefore(element, position.next ?? undefined);
    position.next = element;
}

/**
 * A node without an element has nothing to remove itself, so the search goes down to the nearest
 * nodes that have one.
 */
export function remove(node: VNode, painter: Painter) {
    if (hasElement(node)) painter.removeNode(node);
    else for (const child of childrenOf(node)) remove(child, painter);
}
