import type { Element } from 'zu_gui/engine/element';
import type { InsertPosition, VNode } from './node';
import { childrenOf, hasElement } from './node_kind';
import type { Painter } from './painter';
import { getRealNode, getRealParentNode } from './real_node';

/** Returns the next node inside the same element. For the root of a widget, this is the node after the widget. */
function followerOf(node: VNode): VNode | null {
    const { parent } = node;
    if (!parent) return null;
    const next = Array.isArray(parent.children) ? parent.children[node.offset + 1] : undefined;
    if (next) return next;
    return parent.realNode ? null : followerOf(parent);
}

export function firstElement(node: VNode): Element | undefined {
    if (hasElement(node)) return getRealNode(node);
    for (const child of childrenOf(node)) {
        const element = firstElement(child);
        if (element) return element;
    }
    return undefined;
}

/** Returns the position after everything that the node shows. */
export function findNextAndParent(node: VNode, painter: Painter): InsertPosition {
    for (let next = followerOf(node); next; next = followerOf(next)) {
        const element = firstElement(next);
        if (element) return { node: element.parentNode!, next: element, painter };
    }
    return { node: getRealParentNode(node.parent)!, next: null, painter };
}
