import type { Part } from 'content/models/kit/model';
import type { Vec } from 'content/models/kit/vector';

/** A shape as typed arrays, which are quick to send to a worker. */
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

/** Positions are rounded to 1/1024 unit. They compress better, and the difference is invisible. */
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
