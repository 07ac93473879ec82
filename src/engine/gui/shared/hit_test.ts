import { type Affine, applyInverse, identity } from './affine';
import { ENABLE, type GuiNode, paintOrder } from './node';
import type { Surface } from './surface';

/** Returns the topmost enabled node at a point in screen pixels, using the boxes of the last layout. */
export const hitTest = (surface: Surface, x: number, y: number): GuiNode | undefined =>
    find(surface.root, x, y, identity());

/** `x` and `y` are in the parent's units, so that each node only has to undo its own transform. */
function find(node: GuiNode, x: number, y: number, scratch: Affine): GuiNode | undefined {
    if (!node.displayed || !node.visible) return undefined;
    const point = applyInverse(node.transform(scratch), x, y);
    if (!point) return undefined;
    const [px, py] = point;
    const inside = px >= 0 && py >= 0 && px < node.width && py < node.height;
    if (node.clipped && !inside) return undefined;
    const kids = paintOrder(node);
    for (let i = kids.length - 1; i >= 0; i--) {
        const found = find(kids[i], px, py, scratch);
        if (found) return found;
    }
    return inside && node.enable !== ENABLE.none ? node : undefined;
}
