import { Edge } from 'yoga-layout/load';
import { type Affine, boundsOf, identity } from './affine';
import type { GuiNode } from './node';

/** Returns the transform from a node's own units to screen pixels. */
export function toScreen(node: GuiNode): Affine {
    const at = identity();
    for (let up: GuiNode | null = node; up; up = up.parent) {
        const { a, b, c, d, e, f } = up.transform();
        const inner = { ...at };
        at.a = a * inner.a + c * inner.b;
        at.b = b * inner.a + d * inner.b;
        at.c = a * inner.c + c * inner.d;
        at.d = b * inner.c + d * inner.d;
        at.e = a * inner.e + c * inner.f + e;
        at.f = b * inner.e + d * inner.f + f;
    }
    return at;
}

export function screenBox(node: GuiNode) {
    const [left, top, right, bottom] = boundsOf(toScreen(node), [0, 0, node.width, node.height]);
    return { left, top, width: right - left, height: bottom - top };
}

/** Size of the children's layout. Ignores their transforms, because scrolling translates a child. */
export function contentSize(node: GuiNode) {
    const size = { width: 0, height: 0 };
    for (const kid of node.kids) {
        if (!kid.displayed) continue;
        size.width = Math.max(size.width, kid.x + kid.width + kid.flex.getComputedMargin(Edge.Right));
        size.height = Math.max(size.height, kid.y + kid.height + kid.flex.getComputedMargin(Edge.Bottom));
    }
    return size;
}

/** Top right corner of the last line of a left-aligned text, in the node's units, and the line height. */
export function endOfText({ text, width, insets }: GuiNode) {
    if (!text) return { x: 0, y: 0, height: 0 };
    const [left, top, right] = insets;
    const lines = text.breakInto(width - left - right);
    return { x: left + lines[lines.length - 1].width, y: top + (lines.length - 1) * text.line, height: text.line };
}
