/*
 * Builds hair, moustaches and beards from three kinds of parts: a shell that follows the skull,
 * tapered strands along a path, and round puffs. Most hairstyles start with `shell`, whose cut
 * sets how far the hair reaches, and add strands or puffs to the shape it returns. Places are in
 * the head's coordinates, with the face towards positive z. Paths are flat lists of x, y and z,
 * drawn for the right side and mirrored for the left.
 */
import { blend, type Colour, tone } from 'content/models/kit/colour';
import { seeded } from 'content/models/kit/random';
import { join, Shape } from 'content/models/kit/shape';
import { add, clamp, radians, smooth, TURN, times, unit, type Vec } from 'content/models/kit/vector';
import { both, fromCrown, skull } from './head';
import { ball, curved, sides, tube } from './round';

/** Colour of highlights. */
const GLEAM: Vec = [1, 0.93, 0.86];
const gleaming = (colour: Colour, share: number) => blend(colour, GLEAM, share);

/** Where the hair ends, in degrees from the crown, and how its locks fall. */
interface Cut {
    /**
     * Angles measured down from the crown: 90 is level with the middle of the head, and larger
     * values reach below it.
     */
    front: number;
    side: number;
    back: number;
    /**
     * Must be a whole number. The pattern then repeats exactly after a full turn, and the shell's
     * first and last columns meet without a step.
     */
    locks?: number;
    /** Depth of the gaps between the locks, in degrees. */
    gaps?: number;
    thick?: number;
    bulge?: number;
    /** Degrees by which the fringe is turned sideways. */
    sweep?: number;
    /**
     * Shifts the pattern of locks around the head, in radians. At 0 the middle of a lock is above
     * the face.
     */
    parting?: number;
    /** Additional distance of the ends from the head. */
    flare?: number;
}

/** Hair as a shell over the head, with separate locks and a ring of highlights. */
export function shell(colour: Colour, cut: Cut): Shape {
    const { front, side, back, locks = 9, gaps = 9, thick = 0.055, bulge = 0.022 } = cut;
    const { sweep = 18, parting = 0, flare = 0 } = cut;
    const [around, rings] = [sides(22), sides(5)];
    const light = gleaming(colour, 0.26);
    const dark = tone(colour, 0.78);
    const hem = (round: number) => {
        // Angle from the face, the same to the left and right: 0 in front, π at the back. The hem
        // blends three lengths by it. With front 60, side 84 and back 112, it is 60 up to 0.62, 84
        // between 0.95 and 1.75, and 112 from 2.5 on.
        const away = Math.abs(((round + Math.PI * 3) % TURN) - Math.PI);
        const [ahead, behind] = [smooth(0.95, 0.62, away), smooth(1.75, 2.5, away)];
        return front * ahead + side * (1 - ahead) * (1 - behind) + back * behind;
    };
    // 1 in the middle of a lock and 0 in the gap between two. With 9 locks and no parting, the
    // first gap is at π / 9, or 20 degrees from the face.
    const lockAt = (round: number) => Math.abs(Math.cos(((round + parting) * locks) / 2));
    // Turns the hair sideways, not at all at the crown and by the full `sweep` at the hem. The
    // cosine limits this to the front half and lets it fade out towards the ears.
    const swept = (round: number, t: number) =>
        round + radians(sweep) * Math.sin((t * Math.PI) / 2) * Math.max(0, Math.cos(round));
    // One column more than `around`: the last lies on the first and closes the shell.
    const rounds = Array.from({ length: around + 1 }, (_, i) => (i / around) * TURN);

    const shape = new Shape();
    // Rows run from the crown, where t is 0 and all columns meet in one point, to the hem, where t
    // is 1.
    const rows = Array.from({ length: rings + 1 }, (_, j) => {
        const t = j / rings;
        return rounds.map((round) => {
            const lock = lockAt(round);
            // Gaps end higher than locks. With a hem at 60 and gaps of 10, a lock reaches 60
            // degrees and the gap beside it 50.
            const direction = fromCrown(swept(round, t), radians((hem(round) - gaps * (1 - lock)) * t));
            // Distance from the skull. The base gets thinner towards the hem, while bulge and
            // flare grow. By default it is 0.055 * 0.9 = 0.05 at the crown; at the hem it is about
            // 0.035 in a gap and 0.057 in the middle of a lock.
            const out =
                thick * (0.9 + 0.1 * Math.sin(t * 3)) * (1 - 0.3 * smooth(0.7, 1, t)) +
                bulge * lock * smooth(0.15, 0.8, t) +
                flare * smooth(0.6, 1, t);
            const place = add(skull(direction), times(unit([direction[0], direction[1] * 0.8, direction[2]]), out));
            // The highlight is confined to t between 0.25 and 0.65 and is strongest from 0.4 to
            // 0.45. Gaps get 35 % of it, so the ring looks broken up by the locks.
            const ring = smooth(0.25, 0.4, t) * smooth(0.65, 0.45, t) * (0.35 + 0.65 * lock);
            const shaded = blend(colour, dark, (1 - lock) * smooth(0.3, 1, t) * 0.9);
            return shape.vertex(place, direction, blend(shaded, light, ring));
        });
    });
    shape.sheet(rows).smoothNormals();

    // The underside closes the gap between the ends and the head.
    const under = rounds.map((round, i) => {
        // Must use the same sweep and gaps as the hem above, or the underside would not follow the
        // locks. Its inner edge is 3 degrees higher and, at 0.985, just inside the skull, which
        // leaves no slit.
        const direction = fromCrown(swept(round, 1), radians(hem(round) - gaps * (1 - lockAt(round)) - 3));
        const down: Vec = [direction[0] * 0.3, -1, direction[2] * 0.3];
        // The hem's position is used again for a new vertex, because the underside needs its own
        // normal and a darker colour along the same edge.
        const end = shape.positions[rows[rings][i]];
        return [shape.vertex([...end], down, dark), shape.vertex(skull(direction, 0.985), down, tone(dark, 0.8))];
    });
    return shape.sheet(under);
}

