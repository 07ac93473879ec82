import { type Box, boundsOf, identity, intersection, isEmpty, union } from './affine';
import { type GuiNode, NOWHERE } from './node';

/** The box inside a node's borders, to which it cuts its children. */
export const innerBoxOf = ({ width, height, borders: [l, t, r, b] }: GuiNode): Box => [l, t, width - r, height - b];

/** How far a shadow falls beyond what casts it. */
const shadowExtent = (shadow: { x: number; y: number; blur: number; spread: number } | null) =>
    shadow ? Math.max(Math.abs(shadow.x), Math.abs(shadow.y)) + shadow.blur * 1.5 + Math.max(0, shadow.spread) : 0;

function ownPaintBounds({ width, height, shadow, text, insets }: GuiNode): Box {
    const edge = shadowExtent(shadow);
    const box: Box = [-edge, -edge, width + edge, height + edge];
    if (!text?.content) return box;
    const room = width - insets[0] - insets[2];
    const lines = text.breakInto(room);
    const excess = lines.reduce((most, line) => Math.max(most, line.width - room), 0);
    // strokes, shadows and slanted letters leave the line's box
    const slack = text.size * 0.5 + text.strokeWidth + shadowExtent(text.shadow);
    const bottom = insets[1] + lines.length * text.line;
    return union(box, [-excess - slack, -slack, width + excess + slack, bottom + slack]);
}

const scratch = identity();

/**
 * What a node and all below it may paint, in its own units. It is worked out from boxes alone, so that nothing has to
 * be drawn to know that it isn't seen: of a long list only the rows in sight cost anything.
 */
export function paintBoundsOf(node: GuiNode): Box {
    if (node.hasPaintBounds) return node.paintBounds;
    node.hasPaintBounds = true;
    if (!node.displayed || !node.visible || node.opacity <= 0) {
        node.paintBounds = NOWHERE;
        return node.paintBounds;
    }
    let kids = NOWHERE;
    for (const kid of node.kids) {
        const reach = paintBoundsOf(kid);
        if (!isEmpty(reach)) kids = union(kids, boundsOf(kid.transform(scratch), reach));
    }
    node.paintBounds = union(ownPaintBounds(node), node.clipped ? intersection(kids, innerBoxOf(node)) : kids);
    return node.paintBounds;
}
