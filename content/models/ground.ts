/*
 * Builds the whole outdoor scene as one model made of parts. Flat surfaces go into one unshaded
 * mesh and stack by small differences in height; single objects are merged into a second mesh;
 * trees, fences, lamps and meadow plants are one shape each with a list of copies. The layout
 * comes from the campus data and the room outlines, and scattered things are kept off these.
 * Scattering draws from generators with fixed seeds, so the order and number of draws decide where
 * everything lands.
 */
import { fence, lamps, land, road, smalls, things, type Way, ways } from 'content/campus/land';
import { trees as planted } from 'content/campus/trees';
import { boxInWorld, rooms } from 'content/rooms/all';
import type { Box } from 'content/rooms/form';
import { paving } from './floors';
import { bench, flowerBed, LAWN } from './gardens';
import { box } from './kit/box';
import { blend, type Colour, tone } from './kit/colour';
import { badge, disc, plate, slab } from './kit/flat';
import type { Models } from './kit/furniture';
import { type Copy, furnitureShade, leafShade, type Model, type Part, type Shading } from './kit/model';
import { padBelow } from './kit/pad';
import { P } from './kit/palette';
import { seeded } from './kit/random';
import { ball, tube, turned } from './kit/round';
import { join, Shape } from './kit/shape';
import { smooth, TURN, type Vec } from './kit/vector';
import { bush, type Crown, tree } from './plants';
import { bus, kiosk, shelter } from './street';
import { bicycle, cat, football, hopscotch } from './yard';

/**
 * West, north, east, south, like every `Box` here. Inside it the lawn has fine cells and trees are
 * drawn in full; groves stay outside. `copiesByRegion` repeats its west and north edges as the
 * offsets 30 and 33.
 */
const yard: Box = [-30, -33, 44, 38];
const buildings = rooms.map(({ root, plan }) => boxInWorld(plan.outline, root));

/**
 * A positive margin widens the box on all four sides. Points exactly on the border count as
 * outside.
 */
const within = (x: number, z: number, [west, north, east, south]: Box, margin = 0) =>
    x > west - margin && x < east + margin && z > north - margin && z < south + margin;

// Lawn

/** Soft patches: one random value for each whole step, blended between. */
function patches(x: number, z: number): number {
    // A hash of two whole numbers to a fraction from 0 up to 1. It keeps no state, so neighbouring
    // cells get the same value at the corner they share and the patches join without a seam.
    const chance = (a: number, b: number) => {
        const s = Math.sin(a * 127.1 + b * 311.7) * 43758.5453;
        return s - Math.floor(s);
    };
    const [column, row] = [Math.floor(x), Math.floor(z)];
    const [u, v] = [smooth(0, 1, x - column), smooth(0, 1, z - row)];
    // Blends along x on the cell's two edges first, then along z between the results. At x 2.25
    // the values of columns 2 and 3 are mixed, with the weight taken from the remainder 0.25.
    const [near, far] = [row, row + 1].map((r) => chance(column, r) * (1 - u) + chance(column + 1, r) * u);
    return near * (1 - v) + far * v;
}

function lawnColour([x, , z]: Vec): Colour {
    // Stripes 2 wide: x 0 gives 50 and the low value, x 2 gives 51 and the high one. The extra
    // 0.01 keeps rounding from tipping a vertex that lies right on a stripe's edge. Columns 4
    // apart get the same value, so the stripes show only where the lawn's cells are fine.
    const mown = Math.floor((x + 100) / 2 + 0.01) % 2 ? 0.28 : 0.02;
    const k = patches(x * 0.3, z * 0.3) * 0.55 + patches(x * 0.9 + 7, z * 0.9) * 0.2 + mown;
    // Both branches give the plain lawn colour at k 0.5, so the change from one blend to the other
    // leaves no visible edge.
    return k < 0.5 ? blend(P.lawnDark, P.lawn, smooth(0.1, 0.5, k)) : blend(P.lawn, P.lawnLight, smooth(0.5, 0.95, k));
}

