import type { Part } from 'content/models/kit/model';
import { bakeShade } from './shade';
import type { Solid } from './solid';
import { dropUnseen } from './unseen';
import { type Packed, weld } from './weld';

export type Finish = Pick<Part, 'shading' | 'seen' | 'material'>;

/** The slow part of making a model. */
export function finish(solid: Solid, { shading, seen, material = 'BASE' }: Finish): Packed {
    if (seen) dropUnseen(solid, seen);
    if (shading) bakeShade(solid, shading);
    return weld(solid, material !== 'BASE');
}
