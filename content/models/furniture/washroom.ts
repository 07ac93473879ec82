/*
 * Joins primitives from the kit into the toilet, basin and urinal, and hands each finished shape
 * to `furniture` together with its pad. Toilet and basin take their colours from a table by level,
 * build what all levels share, then add extras behind level checks. The finished pieces lie mostly
 * behind the origin, toward negative z. The map at the end ties model names to these builders.
 */
import { box, cushion, pillow } from 'content/models/kit/box';
import { badge } from 'content/models/kit/flat';
import { furniture, type Level, levels, type Models } from 'content/models/kit/furniture';
import { padBelow } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join } from 'content/models/kit/shape';

/** Level of a toilet or washbasin. Both have models for four levels. */
type Grade = Level | 4;

/** A stall behind the user's place, open in front. */
function toilet(level: Grade) {
    const [wall, seat, trim] = {
        1: ['#7FB7F2', P.white, P.white],
        2: ['#FF9C83', P.mint, P.white],
        3: ['#A98DF0', P.pink, P.sun],
        4: ['#FFE7B0', P.sun, P.coral],
    }[level];
    // The lathe profiles give radius and height in turn. Bowl, seat and water all take the same
    // stretch of 1.2 along z, so the oval parts keep fitting each other. At levels 1 and 2 the
    // trim is white like the cistern, so the button on top switches to steel to stay visible.
    const bowl = join(
        lathe([0, 0, 0.15, 0, 0.13, 0.1, 0.2, 0.3, 0.23, 0.36, 0.22, 0.39, 0, 0.39], 14, P.white).scale(1, 1, 1.2),
        lathe([0.14, 0.39, 0.23, 0.39, 0.235, 0.42, 0.14, 0.425], 14, seat).scale(1, 1, 1.2),
        cylinder(0.14, 0.01, 0, 12, '#9FDDF8').scale(1, 1, 1.2).move(0, 0.393, 0),
        pillow(0.46, 0.74, 0.18, 0.05, 1, P.white).move(0, 0, -0.3),
        ball(0.035, 0.02, 0.035, 7, 4, trim === P.white ? P.steelDark : trim).move(0, 0.75, -0.3),
    );
    const screen = (x: number) =>
        join(
            box(0.06, 1.05, 0.94, 0.02, wall).move(x, 0.62, -0.42),
            box(0.08, 0.06, 0.98, 0.02, trim).move(x, 1.16, -0.42),
            box(0.05, 0.14, 0.05, 0.01, P.steelDark).move(x, 0.07, -0.02),
        );
    // The bowl goes back by 0.5 here, so whatever is added from now on uses final coordinates. The
    // cistern's middle is then at z -0.8 and its front at -0.71, which is why the badge below sits
    // at -0.7.
    const shape = join(
        bowl.move(0, 0, -0.5),
        screen(-0.49),
        cylinder(0.055, 0.12, 0.01, 10, P.white).turn(0, 0, 90).move(-0.4, 0.62, -0.35),
    );
    if (level === 2) shape.add(box(0.4, 0.02, 0.3, 0.008, P.mint).move(0, 0.014, -0.08));
    if (level > 2) {
        const [rug, star] = level === 3 ? [P.pink, P.sun] : [P.mint, P.coral];
        shape.add(
            box(0.5, 0.02, 0.34, 0.008, rug).move(0, 0.014, -0.06),
            badge(0.1, star, 0.02).move(0, 0.58, -0.7),
            cylinder(0.05, 0.08, 0.01, 8, P.violet).move(-0.14, 0.74, -0.8),
            ball(0.07, 0.06, 0.07, 7, 5, P.leaf).move(-0.14, 0.87, -0.8),
        );
    }
    if (level === 4) {
        shape.add(
            ball(0.07, 0.07, 0.07, 9, 6, P.sun).move(-0.49, 1.24, 0.03),
            ball(0.07, 0.03, 0.07, 8, 4, P.pink).move(0.14, 0.76, -0.8),
        );
    }
    return furniture(shape, padBelow(0.5, 0.66, 0, -0.56));
}

/**
 * Hangs on the wall: the body starts 0.24 above the floor and ends at 1, where the pipe begins.
 * The blue panel's front lies at z -0.59, just 0.02 before the body's.
 */
const urinal = () =>
    furniture(
        join(
            pillow(0.42, 0.76, 0.26, 0.08, 2, P.white).move(0, 0.24, -0.74),
            cushion(0.26, 0.44, 0.06, 0.03, 1, '#CFE9F5').move(0, 0.66, -0.62),
            tube([0, 1, -0.76, 0, 1.18, -0.76], 0.025, 6, P.steelDark, 1),
        ),
        padBelow(0.42, 0.24, 0, -0.74),
    );

/**
 * Unlike the toilet, this is built around z 0 and moved back by 0.55 as a whole at the end. Extras
 * must be added before that move and in local coordinates.
 */
function basin(level: Grade) {
    const [cupboard, top, tap] = {
        1: ['#8FCBEF', P.white, P.steelDark],
        2: ['#FF9C83', '#FFF1DC', P.steelDark],
        3: ['#A98DF0', '#FFE7B0', P.sun],
        4: ['#FFD77A', P.white, P.coral],
    }[level];
    // The bowl's paint depends on position: profile points at radius 0.1 and 0 fall under the
    // limit of 0.15 and look like water, the outer ones stay white.
    const shape = join(
        pillow(0.9, 0.62, 0.38, 0.03, 1, cupboard),
        cushion(0.96, 0.08, 0.46, 0.03, 1, top).move(0, 0.65, 0),
        lathe([0.16, 0.68, 0.2, 0.7, 0.2, 0.72, 0.17, 0.72, 0.1, 0.69, 0, 0.69], 14, ([x, , z]) =>
            Math.hypot(x, z) < 0.15 ? P.glass : P.white,
        ),
        tube([0, 0.68, -0.18, 0, 0.86, -0.18, 0, 0.88, -0.06], 0.026, 6, tap, 1),
        cylinder(0.04, 0.12, 0.01, 8, P.pink).move(0.32, 0.69, -0.08),
        ...[-0.2, 0.2].map((x) => box(0.36, 0.42, 0.03, 0.012, top).move(x, 0.33, 0.19)),
    );
    if (level > 1) shape.add(box(0.28, 0.05, 0.18, 0.016, P.mint).move(-0.32, 0.71, 0));
    if (level > 2) {
        const trim = level === 3 ? P.sun : P.coral;
        shape.add(box(1, 0.04, 0.5, 0.016, trim).move(0, 0.6, 0), badge(0.08, trim, 0.02).move(0, 0.34, 0.21));
    }
    if (level === 4) {
        shape.add(
            cylinder(0.05, 0.08, 0.01, 8, P.violet).move(-0.32, 0.73, -0.14),
            ball(0.08, 0.07, 0.08, 7, 5, P.leaf).move(-0.32, 0.87, -0.14),
            ball(0.035, 0.035, 0.035, 7, 5, P.pink).move(-0.28, 0.94, -0.1),
        );
    }
    return furniture(shape.move(0, 0, -0.55), padBelow(0.9, 0.4, 0, -0.55));
}

export const washroom: Models = {
    ...levels('was01_toilets', toilet),
    ...levels('was01_washbasin', basin),
    // Level 4 isn't part of `Level`, so each piece that has it needs its own entry.
    was01_toilets_4: () => toilet(4),
    was01_washbasin_4: () => basin(4),
    was01_urinal: urinal,
};
