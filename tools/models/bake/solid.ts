import type { Part } from 'content/models/kit/model';
import type { Vec } from 'content/models/kit/vector';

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

function flatten(vectors: Vec[]): Float32Array {
    const numbers = new Float32Array(vectors.length * 3);
    for (let i = 0; i < numbers.length; i++) numbers[i] = vectors[(i / 3) | 0][i % 3];
    return numbers;
}

const snap = (x: number) => Math.round(x * GRID) / GRID;

export function solidOf({ shape }: Part): Solid {
    if (!shape) throw new Error('a part without a shape has nothing to draw');
    return {
        positions: flatten(shape.positions.map(([x, y, z]) => [snap(x), snap(y), snap(z)])),
        normals: flatten(shape.normals),
        colours: flatten(shape.colours),
        opacities: Float32Array.from(shape.opacities),
        shades: Float32Array.from(shape.shades),
        lits: Uint8Array.from(shape.lits),
        parts: Uint8Array.from(shape.parts),
        indices: Uint32Array.from(shape.triangles),
    };
}
