import { P } from 'content/models/kit/palette';
import { type Look, students } from 'content/pictures/people';
import { staffLooks } from 'content/pictures/staff';
import { C } from './colours';
import type { Hair } from './hair';
import type { HeadLook, PersonModel } from './person';
import { adult, cook } from './staff';
import { student, studentLooks } from './students';

const hairs: Record<Look['hair'], Hair> = {
    short: 'short',
    fringe: 'bowl',
    parted: 'combed',
    spiky: 'spikes',
    thin: 'thin',
    none: 'thin',
};
const behinds: Record<NonNullable<Look['behind']>, Hair> = {
    tails: 'pigtails',
    bob: 'bob',
    long: 'long',
    bun: 'knot',
    tuft: 'tuft',
};
const colours: Record<Look['color'], string> = {
    black: C.black,
    brown: C.darkBrown,
    ginger: C.ginger,
    navy: C.blue,
    grey: C.grey,
};
const extras: Record<NonNullable<Look['extra']>, Partial<HeadLook>> = {
    glasses: { glasses: '#5B4A6E' },
    sunglasses: { sunglasses: true },
    moustache: { beard: 'moustache' },
    beard: { beard: 'full' },
    cap: { hat: 'cap', accent: P.cobalt },
    bow: { ornament: 'bow' },
    flower: { ornament: 'flower', accent: P.pink },
    pencil: { ornament: 'pencil', accent: P.sun },
};
const moods: Record<NonNullable<Look['mood']>, Partial<HeadLook>> = {
    calm: {},
    glad: { mouth: 'laugh' },
    sad: { mouth: 'sad' },
    cross: { mouth: 'strict' },
    sleepy: { eyes: 'sleepy' },
};

type Trade = 'visitor' | 'teacher' | 'clerk';

/** Makes the person in a portrait: a student, a cook or another adult. Other adults move like their `trade`. */
export function personOf(
    { hair, behind, color, extra, mood = 'calm', dress, isCook }: Look,
    trade: Trade = 'visitor',
): PersonModel {
    const known = students.findIndex(
        (one) => one.hair === hair && one.behind === behind && one.color === color && one.extra === extra,
    );
    if (!dress && known >= 0)
        return student({ ...studentLooks[known], mouth: 'smile', ...moods[mood], bag: undefined });
    const isLady = !!behind && behind !== 'tuft';
    const look: HeadLook = {
        hair: behind ? behinds[behind] : hairs[hair],
        hairColour: colours[color],
        lashes: isLady,
        ...(extra && extras[extra]),
        ...moods[mood],
    };
    if (isCook) {
        const below: Hair = isLady ? 'tucked' : 'tidy';
        const eyes = mood === 'glad' ? 'glad' : 'open';
        return cook({
            ...look,
            hair: below,
            hat: 'toque',
            eyes,
            jacket: P.white,
            apron: P.mint,
            scarf: dress ?? P.coral,
        });
    }
    const top = dress ?? P.cobalt;
    return adult({
        ...look,
        moves: trade,
        carries: trade === 'teacher' ? 'pointer' : undefined,
        top,
        shirt: P.white,
        ...(isLady ? { skirt: C.navy, buttons: P.sun } : { trousers: C.navy, tie: P.coral }),
    });
}

/** Bodies of all candidates, made from the looks of their portraits. */
export const hired: Record<string, () => PersonModel> = Object.fromEntries(
    Object.entries(staffLooks).map(([id, look]) => [
        `mod_hired${id}`,
        () => personOf(look, id.startsWith('9') ? 'teacher' : 'clerk'),
    ]),
);
