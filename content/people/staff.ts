import { type Colour, tone } from 'content/models/kit/colour';
import { badge, plate } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { join, Shape } from 'content/models/kit/shape';
import { smooth, TURN, type Vec } from 'content/models/kit/vector';
import { bind, shown } from './bind';
import { arm, lapBones, leg, longLeg, radiusOf, strip } from './clothes';
import { C } from './colours';
import { both } from './head';
import { type HeadLook, headOf, type PersonModel } from './person';
import { ball, tube, turned } from './round';
import { BACK } from './shown';
import { skeleton } from './skeleton';
import { bag, clipboard, held, pointer } from './things';

interface Look extends HeadLook {
    moves: string;
    top: Colour;
    /** Colour of the shirt under an open top. Without it, the top is closed. */
    shirt?: Colour;
    skirt?: Colour;
    trousers?: Colour;
    shoes?: Colour;
    buttons?: Colour;
    collar?: Colour;
    tie?: Colour;
    belt?: Colour;
    badge?: Colour;
    /** A tracksuit with a white stripe in front, and a whistle. */
    sporty?: boolean;
    carries?: 'pointer' | 'clipboard' | 'case' | 'handbag';
}

const OUTLINE = [
    0, 0.5, 0.15, 0.505, 0.178, 0.53, 0.18, 0.6, 0.17, 0.72, 0.172, 0.82, 0.155, 0.92, 0.115, 0.99, 0.07, 1.02, 0, 1.03,
];
const FLAT = 0.85;
const palm = skeleton.builds.adult.holdR as Vec;
const cookPalm = skeleton.builds.cook.holdR as Vec;

const carried = {
    pointer: () => pointer(palm),
    clipboard: () => clipboard(palm, P.woodDark),
    case: () => bag(palm, P.woodDark),
    handbag: () => bag(palm, P.violet, 0.24),
};

/** The V-shaped opening of a top, which shows the shirt. */
const opening = (colour: Colour): Shape =>
    strip(
        (y) => radiusOf(OUTLINE, y),
        [0.56, 0.97],
        (y) => 0.05 + 0.85 * smooth(0.56, 1.12, y),
        colour,
        FLAT,
    );

const onChest = (x: number, y: number, out = 0): Vec => [
    x,
    y,
    Math.sqrt(radiusOf(OUTLINE, y) ** 2 - x * x) * FLAT + out,
];

function trimmings({ shirt, buttons, collar = P.white, tie, belt, badge: medal, sporty }: Look): Shape {
    const shape = new Shape();
    if (shirt) shape.add(opening(shirt));
    if (buttons)
        for (const y of [0.62, 0.71, 0.8])
            shape.add(ball(0.016, 0.016, 0.01, 6, 4, buttons).move(...onChest(0.085, y)));
    shape.add(turned([0.07, 0.99, 0.13, 0.965, 0.138, 0.978, 0.09, 1.025, 0.065, 1.03], 10, collar, 60));
    if (tie)
        shape.add(
            plate([-0.022, 0, 0.022, 0, 0.04, -0.2, 0, -0.25, -0.04, -0.2], 0.016, 0, tie, false)
                .turn(-7, 0)
                .move(...onChest(0, 0.95, 0.02)),
            ball(0.03, 0.026, 0.022, 6, 4, tone(tie, 0.9)).move(...onChest(0, 0.955, 0.02)),
        );
    if (belt) {
        const round = Array.from(
            { length: 13 },
            (_, i): Vec => [Math.sin((i / 12) * TURN) * 0.183, 0.575, Math.cos((i / 12) * TURN) * 0.183 * FLAT],
        );
        shape.add(tube(round, 0.02, 4, belt), ball(0.034, 0.028, 0.015, 6, 4, P.sun).move(0, 0.575, 0.175));
    }
    if (medal) shape.add(badge(0.05, medal, 0.02).move(...onChest(0.08, 0.84, 0.008)));
    if (sporty)
        shape.add(
            strip(
                (y) => radiusOf(OUTLINE, y),
                [0.54, 0.97],
                () => 0.07,
                P.white,
                FLAT,
            ),
            tube([-0.07, 0.98, 0.12, 0, 0.84, 0.168, 0.07, 0.98, 0.12], 0.009, 4, P.ink),
            ball(0.03, 0.022, 0.02, 6, 4, P.sun).move(0, 0.825, 0.175),
        );
    return bind(([, y]) => (y > 0.78 ? 'chest' : 'waist'), shape.shade(0.4));
}

