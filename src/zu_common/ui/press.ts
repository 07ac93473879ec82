import type { VNode } from 'zu_gui/widget/vnode';
import type { Widget } from 'zu_gui/widget/widget';
import { playScaleAnimation } from './utils';

const PRESSED = 0.8;

let playClick = () => {};

/** Sets the function that plays the sound of a pressed button. */
export const setClick = (play: () => void) => {
    playClick = play;
};

/**
 * Makes an element shrink and play a sound when it is pressed. For buttons, the template compiler adds the `w-plugin`
 * attribute that calls this function.
 */
export function pluginBind(_widget: Widget, node: VNode) {
    const element = node.realNode;
    let isDown = false;
    element?.addEventListener('pointerdown', () => {
        isDown = true;
        playClick();
        playScaleAnimation(element, 1, PRESSED);
    });
    element?.addEventListener('pointerup', () => {
        // The press may have begun on another element.
        if (isDown) playScaleAnimation(element, PRESSED, 1);
        isDown = false;
    });
}
