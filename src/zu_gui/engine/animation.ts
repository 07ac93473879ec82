/*
 * Plays keyframe animations by adding the time since the last frame to each of them. loop reads
 * the clock once and walks over the registered elements; for each animation it works out the
 * current run and the progress within it, calls listeners when the run changes, and shows the
 * result. Showing takes three steps: the direction may turn the progress around, the value of each
 * property is computed into stateRuntime, and these values are written to the element. Elements
 * that were destroyed are dropped on the way.
 */
import { now } from 'zu_utils/lang/time';
import { reportFailure } from 'zu_utils/util/failure';
import { type Animatable, AnimeTools, DirectionTypes, FrameClassKeys, type RuntimeAnimation } from './animation_tools';
import type { Element } from './element';
import { MathTools } from './math_tools';
import { type EnumTransformData, StyleMap } from './tools';

/** Advances the animations of all elements whenever a document is rendered. */
export class AnimationControl {
    static animeMap = new Map<Element, Animatable>();
    /**
     * Time of the latest loop, shared by all elements so that they advance together; 0 before the
     * first loop.
     */
    static now = 0;

    static add(animatable: Animatable) {
        // Keeps the time of an element that is already being animated. A new one counts from the
        // latest loop, or from the clock if none has run.
        animatable.lastTime ??= AnimationControl.now || now();
        AnimationControl.animeMap.set(animatable.target, animatable);
    }

    static remove(from: Animatable | Element) {
        // Tells the two types apart by the `target` property, so an Element must not have one.
        AnimationControl.animeMap.delete('target' in from ? from.target : from);
    }

    static loop() {
        AnimationControl.now = now();
        AnimationControl.analy();
    }

    static analy() {
        for (const [element, animatable] of AnimationControl.animeMap) {
            // Deleting the current entry while iterating over a Map is allowed and skips no other
            // element.
            if (element.isDestroy) AnimationControl.animeMap.delete(element);
            else AnimationControl.analyAnimatable(animatable);
        }
    }

    static analyAnimatable(animatable: Animatable) {
        const time = AnimationControl.now;
        // Here delayTime is the time since the last frame, whereas in RuntimeAnimation it is the
        // wait before the start. Without a last time, nothing has passed.
        animatable.delayTime = time - (animatable.lastTime ?? time);
        const passed = animatable.delayTime;
        // Listeners may change this map during the loop. An animation added under a new key is
        // still visited in the same pass.
        for (const animation of animatable.animations.values()) {
            animation.runedTime += passed;
            AnimationControl.analyRuntimeAnime(animation, animatable);
        }
        animatable.lastTime = time;
    }

    static analyRuntimeAnime(animation: RuntimeAnimation, animatable: Animatable) {
        const begin = animation.startTime + animation.delayTime;
        const { target } = animatable;
        // Includes the exact moment of the start, so that the time played is above 0 further down
        // and the run number is at least 1.
        if (animation.runedTime <= begin) {
            if (animation.fillMode === 'backwards' || animation.fillMode === 'both') {
                // Uses run 1, so the delay shows the same end of the keyframes as the first frame
                // after it, also when the direction is reversed.
                AnimationControl.show(animation, target, 0, 1);
            }
            return;
        }
        // The first frame shows the start, however long the previous frame took.
        if (animation.runtimeCount === 0) animation.runedTime = begin + 1;
        // A duration of 0 would lead to a division by zero, so a run takes at least 1 ms.
        const duration = Math.max(1, animation.duration);
        const played = animation.runedTime - begin;
        // The exact end of a run still belongs to it. With a duration of 500, 500 ms is run 1 at
        // progress 1, and 501 ms is run 2 at progress 0.002.
        const run = Math.ceil(played / duration);
        // Compares run numbers, so a long frame that skips several runs causes one call. Loop
        // listeners get the number of finished runs, and are also called after the last run, just
        // before the end listener.
        if (run !== animation.runtimeCount) {
            animation.runtimeCount = run;
            const { name } = animation;
            if (run === 1) AnimationControl.callListener(() => animation.startListener?.(name, target));
            else AnimationControl.callListener(() => animation.iteratListener?.(name, run - 1, target));
            // An iteration of -1 means endless. Otherwise the animation ends in the first run
            // beyond the limit: with 1 iteration, as soon as run 2 begins. The return keeps that
            // extra run from being shown.
            if (animation.iteration !== -1 && animation.iteration < run) {
                AnimationControl.show(animation, target, 1, run);
                AnimationControl.end(animation, animatable);
                return;
            }
        }
        AnimationControl.show(animation, target, (played - (run - 1) * duration) / duration, run);
    }

    /** Removes the animation before calling its listener, which may start another one with the same name. */
    private static end(animation: RuntimeAnimation, { animations, target }: Animatable) {
        const { name } = animation;
        // A loop listener may have put another animation under this name just before, and that one
        // must stay.
        if (animations.get(name) === animation) animations.delete(name);
        AnimationControl.callListener(() => animation.endListener?.(name, target));
    }