/** Close cells where people play, wide ones beyond. */
const steps = (from: number, to: number, fineFrom: number, fineTo: number, fine: number) => {
    const line: number[] = [];
    // The step depends on where x stands now, so fine cells begin at the first line at or past
    // `fineFrom`. From 0 to 10 with fine cells of 2 between 3 and 7, the lines are 0, 4, 6, 8 and
    // 10. The end is appended separately, so the last cell may be narrower.
    for (let x = from; x < to; x += x >= fineFrom && x < fineTo ? fine : 4) line.push(x);
    return [...line, to];
};

function lawn(): Shape {
    const shape = new Shape();
    // All columns use the same list of z lines, so the rows have equal length and can be joined
    // into one sheet. The surface lies 0.01 under `LAWN`, the height at which things are placed.
    const rows = steps(land[0], land[2], yard[0], yard[2], 2).map((x) =>
        steps(land[1], land[3], yard[1], yard[3], 2).map((z) =>
            shape.vertex([x, LAWN - 0.01, z], [0, 1, 0], lawnColour),
        ),
    );
    return shape.sheet(rows);
}

// Ways

/** What is left of a box when others are cut out of it. */
function without(whole: Box, holes: Box[]): Box[] {
    // Each hole cuts all the pieces that the earlier holes left, so the result never overlaps
    // itself. Without holes the whole box comes back.
    return holes.reduce(
        (pieces, [west, north, east, south]) =>
            pieces.flatMap((piece): Box[] => {
                const [a, b, c, d] = piece;
                // Boxes that merely touch don't overlap, and the piece stays in one.
                if (west >= c || east <= a || north >= d || south <= b) return [piece];
                const [top, bottom] = [Math.max(b, north), Math.min(d, south)];
                // The strips north and south of the hole keep the full width, those west and east
                // only fill the height between, so no area is covered twice. Cutting [4, 4, 6, 12]
                // from [0, 0, 10, 10] leaves [0, 0, 10, 4], [0, 4, 4, 10] and [6, 4, 10, 10].
                const around: Box[] = [
                    [a, b, c, top],
                    [a, bottom, c, d],
                    [a, top, west, bottom],
                    [east, top, c, bottom],
                ];
                // A hole that reaches past the piece yields strips of zero or negative size, which
                // drop out here together with slivers of up to 0.01.
                return around.filter(([w, n, e, s]) => e - w > 0.01 && s - n > 0.01);
            }),
        [whole],
    );
}

/** Rings of stones round the flag. */
function plaza([x, z, radius]: NonNullable<Way['disc']>): Shape {
    // The base in groove colour is moved into place before any stone is added, because the stones
    // below are already given in world coordinates.
    const shape = turned(
        [
            [radius + 0.12, -0.04],
            [radius + 0.12, 0.004],
            [0, 0.004],
        ],
        40,
        P.pavingGroove,
    ).move(x, 0, z);
    for (let ring = 0; ring < 3; ring++) {
        // Rings are 0.64 wide at a pitch of 0.68, so 0.04 of the groove shows between them. With
        // radius 4 the outermost runs from 4 to 3.36 and has 22 stones, the next starts at 3.32.
        // The count follows the radius, which keeps the stones about equally long.
        const [outer, inner] = [radius - ring * 0.68, radius - ring * 0.68 - 0.64];
        const count = Math.round(outer * 5.5);
        for (let i = 0; i < count; i++) {
            const side = (share: number, r: number): Vec => {
                // Half a stone of shift per ring staggers the joints. The shares 0.03 and 0.97
                // used below leave a narrow joint between neighbours.
                const a = ((i + share + ring * 0.5) / count) * TURN;
                return [x + Math.cos(a) * r, 0.012, z + Math.sin(a) * r];
            };
            // Varies the colour by index instead of drawing random numbers. Every third stone
            // leans to the dark tone; the weight runs from 0 to 9/14. Stone 3 of ring 0 is dark
            // with weight 1/14.
            const colour = blend(P.paving, (i * 7 + ring) % 3 ? P.pavingLight : P.pavingDark, ((i * 37) % 10) / 14);
            const corners = [side(0.03, inner), side(0.97, inner), side(0.97, outer), side(0.03, outer)];
            const [a, b, c, d] = corners.map((corner) => shape.vertex(corner, [0, 1, 0], colour));
            shape.quad(a, b, c, d);
        }
    }
    return shape;
}

