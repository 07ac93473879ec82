import { mkdir } from 'node:fs/promises';
import 'content/pictures/all';
import { P } from 'content/models/kit/palette';
import { C } from 'content/people/colours';
import type { Hair } from 'content/people/hair';
import { arm, HEAD_BACK, loop, stand, turn } from 'content/people/motion';
import type { HeadLook, PersonModel } from 'content/people/person';
import { pupil, pupilLooks } from 'content/people/pupils';
import { drawFinely } from 'content/people/round';
import { skeleton } from 'content/people/skeleton';
import { adult, cook } from 'content/people/staff';
import type { Look } from 'content/pictures/people';
import { pupils } from 'content/pictures/people';
import { photoFolder, wishes } from 'content/pictures/photos';
import { openStudio } from './photo/shoot';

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

/** The same person as a picture describes in a few words: one of the real pupils, or a grown-up. */
function personOf({ hair, behind, color, extra, mood = 'calm', dress, isCook }: Look): PersonModel {
    const known = pupils.findIndex(
        (one) => one.hair === hair && one.behind === behind && one.color === color && one.extra === extra,
    );
    if (!dress && known >= 0) return pupil({ ...pupilLooks[known], mouth: 'smile', ...moods[mood], bag: undefined });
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
        moves: 'visitor',
        top,
        shirt: P.white,
        ...(isLady ? { skirt: C.navy, buttons: P.sun } : { trousers: C.navy, tie: P.coral }),
    });
}

const rest = (build: string) =>
    loop(1, (_phase, pose) => {
        turn(pose, { head: [HEAD_BACK + 0.08, -0.06, 0.05] });
        arm(pose, 'L', 0.05, 0.12, 0.2);
        arm(pose, 'R', 0.05, 0.12, 0.2);
        stand(pose, build, 0.02);
    });
const greet = (build: string) =>
    loop(1, (phase, pose) => {
        rest(build).pose(phase, pose);
        arm(pose, 'R', 0.45, 1.35, 1.5);
    });

/** Where the camera looks, and half the height that it sees. */
const frames = {
    bust: (head: number, hat: boolean) =>
        hat ? { y: head + 0.17, size: 0.77 } : { y: head + 0.05, size: head > 1.2 ? 0.62 : 0.7 },
    figure: (head: number, hat: boolean) => {
        const height = head + (hat ? 0.8 : 0.55);
        return { y: height / 2, size: Math.max(head > 1.2 ? 1 : 1.1, height / 2 + 0.03) };
    },
};
const SIZE = { bust: [360, 360], figure: [384, 714] } as const;

/** Photographs some of those whom the game's pictures show. */
export async function photographPeople(names: string[], tell: (file: string) => void): Promise<void> {
    const people = Object.fromEntries(
        names.map((name) => [name, () => drawFinely(() => personOf(wishes.get(name)!.look))]),
    );
    const studio = await openStudio({ people, clips: { rest, greet } });
    await mkdir(photoFolder, { recursive: true });
    for (const name of names) {
        const { cut, look } = wishes.get(name)!;
        const { build } = studio.cast.figures.find(({ id }) => id === name)!;
        const head = skeleton.builds[build].head[1] + 0.3;
        const { y, size } = frames[cut](head, !!look.isCook);
        const [width, height] = SIZE[cut];
        const clip = cut === 'figure' ? 'greet' : 'rest';
        await studio.take(
            {
                people: [{ id: name, clip, at: [0, 0, 0], turn: 293 }],
                at: [0, y, 0],
                size,
                width,
                height,
                pitch: 6,
                cutout: true,
            },
            `${photoFolder}/${name}.png`,
        );
        tell(`${photoFolder}/${name}.png`);
    }
    await studio.close();
}
