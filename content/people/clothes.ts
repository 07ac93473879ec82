import { box, cushion } from 'content/models/kit/box';
import { blend, type Colour, type Paint, tone } from 'content/models/kit/colour';
import { plate } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { join, Shape } from 'content/models/kit/shape';
import { between, smooth, type Vec } from 'content/models/kit/vector';
import { bind } from './bind';
import { both } from './head';
import { ball, tube, turned } from './round';

const letter = (side: number) => (side < 0 ? 'L' : 'R');

/** A sleeve with a flat cuff and a round hand, drawn for a child. Move it up for a larger body. */
export function arm(side: number, sleeve: Colour, skin: Colour, shoulder?: Colour): Shape {
    const [a, b, c]: Vec[] = [
        [side * 0.15, 0.682, 0],
        [side * 0.232, 0.525, 0.012],
        [side * 0.262, 0.415, 0.03],
    ];
    const cuff = (by: number): Vec => [c[0] + side * 0.26 * by, c[1] - 0.95 * by, c[2] + 0.16 * by];
    const top = shoulder ? between(a, b, 0.45) : a;
    const shape = join(
        tube([top, b, c, cuff(0.009), cuff(0.0095)], [0.066, 0.07, 0.08, 0.069, 0.001], 7, sleeve, 1),
        ball(0.058, 0.066, 0.06, 6, 4, skin).move(side * 0.277, 0.362, 0.036),
    );
    // A jacket's upper sleeve is a second, slightly wider piece.
    if (shoulder) shape.add(tube([a, between(a, b, 0.62)], [0.07, 0.076], 7, shoulder, 1));
    // Less baked shade: an arm that moves away from the body would stay dark.
    shape.shade(0.6);
    const end = letter(side);
    return bind(([, y]) => (y > 0.59 ? `arm${end}` : y > 0.47 ? `elbow${end}` : `fore${end}`), shape);
}

export const shoe = (x: number, colour: Colour): Shape =>
    join(
        ball(0.082, 0.072, 0.12, 7, 4, colour).move(x, 0.078, 0.03),
        turned([0.078, 0, 0.088, 0.022, 0.068, 0.05], 8, P.white, 80).scale(1, 1, 1.44).move(x, 0, 0.03),
    );

/** Binds a leg to its bones. `hip` and `knee` are the heights of the joints. */
const legBones = (side: number, hip: number, knee: number, shape: Shape) => {
    const end = letter(side);
    const middle = (hip + knee) / 2;
    return bind(([, y]) => (y > middle ? `leg${end}` : y > knee - 0.04 ? `knee${end}` : `shin${end}`), shape);
};

/** A short leg, for students and cooks: in trousers, or bare between sock and skirt. */
export function leg(side: number, trousers: Colour | undefined, skin: Colour, sock: Colour, shoes: Colour): Shape {
    const x = side * 0.1;
    const drawn = trousers
        ? turned([0.06, 0.09, 0.094, 0.1, 0.1, 0.2, 0.105, 0.32, 0.09, 0.41], 7, trousers, 70).move(x, 0, 0)
        : join(
              tube([x, 0.16, 0, x, 0.21, 0, x, 0.38, 0], [0.054, 0.058, 0.066], 7, skin),
              turned([0.062, 0.1, 0.066, 0.19, 0.071, 0.2, 0.068, 0.225, 0.05, 0.228], 7, sock, 50).move(x, 0, 0),
          );
    return legBones(side, 0.36, 0.2, drawn.add(shoe(x, shoes)));
}

/** A long leg, for adults except cooks: in trousers or bare. */
export function longLeg(side: number, trousers: Colour | undefined, skin: Colour, shoes: Colour): Shape {
    const x = side * 0.095;
    const drawn = trousers
        ? turned([0.06, 0.08, 0.088, 0.09, 0.09, 0.25, 0.1, 0.42, 0.09, 0.54], 7, trousers, 70).move(x, 0, 0)
        : tube([x, 0.08, 0, x, 0.25, 0, x, 0.46, 0], [0.05, 0.055, 0.064], 7, skin);
    return legBones(side, 0.46, 0.25, drawn.add(trousers ? shoe(x, shoes) : pump(x, shoes)));
}

