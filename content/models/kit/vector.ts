export type Vec = [number, number, number];

export const add = (a: Vec, b: Vec): Vec => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
export const sub = (a: Vec, b: Vec): Vec => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const times = (a: Vec, k: number): Vec => [a[0] * k, a[1] * k, a[2] * k];
export const dot = (a: Vec, b: Vec): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
export const cross = (a: Vec, b: Vec): Vec => [
    a[1] * b[2] - a[2] * b[1],
    a[2] * b[0] - a[0] * b[2],
    a[0] * b[1] - a[1] * b[0],
];
export const length = (a: Vec): number => Math.hypot(a[0], a[1], a[2]);
export const between = (a: Vec, b: Vec, t: number): Vec => [
    a[0] + (b[0] - a[0]) * t,
    a[1] + (b[1] - a[1]) * t,
    a[2] + (b[2] - a[2]) * t,
];

export function unit(a: Vec): Vec {
    const l = length(a) || 1;
    return [a[0] / l, a[1] / l, a[2] / l];
}

export const TURN = Math.PI * 2;
export const radians = (degrees: number): number => (degrees * Math.PI) / 180;
export const clamp = (x: number, low = 0, high = 1): number => Math.min(high, Math.max(low, x));

/** Smooth transition from 0 at `a` to 1 at `b`, constant beyond them. `a` may be greater than `b`. */
export function smooth(a: number, b: number, x: number): number {
    const t = clamp((x - a) / (b - a));
    return t * t * (3 - 2 * t);
}

/** Turns about z, then x, then y, in degrees. A turn of 90 about y turns south (+z) to east (+x). */
export function rotate(p: Vec, x: number, y: number, z: number): Vec {
    let [a, b, c] = p;
    if (z) {
        const [cos, sin] = [Math.cos(radians(z)), Math.sin(radians(z))];
        [a, b] = [a * cos - b * sin, a * sin + b * cos];
    }
    if (x) {
        const [cos, sin] = [Math.cos(radians(x)), Math.sin(radians(x))];
        [b, c] = [b * cos - c * sin, b * sin + c * cos];
    }
    if (y) {
        const [cos, sin] = [Math.cos(radians(y)), Math.sin(radians(y))];
        [a, c] = [a * cos + c * sin, c * cos - a * sin];
    }
    return [a, b, c];
}
