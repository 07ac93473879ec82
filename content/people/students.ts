import type { Colour } from 'content/models/kit/colour';
import { P } from 'content/models/kit/palette';
import { join } from 'content/models/kit/shape';
import { bind, shown } from './bind';
import { arm, kerchief, lapBones, leg, satchel, skirt } from './clothes';
import { C } from './colours';
import { both } from './head';
import { type HeadLook, headOf, type PersonModel } from './person';
import { turned } from './round';
import { BACK } from './shown';
import { skeleton } from './skeleton';
import { held } from './things';

interface Look extends HeadLook {
    /**
     * "jacket" is white with blue shoulders, "vest" a blue vest over a white shirt, "skirt" the same vest with a skirt.
     */
    wears: 'jacket' | 'vest' | 'skirt';
    bag?: Colour;
}

const OUTLINE = [
    0.17, 0.305, 0.2, 0.33, 0.205, 0.375, 0.205, 0.38, 0.2, 0.5, 0.188, 0.585, 0.187, 0.59, 0.165, 0.68, 0.125, 0.755,
    0.07, 0.79,
];

export function student(look: Look): PersonModel {
    const { skin = C.skin, wears, bag } = look;
    const isJacket = wears === 'jacket';
    const inSkirt = wears === 'skirt';
    const body = turned(OUTLINE, 12, ([, y]) => (isJacket && y > 0.378 && y < 0.588 ? P.white : P.cobalt), 80);
    const collar = turned([0.12, 0.738, 0.17, 0.738, 0.115, 0.803, 0.07, 0.808], 11, P.white, 60);
    const shape = join(
        bind(([, y]) => (y > 0.62 ? 'chest' : y > 0.45 ? 'waist' : 'hips'), body.scale(1, 1, 0.86)),
        bind('chest', join(collar.scale(1, 1, 0.9), turned([0.085, 0.74, 0.08, 0.86], 7, skin), kerchief(P.coral))),
        both((side) => arm(side, P.white, skin, isJacket ? P.cobalt : undefined)),
        both((side) => leg(side, inSkirt ? undefined : C.navy, skin, P.white, inSkirt ? '#7A4636' : P.coral)),
        headOf({ lashes: inSkirt, ...look }, 1.1),
        held(skeleton.builds.student.holdR as [number, number, number], 'spoon', 'pencil', 'cup'),
    );
    if (inSkirt) shape.add(bind(lapBones(0.4), skirt(C.navy)));
    if (bag) shape.add(bind('chest', shown(BACK.bag, satchel(bag, OUTLINE))));
    return { build: 'student', moves: 'student', shape };
}

/** Looks of the fourteen students. No two have the same outline of hair and hat. */
export const studentLooks: Look[] = [
    { hair: 'tuft', hairColour: C.blue, wears: 'jacket', bag: P.sun },
    { hair: 'spikes', hairColour: C.black, wears: 'jacket', bag: P.coral, mouth: 'laugh' },
    { hair: 'combed', hairColour: C.chestnut, wears: 'vest', bag: P.violet },
    { hair: 'pigtails', hairColour: C.darkBrown, wears: 'skirt', bag: P.coral },
    { hair: 'bowl', hairColour: C.black, skin: C.tan, wears: 'vest', bag: P.mint, glasses: '#5B4A6E' },
    { hair: 'bob', hairColour: C.ginger, wears: 'skirt', bag: P.pink, ornament: 'bow', mouth: 'laugh' },
    { hair: 'messy', hairColour: C.ginger, wears: 'jacket', bag: P.mint, mouth: 'laugh' },
    { hair: 'short', hairColour: C.darkBrown, skin: C.tan, wears: 'jacket', bag: P.sun, hat: 'cap', accent: P.cobalt },
    { hair: 'quiff', hairColour: C.blue, wears: 'vest', bag: P.coral, ornament: 'pencil', accent: P.sun },
    { hair: 'long', hairColour: C.red, wears: 'skirt', bag: P.violet, ornament: 'catEars', accent: P.mint },
    { hair: 'plaits', hairColour: C.ginger, skin: C.tan, wears: 'skirt', bag: P.mint, hat: 'sunhat' },
    { hair: 'flips', hairColour: C.blue, wears: 'skirt', bag: P.sun, ornament: 'clips', mouth: 'laugh' },
    { hair: 'curls', hairColour: C.darkBrown, skin: C.brown, wears: 'jacket', bag: P.coral, eyes: 'glad' },
    { hair: 'short', hairColour: C.blond, skin: C.tan, wears: 'vest', bag: P.sun, hat: 'beret' },
];

export const students: Record<string, () => PersonModel> = Object.fromEntries(
    studentLooks.map((look, i) => [`mod_student${String(i + 1).padStart(2, '0')}`, () => student(look)]),
);
