import type { VNode } from 'zu_gui/widget/vnode';
import type { Widget } from 'zu_gui/widget/widget';
import { playScaleAnimation } from './utils';

const PRESSED = 0.8;

let playClick = () => {};

/** Sets the function that plays the sound of a pressed button. */
export const setClick = (play: () => void) => {
    playClick = play;
};

/** Lets an element shrink and click under a finger. The compiler of templates adds it to their buttons. */
export function pluginBind(_widget: Widget, node: VNode) {
    const element = node.realNode;
    let isDown = false;
    element?.addEventListener('pointerdown', () => {
        isDown = true;
        playClick();
        playScaleAnimation(element, 1, PRESSED);
    });
    element?.addEventListener('pointerup', () => {
        // the release comes once more when it lies elsewhere
        if (isDown) playScaleAnimation(element, PRESSED, 1);
        isDown = false;
    });
}
