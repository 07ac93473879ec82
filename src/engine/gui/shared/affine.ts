/** x' = a·x + c·y + e, y' = b·x + d·y + f */
export type Affine = { a: number; b: number; c: number; d: number; e: number; f: number };

export const identity = (): Affine => ({ a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 });

const NEAR = 1e-6;

/** Sides stay level and upright: at rest, or turned by quarter turns. */
export const isSquare = (m: Affine) =>
    (Math.abs(m.b) < NEAR && Math.abs(m.c) < NEAR) || (Math.abs(m.a) < NEAR && Math.abs(m.d) < NEAR);

/** How much larger things get, taken over both directions. */
export const scaleOf = (m: Affine) => Math.sqrt(Math.abs(m.a * m.d - m.b * m.c));

/** The point that `m` takes to (x, y); nothing when `m` squeezes the plane flat. */
export function unapply(m: Affine, x: number, y: number): [number, number] | undefined {
    const size = m.a * m.d - m.b * m.c;
    if (Math.abs(size) < 1e-12) return undefined;
    const dx = x - m.e;
    const dy = y - m.f;
    return [(m.d * dx - m.c * dy) / size, (m.a * dy - m.b * dx) / size];
}

export type Box = [left: number, top: number, right: number, bottom: number];

/** The upright box around a box that `m` has moved. */
export function boundsOf(m: Affine, [l, t, r, b]: Box): Box {
    const x0 = m.a * l + m.e;
    const x1 = m.a * r + m.e;
    const x2 = m.c * t;
    const x3 = m.c * b;
    const y0 = m.b * l + m.f;
    const y1 = m.b * r + m.f;
    const y2 = m.d * t;
    const y3 = m.d * b;
    return [
        Math.min(x0, x1) + Math.min(x2, x3),
        Math.min(y0, y1) + Math.min(y2, y3),
        Math.max(x0, x1) + Math.max(x2, x3),
        Math.max(y0, y1) + Math.max(y2, y3),
    ];
}
