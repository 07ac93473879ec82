/*
 * Plays the opening and closing motions of panels and holds the colours by quality. Each exported
 * motion function builds a `Motion` and hands it to `run`, which looks up the painted element of
 * the node and passes both to `play`. The variants ending in `Off` slide the panel along one axis,
 * with start and end taken from `slide`; the others scale and fade it.
 */
import { getRealNode } from 'zu_gui/widget/painter';
import type { VNode } from 'zu_gui/widget/vnode';
import { type Motion, play } from './play';

// ---- colours by quality, from the lowest to the highest

export const quality1 = '#f2e9db';
export const quality2 = '#92e12b';
export const quality3 = '#1cacf6';
export const quality4 = '#d272ff';
export const quality5 = '#ff6920';
export const quality6 = '#ff2b2b';

export const quality_1 = { color: quality1 };
export const quality_2 = { color: quality2 };
export const quality_3 = { color: quality3 };
export const quality_4 = { color: quality4 };
export const quality_5 = { color: quality5 };
export const quality_6 = { color: quality6 };

/** Direction in which a panel moves when it opens. It closes in the opposite direction. */
export enum DIRECTION {
    negativeX = 0,
    isX = 1,
    negativeY = 2,
    isY = 3,
}

type Node = VNode | null | undefined;

/**
 * A node without an element ends at once: `done` is called synchronously, so a caller that goes on
 * in `done` isn't left waiting.
 */
function run(node: Node, motion: Motion, done?: () => void) {
    const element = getRealNode(node);
    if (element) play(element, motion, done);
    else done?.();
}

const opening: Motion = {
    name: 'openAnim',
    duration: 175,
    steps: { opacity: [0, '0.3', 1, '1'], transform: [0, 'scale(0.6)', 0.75, 'scale(1.05)', 1, 'scale(1)'] },
};

export const openWidgetAnim = (node: Node, done?: () => void) => run(node, opening, done);

export function closeWidgetAnim(node: Node, done?: () => void, withScale = true) {
    const transform = withScale ? [0, 'scale(1)', 0.2, 'scale(1.2)', 1, 'scale(0)'] : undefined;
    // Without scaling, the `transform` key is left out entirely, since `play` reads the length of
    // each list it finds in `steps`.
    const steps = { opacity: [0, '1', 1, '0'], ...(transform && { transform }) };
    run(node, { name: 'closeAnim', duration: 250, fill: 'none', steps }, done);
}

const isAlongX = (direction: DIRECTION) => direction === DIRECTION.negativeX || direction === DIRECTION.isX;
const isPositive = (direction: DIRECTION) => direction === DIRECTION.negativeX || direction === DIRECTION.negativeY;

/**
 * Returns the position away from home, then home itself. For `negativeY` and 200 these are
 * `translateY(200px)` and `translateY(0px)`, so an opening panel moves up.
 */
function slide(direction: DIRECTION, distance: number) {
    const translate = isAlongX(direction) ? 'translateX' : 'translateY';
    return [`${translate}(${isPositive(direction) ? distance : -distance}px)`, `${translate}(0px)`];
}

export function openWidgetAnimOff(
    node: Node,
    duration: number,
    done?: () => void,
    direction = DIRECTION.negativeY,
    distance = 200,
) {
    const [away, home] = slide(direction, distance);
    run(node, { name: 'openAnim', duration, steps: { transform: [0, away, 1, home] } }, done);
}

export function closeWidgetAnimOff(
    node: Node,
    duration: number,
    done?: () => void,
    direction = DIRECTION.negativeY,
    distance = 200,
) {
    const [away, home] = slide(direction, distance);
    run(node, { name: 'openAnim', duration, steps: { transform: [0, home, 1, away] } }, done);
}
