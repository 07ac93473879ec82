import { type Box, boundsOf, identity, intersection, isEmpty, union } from './affine';
import { EMPTY_BOX, type GuiNode } from './node';

/** Box inside a node's borders, to which its children are clipped if `clipped` is set. */
export const innerBoxOf = ({ width, height, borders: [l, t, r, b] }: GuiNode): Box => [l, t, width - r, height - b];

/** Maximum distance by which a shadow extends beyond its box or text. */
const shadowExtent = (shadow: { x: number; y: number; blur: number; spread: number } | null) =>
    shadow ? Math.max(Math.abs(shadow.x), Math.abs(shadow.y)) + shadow.blur * 1.5 + Math.max(0, shadow.spread) : 0;

function ownPaintBounds({ width, height, shadow, text, insets }: GuiNode): Box {
    const edge = shadowExtent(shadow);
    const box: Box = [-edge, -edge, width + edge, height + edge];
    if (!text?.content) return box;
    const room = width - insets[0] - insets[2];
    const lines = text.breakInto(room);
    const excess = lines.reduce((most, line) => Math.max(most, line.width - room), 0);
    // strokes, shadows and italic glyphs extend beyond the line's box
    const slack = text.size * 0.5 + text.strokeWidth + shadowExtent(text.shadow);
    const bottom = insets[1] + lines.length * text.line;
    return union(box, [-excess - slack, -slack, width + excess + slack, bottom + slack]);
}

const scratch = identity();

/**
 * Returns the area that a node and its descendants may paint, in the node's units. This upper limit is computed without
 * meshes, so that only the visible rows of a long list need any.
 */
export function paintBoundsOf(node: GuiNode): Box {
    if (node.hasPaintBounds) return node.paintBounds;
    node.hasPaintBounds = true;
    if (!node.displayed || !node.visible || node.opacity <= 0) {
        node.paintBounds = EMPTY_BOX;
        return node.paintBounds;
    }
    let kids = EMPTY_BOX;
    for (const kid of node.kids) {
        const kidBounds = paintBoundsOf(kid);
        if (!isEmpty(kidBounds)) kids = union(kids, boundsOf(kid.transform(scratch), kidBounds));
    }
    node.paintBounds = union(ownPaintBounds(node), node.clipped ? intersection(kids, innerBoxOf(node)) : kids);
    return node.paintBounds;
}