export function adult(look: Look): PersonModel {
    const { skin = C.skin, top, trousers, skirt, shoes = trousers ? P.ink : P.coral } = look;
    const body = turned(OUTLINE, 12, top, 80).scale(1, 1, FLAT);
    const shape = join(
        bind(([, y]) => (y > 0.78 ? 'chest' : y > 0.58 ? 'waist' : 'hips'), body),
        bind('chest', turned([0.08, 0.97, 0.075, 1.1], 7, skin)),
        trimmings(look),
        both((side) => arm(side, top, skin).move(0, 0.225, 0)),
        both((side) => longLeg(side, trousers, skin, shoes)),
        headOf(look, 1.33),
        held(palm, 'cup', 'pencil'),
    );
    if (skirt) {
        const drawn = turned(
            [0.1, 0.255, 0.235, 0.24, 0.245, 0.262, 0.215, 0.42, 0.18, 0.545, 0.15, 0.56],
            14,
            skirt,
            60,
        );
        shape.add(bind(lapBones(0.47), drawn.scale(1, 1, 0.95).fade(0.25, 0.55, 0.9, 1.05)));
    }
    if (trousers)
        shape.add(
            bind('hips', turned([0.09, 0.39, 0.165, 0.43, 0.182, 0.5, 0.17, 0.545], 12, trousers).scale(1, 1, FLAT)),
        );
    // Hidden while sitting.
    if (look.carries) shape.add(shown(BACK.bag, carried[look.carries]()));
    return { build: 'adult', moves: look.moves, shape };
}

const COOK_OUTLINE = [
    0, 0.34, 0.2, 0.345, 0.235, 0.37, 0.262, 0.5, 0.268, 0.6, 0.24, 0.74, 0.2, 0.86, 0.14, 0.94, 0.07, 0.97, 0, 0.98,
];

interface CookLook extends HeadLook {
    jacket: Colour;
    apron: Colour;
    scarf: Colour;
}

/** An apron: the front half of a lathed cloth, and a band around the waist. */
function apronOf(colour: Colour): Shape {
    const cloth = turned([0.262, 0.3, 0.285, 0.5, 0.272, 0.62], 20, colour, 60).scale(1, 1, 0.97);
    const isInFront = (i: number) => Math.abs(Math.atan2(cloth.positions[i][0], cloth.positions[i][2])) < 1.6;
    const kept: number[] = [];
    for (let i = 0; i < cloth.triangles.length; i += 3) {
        const corners = cloth.triangles.slice(i, i + 3);
        if (corners.every(isInFront)) kept.push(...corners);
    }
    cloth.triangles = kept;
    const round = Array.from(
        { length: 15 },
        (_, i): Vec => [Math.sin((i / 14) * TURN) * 0.278, 0.615, Math.cos((i / 14) * TURN) * 0.268],
    );
    return join(bind(lapBones(0.4), cloth.bothSides()), bind('waist', tube(round, 0.014, 4, tone(colour, 0.8))));
}

export function cook(look: CookLook): PersonModel {
    const { skin = C.tan, jacket, apron, scarf } = look;
    const button = (side: number, y: number, z: number) =>
        ball(0.019, 0.019, 0.012, 6, 4, P.sunDark).move(side * 0.06, y, z);
    const buttons = both((side) => join(button(side, 0.68, 0.238), button(side, 0.78, 0.215)));
    const body = turned(COOK_OUTLINE, 14, jacket, 80).scale(1, 1, 0.95);
    const shape = join(
        bind(([, y]) => (y > 0.7 ? 'chest' : y > 0.55 ? 'waist' : 'hips'), body),
        bind('chest', join(buttons, turned([0.1, 0.92, 0.09, 1.05], 7, skin))),
        bind('chest', turned([0.08, 0.95, 0.16, 0.92, 0.172, 0.94, 0.12, 0.985, 0.07, 0.99], 11, scarf, 60)),
        apronOf(apron),
        both((side) =>
            arm(side, jacket, skin)
                .scale(1.08, 1, 1.08)
                .move(side * 0.035, 0.17, 0),
        ),
        both((side) => leg(side, '#5B6488', skin, P.white, P.ink).scale(1.12, 1, 1.1)),
        headOf(look, 1.27),
        held(cookPalm, 'ladle', 'cup'),
    );
    return { build: 'cook', moves: 'cook', shape };
}

const FRAMES = '#5B4A6E';
const plum = '#8C4A7C';