function paths(): Shape {
    const shape = new Shape();
    // Ways may cross, and their paving lies at one height. Each way is paved only where no earlier
    // one lies, since two surfaces in the same plane would flicker. The order of `ways` therefore
    // decides whose paving runs through a crossing.
    const laid: Box[] = [];
    ways.forEach(({ box: way, disc }, i) => {
        if (disc) shape.add(plaza(disc));
        if (!way) return;
        const [west, north, east, south] = way;
        // The groove reaches 0.1 past the paving on each side and lies below it, so it shows as a
        // border. Where two of these overlap they have the same colour, so it doesn't matter that
        // they aren't cut.
        shape.add(slab(west - 0.1, north - 0.1, east + 0.1, south + 0.1, -0.03, P.pavingGroove));
        for (const piece of without(way, laid)) shape.add(paving(piece, -0.004, i + 4));
        laid.push(way);
    });
    return shape;
}

function street(): Shape {
    const [west, north, east, south] = road;
    const middle = (north + south) / 2;
    // Heights rise from the roadway at -0.038 over the edge strips at -0.034 to the white paint at
    // -0.032. Keep this order, or the markings disappear under the surface.
    const shape = join(
        slab(west, north, east, south, -0.038, '#C9C3D2', 8),
        slab(west, north, east, north + 0.14, -0.034, '#B3ACC0'),
        slab(west, south - 0.14, east, south, -0.034, '#B3ACC0'),
    );
    /** Before the school gate. */
    const crossing = [17.6, 20.4];
    // Dashes are 1.4 long, one every 3, and a dash that comes within 0.3 of the crossing is left
    // out. One starting at 15 ends at 16.4 and is drawn; one starting at 17 would end at 18.4 and
    // is skipped.
    for (let x = west; x < east; x += 3) {
        if (x + 1.4 < crossing[0] - 0.3 || x > crossing[1] + 0.3) {
            shape.add(slab(x, middle - 0.08, x + 1.4, middle + 0.08, -0.032, P.white));
        }
    }
    // Stripes 0.5 wide with gaps of 0.4, laid across the whole width of the street.
    for (let z = north + 0.35; z < south - 0.4; z += 0.9)
        shape.add(slab(crossing[0], z, crossing[1], z + 0.5, -0.032, P.white));
    return shape;
}

function pond([west, north, east, south]: Box): Shape {
    const shape = new Shape();
    const [x, z, a, b] = [(west + east) / 2, (north + south) / 2, (east - west) / 2, (south - north) / 2];
    // The wobble gives the outline three soft bulges and moves it by up to 9 percent. Point 40
    // falls on the same spot as point 0, which closes the ring without a special case.
    const ring = (share: number, height: number, colour: Colour) =>
        Array.from({ length: 41 }, (_, i) => {
            const t = (i / 40) * TURN;
            const r = share * (1 + 0.09 * Math.sin(t * 3 + 1));
            return shape.vertex([x + Math.cos(t) * a * r, height, z + Math.sin(t) * b * r], [0, 1, 0], colour);
        });
    shape.sheet([ring(0.02, -0.025, '#6CC8EF'), ring(0.6, -0.025, '#84D4F4'), ring(0.92, -0.025, '#B5E8FB')]);
    // The sand starts at share 0.92, where the water ends, but with vertices of its own, so the
    // two colours don't run into each other.
    shape.sheet([ring(0.92, -0.02, '#FFF3DF'), ring(1, -0.02, '#F6E4C2')]);
    // Offsets from the pond's middle in world units: unlike the leaves below, the ducks don't
    // spread out when the pond grows.
    for (const [dx, dz, turn] of [
        [-1.6, 0.8, 20],
        [0.4, -0.7, 140],
        [1.2, 0.9, 70],
    ]) {
        shape.add(
            duck()
                .turn(0, turn)
                .move(x + dx, -0.03, z + dz),
        );
    }
    // Leaves sit at about 0.7 of the half axes. The water's edge never comes closer than 0.92 ×
    // 0.91, about 0.84, so their centres stay on the water. Every third leaf, at 0, 3 and 6,
    // carries a blossom.
    for (let i = 0; i < 9; i++) {
        const t = i * 0.9 + 2;
        shape.add(
            turned(
                [
                    [0.24, 0],
                    [0.22, 0.015],
                    [0, 0.012],
                ],
                9,
                i % 2 ? P.leaf : '#8ED35A',
            ).move(x + Math.cos(t) * a * 0.72, -0.02, z + Math.sin(t) * b * 0.7),
        );
        if (i % 3 === 0)
            shape.add(
                ball(0.1, 0.08, 0.1, 7, 4, P.pink).move(x + Math.cos(t) * a * 0.72, 0.04, z + Math.sin(t) * b * 0.7),
            );
    }
    return shape;
}