/** A strand of hair with a highlight on top. */
const strand = (path: number[], radii: number[], colour: Colour, sides = 7): Shape =>
    curved(path, radii, sides, (_p, normal) => gleaming(colour, 0.25 * 0.6 * clamp(normal[1])), 1);

const puff = (x: number, y: number, z: number, colour: Colour, sides = 9, rings = 6): Shape =>
    ball(x, y, z, sides, rings, (_p, normal) => gleaming(colour, 0.26 * smooth(0.2, 0.8, normal[1])));

/** A band that ties hair together. */
const band = (radius: number, place: Vec, colour: Colour): Shape =>
    ball(radius, radius * 0.45, radius, 8, 4, colour).move(...place);

const short = { front: 60, side: 84, back: 112, gaps: 10, sweep: 26 };

const spikes = (colour: Colour): Shape => {
    const shape = shell(colour, { front: 62, side: 86, back: 112, locks: 9, gaps: 13, sweep: 8, thick: 0.05 });
    for (let i = 0; i < 7; i++) {
        const round = (i / 6) * TURN;
        // Six spikes stand in a circle, 0.68 radians or 39 degrees from the crown. The seventh
        // grows from the crown itself.
        const down = i === 6 ? 0 : 0.68;
        // Each spike starts inside the scalp, at 0.95 of its radius, so its open root is hidden.
        // Every further point leans outwards by 0.09 radians.
        const path = [0.95, 1.28, 1.56].flatMap((out, k) => {
            const [x, y, z] = skull(fromCrown(round, down + k * 0.09), out);
            return [x, y + k * 0.012, z];
        });
        shape.add(strand(path, [0.115, 0.075, 0.008], colour, 6));
    }
    return shape;
};

