import type { PersonModel } from 'content/people/person';
import { BONE_LIMIT, type Figure } from 'engine/crowd/body';
import { bakeShade } from '../models/bake/shade';
import { type Solid, solidOf } from '../models/bake/solid';
import { type Direction, dropHidden } from '../models/bake/unseen';

const shading = { reach: 0.42, strength: 0.95, tint: [0.62, 0.4, 0.5] as [number, number, number], grounded: false };

/** People turn, bend and look up, so the camera can see them from all sides and many heights. */
const views = [0, 25, 50, 75].flatMap((height) =>
    Array.from({ length: 12 }, (_, i): Direction => {
        const [up, round] = [(height * Math.PI) / 180, ((i + height / 50) / 6) * Math.PI];
        return [Math.cos(round) * Math.cos(up), Math.sin(up), Math.sin(round) * Math.cos(up)];
    }),
);

const isAlways = (part: number) => part < BONE_LIMIT;
/** Whether a part is visible in the default pose: it has no slot, or it is the first variant of its slot. */
const isUsual = (part: number) => Math.floor(part / BONE_LIMIT) % 8 === 0;

const byte = (value: number) => Math.round(Math.min(1, Math.max(0, value)) * 255);

/** Merges vertices of the same part that look the same. */
function weld(solid: Solid, parts: number[]) {
    const { positions, normals, colours, indices } = solid;
    const known = new Map<string, number>();
    const kept: number[] = [];
    const corners = Array.from(indices, (i) => {
        const at = i * 3;
        const key = [
            ...positions.subarray(at, at + 3),
            ...normals.subarray(at, at + 3).map((x) => Math.round(x * 30)),
            ...colours.subarray(at, at + 3).map((x) => Math.round(x * 127)),
            parts[i],
        ].join();
        const vertex = known.get(key) ?? kept.push(i) - 1;
        known.set(key, vertex);
        return vertex;
    });
    const triangles: number[] = [];
    for (let i = 0; i < corners.length; i += 3) {
        const [a, b, c] = corners.slice(i, i + 3);
        if (a !== b && b !== c && a !== c) triangles.push(a, b, c);
    }
    return pack(solid, parts, kept, triangles);
}

/** Packs the given vertices of a solid, by default all of them. */
function pack(solid: Solid, parts: number[], kept = [...parts.keys()], triangles: ArrayLike<number> = solid.indices) {
    const take = (from: Float32Array) => {
        const values = new Float32Array(kept.length * 3);
        return values.map((_value, i) => from[kept[(i / 3) | 0] * 3 + (i % 3)]);
    };
    return {
        positions: take(solid.positions),
        normals: take(solid.normals),
        colours: Uint8Array.from(take(solid.colours), byte),
        parts: Uint8Array.from(kept.flatMap((i) => [parts[i] % BONE_LIMIT, Math.floor(parts[i] / BONE_LIMIT)])),
        indices: Uint16Array.from(triangles),
    };
}

/** Returns a person without baked shading. This takes hardly any time. */
export function sketchOf(id: string, { build, moves, shape }: PersonModel): Figure {
    return { id, build, moves, ...pack(solidOf({ name: id, shape }), shape.parts) };
}

/** Returns a person with baked shading and merged vertices. For the game, hidden triangles are removed too. */
export function figureOf(id: string, { build, moves, shape }: PersonModel, isForGame = true): Figure {
    const solid = solidOf({ name: id, shape });
    const groups = [...new Set(shape.parts)];
    solid.parts = Uint8Array.from(shape.parts, (part) => groups.indexOf(part));
    const all = solid.indices;
    const only = (wanted: (part: number) => boolean) => all.filter((_, i) => wanted(shape.parts[all[i - (i % 3)]]));

    // A bag can be taken off, so it doesn't darken the back. The back does darken the bag.
    solid.indices = only(isAlways);
    bakeShade(solid, shading);
    solid.shades = solid.shades.map((shade, i) => (isAlways(shape.parts[i]) ? 0 : shade));
    solid.indices = only(isUsual);
    bakeShade(solid, shading);

    solid.indices = all;
    if (isForGame) dropHidden(solid, views);
    return { id, build, moves, ...weld(solid, shape.parts) };
}
