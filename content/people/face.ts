/*
 * Turns a few settings into flat shapes for a face, which `spot` and `line` lay on the head at
 * places given in degrees. Small functions draw the expressions, and two tables pick the one a
 * character has as its own. `faceOf` joins that choice with shared expressions, each under its own
 * key, so a pose such as a blink names a key and needs no new geometry.
 */
import { blend, type Colour, rgb, tone } from 'content/models/kit/colour';
import { P } from 'content/models/kit/palette';
import { join, type Shape } from 'content/models/kit/shape';
import { shown } from './bind';
import { C } from './colours';
import { both, line, spot } from './head';
import { EYES, MOUTH } from './shown';

export type Eyes = 'open' | 'glad' | 'sleepy';
export type Mouth = 'smile' | 'laugh' | 'strict' | 'sad';

export interface Face {
    skin: Colour;
    hair: Colour;
    eyes?: Eyes;
    mouth?: Mouth;
    lashes?: boolean;
}

const openEyes = (lashes: boolean): Shape =>
    both((side) => {
        // The eye is mirrored through `side`, but the offsets of its two glints are not, so both
        // eyes catch the light on the same side. The glints' larger lift, 0.011 against 0.007,
        // keeps them in front of the ink.
        const at = side * 23.5;
        const eye = join(
            spot({ at: [at, -1], size: [0.098, 0.168], lift: 0.007, corners: 14 }, P.ink),
            spot({ at: [at - 3, 5.5], size: [0.04, 0.05], lift: 0.011, corners: 8 }, '#FFFFFF'),
            spot({ at: [at + 2.8, -8], size: [0.024, 0.028], lift: 0.011, corners: 6 }, '#C9B7E8'),
        );
        return lashes ? eye.add(line([side * 28.5, 7, side * 31, 9, side * 34, 12], 0.022, P.ink)) : eye;
    });

const shutEyes = (): Shape =>
    both((side) =>
        line([side * 15, -1, side * 17.6, -4.6, side * 23.5, -6.8, side * 29.4, -4.6, side * 32, -1], 0.024, P.ink),
    );
const gladEyes = (): Shape =>
    both((side) =>
        line([side * 15, -6, side * 17.6, -1, side * 23.5, 2.2, side * 29.4, -1, side * 32, -6], 0.028, P.ink),
    );
/** Eyes squeezed shut: `> <`. */
const crossEyes = (): Shape => both((side) => line([side * 31, 6, side * 17, -1, side * 31, -8], 0.028, P.ink));

/**
 * Only `openEyes` reads `lashes`; glad and sleepy eyes ignore the argument.
 */
const eyes: Record<Eyes, (lashes: boolean) => Shape> = { open: openEyes, glad: gladEyes, sleepy: shutEyes };

/** A laughing mouth: flat above, round below, with a tongue. */
const laugh = (size: number): Shape =>
    join(
        spot(
            {
                at: [0, -14],
                size: [0.088 * size, 0.1 * size],
                lift: 0.007,
                corners: 12,
                // Flattens the half where the sine is positive: straight up the rim is 1 - 0.75 =
                // 0.25, straight down it stays 1.
                rim: (angle) => 1 - 0.75 * Math.max(0, Math.sin(angle)),
            },
            C.mouth,
        ),
        spot({ at: [0, -14 - 4.5 * size], size: [0.05 * size, 0.03 * size], lift: 0.01, corners: 6 }, '#FF9C92'),
    );
const curve = (places: number[]): Shape => line(places, 0.02, C.mouth, 0.007);

const sad = () => curve([-7, -18.5, -4, -15.5, 0, -14.4, 4, -15.5, 7, -18.5]);

const mouths: Record<Mouth, () => Shape> = {
    smile: () => curve([-7.5, -12.2, -5, -15.8, 0, -17.7, 5, -15.8, 7.5, -12.2]),
    laugh: () => laugh(1),
    strict: () => curve([-6, -16.2, 0, -14.8, 6, -16.2]),
    sad,
};

/** A face with all its eyes and mouths. Each pose shows one pair of eyes and one mouth. */
export function faceOf({ skin, hair, eyes: look = 'open', mouth = 'smile', lashes = false }: Face): Shape {
    const cheek = blend(skin, C.blush, 0.75);
    const brow = tone(rgb(hair), 0.9);
    // Height of the brow's inner end; the outer end moves the opposite way. For `strict` they are
    // at 16 and 20 - (16 - 21) = 25, so the brows slant down to the nose. For `sad` they are at 25
    // and 16.
    const inner = { smile: 21, laugh: 21, strict: 16, sad: 25 }[mouth];
    return join(
        both((side) => spot({ at: [side * 39, -16], size: [0.11, 0.07], lift: 0.005, corners: 9 }, cheek)),
        both((side) => line([side * 17, inner, side * 23, 22.5, side * 30, 20 - (inner - 21)], 0.02, brow)),
        shown(EYES.own, eyes[look](lashes)),
        shown(EYES.shut, shutEyes()),
        shown(EYES.glad, gladEyes()),
        shown(EYES.cross, crossEyes()),
        shown(MOUTH.own, mouths[mouth]()),
        shown(MOUTH.wide, laugh(1.25)),
        shown(MOUTH.sad, sad()),
        shown(MOUTH.round, spot({ at: [0, -15.5], size: [0.045, 0.052], lift: 0.007, corners: 8 }, C.mouth)),
    );
}
