import { Animation, AnimeTools } from 'zu_gui/engine/animation_tools';
import type { Element } from 'zu_gui/engine/element';
import { AnimationCmd } from 'zu_gui/engine/tools';

/** A property's texts by progress: [0, 'scale(0)', 1, 'scale(1)']. */
export type Steps = (number | string)[];

export interface Motion {
    name: string;
    duration: number;
    fill?: 'both' | 'none';
    steps: Partial<Record<'transform' | 'opacity' | 'height', Steps>>;
}

/** Plays a motion once. One of the same name ends without being heard. */
export function play(element: Element, { name, duration, fill = 'both', steps }: Motion, done?: () => void) {
    const frames = new Animation(name);
    for (const [property, list] of Object.entries(steps)) {
        for (let i = 0; i < list.length; i += 2) frames.add(list[i] as number, property, list[i + 1] as string);
    }
    const command = Object.assign(new AnimationCmd(name), { duration, fillMode: fill });
    const animation = AnimeTools.initRuntimeAnimation(command, frames);
    element.style.addAnimListener(name, 'end', () => done?.());
    element.style.addAnimation(animation);
}
