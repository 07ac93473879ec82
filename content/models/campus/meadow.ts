/*
 * Scatters small plants over the campus as copies of three tiny shapes. Positions come from one
 * seeded random sequence and are then tested against the boxes of buildings, ways, things and the
 * road. Because the sequence is shared, an extra or missing `random()` call changes everything
 * that is placed after it.
 */
import { road, things, ways } from 'content/campus/land';
import { trees as planted } from 'content/campus/trees';
import { circle, fan } from 'content/models/kit/flat';
import type { Copy, Part } from 'content/models/kit/model';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { Shape } from 'content/models/kit/shape';
import { TURN, type Vec } from 'content/models/kit/vector';
import type { Box } from 'content/rooms/form';
import { LAWN } from './gardens';
import { buildings, within } from './places';

/** Grass and daisies on free ground, and petals under the cherry trees, also on paths. */
export function meadow(): Part[] {
    const random = seeded(77);
    const taken: Box[] = [
        ...buildings,
        ...ways.flatMap(({ box: way }) => (way ? [way] : [])),
        ...things.flatMap(({ box: thing }) => (thing ? [thing] : [])),
        road,
        [-3.5, 18.5, 8, 24],
    ];
    // Boxes are widened by 0.3 so that plants don't poke over their edges. The round area around
    // (27.5, 14.5) is kept free by distance instead.
    const isFree = (x: number, z: number) =>
        Math.hypot(x - 27.5, z - 14.5) > 3.5 && !taken.some((b) => within(x, z, b, 0.3));
    const tufts: Copy[] = [];
    const daisies: Copy[] = [];
    for (let k = 0; k < 360; k++) {
        // A group has 2 to 6 plants, each at most 0.65 from the group's middle along either axis.
        const [x, z] = [-42 + random() * 100, -42 + random() * 82];
        const count = 2 + Math.floor(random() * 5);
        const blooms = random() > 0.45;
        for (let i = 0; i < count; i++) {
            const [a, b] = [x + (random() - 0.5) * 1.3, z + (random() - 0.5) * 1.3];
            // The copy is made before the test for free ground, so that rejected plants use up the
            // same random numbers. A change to `taken` then adds or removes plants without moving
            // the others.
            const copy: Copy = { at: [a, LAWN - 0.01, b], turn: random() * 360, scale: 1.15 + random() * 0.7 };
            // In a group with blooms, every second plant is a daisy: of five plants, those with i
            // = 1 and 3.
            if (isFree(a, b)) (blooms && i % 2 ? daisies : tufts).push(copy);
        }
    }
    const petals = planted
        .filter(([, , kind]) => kind === 'cherry')
        .flatMap(([x, z]) =>
            Array.from({ length: 9 }, (): Copy => {
                // The square root spreads petals evenly over the disc. A random value of 0.25
                // gives half the radius, and the inner half of the radius holds a quarter of the
                // area.
                const [a, r] = [random() * TURN, Math.sqrt(random()) * 1.9];
                const [px, pz] = [x + Math.cos(a) * r + 0.3, z + Math.sin(a) * r - 0.5];
                // Petals on taken ground, such as a path, lie at 0.012 instead of the lawn's
                // height.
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
    for (let i = 0; i < 3; i++) {
        // 2.1 radians is about 120°, so the three blades point evenly around the middle.
        const a = i * 2.1;
        const [x, z] = [Math.cos(a), Math.sin(a)];
        // The two feet lie at right angles to the direction in which the blade leans, 0.056 apart.
        const foot = (side: number): Vec => [x * 0.05 - z * 0.028 * side, 0, z * 0.05 + x * 0.028 * side];
        const corners = [
            shape.vertex(foot(1), [0, 1, 0], P.lawnDark),
            shape.vertex(foot(-1), [0, 1, 0], P.lawnDark),
            shape.vertex([x * 0.12, 0.17 + i * 0.03, z * 0.12], [0, 1, 0], '#C4EE78'),
        ];
        // Blades are visible from both sides, but always lit like the lawn.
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
        const petals = fan(circle(0.07, 6), colour).turn(-90, 0);
        // The heart lies 0.008 above the petals. At the same height, the two flat discs would
        // flicker through each other.
        const heart = fan(circle(0.026, 4), middle).turn(-90, 0);
        shape.add(petals.move(x, 0.05, z), heart.move(x, 0.058, z));
    }
    return shape;
}

/**
 * One copy shows three petals, so the nine copies of a tree give up to 27.
 */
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
