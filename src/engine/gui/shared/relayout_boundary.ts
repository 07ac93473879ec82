import { PERCENT } from './flex';
import type { GuiNode } from './node';

type Side = 'width' | 'height';
type Length = readonly [unit: number, value: number] | undefined;

const PIXEL = 0;
const BASELINE = 3;

const lengthOf = (node: GuiNode, side: Side) => node.last.get(side) as Length;

/** Whether a side's length is given, in pixels or in percent of a given one, so that the content can't change it. */
export function isKnown(node: GuiNode, side: Side): boolean {
    if (!node.parent) return true;
    const [unit, value] = lengthOf(node, side) ?? [];
    return unit === PERCENT ? isKnown(node.parent, side) : unit === PIXEL && !Number.isNaN(value);
}

/** Whether a side keeps its length when the node is the root of a layout. Percentages then refer to its own size. */
function isFixed(node: GuiNode, side: Side): boolean {
    const [unit, value] = lengthOf(node, side) ?? [];
    return isKnown(node, side) && value === (unit === PIXEL ? node[side] : 1);
}

/** Returns the nearest relayout boundary: an ancestor of fixed size, so that changes in it move nothing outside. */
export function relayoutBoundaryOf(node: GuiNode): GuiNode | undefined {
    for (let up = node.parent; up?.parent; up = up.parent) {
        const isOnBaseline = up.parent.last.get('alignItems')?.[0] === BASELINE;
        if (up.settled && !isOnBaseline && isFixed(up, 'width') && isFixed(up, 'height')) return up;
    }
    return undefined;
}
