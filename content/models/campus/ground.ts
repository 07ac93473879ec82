/*
 * Builds the outdoor ground as one model. Positions come from the tables in `content/campus/land`:
 * small things and boxed things become shapes that already stand in world coordinates and are then
 * merged by region, while the lamps stay copies of a single shape. The flat layers are joined
 * apart from the objects, because the two are shaded differently.
 */
import { lamps, smalls, things } from 'content/campus/land';
import type { Models } from 'content/models/kit/furniture';
import { furnitureShade, type Model } from 'content/models/kit/model';
import { P } from 'content/models/kit/palette';
import { join, Shape } from 'content/models/kit/shape';
import { fences, streetLamp } from './fence';
import { flag } from './flag';
import { bench, flowerBed, LAWN } from './gardens';
import { lawn } from './lawn';
import { meadow } from './meadow';
import { bush } from './plants';
import { pond } from './pond';
import { byRegion, copiesByRegion } from './regions';
import { bus, kiosk, shelter } from './roadside';
import { bicycle, cat, football, hopscotch } from './things';
import { paths, street } from './ways';
import { woods } from './woods';

const smallThings: Record<string, () => Shape> = {
    bench,
    cat,
    bike: () => bicycle(P.coral),
    bike2: () => bicycle('#5FA9F2'),
    bike3: () => bicycle(P.sun),
    hop: hopscotch,
    bush,
    football,
    bed: () => flowerBed(3),
};

/**
 * `x` and `z` repeat a position that `shape` already contains. They only serve to choose the
 * region.
 */
interface Placed {
    x: number;
    z: number;
    shape: Shape;
}

const scattered = (): Placed[] => [
    ...smalls.map(([kind, x, z, turn = 0, scale = 1, y = LAWN]) => ({
        x,
        z,
        shape: smallThings[kind]().scale(scale).turn(0, turn).move(x, y, z),
    })),
    ...things.flatMap(({ kind, box: place, disc, height }) => {
        if (disc) return [{ x: disc[0], z: disc[1], shape: flag(...disc) }];
        if (!place) return [];
        // The makers build around the origin, so a box [10, 4, 16, 7] becomes a shape 6 wide and 3
        // deep, moved to (13, 5.5).
        const [west, north, east, south] = place;
        const [x, z, width, depth] = [(west + east) / 2, (north + south) / 2, east - west, south - north];
        const make = { 'school bus': bus, 'bus shelter': shelter, kiosk }[kind];
        // Kinds without a maker, such as the duck pond, add nothing here. `schoolGround` draws the
        // pond with the flat layers.
        return make ? [{ x, z, shape: make(width, depth, height).move(x, 0, z) }] : [];
    }),
];

function schoolGround(): Model {
    const water = things.find(({ kind }) => kind === 'duck pond')?.box;
    // If the table has no duck pond, an empty shape takes its place in the join.
    const flat = join(lawn(), paths(), street(), water ? pond(water) : new Shape()).shade(0);
    return {
        parts: [
            { name: 'lawn', shape: flat },
            // One mesh for all things in a region, since they never move.
            ...byRegion(scattered(), ({ x, z }) => [x, z]).map((group) => ({
                name: 'things',
                shape: join(...group.map(({ shape }) => shape)),
                shading: furnitureShade,
                still: true,
            })),
            ...copiesByRegion(
                { name: 'lamp', shape: streetLamp(), shading: furnitureShade, still: true },
                lamps.map(([x, z]) => ({ at: [x, LAWN, z] })),
            ),
            ...woods(),
            ...fences(),
            ...meadow(),
        ],
    };
}

export const ground: Models = { schoolbg01: schoolGround };
