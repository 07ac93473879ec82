import { between, type Vec } from './vector';

/** A colour as "#RRGGBB" or as parts from 0 to 1. */
export type Colour = string | Vec;
/** One colour for the whole shape, or one for each vertex. */
export type Paint = Colour | ((position: Vec, normal: Vec) => Colour);

const known = new Map<string, Vec>();

export function rgb(colour: Colour): Vec {
    if (typeof colour !== 'string') return colour;
    let parts = known.get(colour);
    if (!parts) {
        const n = Number.parseInt(colour.slice(1), 16);
        parts = [(n >> 16) / 255, ((n >> 8) & 255) / 255, (n & 255) / 255];
        known.set(colour, parts);
    }
    return parts;
}

export const blend = (a: Colour, b: Colour, t: number): Vec => between(rgb(a), rgb(b), t);

/** Darkens a colour if `k` is below 1, and blends it towards white above 1. */
export function tone(colour: Colour, k: number): Vec {
    const [r, g, b] = rgb(colour);
    return k <= 1 ? [r * k, g * k, b * k] : blend(colour, [1, 1, 1], k - 1);
}