/**
 * Looks toward positive z. The body reaches 0.05 below the origin, so a duck placed at the water's
 * height is slightly immersed.
 */
const duck = (): Shape =>
    join(
        ball(0.2, 0.15, 0.28, 10, 7, P.white).move(0, 0.1, 0),
        ball(0.12, 0.12, 0.12, 9, 7, P.white).move(0, 0.32, 0.2),
        ball(0.07, 0.03, 0.07, 6, 4, P.sunDark).move(0, 0.3, 0.33),
        ...[-1, 1].map((side) => ball(0.016, 0.022, 0.012, 5, 3, P.ink).move(side * 0.07, 0.35, 0.29)),
    );

/** The school flag above a round bed of flowers, in the middle of the plaza and of the first view. */
function flag(x: number, z: number, radius: number): Shape {
    // The limit falls between the profile points at radius - 0.16 and radius - 0.19, which share
    // one height, so the change from white rim to soil comes on the flat part inside the rim.
    const isSoil = (p: Vec) => Math.hypot(p[0], p[2]) < radius - 0.18;
    const bed = turned(
        [
            [radius + 0.03, 0],
            [radius, 0.3],
            [radius - 0.1, 0.34],
            [radius - 0.16, 0.3],
            [radius - 0.19, 0.3],
            [0, 0.3],
        ],
        28,
        (p) => (isSoil(p) ? P.soil : P.white),
    );
    const random = seeded(4);
    const colours = [P.coral, P.sun, P.pink, P.white, P.violet];
    for (let i = 0; i < 58; i++) {
        // The square root spreads the flowers evenly over the area; without it they would crowd
        // the middle. Distances run from 0.28, clear of the pole, to radius - 0.32, inside the
        // rim.
        const [a, r] = [random() * TURN, 0.28 + Math.sqrt(random()) * (radius - 0.6)];
        const at = (y: number): Vec => [Math.cos(a) * r, y, Math.sin(a) * r];
        bed.add(
            ball(0.1, 0.1, 0.1, 5, 3, P.leaf).move(...at(0.36)),
            ball(0.09, 0.065, 0.09, 6, 4, colours[i % 5]).move(...at(0.47)),
        );
    }
    bed.add(
        tube(
            [
                [0, 0.3, 0],
                [0, 4.6, 0],
            ],
            0.055,
            7,
            P.white,
        ),
        ball(0.12, 0.12, 0.12, 9, 6, P.sun).move(0, 4.68, 0),
    );
    // It flies to the right of the screen, the school's star on blue.
    const cloth = new Shape();
    const [length, height] = [1.7, 1.08];
    // `u` runs from the pole to the free end, `v` from top to bottom. The wave is 0 at `u` 0, so
    // the cloth stays fixed to the pole, and grows toward the free end. The factors 0.574 and
    // 0.819 form a direction of length 1, so `length` holds in world units.
    const at = (u: number, v: number): Vec => {
        const wave = Math.sin(u * 8) * (0.3 + u * 0.7);
        const reach = u * length;
        return [0.07 * wave - reach * 0.574, 4.5 - v * height - 0.05 * wave, 0.04 * wave - reach * 0.819];
    };
    // The vertices in a band all get the same normal, so light alone wouldn't show the folds; the
    // cosine brightens and darkens the columns between 0.84 and 1.04 instead. Both bands take
    // their shared edge from `at`, so no gap opens between them.
    const band = (from: number, to: number, colour: Colour) =>
        cloth.sheet(
            Array.from({ length: 11 }, (_, i) =>
                [from, to].map((v) => {
                    const light = 0.94 + 0.1 * Math.cos(i * 0.8);
                    return cloth.vertex(at(i / 10, v), [-0.7, 0.3, 0.6], tone(colour, light));
                }),
            ),
        );
    band(0, 0.84, P.cobalt);
    band(0.84, 1, P.sun);
    // The turn of -55 degrees brings the emblem parallel to the cloth, and the last move lifts it
    // off the surface so that the waves don't cover it. It joins the cloth after `bothSides`,
    // which handles the cloth alone.
    const emblem = join(disc(0.34, 18, P.white), badge(0.28, P.coral, 0.02).move(0, 0, 0.015))
        .turn(0, -55)
        .move(...at(0.5, 0.42))
        .move(-0.06, 0, 0.05);
    return join(bed, cloth.bothSides(0.95).add(emblem).shade(0.3)).move(x, 0, z);
}

