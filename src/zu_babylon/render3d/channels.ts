/*
 * Turns the keys of a file channel into Babylon animations and adds them to an animation group.
 * The target path selects the value format, the property and the objects to animate; the
 * interpolation index selects how many stored values form a key. `valueOf` and `valuesPerKey`
 * supply the sizes needed to read the buffer, `makeKeys` then builds the keys, and `addChannel`
 * attaches them to their objects. Morph weights and orthographic size are split into several
 * animations. `installActivity` must have run on the node prototype before `zuIsActive` can switch
 * nodes.
 */
import { Animation } from '@babylonjs/core/Animations/animation';
import type { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';
import { AnimationKeyInterpolation, type IAnimationKey } from '@babylonjs/core/Animations/animationKey';
import type { Camera } from '@babylonjs/core/Cameras/camera';
import type { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import { Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Node } from '@babylonjs/core/node';
import { type Interpolation, interpolationType, type KeyData, type TargetPath } from './anim_file';

/**
 * This only informs the type checker; the accessor itself comes from `installActivity`.
 */
declare module '@babylonjs/core/node' {
    interface Node {
        /** Animated property. Values above 0.5 enable the node, others disable it. */
        zuIsActive: number;
    }
}

/** The node that a channel animates, with its meshes and its camera. */
export interface ChannelTarget {
    node?: TransformNode;
    meshes: AbstractMesh[];
    camera?: Camera;
    /**
     * Horizontal size relative to vertical size, used only for the `ort` path.
     */
    aspect: number;
}

interface Value {
    width: number;
    type: number;
    /**
     * `at` is an index into the numbers, not a byte offset.
     */
    read(numbers: Float32Array, at: number): unknown;
}

const number: Value = { width: 1, type: Animation.ANIMATIONTYPE_FLOAT, read: (numbers, at) => numbers[at] };
const vector: Value = {
    width: 3,
    type: Animation.ANIMATIONTYPE_VECTOR3,
    read: (numbers, at) => Vector3.FromArray(numbers, at),
};
const quaternion: Value = {
    width: 4,
    type: Animation.ANIMATIONTYPE_QUATERNION,
    read: (numbers, at) => Quaternion.FromArray(numbers, at),
};
const color: Value = {
    width: 3,
    type: Animation.ANIMATIONTYPE_COLOR3,
    read: (numbers, at) => Color3.FromArray(numbers, at),
};

type Place = (target: ChannelTarget) => unknown[];
const ofNode: Place = ({ node }) => (node ? [node] : []);
/**
 * Meshes can share a material, so the set keeps it from being animated twice. Meshes without a
 * material drop out.
 */
const ofMaterial: Place = ({ meshes }) => [...new Set(meshes.map((mesh) => mesh.material))].filter(Boolean);
const ofTexture: Place = (target) =>
    ofMaterial(target)
        .map((material) => (material as StandardMaterial).diffuseTexture)
        .filter(Boolean);
const ofCamera: Place = ({ camera }) => (camera ? [camera] : []);
/**
 * Only the first direct child of the node is animated, so the light has to come first among the
 * children.
 */
const ofLight: Place = ({ node }) => (node ? node.getChildren().slice(0, 1) : []);

interface Path {
    property: string;
    value: Value;
    targets: Place;
}

/**
 * `weights` and `ort` are excluded because one key of theirs drives several properties or objects,
 * which `addChannel` handles separately. Babylon ignores `rotation` while a node has a
 * `rotationQuaternion`, so `rotation_eular` shows only on nodes without one.
 */
const paths: Record<Exclude<TargetPath, 'weights' | 'ort'>, Path> = {
    translation: { property: 'position', value: vector, targets: ofNode },
    rotation: { property: 'rotationQuaternion', value: quaternion, targets: ofNode },
    rotation_eular: { property: 'rotation', value: vector, targets: ofNode },
    scale: { property: 'scaling', value: vector, targets: ofNode },
    zuIsActive: { property: 'zuIsActive', value: number, targets: ofNode },
    crowdRow: { property: 'crowdRow', value: number, targets: ofNode },
    night: { property: 'night', value: number, targets: ofNode },
    color: { property: 'ambientColor', value: color, targets: ofMaterial },
    alpha: { property: 'alpha', value: number, targets: ofMaterial },
    alphacutoff: { property: 'alphaCutOff', value: number, targets: ofMaterial },
    uOffset: { property: 'uOffset', value: number, targets: ofTexture },
    vOffset: { property: 'vOffset', value: number, targets: ofTexture },
    uScale: { property: 'uScale', value: number, targets: ofTexture },
    vScale: { property: 'vScale', value: number, targets: ofTexture },
    per: { property: 'fov', value: number, targets: ofCamera },
    intensity: { property: 'intensity', value: number, targets: ofLight },
    lightdiffuse: { property: 'diffuse', value: color, targets: ofLight },
};

/** Number of values in a key, and the function that creates the key from them. */
const keyMakers: Record<Interpolation, { values: number; make(frame: number, values: unknown[]): IAnimationKey }> = {
    STEP: {
        values: 1,
        // Without this mark Babylon would blend towards the next key instead of holding the value.
        make: (frame, [value]) => ({ frame, value, interpolation: AnimationKeyInterpolation.STEP }),
    },
    LINEAR: { values: 1, make: (frame, [value]) => ({ frame, value }) },
    CUBICSPLINE: {
        values: 3,
        make: (frame, [inTangent, value, outTangent]) => ({ frame, inTangent, value, outTangent }),
    },
    ZUCUBICSPLINE: {
        values: 2,
        // One stored tangent serves both sides of the key, so the slope is continuous there.
        make: (frame, [tangent, value]) => ({ frame, inTangent: tangent, value, outTangent: tangent }),
    },
};

/**
 * Reads the weights of all morph targets as one array. The type is a single float because
 * `addWeights` later gives each target its own animation.
 */
const weightsOf = (count: number): Value => ({
    width: count,
    type: Animation.ANIMATIONTYPE_FLOAT,
    read: (numbers, at) => Array.from(numbers.subarray(at, at + count)),
});

/**
 * The first mesh decides the count, 0 if it has no morph targets. The other meshes need at least
 * as many, since `addWeights` indexes them all alike.
 */
const morphTargets = ({ meshes }: ChannelTarget) => meshes[0]?.morphTargetManager?.numTargets ?? 0;

/**
 * For `weights` the width depends on the meshes, so their morph targets must exist before the keys
 * are read.
 */
export const valueOf = (path: TargetPath, target: ChannelTarget): Value => {
    if (path === 'weights') return weightsOf(morphTargets(target));
    return path === 'ort' ? number : paths[path].value;
};

/**
 * Rejects an index outside `interpolationType`. `makeKeys` has no such check, so call this first.
 */
export const valuesPerKey = (interpolation: number): number => {
    const maker = keyMakers[interpolationType[interpolation]];
    if (!maker) throw new Error(`Unknown interpolation ${interpolation}`);
    return maker.values;
};

/** Creates one key for each time. The `frame` of a key is its time in seconds. */
export const makeKeys = ({ input, output, interpolation }: KeyData, value: Value): IAnimationKey[] => {
    const { values, make } = keyMakers[interpolationType[interpolation]];
    return Array.from(input, (frame, key) => {
        // Values of a key lie next to each other. For CUBICSPLINE positions, key 2 has its value
        // (i = 1) at (2 * 3 + 1) * 3 = 21, after the in-tangent at 18.
        const read = Array.from({ length: values }, (_, i) => value.read(output, (key * values + i) * value.width));
        return make(frame, read);
    });
};

/**
 * Applies the change to tangents as well, but leaves absent ones out, because Babylon takes
 * defined tangents as a request for a spline.
 */
const eachValue = (keys: IAnimationKey[], change: (value: unknown) => unknown): IAnimationKey[] =>
    keys.map((key) => ({
        ...key,
        value: change(key.value),
        ...(key.inTangent !== undefined && { inTangent: change(key.inTangent) }),
        ...(key.outTangent !== undefined && { outTangent: change(key.outTangent) }),
    }));

const add = (
    group: AnimationGroup,
    name: string,
    property: string,
    type: number,
    keys: IAnimationKey[],
    on: unknown,
) => {
    // At 1 frame per second, the key times in seconds serve directly as frames.
    const animation = new Animation(name, property, 1, type, Animation.ANIMATIONLOOPMODE_CYCLE);
    // `true` stores the array without copying it, so objects animated by the same channel can
    // share one key array. Don't modify it afterwards.
    animation.setKeys(keys, true);
    group.addTargetedAnimation(animation, on);
};

const addWeights = (group: AnimationGroup, name: string, keys: IAnimationKey[], target: ChannelTarget): void => {
    for (let i = 0; i < morphTargets(target); i++) {
        const ofTarget = eachValue(keys, (weights) => (weights as number[])[i]);
        for (const mesh of target.meshes) {
            add(group, name, 'influence', number.type, ofTarget, mesh.morphTargetManager!.getTarget(i));
        }
    }
};

const addSize = (
    group: AnimationGroup,
    name: string,
    keys: IAnimationKey[],
    { camera, aspect }: ChannelTarget,
): void => {
    if (!camera) return;
    // A key holds half the visible height. With value 2 and aspect 1.5, the sides become -3, 3, -2
    // and 2.
    const sides = { orthoLeft: -aspect, orthoRight: aspect, orthoBottom: -1, orthoTop: 1 };
    for (const [side, factor] of Object.entries(sides)) {
        const ofSide = keys.map((key) => ({ ...key, value: key.value * factor }));
        add(group, name, side, number.type, ofSide, camera);
    }
};

/** Adds the animations of a channel to a group, one for each animated object and property. */
export const addChannel = (
    group: AnimationGroup,
    path: TargetPath,
    keys: IAnimationKey[],
    target: ChannelTarget,
): void => {
    // Taken before anything is added, so all animations of a channel share one name.
    const name = `${group.name}_channel${group.targetedAnimations.length}`;
    if (path === 'weights') {
        addWeights(group, name, keys, target);
    } else if (path === 'ort') {
        addSize(group, name, keys, target);
    } else {
        const { property, value, targets } = paths[path];
        for (const on of targets(target)) add(group, name, property, value.type, keys, on);
    }
};

/** Lets animations switch nodes on and off. */
export const installActivity = (prototype: Node): void => {
    // `configurable` lets a repeated call redefine the property instead of throwing.
    Object.defineProperty(prototype, 'zuIsActive', {
        configurable: true,
        get(this: Node) {
            // `false` asks for the node's own state; otherwise a disabled parent would make the
            // node read as off.
            return this.isEnabled(false) ? 1 : 0;
        },
        set(this: Node, share: number) {
            const on = share > 0.5;
            // Animations write on every frame, so `setEnabled` runs only when the state changes,
            // as when the share goes from 0.5 (off) to 0.6 (on).
            if (on !== this.isEnabled(false)) this.setEnabled(on);
        },
    });
};
