/*
 * Builds trees, bushes, hedges, potted plants and flowers from a few basic forms. Crowns are
 * clusters of overlapping balls that are painted by height and by the direction of their normals;
 * `tree` adds single leaves, which it places by casting rays from the middle of the crown to its
 * surface. Variation comes from seeded random numbers or from the index, so the same arguments
 * give the same plant.
 */
import { blend, type Colour, tone } from 'content/models/kit/colour';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { ball, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { add, between, clamp, cross, dot, length, smooth, sub, times, unit, type Vec } from 'content/models/kit/vector';

type Ball = [x: number, y: number, z: number, radius: number];

/** Colours of a crown from its shaded underside to its sunny top. */
export type Leaves = readonly [below: Colour, middle: Colour, above: Colour];

const green: Leaves = [P.leafDark, P.leaf, P.leafLight];

/**
 * `low` and `high` are heights in the coordinates of the finished cluster, and must differ, since
 * their difference is a divisor.
 */
export const leafPaint =
    ([below, middle, above]: Leaves, low: number, high: number) =>
    (p: Vec, n: Vec): Vec => {
        // Height counts for 62% and the upward tilt of the normal for 38%. Halfway up, a sideways
        // normal gives 0.31 + 0.19 = 0.5, exactly the middle colour, and an upward one gives 0.69.
        const t = clamp((p[1] - low) / (high - low)) * 0.62 + clamp(n[1] * 0.5 + 0.5) * 0.38;
        return t < 0.5 ? blend(below, middle, smooth(0, 0.5, t)) : blend(middle, above, smooth(0.5, 1, t));
    };

/**
 * Height of a leaf ball in relation to its width. `cluster` and `surface` divide y by it, so that
 * they can calculate with plain spheres.
 */
const FLATTER = 0.92;

/**
 * Leaves as a cluster of balls. Triangles inside other balls are dropped, and the normals lean away from the middle,
 * so that the cluster is shaded as one mass.
 */
export function cluster(
    balls: Ball[],
    sides: number,
    rings: number,
    leaves: Leaves,
    low: number,
    high: number,
    centre?: Vec,
): Shape {
    const shape = new Shape();
    // Without `centre`, the normals lean away from the average of the ball centres, whatever the
    // radii are.
    const middle =
        centre ??
        (times(
            balls.reduce((sum, [x, y, z]) => add(sum, [x, y, z]), [0, 0, 0] as Vec),
            1 / balls.length,
        ) as Vec);
    const paint = leafPaint(leaves, low, high);
    balls.forEach(([x, y, z, radius], i) => {
        // The turn differs from ball to ball, so that their facets don't line up. White is only a
        // placeholder until the paint below.
        const one = ball(radius, radius * FLATTER, radius, sides, rings, P.white)
            .turn(0, i * 37, i * 13)
            .move(x, y, z);
        // A corner counts as buried only if it is clearly inside another ball, at less than 97% of
        // that ball's radius.
        const buried = one.positions.map((p) =>
            balls.some(([a, b, c, r], k) => k !== i && Math.hypot(p[0] - a, (p[1] - b) / FLATTER, p[2] - c) < r * 0.97),
        );
        const kept: number[] = [];
        for (let t = 0; t < one.triangles.length; t += 3) {
            const corners = one.triangles.slice(t, t + 3);
            // A triangle with even one visible corner stays, so that the balls still overlap where
            // they meet and no gaps open.
            if (!corners.every((corner) => buried[corner])) kept.push(...corners);
        }
        one.triangles = kept;
        // Half the ball's own normal, half the direction away from the middle. This has to come
        // before the paint, which depends on the normals.
        one.normals = one.normals.map((n, k) => unit(between(n, unit(sub(one.positions[k], middle)), 0.5)));
        shape.add(one.paint(paint));
    });
    return shape;
}

/** Distance from the middle of a crown to its outside in one direction. */
function surface(balls: Ball[], middle: Vec, direction: Vec): number {
    // Scaling y in both the ray and the start point keeps the result a multiple of the original
    // `direction`.
    const ray: Vec = [direction[0], direction[1] / FLATTER, direction[2]];
    return balls.reduce((far, [x, y, z, r]) => {
        const from: Vec = [middle[0] - x, (middle[1] - y) / FLATTER, middle[2] - z];
        // Coefficients of the quadratic equation for a ray and a sphere, with the factor 2 taken
        // out of `b`.
        const [a, b, c] = [dot(ray, ray), dot(from, ray), dot(from, from) - r * r];
        const root = b * b - a * c;
        // The larger solution is where the ray leaves the ball. From the centre of a ball of
        // radius 2, a = 1, b = 0 and c = -4 give a distance of 2. Balls that are missed or lie
        // behind the start don't count, and the result is 0 if no ball is hit.
        return root > 0 ? Math.max(far, (Math.sqrt(root) - b) / a) : far;
    }, 0);
}

export interface Crown {
    /**
     * Height of the middle of the crown, not of the whole tree.
     */
    height: number;
    radius: number;
    seed: number;
    leaves: Leaves;
    /** Colours of the single leaves on the crown. */
    flakes: Colour[];
}

/** A tree. With `isFar`, it has fewer triangles, for places that players seldom see. */
export function tree({ height, radius, seed, leaves, flakes }: Crown, isFar = false): Shape {
    const random = seeded(seed);
    const balls: Ball[] = [[0, height, 0, radius * 0.84]];
    // Spreads directions over a sphere from the top down, each turned by about 137.5° (2.399963
    // radians) plus a little chance. `reach` says how far down they go: 2 would cover the whole
    // sphere, and 1.5 leaves out the underside.
    const around = (count: number, i: number, reach: number): Vec => {
        const y = 1 - ((i + 0.5) / count) * reach;
        const a = i * 2.399963 + random() * 0.5;
        const flat = Math.sqrt(Math.max(0, 1 - y * y));
        return [Math.cos(a) * flat, y, Math.sin(a) * flat];
    };
    // A far tree has fewer bumps, but larger ones, so that the crown still looks closed.
    const [bumps, flakeCount] = isFar ? [12, 20] : [17, 36];
    for (let i = 0; i < bumps; i++) {
        const [x, y, z] = around(bumps, i, 1.62);
        const size = radius * ((isFar ? 0.42 : 0.36) + random() * 0.12);
        balls.push([x * radius * 0.7, height + y * radius * 0.62, z * radius * 0.7, size]);
    }
    const middle: Vec = [0, height - 0.1, 0];
    const [low, high] = [height - radius, height + radius];
    const shape = cluster(balls, isFar ? 7 : 8, isFar ? 4 : 5, leaves, low, high, middle);
    const paint = leafPaint(leaves, low, high);
    for (let i = 0; i < flakeCount; i++) {
        const direction = around(flakeCount, i, 1.5);
        // The small extra distance lifts the leaf off the crown, which would otherwise cut through
        // it.
        const place = add(middle, times(direction, surface(balls, middle, direction) + 0.012));
        const normal = unit(add(direction, [0, 0.35, 0]));
        // The second vector changes with the index, so the leaves point in different directions
        // while each stays at right angles to its normal.
        const along = unit(cross(normal, [Math.sin(i * 7), 0.3, Math.cos(i * 7)]));
        const size = 0.2 * (0.8 + random() * 0.4);
        const colour = blend(flakes[Math.floor(random() * flakes.length)], paint(place, normal), 0.35);
        shape.add(flake(place, normal, along, size, colour));
    }
    // The trunk ends inside the large middle ball, which hides its open top.
    const trunk: [number, number][] = [
        [0.27, 0],
        [0.19, 0.12],
        [0.15, 0.5],
        [0.14, height - radius * 0.5],
    ];
    return shape.add(lathe(trunk, 7, P.trunk, 60).fade(0, 1, 0.85, 1.1));
}

/** One leaf that lies on the crown. */
function flake(place: Vec, normal: Vec, along: Vec, size: number, colour: Vec): Shape {
    const shape = new Shape();
    // `normal` and `along` must be unit vectors at right angles, or the leaf gets the wrong width.
    // It is 0.42 times as wide as it is long.
    const across = times(cross(normal, along), size * 0.21);
    const [half, lift] = [times(along, size / 2), times(normal, 0.012)];
    // The side corners are raised and the two ends are not, which gives the leaf a slight bend.
    const corners = [sub(place, half), add(add(place, across), lift), add(place, half), add(sub(place, across), lift)];
    const [a, b, c, d] = corners.map((corner) => shape.vertex(corner, normal, colour));
    shape.quad(a, b, c, d);
    return shape.shade(0);
}

/** A long leaf that rises from a pot and bends down at its end. */
function frond(direction: number, rise: number, reach: number, width: number, from: Vec, colour: Colour): Shape {
    const shape = new Shape();
    const rows = Array.from({ length: 6 }, (_, i) => {
        const t = i / 5;
        // The width is greatest at about 40% of the length. The added 0.004 keeps both ends from
        // shrinking to a single point.
        const half = (width * Math.sin(Math.PI * t ** 0.75) + 0.004) / 2;
        // The sine lifts the leaf, and the cubic term pulls it down mostly near the tip.
        const y = Math.sin(t * 1.5) * reach * rise - t ** 3 * reach * 0.25;
        return [-1, 0, 1].map((side) =>
            shape.vertex(
                [side * half, y + Math.abs(side) * half * 0.32, t * reach],
                [0, 1, 0],
                blend(P.leafDark, colour, side === 0 ? 0.15 : 0.4 + t * 0.5),
            ),
        );
    });
    // The leaf is built along z from the origin, so it must be turned before it is moved to the
    // pot.
    return shape
        .sheet(rows)
        .smoothNormals()
        .bothSides(0.8)
        .turn(0, direction)
        .move(...from);
}

export function pot(radius: number, height: number, colour: Colour): Shape {
    // biome-ignore format: a profile
    const profile: [number, number][] = [
        [0, 0], [0.72, 0], [0.75, 0.05], [0.95, 0.78], [1.08, 0.79], [1.1, 0.98], [1.04, 1], [0.92, 1], [0.9, 0.9], [0, 0.9],
    ];
    // Picks out the inner disc at 90% of the height. In a pot 0.4 high, the soil is at 0.36 and
    // the band reaches from 0.34 to 0.38, below the rim. If the profile changes, the soil has to
    // stay within this band.
    const isSoil = ([x, y, z]: Vec) => y > height * 0.85 && y < height * 0.95 && length([x, 0, z]) < radius * 0.93;
    return lathe(
        profile.map(([r, y]) => [r * radius, y * height]),
        14,
        (p) => (isSoil(p) ? '#7A4B3A' : colour),
        45,
    );
}

/** A pot of fronds. The grand one is taller and has flowers and a golden rim. */
export function fern(grand = false): Shape {
    const height = grand ? 0.46 : 0.36;
    const shape = pot(grand ? 0.27 : 0.23, height, grand ? P.violet : P.coral);
    const count = grand ? 15 : 11;
    for (let i = 0; i < count; i++) {
        const reach = (0.42 + (i % 3) * 0.07) * (grand ? 1.2 : 1);
        const colour = i % 2 ? P.leafLight : P.leaf;
        // The turn of 137.5° keeps fronds from lying on top of each other. Reach repeats after 3
        // fronds and rise after 4, so the same pair returns only after 12.
        shape.add(frond(i * 137.5, 0.55 + (i % 4) * 0.28, reach, 0.24, [0, height - 0.04, 0], colour));
    }
    // The stem starts at 0.3, just below the soil at 0.324, so its foot is hidden.
    if (!grand) return shape.add(tube([0, 0.3, 0, 0, 0.5, 0], 0.03, 5, P.leafDark));
    // These radii and heights are fixed to fit around the rim of the grand pot, which is 0.297
    // wide at most. They must change together with the pot's size.
    shape.add(lathe([0.285, 0.36, 0.31, 0.37, 0.31, 0.44, 0.285, 0.45], 14, P.sun));
    for (let i = 0; i < 6; i++) {
        const a = i * 2.4;
        shape.add(
            ball(0.08, 0.07, 0.08, 7, 5, i % 2 ? P.pink : P.coral).move(
                Math.cos(a) * 0.2,
                0.86 + (i % 3) * 0.1,
                Math.sin(a) * 0.2,
            ),
        );
    }
    return shape;
}

export const roundTree = (): Shape =>
    join(
        pot(0.25, 0.4, P.white),
        // biome-ignore format: a list of balls
        cluster(
            [[0, 0.72, 0, 0.29], [0.17, 0.62, 0.1, 0.19], [-0.17, 0.64, 0.08, 0.19], [0.02, 0.62, -0.18, 0.2], [0, 0.95, 0, 0.2], [0.1, 0.82, 0.14, 0.15], [-0.1, 0.84, -0.1, 0.16]],
            9, 6, green, 0.4, 1.15,
        ),
    );

export const bush = (): Shape =>
    // biome-ignore format: a list of balls
    cluster(
        [[0, 0.26, 0, 0.36], [0.3, 0.2, 0.05, 0.26], [-0.3, 0.2, 0.02, 0.27], [0.08, 0.22, 0.24, 0.24], [-0.1, 0.42, -0.06, 0.25], [0.17, 0.4, -0.08, 0.2]],
        9, 6, ['#3E9A52', '#63BF4A', '#AFE45C'], 0, 0.7,
    );

export function hedge(length: number): Shape {
    const random = seeded(8);
    // One pair of balls, a low one and a high one, for about every 0.29 units: a length of 2.9
    // gives 10 pairs.
    const count = Math.round(length / 0.29);
    const balls = Array.from({ length: count }, (_, i) => {
        const x = ((i + 0.5) / count - 0.5) * (length - 0.25);
        return [
            [x, 0.3, (random() - 0.5) * 0.06, 0.27 + random() * 0.03],
            [x + 0.1, 0.52, (random() - 0.5) * 0.1, 0.2 + random() * 0.03],
        ] as Ball[];
    }).flat();
    const shape = new Shape();
    // Several short clusters instead of one: otherwise the normals near the ends would point sideways.
    for (let i = 0; i < balls.length; i += 6) {
        // Each cluster takes four pairs but the next starts after three, so neighbours share a
        // pair and no seam shows.
        shape.add(cluster(balls.slice(i, i + 8), 8, 6, ['#3A9455', '#5DBB4C', '#A4DF5A'], 0, 0.75));
    }
    return shape;
}

export function flower(x: number, z: number, height: number, colour: Colour, middle: Colour = P.sun): Shape {
    const shape = tube([x, 0, z, x, height, z], 0.014, 4, P.leafDark);
    for (let i = 0; i < 5; i++) {
        // Adding x * 9 turns the blossom by its position, so that flowers in a row don't look
        // alike.
        const a = (i / 5) * Math.PI * 2 + x * 9;
        const petal = ball(0.076, 0.035, 0.062, 5, 2, (_p, n) => tone(colour, 0.92 + 0.14 * n[1]));
        // `turn` takes degrees, so the angle is converted. The long side of each petal then points
        // away from the middle.
        shape.add(petal.turn(0, (-a * 180) / Math.PI).move(x + Math.cos(a) * 0.072, height, z + Math.sin(a) * 0.072));
    }
    return shape.add(
        ball(0.045, 0.038, 0.045, 5, 3, middle).move(x, height + 0.02, z),
        ball(0.06, 0.018, 0.035, 4, 2, P.leaf).move(x + 0.05, height * 0.45, z),
    );
}
