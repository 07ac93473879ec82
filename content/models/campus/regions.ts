import type { Copy, Part } from 'content/models/kit/model';

const WIDTH = 24;
const DEPTH = 30;

/**
 * Groups things by region. The shadow map leaves out meshes without a corner in the area that it covers, so regions are
 * smaller than this area: at the closest zoom, at least 27 by 33 units.
 */
export function byRegion<T>(things: T[], placeOf: (thing: T) => [x: number, z: number]): T[][] {
    const regions = new Map<string, T[]>();
    for (const thing of things) {
        const [x, z] = placeOf(thing);
        const key = `${Math.floor((x + 30) / WIDTH)},${Math.floor((z + 33) / DEPTH)}`;
        regions.set(key, [...(regions.get(key) ?? []), thing]);
    }
    return [...regions.values()];
}

/** Splits the copies of a part into one part per region. */
export const copiesByRegion = (part: Omit<Part, 'copies'>, copies: Copy[]): Part[] =>
    byRegion(copies, ({ at }) => [at[0], at[2]]).map((group) => ({ ...part, copies: group }));
