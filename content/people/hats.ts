import { box } from 'content/models/kit/box';
import { blend, type Colour, tone } from 'content/models/kit/colour';
import { badge } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { ball, tube, turned } from 'content/models/kit/round';
import { join, type Shape } from 'content/models/kit/shape';
import { smooth, TURN, type Vec } from 'content/models/kit/vector';
import { both, skull } from './head';

const wave = (x: number, z: number, folds: number) => Math.cos(Math.atan2(x, z) * folds);

/** A thin shield over the eyes that bends down to the sides. */
const visor = (wide: number, deep: number, colour: Colour): Shape =>
    ball(wide, 0.028, deep, 12, 4, colour).warp(([x, y, z]) => [x, y - 0.5 * x * x - 0.22 * Math.max(0, z), z]);

/** A cook's hat, with stars for the best. */
const toque = (colour: Colour, fold: Colour, tall: number): Shape => {
    const puff = turned(
        [0.3, 0.28, 0.36, 0.31, 0.44, 0.37, 0.475, 0.46, 0.44, 0.56, 0.3, 0.62, 0.12, 0.635, 0, 0.63],
        21,
        P.white,
        80,
    )
        .move(0, -0.28, 0)
        .scale(1, tall, 1)
        .move(0, 0.28, 0)
        .warp(([x, y, z]) => {
            const out = 1 + 0.055 * wave(x, z, 7) * smooth(0.3, 0.45, y);
            return [x * out, y + 0.012 * wave(x, z, 7), z * out];
        })
        .paint(([x, , z]) => blend(fold, P.white, 0.5 + 0.5 * wave(x, z, 7)));
    return join(turned([0.37, 0.12, 0.405, 0.13, 0.4, 0.29, 0.375, 0.305, 0.2, 0.305], 14, colour), puff);
};

export const hats = {
    /** A baseball cap whose visor looks forward. */
    cap: (colour) =>
        join(
            turned([0.42, 0.11, 0.445, 0.13, 0.44, 0.23, 0.38, 0.34, 0.24, 0.42, 0, 0.445], 16, colour, 60),
            visor(0.33, 0.33, tone(colour, 0.82)).move(0, 0.13, 0.36),
            badge(0.075, P.white, 0.02).turn(-14, 0).move(0, 0.255, 0.44),
            ball(0.045, 0.025, 0.045, 6, 3, P.white).move(0, 0.45, 0),
        ).turn(-5, 0),
    beret: (colour) =>
        join(
            turned([0.4, 0.14, 0.46, 0.17, 0.455, 0.25, 0.37, 0.35, 0.22, 0.42, 0, 0.445], 14, colour, 60),
            ball(0.29, 0.035, 0.17, 12, 4, tone(colour, 0.86)).move(0, 0.19, -0.39),
            tube([0, 0.44, 0, 0.015, 0.52, -0.01], 0.022, 5, tone(colour, 0.86), 1),
        ).turn(-14, 0),
    sunhat: (colour) =>
        turned(
            [0.36, 0.17, 0.5, 0.15, 0.52, 0.172, 0.49, 0.19, 0.43, 0.2, 0.428, 0.2, 0.424, 0.25, 0.423, 0.252].concat([
                0.4, 0.33, 0.3, 0.42, 0.13, 0.46, 0, 0.465,
            ]),
            18,
            ([x, y, z]) => (Math.hypot(x, z) < 0.429 && y < 0.251 ? colour : P.sun),
            60,
        ).turn(-9, 0),
    toque: (_colour) => toque(P.white, '#E7DFEA', 1),
    starToque: (colour) =>
        toque(colour, '#F2E6D2', 1.22).add(
            ...[-18, 18].map((round) => badge(0.06, P.sun, 0.02).move(0, 0.21, 0.405).turn(0, round)),
        ),
    /** A guard's cap: a high front with a badge, and a shining visor. */
    guard: (colour) =>
        join(
            turned([0.4, 0.13, 0.415, 0.14, 0.41, 0.22, 0.5, 0.33, 0.47, 0.39, 0.2, 0.42, 0, 0.425], 16, ([, y]) =>
                y < 0.225 ? P.ink : colour,
            ).warp(([x, y, z]) => [x, y + (z > 0 ? z * 0.12 * smooth(0.2, 0.4, y) : 0), z], 60),
            visor(0.31, 0.22, P.ink).move(0, 0.135, 0.36),
            badge(0.07, P.sun, 0.03).move(0, 0.3, 0.475),
        ).turn(-8, 0),
    /** A clerk's green eyeshade. */
    eyeshade: (colour) =>
        join(
            turned([0.425, 0.13, 0.435, 0.14, 0.43, 0.2, 0.415, 0.205], 14, tone(colour, 0.8)),
            visor(0.38, 0.26, colour).move(0, 0.15, 0.3),
        ).turn(-4, 0),
} satisfies Record<string, (colour: Colour) => Shape>;
export type Hat = keyof typeof hats;

const bow = (colour: Colour): Shape =>
    join(
        both((side) =>
            ball(0.085, 0.062, 0.04, 7, 5, colour)
                .turn(0, 0, side * 18)
                .move(side * 0.08, 0, 0),
        ),
        ball(0.035, 0.036, 0.045, 6, 4, tone(colour, 0.85)),
    );

/** Small things in the hair and on the face. */
export const ornaments = {
    bow: (colour) => bow(colour).scale(1.5).turn(-20, 0, -24).move(0.2, 0.4, 0.06),
    hairband: (colour) =>
        tube(
            Array.from({ length: 13 }, (_, i): Vec => {
                const a = (i / 12 - 0.5) * Math.PI * 1.02;
                const length = Math.hypot(Math.sin(a), Math.cos(a) * 0.98, 0.16);
                return skull([Math.sin(a) / length, (Math.cos(a) * 0.98) / length, 0.16 / length], 1.19);
            }),
            0.03,
            5,
            colour,
            1,
        ),
    clips: (colour) =>
        join(
            box(0.11, 0.035, 0.03, 0.012, colour).turn(0, 30, 20).move(0.25, 0.2, 0.3),
            box(0.11, 0.035, 0.03, 0.012, P.sun).turn(0, 32, 20).move(0.272, 0.14, 0.32),
        ),
    flower: (colour) =>
        join(
            ...[0, 1, 2, 3, 4].map((i) =>
                ball(0.05, 0.05, 0.03, 6, 4, colour).move(
                    Math.cos((i / 5) * TURN) * 0.055,
                    Math.sin((i / 5) * TURN) * 0.055,
                    0,
                ),
            ),
            ball(0.035, 0.035, 0.035, 6, 4, P.sun).move(0, 0, 0.02),
        )
            .turn(-20, 38)
            .move(0.31, 0.22, 0.25),
    /** Behind the ear, where a pencil is always at hand. */
    pencil: (colour) =>
        join(
            tube([0.43, -0.02, -0.12, 0.43, 0.1, 0.26], 0.022, 5, colour),
            tube([0.43, 0.1, 0.26, 0.43, 0.118, 0.32], [0.022, 0.004], 5, P.ink),
        ),
} satisfies Record<string, (colour: Colour) => Shape>;
export type Ornament = keyof typeof ornaments;
