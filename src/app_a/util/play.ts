import { Animation, AnimeTools } from 'zu_gui/engine/animation_tools';
import type { Element } from 'zu_gui/engine/element';
import { AnimationCmd } from 'zu_gui/engine/tools';
import { getRealNode } from 'zu_gui/widget/painter';
import { findNodeByAttr } from 'zu_gui/widget/vnode';
import type { Widget } from 'zu_gui/widget/widget';

/** Values of a style property by progress, such as [0, 'scale(0)', 1, 'scale(1)']. */
export type Steps = (number | string)[];

export interface Motion {
    name: string;
    duration: number;
    fill?: 'both' | 'none';
    steps: Partial<Record<'transform' | 'opacity' | 'width' | 'height', Steps>>;
}

/**
 * Plays a motion once. A running one with the same name ends without its `done`. Without `done`, the end event goes to
 * the parent elements.
 */
export function play(element: Element, { name, duration, fill = 'both', steps }: Motion, done?: () => void) {
    const frames = new Animation(name);
    for (const [property, list] of Object.entries(steps)) {
        for (let i = 0; i < list.length; i += 2) frames.add(list[i] as number, property, list[i + 1] as string);
    }
    const command = Object.assign(new AnimationCmd(name), { duration, fillMode: fill });
    const animation = AnimeTools.initRuntimeAnimation(command, frames);
    if (done) element.style.addAnimListener(name, 'end', done);
    else element.style.delAnimListener(name);
    element.style.addAnimation(animation);
}

/** Plays a motion on the element with this id, or on the widget's root. Does nothing before the first paint. */
export function playOn(widget: Widget | null | undefined, id: string | undefined, motion: Motion, done?: () => void) {
    const tree = widget?.tree;
    if (!tree) return;
    const element = getRealNode(id === undefined ? tree : findNodeByAttr(tree, 'id', id));
    if (element) play(element, motion, done);
}