// What stands many times

const crowns: Record<string, Crown> = {
    round: {
        height: 2.5,
        radius: 1.05,
        seed: 5,
        leaves: ['#3E9A52', '#6CC64B', '#B9E85F'],
        flakes: ['#B9E85F', '#B9E85F', '#6CC64B'],
    },
    deep: {
        height: 2.15,
        radius: 0.9,
        seed: 23,
        leaves: ['#2F8F62', '#52B85E', '#93DB5B'],
        flakes: ['#93DB5B', '#93DB5B', '#52B85E'],
    },
    cherry: {
        height: 2.35,
        radius: 1,
        seed: 11,
        leaves: ['#F07FA6', '#FFA9C3', '#FFDCE6'],
        flakes: ['#FFFFFF', '#FFE3EA', '#FF8FB0'],
    },
    golden: {
        height: 2.3,
        radius: 1,
        seed: 41,
        leaves: ['#8CB53A', '#C5DB4E', '#F3EF7C'],
        flakes: ['#FFF7A0', '#F3EF7C', '#C5DB4E'],
    },
};

/**
 * `kind` is a key of `crowns`. A kind missing there would still get a shadow pad in `woods`, but
 * no tree.
 */
type Stand = [x: number, z: number, kind: string, scale: number];

/** Loose groves beyond the planted trees, so that no view ends in an empty lawn. */
function groves(): Stand[] {
    const random = seeded(2024);
    const stands: Stand[] = [];
    // Copies the positions into a new list, because accepted trees are pushed onto it and the
    // planted ones must stay as they are.
    const known = planted.map(([x, z]) => [x, z]);
    const box: Box = [land[0] + 4, land[1] + 4, land[2] - 4, land[3] - 3];
    // Stops at 70 trees or after 900 tries, so a crowded campus ends up with fewer trees, not an
    // endless loop.
    for (let tries = 0; tries < 900 && stands.length < 70; tries++) {
        const [x, z] = [box[0] + random() * (box[2] - box[0]), box[1] + random() * (box[3] - box[1])];
        const isFree = !within(x, z, yard, 3) && !within(x, z, road, 8) && !buildings.some((b) => within(x, z, b, 5));
        // Sampled at 0.12, the patches are about 8 wide, and rejecting values under 0.5 gathers
        // the trees into groves with clearings between. Trees also keep 2.6 from each other. A
        // rejected try uses two random numbers and an accepted one four, so a changed condition
        // moves every later tree.
        if (!isFree || patches(x * 0.12, z * 0.12) < 0.5 || known.some(([a, b]) => Math.hypot(a - x, b - z) < 2.6))
            continue;
        known.push([x, z]);
        stands.push([x, z, random() > 0.78 ? 'cherry' : 'round', 0.95 + random() * 0.25]);
    }
    return stands;
}

/** One part for each kind and each region, so that what lies outside the view isn't drawn. */
function copiesByRegion(part: Omit<Part, 'copies'>, copies: Copy[], size = 46): Part[] {
    const regions = new Map<string, Copy[]>();
    for (const copy of copies) {
        // The grid starts at the yard's north-west corner. A copy at x 20, z 10 gets 50/46 and
        // 43/46, rounded down to the key "1,0".
        const key = `${Math.floor((copy.at[0] + 30) / size)},${Math.floor((copy.at[2] + 33) / size)}`;
        regions.set(key, [...(regions.get(key) ?? []), copy]);
    }
    // The parts of one kind all refer to the same shape object and differ only in their copies. An
    // empty list of copies yields no part at all.
    return [...regions.values()].map((group) => ({ ...part, copies: group }));
}

