import { PERCENT } from './flex';
import type { GuiNode } from './node';

type Side = 'width' | 'height';
type Length = readonly [unit: number, value: number] | undefined;

const PIXEL = 0;
const BASELINE = 3;

const lengthOf = (node: GuiNode, side: Side) => node.last.get(side) as Length;

/** Whether a side is what the styles say, whatever the node holds. */
export function isKnown(node: GuiNode, side: Side): boolean {
    if (!node.parent) return true;
    const [unit, value] = lengthOf(node, side) ?? [];
    return unit === PERCENT ? isKnown(node.parent, side) : unit === PIXEL && !Number.isNaN(value);
}

/** Laid out by itself it comes out as it is now. */
function isFixed(node: GuiNode, side: Side): boolean {
    const [unit, value] = lengthOf(node, side) ?? [];
    return isKnown(node, side) && value === (unit === PIXEL ? node[side] : 1);
}

/** The nearest box around a node that keeps its size: what changes in it moves nothing outside. */
export function islandOf(node: GuiNode): GuiNode | undefined {
    for (let up = node.parent; up?.parent; up = up.parent) {
        const isAligned = up.parent.last.get('alignItems')?.[0] === BASELINE;
        if (up.settled && !isAligned && isFixed(up, 'width') && isFixed(up, 'height')) return up;
    }
    return undefined;
}
