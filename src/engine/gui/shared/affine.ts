/** x' = a·x + c·y + e, y' = b·x + d·y + f */
export type Affine = { a: number; b: number; c: number; d: number; e: number; f: number };

export const identity = (): Affine => ({ a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 });

export function copy(m: Affine, to: Affine) {
    to.a = m.a;
    to.b = m.b;
    to.c = m.c;
    to.d = m.d;
    to.e = m.e;
    to.f = m.f;
}

const EPSILON = 1e-6;

/** Whether sides stay horizontal and vertical: not rotated, or by a multiple of 90 degrees. */
export const isAxisAligned = (m: Affine) =>
    (Math.abs(m.b) < EPSILON && Math.abs(m.c) < EPSILON) || (Math.abs(m.a) < EPSILON && Math.abs(m.d) < EPSILON);

/** Geometric mean of the scale factors in both directions. */
export const scaleOf = (m: Affine) => Math.sqrt(Math.abs(m.a * m.d - m.b * m.c));

/** Returns the point that `m` maps to (x, y), or undefined if `m` can't be inverted. */
export function applyInverse(m: Affine, x: number, y: number): [number, number] | undefined {
    const size = m.a * m.d - m.b * m.c;
    if (Math.abs(size) < 1e-12) return undefined;
    const dx = x - m.e;
    const dy = y - m.f;
    return [(m.d * dx - m.c * dy) / size, (m.a * dy - m.b * dx) / size];
}

export type Box = [left: number, top: number, right: number, bottom: number];

/** Axis-aligned bounding box of `box` after `m`. Hot path (every mesh): reads by index, as destructuring is slower. */
export function boundsOf(m: Affine, box: Box): Box {
    const { a, b, c, d, e, f } = m;
    const x0 = a * box[0];
    const x1 = a * box[2];
    const y0 = d * box[1];
    const y1 = d * box[3];
    if (b === 0 && c === 0) {
        return [Math.min(x0, x1) + e, Math.min(y0, y1) + f, Math.max(x0, x1) + e, Math.max(y0, y1) + f];
    }
    const x2 = c * box[1];
    const x3 = c * box[3];
    const y2 = b * box[0];
    const y3 = b * box[2];
    return [
        Math.min(x0, x1) + Math.min(x2, x3) + e,
        Math.min(y0, y1) + Math.min(y2, y3) + f,
        Math.max(x0, x1) + Math.max(x2, x3) + e,
        Math.max(y0, y1) + Math.max(y2, y3) + f,
    ];
}

export const isEmpty = (box: Box) => box[0] >= box[2] || box[1] >= box[3];

export const intersection = (a: Box, b: Box): Box => [
    Math.max(a[0], b[0]),
    Math.max(a[1], b[1]),
    Math.min(a[2], b[2]),
    Math.min(a[3], b[3]),
];

export function union(a: Box, b: Box): Box {
    if (isEmpty(a)) return b;
    if (isEmpty(b)) return a;
    return [Math.min(a[0], b[0]), Math.min(a[1], b[1]), Math.max(a[2], b[2]), Math.max(a[3], b[3])];
}