const curls = (colour: Colour): Shape => {
    const random = seeded(3);
    const shape = shell(colour, { front: 58, side: 86, back: 110, gaps: 4, sweep: 0 });
    for (let i = 0; i < 20; i++) {
        // Spreads the curls evenly: each is turned by the golden angle from the one before, and
        // equal steps of the cosine give equal areas. The first is about 14 degrees from the
        // crown, the last about 95.
        const direction = fromCrown(i * 2.39996, Math.acos(1 - ((i + 0.5) / 20) * 1.12));
        // Keeps the face free of curls. Skipped places draw no random number, so a change to this
        // test also changes the sizes of the curls that follow.
        if (direction[2] > 0.55 && direction[1] < 0.45) continue;
        const size = 0.122 + random() * 0.016;
        shape.add(
            ball(size, size, size, 6, 4, (_p, normal) => gleaming(colour, 0.18 * clamp(normal[1]))).move(
                ...skull(direction, 1.04),
            ),
        );
    }
    return shape;
};

const bob = (colour: Colour): Shape =>
    shell(colour, {
        front: 64,
        side: 128,
        back: 132,
        locks: 12,
        gaps: 4,
        sweep: 10,
        thick: 0.066,
        bulge: 0.014,
        flare: 0.012,
    });

/**
 * Thin enough to fit under a hat. Without gaps the hem is smooth, and `locks` only affects shading
 * and the slight bulge.
 */
const tidy = { front: 44, side: 82, back: 110, locks: 8, gaps: 0, sweep: 0, thick: 0.028, bulge: 0.002 };

/** Hair that reaches from the ears to the shoulders. */
const falling = (colour: Colour): Shape =>
    join(
        both((s) =>
            strand(
                mirrored([0.36, 0, -0.08, 0.43, -0.14, -0.05, 0.39, -0.28, -0.03, 0.45, -0.38, -0.02], s),
                [0.1, 0.12, 0.1, 0.03],
                colour,
            ),
        ),
        puff(0.34, 0.33, 0.14, colour, 10, 6).move(0, -0.18, -0.25),
    );