    /**
     * Applies the last keyframe of an animation that is stopped early: in the current one, the element may be invisible.
     * Does nothing if the animation hasn't changed the element yet.
     */
    static finish(animation: RuntimeAnimation, element: Element) {
        // Passes the run after the last one, as a normal end does, so that the direction selects
        // the same final keyframe. stateRuntime is empty as long as nothing has been shown.
        if (animation.stateRuntime.size) AnimationControl.show(animation, element, 1, animation.iteration + 1);
    }

    /**
     * An exception from a listener would otherwise break off the loop, and the remaining elements
     * would miss this frame.
     */
    private static callListener(listener: () => void) {
        try {
            listener();
        } catch (error) {
            reportFailure('zu_gui/engine/animation', error);
        }
    }

    private static show(animation: RuntimeAnimation, element: Element, progress: number, run: number) {
        const turned = AnimationControl.computeRenderProgress(animation, progress, run);
        AnimationControl.computeRuntimeFrame(animation, turned);
        AnimationControl.applyKeyFrame(animation, element);
    }

    static computeRenderProgress({ direction }: RuntimeAnimation, progress: number, run: number): number {
        // Runs count from 1, so `alternate` turns the odd runs around and `alternate-reverse` the
        // even ones. At progress 0.002 in run 1, `alternate` gives 0.998.
        const odd = run % 2 === 1;
        const back =
            direction === DirectionTypes.reverse ||
            (direction === DirectionTypes.alternate && odd) ||
            (direction === DirectionTypes.alternate_reverse && !odd);
        return back ? 1 - progress : progress;
    }

    static computeRuntimeFrame(animation: RuntimeAnimation, progress: number) {
        const at = Math.max(0, Math.min(1, progress));
        const { stateRuntime } = animation;
        for (const { key, data } of animation.animaCfg.attrs) {
            // The steps below read the first and the last keyframe, which an empty track doesn't
            // have.
            if (!data.length) continue;
            if (!stateRuntime.has(key)) AnimationControl.analyStartStateRuntime(animation, key);
            // Finds the first keyframe at or after the progress. Index 0 means that the progress
            // hasn't passed the first keyframe, -1 that it is beyond the last; otherwise it lies
            // between this keyframe and the one before.
            const next = data.findIndex((frame) => frame[0] >= at);
            if (at === 0 || next === 0) AnimationControl.analyStartStateRuntime(animation, key);
            else if (next < 0) AnimationControl.analyEndStateRuntime(animation, key);
            else AnimationControl.computeMidFrameData(animation, key, next, at);
        }
    }

    private static framesOf(animation: RuntimeAnimation, key: string) {
        return animation.animaCfg.attrs.find((track) => track.key === key)!.data;
    }

    /**
     * Sets the start value of a property if its first keyframe is at progress 0. Otherwise, the property keeps its
     * value until the first keyframe.
     */
    static analyStartStateRuntime(animation: RuntimeAnimation, key: string) {
        const [progress, value] = AnimationControl.framesOf(animation, key)[0];
        if (progress === 0) animation.stateRuntime.set(key, AnimeTools.cloneAttrFrame(key, value));
    }

    /**
     * Sets the final value if the last keyframe is at progress 1. A track that ends earlier keeps
     * its latest value.
     */
    static analyEndStateRuntime(animation: RuntimeAnimation, key: string) {
        const [progress, value] = AnimationControl.framesOf(animation, key).at(-1)!;
        if (progress === 1) animation.stateRuntime.set(key, AnimeTools.cloneAttrFrame(key, value));
    }

    /**
     * Needs `next` to be at least 1 and the progress to lie after the keyframe before it, so the
     * two differ and the division is defined. Between keyframes at 0.5 and 1, a progress of 0.75
     * gives a share of 0.5. Easing is applied to this share, and so starts anew between each pair
     * of keyframes.
     */
    static computeMidFrameData(animation: RuntimeAnimation, key: string, next: number, progress: number) {
        const frames = AnimationControl.framesOf(animation, key);
        const [from, before] = frames[next - 1];
        const [to, after] = frames[next];
        const share = (progress - from) / (to - from);
        const { timingFunction } = animation;
        const eased =
            typeof timingFunction === 'function' ? timingFunction(share) : MathTools.mathCall(timingFunction, share);
        animation.stateRuntime.set(key, AnimeTools.mixFrameData(key, eased, before, after));
    }

    static applyKeyFrame(animation: RuntimeAnimation, element: Element) {
        for (const [key, value] of animation.stateRuntime) {
            if (key === FrameClassKeys.transform) {
                const { r, t, s } = value as EnumTransformData;
                // Writes the parts in a fixed order of rotation, translation and scale, whatever
                // order the keyframes named them in.
                element.style.transform = [
                    { t: 'r', d: r },
                    { t: 't', d: t },
                    { t: 's', d: s },
                ];
            } else if (key === FrameClassKeys.cellId) {
                element.setAttribute('cellId', value);
            } else {
                // Keys such as 'b3' are looked up in StyleMap; a key without an entry serves as
                // the property name itself.
                (element.style as unknown as Record<string, unknown>)[StyleMap[key] ?? key] = value;
            }
        }
    }
}
