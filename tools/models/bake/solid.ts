import type { Part } from 'content/models/kit/model';

/** A shape as plain arrays, so that it can travel to a worker and into a file. */
export interface Solid {
    positions: Float32Array;
    normals: Float32Array;
    colours: Float32Array;
    opacities: Float32Array;
    shades: Float32Array;
    lits: Uint8Array;
    parts: Uint8Array;
    indices: Uint32Array;
}

/** Positions are kept to a grid: it packs well, and no eye sees a thousandth of a step. */
export const GRID = 1024;

export function solidOf({ shape }: Part): Solid {
    if (!shape) throw new Error('a part without a shape has nothing to draw');
    return {
        positions: Float32Array.from(shape.positions.flat(), (x) => Math.round(x * GRID) / GRID),
        normals: Float32Array.from(shape.normals.flat()),
        colours: Float32Array.from(shape.colours.flat()),
        opacities: Float32Array.from(shape.opacities),
        shades: Float32Array.from(shape.shades),
        lits: Uint8Array.from(shape.lits),
        parts: Uint8Array.from(shape.parts),
        indices: Uint32Array.from(shape.triangles),
    };
}
