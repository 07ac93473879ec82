/*
 * Builds small things to put on tables and shelves, such as books, a cup of pens, an apple and a
 * globe. The functions share no state and return a new shape near the origin, which the caller
 * moves into place. The closed book is centred on its own middle, while the other things stand on
 * y = 0.
 */
import { box } from 'content/models/kit/box';
import type { Colour } from 'content/models/kit/colour';
import { P } from 'content/models/kit/palette';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, type Shape } from 'content/models/kit/shape';

/**
 * The pages are thinner than the cover and shifted towards +x, so they show at three edges and the
 * -x side remains closed as the spine.
 */
export const book = (colour: Colour, width: number, depth: number): Shape =>
    join(
        box(width, 0.055, depth, 0.014, colour),
        box(width * 0.94, 0.036, depth * 1.02, 0.004, P.white).move(width * 0.045, 0, 0),
    );

export const openBook = (cover: Colour): Shape =>
    join(
        box(0.2, 0.03, 0.27, 0.01, P.white).turn(0, 0, -4).move(-0.1, 0.022, 0),
        box(0.2, 0.03, 0.27, 0.01, P.white).turn(0, 0, 4).move(0.1, 0.022, 0),
        box(0.42, 0.014, 0.29, 0.006, cover).move(0, 0.007, 0),
        ...[-0.07, -0.01, 0.05].map((z) => box(0.13, 0.004, 0.018, 0, '#B9C4DA').move(-0.1, 0.04, z).shade(0)),
        box(0.13, 0.004, 0.09, 0, P.mint).move(0.1, 0.04, 0.03).shade(0),
    );

/**
 * The pens start at 0.08, below the rim at 0.11, so their lower ends are hidden.
 */
export const penCup = (): Shape =>
    join(
        cylinder(0.05, 0.11, 0.008, 8, P.mint),
        tube([0, 0.08, 0, 0.03, 0.2, -0.02], 0.013, 4, P.sun),
        tube([0, 0.08, 0, -0.03, 0.19, 0.01], 0.013, 4, P.cobalt),
    );

export const apple = (): Shape =>
    join(
        ball(0.075, 0.068, 0.075, 10, 7, '#F2503F').move(0, 0.068, 0),
        tube([0, 0.12, 0, 0.01, 0.165, 0], 0.01, 4, P.trunk),
        ball(0.035, 0.008, 0.018, 5, 3, P.leaf).move(0.04, 0.155, 0),
    );

export function globe(radius: number): Shape {
    const land = ([x, y, z]: [number, number, number]) => {
        // Dividing by the radius keeps the same pattern of land at any size. The point at +z gives
        // about 0.84 and becomes land; the top gives about -0.03 and becomes sea.
        const k = 4.2 / radius;
        return Math.sin(x * k + 1) + Math.cos(y * k * 0.87) + Math.sin(z * k * 1.13) > 0.5 ? P.leaf : '#57B7F0';
    };
    return join(
        lathe([0, 0, 0.09, 0, 0.07, 0.03, 0.015, 0.04, 0.015, 0.1], 8, P.sunDark),
        ball(radius, radius, radius, 14, 9, land).move(0, radius + 0.085, 0),
    );
}
