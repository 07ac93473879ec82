import type { Part } from 'content/models/kit/model';
import { bakeShade } from './shade';
import type { Solid } from './solid';
import { dropUnseen } from './unseen';
import { type Packed, weld } from './weld';

export interface Finish extends Pick<Part, 'shading' | 'material'> {
    /** Rotations about y, in degrees, at which the model stands. Without them no hidden triangles are removed. */
    turns?: number[];
}

/** Removes hidden triangles, bakes the shading and merges equal vertices: the slow part of making a model. */
export function finish(solid: Solid, { shading, turns, material = 'BASE' }: Finish): Packed {
    if (turns) dropUnseen(solid, turns);
    if (shading) bakeShade(solid, shading);
    return weld(solid, material);
}
