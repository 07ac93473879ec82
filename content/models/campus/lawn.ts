/*
 * Makes the lawn as a single grid sheet, coloured at each vertex from noise and mown stripes. The
 * grid is finer inside `yard`, and its spacing also decides where stripes can show.
 */
import { land } from 'content/campus/land';
import { blend, type Colour } from 'content/models/kit/colour';
import { P } from 'content/models/kit/palette';
import { Shape } from 'content/models/kit/shape';
import { smooth, type Vec } from 'content/models/kit/vector';
import { LAWN } from './gardens';
import { yard } from './places';

/** Value noise: a random value at each point with integer coordinates, interpolated in between. */
export function patches(x: number, z: number): number {
    // The fraction of a large sine looks random but depends only on the coordinates, so
    // neighbouring cells agree on their shared corners.
    const chance = (a: number, b: number) => {
        const s = Math.sin(a * 127.1 + b * 311.7) * 43758.5453;
        return s - Math.floor(s);
    };
    const [column, row] = [Math.floor(x), Math.floor(z)];
    const [u, v] = [smooth(0, 1, x - column), smooth(0, 1, z - row)];
    const [near, far] = [row, row + 1].map((r) => chance(column, r) * (1 - u) + chance(column + 1, r) * u);
    return near * (1 - v) + far * v;
}

function lawnColour([x, , z]: Vec): Colour {
    // Stripes are 2 units wide: x = -30 gives 35, which is odd, and x = -28 gives 36. Columns 4
    // apart get equal values, so only the finer columns alternate.
    const mown = Math.floor((x + 100) / 2 + 0.01) % 2 ? 0.28 : 0.02;
    const k = patches(x * 0.3, z * 0.3) * 0.55 + patches(x * 0.9 + 7, z * 0.9) * 0.2 + mown;
    return k < 0.5 ? blend(P.lawnDark, P.lawn, smooth(0.1, 0.5, k)) : blend(P.lawn, P.lawnLight, smooth(0.5, 0.95, k));
}

/** Returns the coordinates of the lawn's grid lines, which are closer together between `fineFrom` and `fineTo`. */
const steps = (from: number, to: number, fineFrom: number, fineTo: number, fine: number) => {
    const line: number[] = [];
    // The loop stops before `to`, which is then added exactly once: steps(0, 12, 4, 8, 2) gives 0,
    // 4, 6, 8, 12.
    for (let x = from; x < to; x += x >= fineFrom && x < fineTo ? fine : 4) line.push(x);
    return [...line, to];
};

export function lawn(): Shape {
    const shape = new Shape();
    const rows = steps(land[0], land[2], yard[0], yard[2], 2).map((x) =>
        steps(land[1], land[3], yard[1], yard[3], 2).map((z) =>
            shape.vertex([x, LAWN - 0.01, z], [0, 1, 0], lawnColour),
        ),
    );
    return shape.sheet(rows);
}
