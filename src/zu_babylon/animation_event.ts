/*
 * Adds named moments to Babylon animations. A moment is an animation event whose action calls the
 * listeners stored on that same event, so code that finds it, for instance among the running
 * animations of some groups, can subscribe to it directly.
 */
import { AnimationEvent } from '@babylonjs/core/Animations/animationEvent';
import type { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';

type Listener = () => void;

/** A named event in an animation. */
export class Moment extends AnimationEvent {
    readonly _zu_listenList: Listener[] = [];

    constructor(
        seconds: number,
        readonly _zu_eventKey: string,
    ) {
        super(seconds, () => {
            for (const listener of this._zu_listenList) listener();
        });
    }

    _zu_addListen(listener: Listener): void {
        this._zu_listenList.push(listener);
    }
}

export const addMoments = (group: AnimationGroup, moments: Record<string, number> = {}): void => {
    for (const [name, seconds] of Object.entries(moments)) {
        // The moments go on the group's first animation; a group without targeted animations
        // silently gets none.
        group.targetedAnimations[0]?.animation.addEvent(new Moment(seconds, name));
    }
};

/**
 * Clones the animations that have named moments. Copies of a model share animations, but must not receive each other's
 * events.
 */
export const ownMoments = (group: AnimationGroup): AnimationGroup => {
    for (const targeted of group.targetedAnimations) {
        const moments = targeted.animation.getEvents().filter((event) => event instanceof Moment);
        if (!moments.length) continue;
        // The replacement gets new moments with the same frame and key but an empty listener list,
        // so earlier listeners stay with the old animation.
        targeted.animation = targeted.animation.clone();
        for (const { frame, _zu_eventKey } of moments) targeted.animation.addEvent(new Moment(frame, _zu_eventKey));
    }
    return group;
};

export function* runningMoments(groups: Iterable<AnimationGroup>): Iterable<Moment> {
    for (const group of groups) {
        for (const animatable of group.animatables) {
            for (const { animation } of animatable.getAnimations()) {
                for (const event of animation.getEvents()) if (event instanceof Moment) yield event;
            }
        }
    }
}
