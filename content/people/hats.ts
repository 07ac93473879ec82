/*
 * Builds hats and hair ornaments as shapes in the head's coordinates, so they fit without further
 * placing. Most hats are a profile of radius and height pairs, spun by `turned`, then bent with
 * `warp` and tilted as a whole at the end. Ornaments are often modelled around the origin and then
 * moved to their place. Both tables map a name to a function of one colour; further colours come
 * from the palette or from tones of it.
 */
import { box } from 'content/models/kit/box';
import { blend, type Colour, tone } from 'content/models/kit/colour';
import { badge } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { join, type Shape } from 'content/models/kit/shape';
import { smooth, TURN, unit, type Vec } from 'content/models/kit/vector';
import { both, skull } from './head';
import { ball, tube, turned } from './round';

/**
 * Ripples around the vertical axis, 1 at the front. With 7 folds the back is in a valley, at -1.
 */
const wave = (x: number, z: number, folds: number) => Math.cos(Math.atan2(x, z) * folds);

/** A thin shield above the eyes. Its sides bend down. */
const visor = (wide: number, deep: number, colour: Colour): Shape =>
    ball(wide, 0.028, deep, 12, 4, colour).warp(([x, y, z]) => [x, y - 0.5 * x * x - 0.22 * Math.max(0, z), z]);

/** A cook's hat. `tall` scales the height of its puffed top. */
const toque = (colour: Colour, fold: Colour, tall: number): Shape => {
    // The moves around `scale` keep the height 0.28 fixed, so a taller top still sits in its band.
    // With `tall` at 1.22, the highest point goes from 0.635 to 0.28 + 0.355 * 1.22 = 0.713.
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
            // Folds start above 0.3 and reach their full 5.5 % at 0.45, so the foot stays round
            // where it enters the band.
            const out = 1 + 0.055 * wave(x, z, 7) * smooth(0.3, 0.45, y);
            return [x * out, y + 0.012 * wave(x, z, 7), z * out];
        })
        .paint(([x, , z]) => blend(fold, P.white, 0.5 + 0.5 * wave(x, z, 7)));
    // The band's profile turns inwards at 0.305, which covers the puff's lower edge at 0.28.
    // `colour` applies to the band alone.
    return join(turned([0.37, 0.12, 0.405, 0.13, 0.4, 0.29, 0.375, 0.305, 0.2, 0.305], 14, colour), puff);
};

export const hats = {
    /** A baseball cap, turned to the side. */
    cap: (colour) =>
        join(
            turned([0.42, 0.11, 0.445, 0.13, 0.44, 0.23, 0.38, 0.34, 0.24, 0.42, 0, 0.445], 16, colour, 60),
            visor(0.33, 0.33, tone(colour, 0.82)).move(0, 0.13, 0.36),
            badge(0.075, P.white, 0.02).turn(-14, 0).move(0, 0.255, 0.44),
            ball(0.045, 0.025, 0.045, 6, 3, P.white).move(0, 0.45, 0),
        )
            .turn(0, -58)
            .turn(-13, 0, 5),
    // The warp slides the upper part to one side and lets that side droop. The top centre moves
    // from x 0 to 0.1425 at the same height, while a point at x 0.49 and height 0.26 sinks to
    // about 0.09.
    beret: (colour) =>
        join(
            turned([0.4, 0.14, 0.49, 0.18, 0.49, 0.26, 0.41, 0.35, 0.24, 0.42, 0, 0.445], 16, colour, 60),
            ball(0.29, 0.035, 0.17, 12, 4, tone(colour, 0.86)).move(0, 0.19, -0.39),
            tube([0, 0.44, 0, 0.015, 0.53, -0.01], 0.026, 5, tone(colour, 0.86), 1),
        )
            .warp(([x, y, z]) => [x + 0.5 * Math.max(0, y - 0.16), y - 0.35 * Math.max(0, x), z])
            .turn(-14, 0, 6),
    // The colour function finds the ribbon by position. The close pairs in the profile, such as
    // radius 0.43 and 0.428, lie on either side of its limits and keep the colour's edges sharp.
    // Change both together.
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
    // The badges are moved to the front first and turned afterwards, so they swing around the head
    // to 18 degrees on either side.
    starToque: (colour) =>
        toque(colour, '#F2E6D2', 1.22).add(
            ...[-18, 18].map((round) => badge(0.06, P.sun, 0.02).move(0, 0.21, 0.405).turn(0, round)),
        ),
    /** A guard's cap, with a high front and a badge. */
    guard: (colour) =>
        join(
            turned([0.4, 0.13, 0.415, 0.14, 0.41, 0.2, 0.465, 0.3, 0.44, 0.36, 0.2, 0.39, 0, 0.395], 16, ([, y]) =>
                y < 0.225 ? P.ink : colour,
            ).warp(([x, y, z]) => [x, y + (z > 0 ? z * 0.12 * smooth(0.2, 0.4, y) : 0), z], 60),
            visor(0.31, 0.22, P.ink).move(0, 0.135, 0.36),
            badge(0.07, P.sun, 0.03).move(0, 0.27, 0.46),
        )
            .turn(-22, 0)
            .move(0, 0.02, -0.03),
    // The profile never reaches radius 0, which leaves the top open for the hair.
    eyeshade: (colour) =>
        join(
            turned([0.425, 0.13, 0.435, 0.14, 0.43, 0.2, 0.415, 0.205], 14, tone(colour, 0.8)),
            visor(0.36, 0.2, colour).move(0, 0.17, 0.33),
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

const hairband = (colour: Colour): Shape => {
    const path = Array.from({ length: 13 }, (_, i): Vec => {
        // Runs from -91.8 to 91.8 degrees, so the ends go just below the middle of the head on
        // both sides.
        const angle = (i / 12 - 0.5) * Math.PI * 1.02;
        // The factor 1.19 lifts the band over the hair: about 0.06 from the scalp at the crown,
        // where a shell of default thickness is at 0.05.
        return skull(unit([Math.sin(angle), Math.cos(angle) * 0.98, 0.16]), 1.19);
    });
    return tube(path, 0.03, 5, colour, 1);
};

/** Small things in the hair or behind an ear. */
export const ornaments = {
    // Turned before it is moved, so it tilts in place and does not swing around the head.
    bow: (colour) => bow(colour).scale(1.9).turn(-20, 0, -28).move(0.25, 0.43, 0),
    hairband: (colour) => hairband(colour),
    /** A hairband with the ears of a cat. */
    catEars: (colour) =>
        hairband(colour).add(
            both((side) =>
                join(
                    turned([0.13, 0, 0.095, 0.1, 0.045, 0.2, 0, 0.235], 7, colour, 80),
                    turned([0.075, 0, 0.025, 0.12, 0, 0.15], 5, P.pink, 80).move(0, 0.02, 0.05),
                )
                    .scale(1, 1, 0.5)
                    .turn(0, 0, side * -30)
                    .move(side * 0.235, 0.36, 0.06),
            ),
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
    /** A pencil behind the ear. */
    pencil: (colour) =>
        join(
            tube([0.43, 0, -0.14, 0.43, 0.07, 0.14], 0.02, 4, colour),
            tube([0.43, 0.07, 0.14, 0.43, 0.082, 0.19], [0.02, 0.004], 4, P.ink),
        ),
} satisfies Record<string, (colour: Colour) => Shape>;
export type Ornament = keyof typeof ornaments;
