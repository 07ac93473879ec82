import type { VNode } from 'zu_gui/widget/vnode';
import type { Widget } from 'zu_gui/widget/widget';
import { playScaleAnimation } from './utils';

const PRESSED = 0.8;

/** Lets an element give way under a finger. Templates name it for all their buttons. */
export function pluginBind(_widget: Widget, node: VNode) {
    const element = node.realNode;
    let isDown = false;
    element?.addEventListener('pointerdown', () => {
        isDown = true;
        playScaleAnimation(element, 1, PRESSED);
    });
    element?.addEventListener('pointerup', () => {
        // the release comes once more when it lies elsewhere
        if (isDown) playScaleAnimation(element, PRESSED, 1);
        isDown = false;
    });
}
