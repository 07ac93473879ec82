/*
 * Fills a ring by animating the first component of its `a_progress` vector from 0 to 1.
 */
import { Animation } from '@babylonjs/core/Animations/animation';
import { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';

const filling = new Animation('progress', 'x', 1, Animation.ANIMATIONTYPE_FLOAT, Animation.ANIMATIONLOOPMODE_CONSTANT);
filling.setKeys([
    { frame: 0, value: 0 },
    { frame: 1, value: 1 },
]);

/** Creates the animation that fills one ring. It takes one second at speed 1. */
export function createRingFilling(ring: AbstractMesh): AnimationGroup {
    const group = new AnimationGroup('progress', ring.getScene());
    // The target is the vector itself, so later code must change its values, as `start` of
    // `RenderEffect` does, and not replace it.
    group.addTargetedAnimation(filling, ring.instancedBuffers.a_progress);
    return group;
}
