import type { Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';
import { bonesOf } from 'engine/crowd/bake';
import { BONE_LIMIT } from 'engine/crowd/body';
import { skeleton } from './skeleton';

const bones = new Map(bonesOf(skeleton).map((bone, i) => [bone, i]));

/** Binds a shape to a bone, or each vertex to the bone that the function names for its position. */
export function bind(bone: string | ((place: Vec) => string), shape: Shape): Shape {
    shape.parts = shape.parts.map((part, i) => {
        const name = typeof bone === 'string' ? bone : bone(shape.positions[i]);
        const index = bones.get(name);
        if (index === undefined) throw new Error(`The skeleton has no bone "${name}"`);
        return part - (part % BONE_LIMIT) + index;
    });
    return shape;
}

/** Makes a shape visible only in poses that show this variant (see `showOf`). */
export function shown(show: number, shape: Shape): Shape {
    shape.parts = shape.parts.map((part) => (part % BONE_LIMIT) + show * BONE_LIMIT);
    return shape;
}