function woods(): Part[] {
    const stands: Stand[] = [...planted, ...groves()];
    // Turns about a third of the round trees into deep ones by position, without a random draw, so
    // a tree keeps its kind. At x 10, z 3 the sum is 33 and the tree becomes deep; at z 2.5 it is
    // cut to 32 and stays round.
    const kindOf = ([x, z, kind]: Stand) => (kind === 'round' && (Math.abs(x * 3 + z) | 0) % 3 === 0 ? 'deep' : kind);
    // Each tree passes the filter for just one pairing of kind and distance: the far version
    // starts 6 beyond the yard.
    const trees = Object.entries(crowns).flatMap(([kind, crown]) =>
        [false, true].flatMap((isFar) =>
            copiesByRegion(
                {
                    name: `tree_${kind}${isFar ? '_far' : ''}`,
                    shape: tree(crown, isFar),
                    shading: leafShade,
                    still: true,
                },
                stands
                    .filter((stand) => kindOf(stand) === kind && isFar === !within(stand[0], stand[1], yard, 6))
                    .map(([x, z, , scale]) => ({ at: [x, LAWN, z], scale })),
            ),
        ),
    );
    // Drops the pad's own placement and id, so that the rest can serve as a part whose copies set
    // position and size. The pads lie slightly above the lawn so that the two surfaces don't
    // flicker.
    const { at: _at, scale: _scale, instanceID: _id, ...pad } = padBelow(1, 1, 0, 0, 'pad_round');
    const pads = stands.map(
        ([x, z, , scale]): Copy => ({ at: [x, LAWN + 0.008, z], scale: [2.3 * scale, 1, 2.3 * scale] }),
    );
    return [...trees, { ...pad, name: 'pad_tree', copies: pads }];
}

function pickets(): Shape {
    const shape = new Shape();
    // A panel is 2 long with five pickets 0.4 apart, from -0.8 to 0.8. The next panel's first
    // picket stands at 1.2, so the rhythm runs on across the joint.
    for (let i = 0; i < 5; i++) {
        const picket = plate(
            [
                [-0.12, 0],
                [0.12, 0],
                [0.12, 0.54],
                [0, 0.68],
                [-0.12, 0.54],
            ],
            0.07,
            0,
            P.white,
            false,
        );
        shape.add(picket.move(-0.8 + i * 0.4, 0.02, 0.03));
    }
    for (const y of [0.18, 0.42]) shape.add(box(2, 0.09, 0.05, 0, '#FFF3E0').move(0, y, -0.035));
    return shape;
}

function fences(): Part[] {
    const along: Record<'x' | 'z', Copy[]> = { x: [], z: [] };
    for (const [[x0, z0], [x1, z1]] of fence) {
        const length = Math.hypot(x1 - x0, z1 - z0);
        // Whole panels are stretched or squeezed to fill the run. A run of 7 gets 4 panels of
        // 1.75, each scaled by 0.875. Runs shorter than 1 round to no panel.
        const count = Math.round(length / 2);
        for (let i = 0; i < count; i++) {
            const t = (i + 0.5) / count;
            const stretch = length / count / 2;
            // Runs must follow the x or the z axis; whatever isn't level in z is treated as a z
            // run.
            const isX = z0 === z1;
            along[isX ? 'x' : 'z'].push({
                at: [x0 + (x1 - x0) * t, LAWN, z0 + (z1 - z0) * t],
                scale: isX ? [stretch, 1, 1] : [1, 1, stretch],
            });
        }
    }
    const shading: Shading = { ...furnitureShade, strength: 0.6 };
    // The turn for z runs is baked into the shape, which is why their copies stretch along z and
    // not along x.
    return [
        { name: 'fence_x', shape: pickets(), shading, still: true, copies: along.x },
        { name: 'fence_z', shape: pickets().turn(0, -90), shading, still: true, copies: along.z },
    ];
}