export const staff: Record<string, () => PersonModel> = {
    mod_teacher01: () =>
        adult({
            moves: 'teacher',
            hair: 'knot',
            hairColour: C.darkBrown,
            glasses: FRAMES,
            top: P.sun,
            shirt: P.white,
            skirt: plum,
            buttons: P.coral,
            carries: 'pointer',
        }),
    // A mother and a father who pass by the school gate.
    mod_teacher02: () =>
        adult({
            moves: 'visitor',
            hair: 'waves',
            hairColour: C.chestnut,
            lashes: true,
            top: P.coral,
            collar: P.sun,
            skirt: P.coral,
            shoes: P.violet,
            belt: P.white,
            carries: 'handbag',
        }),
    mod_teacher03: () =>
        adult({
            moves: 'visitor',
            hair: 'short',
            hairColour: C.black,
            skin: C.tan,
            beard: 'moustache',
            hat: 'cap',
            accent: P.sun,
            top: P.mint,
            collar: P.mintDark,
            trousers: '#C98F5E',
            shoes: P.white,
        }),
    mod_teacher04: () =>
        adult({
            moves: 'teacher',
            hair: 'combed',
            hairColour: C.black,
            glasses: FRAMES,
            top: P.mintDark,
            shirt: P.white,
            tie: P.coral,
            trousers: C.navy,
            carries: 'pointer',
        }),
    mod_teacher05: () =>
        adult({
            moves: 'teacher',
            hair: 'ponytail',
            hairColour: C.ginger,
            lashes: true,
            accent: P.sun,
            mouth: 'laugh',
            top: P.coral,
            trousers: P.coral,
            sporty: true,
            shoes: P.cobalt,
        }),
    mod_teacher06: () =>
        adult({
            moves: 'teacher',
            hair: 'thin',
            hairColour: C.grey,
            beard: 'full',
            glasses: FRAMES,
            top: '#9A6242',
            shirt: P.cream,
            tie: P.cobalt,
            trousers: '#6E5566',
            carries: 'pointer',
        }),
    mod_teacher07: () =>
        adult({
            moves: 'teacher',
            hair: 'bob',
            hairColour: C.blue,
            lashes: true,
            ornament: 'flower',
            accent: P.coral,
            top: P.violet,
            collar: P.sun,
            skirt: P.violet,
            belt: P.sun,
            shoes: P.sun,
        }),
    mod_teacher08: () =>
        adult({
            moves: 'teacher',
            hair: 'long',
            hairColour: C.chestnut,
            lashes: true,
            ornament: 'hairband',
            accent: P.white,
            top: P.coralDark,
            shirt: P.cream,
            skirt: C.navy,
            shoes: C.navy,
            carries: 'pointer',
        }),
    /** The supervisor, who lets students leave the Thinking room. */
    mod_teacher09: () =>
        adult({
            moves: 'visitor',
            hair: 'short',
            hairColour: C.black,
            skin: C.tan,
            mouth: 'strict',
            hat: 'guard',
            accent: '#34508F',
            top: '#34508F',
            collar: '#34508F',
            tie: P.ink,
            trousers: '#2C3C6B',
            belt: P.ink,
            badge: P.sun,
        }),
    mod_accountant01: () =>
        adult({
            moves: 'clerk',
            hair: 'bob',
            hairColour: C.darkBrown,
            lashes: true,
            glasses: P.coralDark,
            hat: 'eyeshade',
            accent: P.mint,
            top: P.white,
            shirt: '#DCEBFF',
            tie: P.mintDark,
            skirt: C.navy,
            shoes: C.navy,
        }),
    /** The director, who patrols the classrooms. */
    mod_manager01: () =>
        adult({
            moves: 'visitor',
            hair: 'thin',
            hairColour: C.darkBrown,
            mouth: 'strict',
            glasses: P.ink,
            top: '#4A4460',
            shirt: P.white,
            tie: P.coralDark,
            trousers: '#3E3954',
            carries: 'clipboard',
        }),
    /** The sponsor. */
    mod_secretary01: () =>
        adult({
            moves: 'visitor',
            hair: 'waves',
            hairColour: C.black,
            lashes: true,
            top: P.coral,
            shirt: P.white,
            buttons: P.sun,
            skirt: P.coralDark,
            shoes: P.sun,
            carries: 'case',
        }),
    mod_cook01: () =>
        cook({
            hair: 'tidy',
            hairColour: C.black,
            skin: C.tan,
            eyes: 'glad',
            beard: 'moustache',
            hat: 'toque',
            jacket: P.white,
            apron: P.mint,
            scarf: P.coral,
        }),
    mod_cook02: () =>
        cook({
            hair: 'tidy',
            hairColour: C.blond,
            skin: C.skin,
            lashes: true,
            mouth: 'laugh',
            hat: 'starToque',
            accent: P.coral,
            jacket: P.cream,
            apron: P.coral,
            scarf: P.sun,
        }),
};
