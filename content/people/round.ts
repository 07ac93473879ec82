import type { Paint } from 'content/models/kit/colour';
import type { Outline } from 'content/models/kit/flat';
import * as kit from 'content/models/kit/round';
import type { Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';

let fineness = 1;

/** Runs `draw` with more sides and rings per shape, for portraits. */
export function drawFinely<T>(draw: () => T): T {
    fineness = 2.6;
    try {
        return draw();
    } finally {
        fineness = 1;
    }
}

/** Returns the number of sides or rings for a shape that has `count` of them in the game. */
export const sides = (count: number): number => Math.round(count * fineness);

export const ball = (x: number, y: number, z: number, round: number, rings: number, paint: Paint): Shape =>
    kit.ball(x, y, z, sides(round), sides(rings), paint);

export const turned = (drawing: Outline, round: number, paint: Paint, crease?: number): Shape =>
    kit.lathe(drawing, sides(round), paint, crease);

export const tube = (path: Vec[] | number[], radius: number | number[], round: number, paint: Paint, cap = 0): Shape =>
    kit.tube(path, radius, sides(round), paint, cap && sides(cap));

/** In `drawFinely`, inserts points of a spline between the values; otherwise returns them unchanged. */
const between = (values: number[]): number[] => {
    const steps = sides(1);
    const at = (i: number) => values[Math.min(values.length - 1, Math.max(0, i))];
    return values.flatMap((value, i) => {
        if (i === values.length - 1) return value;
        const [a, b, c, d] = [at(i - 1), value, at(i + 1), at(i + 2)];
        return Array.from({ length: steps }, (_, k) => {
            const t = k / steps;
            const [p, q, r] = [c - a, 2 * a - 5 * b + 4 * c - d, 3 * b - a - 3 * c + d];
            return b + 0.5 * t * (p + t * (q + t * r));
        });
    });
};

/** Returns a tube through the points of `path`. In `drawFinely`, its bends are rounded. */
export function curved(path: number[], radii: number[], round: number, paint: Paint, cap = 0): Shape {
    const [x, y, z] = [0, 1, 2].map((axis) => between(path.filter((_, i) => i % 3 === axis)));
    const thick = between(radii).map((radius) => Math.max(0.003, radius));
    return tube(
        x.map((value, i): Vec => [value, y[i], z[i]]),
        thick,
        round,
        paint,
        cap,
    );
}
