import { box } from 'content/models/kit/box';
import type { Colour } from 'content/models/kit/colour';
import { P } from 'content/models/kit/palette';
import { join, type Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';
import { bind, shown } from './bind';
import { ball, tube, turned } from './round';
import { HAND } from './shown';

/** Things for the hand, relative to the palm of a hanging arm. */
const things = {
    spoon: () =>
        join(
            tube([0, 0.04, 0, 0, -0.13, -0.01], 0.014, 3, P.steel),
            ball(0.034, 0.045, 0.014, 5, 3, P.steel).move(0, -0.16, -0.012),
        ),
    pencil: () =>
        join(
            tube([0, 0.03, 0.08, 0, -0.045, -0.06], 0.016, 4, P.sun),
            tube([0, -0.045, -0.06, 0, -0.06, -0.09], [0.014, 0.003], 4, P.ink),
        ),
    cup: () => turned([0, 0, 0.05, 0, 0.06, 0.13, 0, 0.11], 7, P.white).turn(90, 0).move(0, -0.03, -0.04),
    ladle: () =>
        join(
            tube([0, 0.06, 0, 0, -0.26, -0.05], 0.017, 4, P.steelDark),
            ball(0.08, 0.08, 0.055, 7, 4, P.steel).move(0, -0.31, -0.07),
        ),
} satisfies Record<string, () => Shape>;

/** Things in the right hand, each visible only in poses that show it. */
export const held = (palm: Vec, ...names: (keyof typeof things)[]): Shape =>
    join(...names.map((name) => bind('holdR', shown(HAND[name], things[name]().move(...palm)))));

/** A stick to point with, in the left hand. */
export const pointer = ([x, y, z]: Vec): Shape =>
    bind(
        'holdL',
        join(
            tube([-x + 0.018, y + 0.047, z - 0.006, -x - 0.2, y - 0.45, z + 0.056], 0.014, 4, P.woodDark),
            ball(0.03, 0.03, 0.03, 6, 4, P.coral).move(-x - 0.208, y - 0.47, z + 0.058),
        ),
    );

/** A clipboard in the left hand. */
export const clipboard = ([x, y, z]: Vec, colour: Colour): Shape =>
    bind(
        'holdL',
        join(
            box(0.03, 0.34, 0.26, 0.01, colour),
            box(0.02, 0.28, 0.21, 0, P.white).move(-0.012, -0.01, 0),
            box(0.05, 0.03, 0.09, 0, P.steelDark).move(-0.005, 0.16, 0),
        ).move(-x - 0.03, y - 0.02, z + 0.05),
    );

/** A case or a handbag, in the left hand. */
export const bag = ([x, y, z]: Vec, colour: Colour, width = 0.34): Shape =>
    bind(
        'holdL',
        join(
            box(0.1, 0.24, width, 0.025, colour),
            box(0.11, 0.035, 0.06, 0.008, P.sun).move(0, 0.04, 0),
            tube([0, 0.11, -0.07, 0, 0.18, -0.04, 0, 0.18, 0.04, 0, 0.11, 0.07], 0.014, 4, colour),
        ).move(-x, y - 0.2, z),
    );