/** Hairstyles by name. The parameters are the colours of the hair and of its band. */
export const hairs = {
    /** Short, with one lock that stands up. */
    tuft: (colour, _band) =>
        shell(colour, short).add(
            strand(
                [
                    -0.02, 0.3, -0.04, -0.05, 0.43, -0.05, -0.03, 0.53, -0.04, 0.04, 0.6, -0.02, 0.14, 0.61, 0, 0.22,
                    0.55, 0.01,
                ],
                [0.1, 0.085, 0.075, 0.064, 0.046, 0.006],
                colour,
            ),
        ),
    short: (colour, _band) => shell(colour, short),
    spikes: (colour, _band) => spikes(colour),
    /** Combed to the side. */
    combed: (colour, _band) =>
        shell(colour, { front: 64, side: 86, back: 114, locks: 7, gaps: 12, sweep: 36, parting: 0.5, thick: 0.062 }),
    messy: (colour, _band) => {
        const shape = shell(colour, {
            front: 63,
            side: 88,
            back: 114,
            locks: 11,
            gaps: 13,
            sweep: -14,
            thick: 0.06,
            bulge: 0.03,
        });
        // For each lock: x and z of its root, how far it leans in x and z, and its size.
        const locks = [
            [-0.1, 0.1, 0.2, 0.1, 1],
            [0.08, 0, 0.2, 0.02, 0.95],
            [-0.16, -0.07, 0.2, -0.05, 0.95],
            [0, -0.2, 0.2, -0.12, 0.9],
        ];
        for (const [x, z, a, b, size] of locks) {
            // Root, middle and tip. The first lock goes from x -0.1 through 0.01 to 0.124 while it
            // rises from 0.29 to 0.44.
            const path = [x, 0.29, z, x + a * 0.55, 0.4, z + b * 0.5, x + a * 1.12, 0.44, z + b];
            shape.add(strand(path, [0.14 * size, 0.095 * size, 0.02], colour));
        }
        return shape;
    },
    /** A bowl cut, wide like a mushroom. */
    bowl: (colour, _band) =>
        shell(colour, { front: 70, side: 97, back: 106, locks: 16, gaps: 3, sweep: 0, thick: 0.08, flare: 0.06 }),
    /** A wave of hair that stands up above the forehead. */
    quiff: (colour, _band) =>
        shell(colour, { front: 56, side: 82, back: 110, gaps: 8, sweep: 30, thick: 0.05 }).add(
            strand(
                [
                    -0.3, 0.2, 0.12, -0.22, 0.33, 0.15, -0.08, 0.42, 0.17, 0.1, 0.47, 0.16, 0.27, 0.5, 0.12, 0.41, 0.58,
                    0.06,
                ],
                [0.02, 0.11, 0.15, 0.14, 0.085, 0.008],
                colour,
                9,
            ),
            strand(
                [-0.24, 0.27, -0.06, -0.05, 0.38, -0.04, 0.16, 0.42, -0.04, 0.32, 0.47, -0.06],
                [0.04, 0.14, 0.12, 0.008],
                colour,
                8,
            ),
        ),
    curls: (colour, _band) => curls(colour),
    pigtails: (colour, band_) =>
        shell(colour, { front: 62, side: 92, back: 116, locks: 8, gaps: 7, sweep: 14, parting: 0.4 }).add(
            both((s) => {
                const path = mirrored(
                    [0.385, 0.25, -0.11, 0.425, 0.17, -0.13, 0.42, 0.06, -0.13, 0.39, -0.05, -0.1],
                    s,
                );
                return join(
                    puff(0.105, 0.1, 0.1, colour, 8, 5).move(s * 0.385, 0.27, -0.11),
                    strand(path, [0.095, 0.108, 0.085, 0.02], colour),
                    tube([s * 0.285, 0.285, -0.075, s * 0.32, 0.32, -0.085], 0.068, 7, band_, 1),
                );
            }),
        ),
    bob: (colour, _band) => bob(colour),
    /** A bob whose ends turn out. */
    flips: (colour, _band) =>
        bob(colour).add(
            both((s) =>
                strand(
                    mirrored([0.38, -0.12, -0.02, 0.44, -0.22, 0, 0.55, -0.25, 0.02], s),
                    [0.09, 0.08, 0.006],
                    colour,
                ),
            ),
        ),
    long: (colour, _band) =>
        shell(colour, { front: 63, side: 126, back: 138, locks: 10, gaps: 3, sweep: 6, thick: 0.06, bulge: 0.012 }).add(
            ball(0.41, 0.46, 0.15, 12, 7, (p) => blend(colour, tone(colour, 0.8), smooth(0, -0.3, p[1]))).move(
                0,
                -0.3,
                -0.24,
            ),
        ),
    /** Two plaits that reach below the shoulders. */
    plaits: (colour, band_) =>
        shell(colour, { front: 62, side: 100, back: 118, locks: 10, gaps: 6, sweep: 0, parting: 0.3 }).add(
            both((s) =>
                join(
                    ...[0, 1, 2, 3].map((i) =>
                        puff(0.095 - i * 0.009, 0.082, 0.085 - i * 0.007, colour, 6, 4).move(
                            s * (0.41 + i * 0.016),
                            -0.1 - i * 0.105,
                            -0.03 + i * 0.01,
                        ),
                    ),
                    band(0.062, [s * 0.465, -0.475, 0.005], band_),
                    puff(0.06, 0.07, 0.055, colour, 6, 4).move(s * 0.47, -0.54, 0.005),
                ),
            ),
        ),
    /** A knot on the crown. */
    knot: (colour, band_) =>
        shell(colour, { front: 58, side: 90, back: 112, locks: 8, gaps: 6, sweep: 24, parting: 0.3 }).add(
            puff(0.15, 0.135, 0.15, colour).move(0, 0.39, -0.14),
            band(0.14, [0, 0.29, -0.12], band_),
        ),
    // The spread must come first, since later entries replace those of `short`: side becomes 92
    // instead of 84, while front and back stay at 60 and 112.
    ponytail: (colour, band_) =>
        shell(colour, { ...short, side: 92, locks: 8, gaps: 8, sweep: 22, parting: 0.2 }).add(
            strand(
                [0, 0.27, -0.27, 0, 0.33, -0.39, 0.01, 0.23, -0.49, 0.03, 0.03, -0.5, 0.05, -0.14, -0.45],
                [0.05, 0.1, 0.115, 0.092, 0.025],
                colour,
            ),
            band(0.085, [0, 0.3, -0.3], band_),
        ),
    /** Waves down to the shoulders. */
    waves: (colour, _band) =>
        shell(colour, { front: 60, side: 112, back: 132, locks: 8, gaps: 8, sweep: 10, parting: 0.6, bulge: 0.03 }).add(
            falling(colour),
        ),
    /** Bald on top except for one curl, with a ring of hair from ear to ear. */
    thin: (colour, _band) => {
        const round = Array.from({ length: 11 }, (_, i) => i / 10 - 0.5);
        // The ring is centred on the back of the head and reaches 0.5 * 3.7 = 1.85 radians, or 106
        // degrees, to either side. It hangs slightly lower at the back than at its ends.
        const ring = round.flatMap((share) =>
            skull(fromCrown(Math.PI + share * 3.7, 1.52 + 0.1 * Math.cos(share * 3)), 1),
        );
        return join(
            strand(
                ring,
                round.map((share) => 0.035 + 0.07 * Math.cos(share * 2.9)),
                colour,
                8,
            ),
            strand(
                [0.02, 0.32, 0.02, 0, 0.39, 0.03, -0.07, 0.43, 0.06, -0.14, 0.41, 0.09],
                [0.03, 0.024, 0.018, 0.004],
                colour,
                5,
            ),
        );
    },
    /** For cooks, whose hats cover everything but the edge. `tucked` also has long hair below. */
    tidy: (colour, _band) => shell(colour, tidy),
    tucked: (colour, _band) => shell(colour, tidy).add(falling(colour)),
} satisfies Record<string, (colour: Colour, band: Colour) => Shape>;

