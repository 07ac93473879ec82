import type { Element } from 'zu_gui/engine/element';
import type { VNode } from './node';

/** Returns the node whose `realNode` is the element of `node`; undefined for a block with no child or several. */
export function getVNodeWithRealNode(node: VNode | null | undefined): VNode | undefined {
    let at = node;
    while (at && !at.realNode) {
        const { link, children } = at as VNode;
        if (link) at = link.tree;
        else at = Array.isArray(children) ? (children.length === 1 ? children[0] : undefined) : children;
    }
    return at ?? undefined;
}

export const getRealNode = (node: VNode | null | undefined): Element | undefined =>
    getVNodeWithRealNode(node)?.realNode;

/** Returns `realNode` of the node itself or of its nearest ancestor that has one. */
export function getRealParentNode(node: VNode | null | undefined): Element | undefined {
    let at = node;
    while (at && !at.realNode) at = at.parent;
    return at?.realNode;
}
