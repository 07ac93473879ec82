/*
 * Starts the animation of an opening or closing screen, and takes the running animations of a
 * hidden screen out of `AnimationControl.animeMap` until it is shown again. `PausedAnims` keeps
 * them by the root element of the screen. After `pause`, either `resume` puts them back or
 * `forget` drops them when the screen is removed.
 */
import { AnimationControl } from 'zu_gui/engine/animation';
import { type Animatable, AnimeTools, type KeyFrames } from 'zu_gui/engine/animation_tools';
import type { Element } from 'zu_gui/engine/element';
import type { AnimationCmd } from 'zu_gui/engine/tools';

/** The opening or closing animation of a screen. */
export interface ScreenAnim {
    cmd: AnimationCmd;
    frames: KeyFrames;
    startCall?: () => void;
    iterCall?: () => void;
    endCall?: () => void;
}

/**
 * A duration of 100 and a delay of 50 give 150, the time for which callers block input.
 */
export const totalTime = ({ cmd }: ScreenAnim) => cmd.duration + cmd.delayTime;

/** `done` is called at the end, in addition to the screen's own listeners. */
export function playScreenAnim(element: Element, anim: ScreenAnim, done: () => void) {
    const { cmd, frames, startCall, iterCall, endCall } = anim;
    const { style } = element;
    if (startCall) style.addAnimListener(cmd.name, 'start', startCall);
    if (iterCall) style.addAnimListener(cmd.name, 'loop', iterCall);
    if (endCall) style.addAnimListener(cmd.name, 'end', endCall);
    style.addAnimListenerHook(cmd.name, 'end', done);
    style.addAnimation(AnimeTools.initRuntimeAnimation(cmd, frames));
}

function isInside(element: Element, root: Element): boolean {
    for (let at: Element | undefined = element; at; at = at.parentNode) if (at === root) return true;
    return false;
}

/** The paused animations of hidden screens. */
export class PausedAnims {
    map = new Map<Element, Map<Element, Animatable>>();

    pause(root: Element) {
        const { animeMap } = AnimationControl;
        // A second pause of the same screen adds to the first one, so animations already paused
        // aren't lost.
        const paused = this.map.get(root) ?? new Map<Element, Animatable>();
        for (const [element, animatable] of animeMap) {
            if (!isInside(element, root)) continue;
            paused.set(element, animatable);
            // Deleting the current entry while iterating over a `Map` skips no other entry.
            animeMap.delete(element);
        }
        if (paused.size) this.map.set(root, paused);
    }

    resume(root: Element) {
        const { animeMap } = AnimationControl;
        for (const [element, animatable] of this.map.get(root) ?? []) {
            // An animation that has started on the element in the meantime takes precedence.
            // Entries of destroyed elements or without animations are dropped with the map below.
            if (animeMap.has(element) || element.isDestroy || !animatable.animations.size) continue;
            // The pause doesn't count as running time of the animation.
            animatable.lastTime = AnimationControl.now;
            animeMap.set(element, animatable);
        }
        this.map.delete(root);
    }

    forget(root: Element) {
        this.map.delete(root);
    }
}