const pump = (x: number, colour: Colour) => ball(0.072, 0.064, 0.115, 8, 5, colour).move(x, 0.062, 0.03);

/** Returns the bone for each point of a skirt or apron: below `waist`, its front follows the thighs. */
export const lapBones =
    (waist: number) =>
    ([, y, z]: Vec) =>
        y > waist || z < -0.06 ? 'hips' : 'lap';

/** A vertical strip on a lathed body, between two heights. `half` returns half of its width in radians. */
export function strip(
    radius: (y: number) => number,
    [low, high]: [number, number],
    half: (y: number) => number,
    colour: Paint,
    deep = 1,
): Shape {
    const shape = new Shape();
    const rows = Array.from({ length: 6 }, (_, i) => {
        const y = low + ((high - low) * i) / 5;
        return [-1, -0.33, 0.33, 1].map((share) => {
            const angle = half(y) * share;
            const out = radius(y) + 0.009 + 0.012 * smooth(0.82, 0.95, y);
            return shape.vertex(
                [Math.sin(angle) * out, y, Math.cos(angle) * out * deep],
                [Math.sin(angle), 0, Math.cos(angle)],
                colour,
            );
        });
    });
    return shape.sheet(rows).smoothNormals().shade(0.3);
}

/** The radius of a lathed body at a height. */
export function radiusOf(outline: number[], y: number): number {
    for (let i = 2; i < outline.length; i += 2) {
        if (outline[i + 1] < y) continue;
        const [r0, y0, r1, y1] = outline.slice(i - 2, i + 2);
        return r0 + ((r1 - r0) * (y - y0)) / (y1 - y0 || 1);
    }
    return outline[outline.length - 2];
}

const pleats = (x: number, z: number) => Math.cos(Math.atan2(x, z) * 8);

/** A pleated skirt, drawn for a child. */
export const skirt = (colour: Colour): Shape =>
    turned([0.272, 0.235, 0.28, 0.252, 0.245, 0.34, 0.2, 0.44], 16, colour, 80)
        .warp(([x, y, z]) => {
            const out = 1 + 0.04 * pleats(x, z) * smooth(0.42, 0.24, y);
            return [x * out, y, z * out * 0.92];
        }, 70)
        .paint(([x, , z]) => blend(tone(colour, 0.84), tone(colour, 1.1), 0.5 + 0.5 * pleats(x, z)));

export const kerchief = (colour: Colour): Shape =>
    join(
        ball(0.034, 0.032, 0.028, 6, 3, colour).move(0, 0.715, 0.148),
        both((side) =>
            plate([0, 0, side * 0.062, -0.125, side * 0.012, -0.15, -side * 0.012, -0.06], 0.018, 0, colour, false)
                .turn(-13, 0)
                .move(side * 0.006, 0.705, 0.163),
        ),
    );

/** A satchel with its straps, on a child's body with this outline. */
export function satchel(colour: Colour, outline: number[]): Shape {
    const dark = tone(colour, 0.87);
    const straps = both((side) => {
        const path: Vec[] = [
            [side * 0.1, 0.7, -0.13],
            [side * 0.112, 0.742, -0.03],
            ...[0.735, 0.66, 0.56, 0.48].map((y): Vec => {
                const [x, r] = [0.104 + (0.745 - y) * 0.2, radiusOf(outline, y) + 0.012];
                return [side * x, y, Math.sqrt(Math.max(0.0004, r * r - x * x)) * 0.88 + 0.006];
            }),
        ];
        return tube(path, 0.022, 3, dark);
    });
    return join(
        cushion(0.34, 0.37, 0.17, 0.065, 1, colour).move(0, 0.56, -0.245),
        box(0.23, 0.15, 0.06, 0.024, dark).move(0, 0.48, -0.335),
        box(0.1, 0.03, 0.02, 0, P.white).move(0, 0.52, -0.366),
        straps,
    );
}