const streetLamp = (): Shape =>
    join(
        turned(
            [
                [0.16, 0],
                [0.16, 0.06],
                [0.08, 0.12],
                [0.052, 0.2],
                [0.046, 1.78],
            ],
            7,
            P.iron,
        ),
        turned(
            [
                [0.046, 1.76],
                [0.13, 1.8],
                [0.14, 1.85],
                [0.11, 1.88],
            ],
            7,
            P.iron,
        ),
        turned(
            [
                [0.07, 2.25],
                [0.075, 2.28],
                [0.03, 2.32],
                [0.02, 2.37],
                [0, 2.385],
            ],
            6,
            P.iron,
        ),
        ball(0.2, 0.21, 0.2, 10, 6, (_p, n) => blend('#FFE9B4', '#FFFDF2', n[1] * 0.6 + 0.4))
            .move(0, 2.06, 0)
            .shine(),
    );

/** Grass, daisies and fallen petals where nobody walks. */
function meadow(): Part[] {
    const random = seeded(77);
    // Where no tuft or daisy may stand. Unlike in `groves`, the road and the ways count here with
    // a margin of only 0.3.
    const taken: Box[] = [
        ...buildings,
        ...ways.flatMap(({ box: way }) => (way ? [way] : [])),
        ...things.flatMap(({ box: thing }) => (thing ? [thing] : [])),
        road,
        [-3.5, 18.5, 8, 24],
    ];
    const isFree = (x: number, z: number) =>
        Math.hypot(x - 27.5, z - 14.5) > 3.5 && !taken.some((b) => within(x, z, b, 0.3));
    const tufts: Copy[] = [];
    const daisies: Copy[] = [];
    for (let k = 0; k < 360; k++) {
        const [x, z] = [-42 + random() * 100, -42 + random() * 82];
        // Two to six plants per clump. In a blooming clump those with an odd index become daisies,
        // the others stay tufts.
        const count = 2 + Math.floor(random() * 5);
        const blooms = random() > 0.45;
        for (let i = 0; i < count; i++) {
            const [a, b] = [x + (random() - 0.5) * 1.3, z + (random() - 0.5) * 1.3];
            // The copy is made before the test for free ground, so a rejected plant uses up as
            // many random numbers as an accepted one. A moved bench or way then only removes or
            // restores plants on the spot and leaves the rest of the meadow unchanged.
            const copy: Copy = { at: [a, LAWN - 0.01, b], turn: random() * 360, scale: 1.15 + random() * 0.7 };
            if (isFree(a, b)) (blooms && i % 2 ? daisies : tufts).push(copy);
        }
    }
    // Nine copies for each planted cherry tree, spread evenly around a point slightly beside the
    // trunk; the trees from `groves` drop none. Where the ground is taken they lie at 0.012
    // instead of on the lawn, and those in buildings are removed last, after all the draws.
    const petals = planted
        .filter(([, , kind]) => kind === 'cherry')
        .flatMap(([x, z]) =>
            Array.from({ length: 9 }, (): Copy => {
                const [a, r] = [random() * TURN, Math.sqrt(random()) * 1.9];
                const [px, pz] = [x + Math.cos(a) * r + 0.3, z + Math.sin(a) * r - 0.5];
                return { at: [px, isFree(px, pz) ? LAWN : 0.012, pz], turn: random() * 360, scale: 1 + random() * 0.4 };
            }),
        )
        .filter(({ at: [x, , z] }) => !buildings.some((b) => within(x, z, b, 0.3)));
    return [
        { name: 'small_tuft', shape: tuft(), copies: tufts },
        { name: 'small_daisy', shape: daisy(), copies: daisies },
        { name: 'small_petal', shape: petal(), copies: petals },
    ];
}

function tuft(): Shape {
    const shape = new Shape();
    // Three blades about 120 degrees apart, each a single triangle leaning outward. Their heights
    // are 0.17, 0.2 and 0.23.
    for (let i = 0; i < 3; i++) {
        const a = i * 2.1;
        const [x, z] = [Math.cos(a), Math.sin(a)];
        const foot = (side: number): Vec => [x * 0.05 - z * 0.028 * side, 0, z * 0.05 + x * 0.028 * side];
        const corners = [
            shape.vertex(foot(1), [0, 1, 0], P.lawnDark),
            shape.vertex(foot(-1), [0, 1, 0], P.lawnDark),
            shape.vertex([x * 0.12, 0.17 + i * 0.03, z * 0.12], [0, 1, 0], '#C4EE78'),
        ];
        // Blades are seen from both sides, always with the light of the lawn.
        shape.triangles.push(corners[0], corners[1], corners[2], corners[0], corners[2], corners[1]);
    }
    return shape;
}

