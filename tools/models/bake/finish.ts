import type { Part } from 'content/models/kit/model';
import { bakeShade } from './shade';
import type { Solid } from './solid';
import { dropUnseen } from './unseen';
import { type Packed, weld } from './weld';

export interface Finish extends Pick<Part, 'shading' | 'material'> {
    /** Turns at which the model stands; without them nothing is left out. */
    turns?: number[];
}

/** The slow part of making a model. */
export function finish(solid: Solid, { shading, turns, material = 'BASE' }: Finish): Packed {
    if (turns) dropUnseen(solid, turns);
    if (shading) bakeShade(solid, shading);
    return weld(solid, material);
}