/**
 * Follows the keys of `hairs`, which `satisfies` preserves, so a new hairstyle is a valid name at
 * once.
 */
export type Hair = keyof typeof hairs;

/** Mirrors a path if `side` is -1. Paths are drawn for the right side. */
function mirrored(path: number[], side: number): number[] {
    // Needs complete triples, because every third value from the first is taken as x. For side -1,
    // [0.38, -0.12, -0.02] becomes [-0.38, -0.12, -0.02].
    return path.map((value, i) => (i % 3 === 0 ? value * side : value));
}

export const moustache = (colour: Colour): Shape =>
    both((side) => {
        const path = [
            [2, -14, 1.03],
            [11, -17, 1.04],
            [20, -12, 1.02],
        ].flatMap(([round, up, out]) => {
            // `up` counts from eye level and `fromCrown` from the top, hence 90 - up: -14 becomes
            // 104 degrees.
            const [a, b] = [radians(side * round), radians(90 - up)];
            return skull(fromCrown(a, b), out);
        });
        return tube(path, [0.034, 0.03, 0.006], 6, colour, 1);
    });

export const beard = (colour: Colour): Shape =>
    join(
        ...[-2, -1, 0, 1, 2].map((i) => {
            // Five puffs overlap along the jaw. The middle one has size 0.13 and is the lowest;
            // the outer two have 0.102 and sit higher, which rounds off the beard.
            const size = 0.13 - Math.abs(i) * 0.014;
            const place = skull(fromCrown(i * 0.4, 2.32 - Math.abs(i) * 0.13), 1.02);
            return puff(size, size * 0.9, size * 0.7, colour, 6, 4).move(...place);
        }),
    );