function daisy(): Shape {
    const shape = new Shape();
    for (const [x, z, colour, middle] of [
        [0, 0, P.white, P.sun],
        [0.16, 0.1, P.sun, '#FF9440'],
        [-0.1, 0.15, P.white, P.sun],
    ] as const) {
        // The slice below keeps the first 18 indices, which are six triangles, so it relies on
        // `plate` listing the face before anything else.
        const petals = plate(
            Array.from({ length: 6 }, (_, i) => {
                const [a, r] = [(i / 6) * TURN, 0.07];
                return [Math.cos(a) * r, Math.sin(a) * r];
            }),
            0,
            0,
            colour,
            false,
        );
        // Only the face: a petal has no edge that anybody sees.
        petals.triangles = petals.triangles.slice(0, 18);
        // The plate is made upright in x and y; the turn of -90 degrees lays it flat. The middle
        // sits 0.008 higher so that it shows above the petals.
        shape.add(
            petals.turn(-90, 0).move(x, 0.05, z),
            turned(
                [
                    [0.026, 0],
                    [0, 0.004],
                ],
                5,
                middle,
            ).move(x, 0.058, z),
        );
    }
    return shape;
}

function petal(): Shape {
    const shape = new Shape();
    for (const [x, z, colour] of [
        [0, 0, '#FFB3C9'],
        [0.22, 0.12, '#FFD3DE'],
        [-0.1, 0.26, '#FF9FBC'],
    ] as const) {
        const corners = [
            [-0.05, 0],
            [0, 0.032],
            [0.05, 0],
            [0, -0.032],
        ].map(([a, b]) => shape.vertex([x + a, 0.01, z + b], [0, 1, 0], colour));
        shape.quad(corners[0], corners[1], corners[2], corners[3]);
    }
    return shape;
}

/**
 * `smalls` refers to these by key, and a key missing here makes `scattered` throw. The builders
 * run once per entry, so each placed object gets a fresh shape.
 */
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

/** Single things, all in one mesh: they never move. */
const scattered = (): Shape =>
    join(
        ...smalls.map(([kind, x, z, turn = 0, scale = 1, y = LAWN]) =>
            smallThings[kind]().scale(scale).turn(0, turn).move(x, y, z),
        ),
        ...things.flatMap(({ kind, box: place, height }) => {
            if (!place) return [];
            const [west, north, east, south] = place;
            const [x, z, width, depth] = [(west + east) / 2, (north + south) / 2, east - west, south - north];
            // Other kinds find no builder and are left out. The flag bed and the duck pond are
            // such kinds, and `schoolGround` places them itself.
            const make = { 'school bus': bus, 'bus shelter': shelter, kiosk }[kind];
            return make ? [make(width, depth, height).move(x, 0, z)] : [];
        }),
    );

function schoolGround(): Model {
    // Without a flag bed in the data, the flag stands at the origin in a bed of radius 1; without
    // a pond, an empty shape takes its place.
    const flagBed = things.find(({ kind }) => kind === 'flag bed')?.disc ?? [0, 0, 1];
    const water = things.find(({ kind }) => kind === 'duck pond')?.box;
    const flat = join(lawn(), paths(), street(), water ? pond(water) : new Shape()).shade(0);
    return {
        parts: [
            { name: 'lawn', shape: flat },
            { name: 'things', shape: join(flag(...flagBed), scattered()), shading: furnitureShade, still: true },
            {
                name: 'lamp',
                shape: streetLamp(),
                shading: furnitureShade,
                still: true,
                copies: lamps.map(([x, z]) => ({ at: [x, LAWN, z] })),
            },
            ...woods(),
            ...fences(),
            ...meadow(),
        ],
    };
}

/**
 * The builder is passed on without being called, so the ground is only built when somebody asks
 * for it.
 */
export const ground: Models = { schoolbg01: schoolGround };
