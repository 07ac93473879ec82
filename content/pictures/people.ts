/*
 * Draws cartoon people from a `Look`, which picks hair, colours, mood and extras out of tables of
 * SVG pieces. Back hair is drawn first, then the clothes and last the face, so that long hair
 * falls behind the shoulders. `bust` and `figure` first ask `photoOf` for a rendered portrait and
 * fall back to the drawn version if there is none. The drawn parts share the gradient ids `skin`
 * and `hair`, so one SVG document can hold only one hair colour reliably.
 */
import { photoOf } from './photos';
import { drawing, type Picture, rimFilter, sticker } from './picture';
import { box, disc, gradient, group, line, path } from './svg';

// The origin of heads and shoulders is the middle of the face, which is 164 wide and 148 high.

const hairs = {
    short: 'M-85 2Q-94 -90 2 -94Q96 -88 85 2Q74 -10 70 -34Q44 -22 24 -42Q16 -20 -8 -28Q-34 -14 -44 -36Q-70 -18 -85 2Z',
    fringe: 'M-86 8Q-98 -88 0 -92Q98 -88 86 8Q78 -4 70 -26Q52 -14 34 -34Q10 -8 -22 -32Q-46 -8 -66 -22Q-80 -4 -86 8Z',
    parted: 'M-86 10Q-96 -92 6 -94Q98 -86 86 10Q78 -30 30 -56Q-20 -20 -66 -24Q-80 -10 -86 10Z',
    spiky: 'M-84 0Q-98 -40 -80 -64Q-62 -108 -34 -92Q-14 -122 12 -96Q44 -116 52 -84Q88 -78 84 0Q74 -14 66 -36Q48 -20 30 -40Q14 -18 -8 -36Q-26 -14 -46 -34Q-68 -18 -84 0Z',
    thin: 'M-84 0Q-92 -30 -78 -50Q-66 -34 -70 -12ZM84 0Q92 -30 78 -50Q66 -34 70 -12Z',
};

/**
 * Hair that `backHair` draws beneath everything else. Apart from `tuft`, a shape chosen here also
 * changes the clothes and legs in `figure`.
 */
const behinds = {
    tails: 'M72 -58Q128 -104 126 -24Q124 24 98 26Q84 4 72 -30ZM-72 -58Q-128 -104 -126 -24Q-124 24 -98 26Q-84 4 -72 -30Z',
    bob: 'M-90 -20Q-104 62 -62 66Q0 84 62 66Q104 62 90 -20Z',
    long: 'M-90 -20Q-112 112 -66 118H66Q112 112 90 -20Z',
    bun: 'M-34 -96A34 30 0 1 1 34 -96Z',
    tuft: 'M-14 -88Q-26 -128 14 -122Q4 -112 22 -88Z',
};

/**
 * Start and end of the hair gradient. `as const` keeps each entry a pair, so that it can be spread
 * into the arguments of `gradient`.
 */
const colors = {
    black: ['#4A4350', '#2A2530'],
    brown: ['#8A5738', '#52321F'],
    ginger: ['#F0A35C', '#BC6A2C'],
    navy: ['#4A5B8C', '#262F4E'],
    grey: ['#D9D6D2', '#A9A49E'],
} as const;

/**
 * Each extra is a list of pieces that `face` adds after the hair, so glasses and caps lie above
 * it. The flower repeats one petal, 12 units below the middle at 62 -74, in turns of 72 degrees.
 */
const extras = {
    glasses: [-29, 29].map((x) =>
        disc(x, 16, 24, '#FFF', { 'fill-opacity': 0.35, stroke: '#35405C', 'stroke-width': 6 }),
    ),
    sunglasses: [
        box(-60, 0, 52, 32, '#2A2530', 14),
        box(8, 0, 52, 32, '#2A2530', 14),
        line('M-10 10H10', '#2A2530', 7),
    ],
    moustache: [path('M-30 44Q-14 30 0 40Q14 30 30 44Q14 54 0 48Q-14 54 -30 44Z', '#6B4630')],
    beard: [path('M-66 26Q-60 92 0 92Q60 92 66 26Q40 52 0 46Q-40 52 -66 26Z', '#D9D6D2')],
    cap: [
        path('M-84 -44Q-80 -112 0 -114Q80 -112 84 -44Q0 -70 -84 -44Z', '#3E9FE9'),
        line('M-80 -44Q0 -70 96 -40', '#2473B8', 14),
    ],
    bow: [path('M52 -78L88 -104V-52ZM52 -78L16 -104V-52Z', '#FF6B57'), disc(52, -78, 10, '#E4503E')],
    flower: [
        ...[0, 72, 144, 216, 288].map((turn) => disc(62, -62, 12, '#FF9DB5', { transform: `rotate(${turn} 62 -74)` })),
        disc(62, -74, 9, '#FFE06A'),
    ],
    pencil: [line('M66 -24L104 -44', '#FFC640', 12), line('M104 -44l10 -5', '#5C3A21', 8)],
};

const cookHat =
    path('M-64 -52Q-118 -84 -74 -124Q-50 -160 0 -140Q50 -160 74 -124Q118 -84 64 -52Z', '#FFF') +
    box(-66, -66, 132, 26, '#E9EEF5', 10);

export type Mood = 'calm' | 'glad' | 'sad' | 'cross' | 'sleepy';

/**
 * The `Record` type forces a new mood to get a mouth here, whereas `brows` may lack it and `face`
 * then draws no brows.
 */
const mouths: Record<Mood, string> = {
    calm: line('M-10 37Q0 46 10 37', '#C4524F', 5),
    glad:
        path('M-20 34Q0 38 20 34Q16 62 0 62Q-16 62 -20 34Z', '#B5403C') +
        path('M-12 52Q0 46 12 52Q8 62 0 62Q-8 62 -12 52Z', '#FF9488'),
    sad: line('M-11 46Q0 36 11 46', '#C4524F', 5),
    cross: line('M-12 44Q0 36 12 44', '#C4524F', 6),
    sleepy: disc(0, 44, 8, '#C4524F'),
};

const openEye = (x: number) =>
    group(
        { transform: `translate(${x} 14)` },
        '<ellipse rx="10.5" ry="17" fill="#3A2B3F"/><ellipse cx="-3" cy="-7" rx="4.5" ry="6" fill="#FFF"/>',
        '<ellipse cx="3" cy="8" rx="2.6" ry="3" fill="#9A7BE8"/>',
    );
const closedEye = (x: number) => line(`M${x - 11} 16Q${x} 24 ${x + 11} 16`, '#3A2B3F', 6);
const brows: Partial<Record<Mood, string>> = {
    cross: line('M-44 -14L-16 -4M44 -14L16 -4', '#3A2B3F', 7),
    sad: line('M-42 -4L-18 -14M42 -4L18 -14', '#3A2B3F', 6),
};

/**
 * The values also make up the file name in `photoOf`, so changing a look asks for another
 * portrait. `dress` has to start with `#`, because the name drops its first character.
 */
export interface Look {
    hair: keyof typeof hairs | 'none';
    behind?: keyof typeof behinds;
    color: keyof typeof colors;
    extra?: keyof typeof extras;
    mood?: Mood;
    /** Colour of the clothes, or of a cook's scarf. */
    dress?: string;
    isCook?: boolean;
}

const skin =
    '<radialGradient id="skin" cx=".38" cy=".28" r=".8"><stop offset="0" stop-color="#FFE4C8"/><stop offset=".5" stop-color="#FFD3AC"/><stop offset="1" stop-color="#F0B488"/></radialGradient>';

/**
 * Relies on the gradient `hair`, which `face` defines. References by id don't depend on order, so
 * drawing this before `face` works, but drawing it without `face` would lose the colour.
 */
const backHair = ({ behind }: Look) => (behind ? path(behinds[behind], 'url(#hair)') : '');

/**
 * The pieces are listed from back to front, so the hat covers the hair. The default mood is the
 * same as in `photoOf`; otherwise a look without a mood would differ between drawing and portrait.
 */
function face({ hair, color, extra, mood = 'calm', isCook }: Look): string {
    const eye = mood === 'sleepy' ? closedEye : openEye;
    return [
        skin + gradient('hair', ...colors[color]),
        '<ellipse cx="-78" cy="12" rx="13" ry="15" fill="url(#skin)"/><ellipse cx="78" cy="12" rx="13" ry="15" fill="url(#skin)"/>',
        '<ellipse rx="82" ry="74" fill="url(#skin)"/>',
        eye(-27) + eye(27) + (brows[mood] ?? ''),
        disc(-50, 34, 11, '#FF9488', { 'fill-opacity': 0.6 }) + disc(50, 34, 11, '#FF9488', { 'fill-opacity': 0.6 }),
        mouths[mood],
        hair === 'none' ? '' : path(hairs[hair], 'url(#hair)'),
        ...(extra ? extras[extra] : []),
        isCook ? cookHat : '',
    ].join('');
}

/**
 * Unlike `bust`, this doesn't look for a portrait, so the head stays a drawing whatever files
 * exist.
 */
export const head = (look: Look) => backHair(look) + face(look);

const uniform = '#4C8AF0';
/**
 * The clothes reach down to y 150, which `bust` maps to 275 at a scale of .98. That is past the
 * edge of its square, so the hem is cut off.
 */
const shoulders = (dress: string) =>
    [
        path('M-84 150Q-82 74 -30 66H30Q82 74 84 150Z', dress),
        path('M-32 64Q0 84 32 64Q28 92 0 94Q-28 92 -32 64Z', '#FFF'),
    ].join('');

/** Head and shoulders in a square of 256 by 256. Cooks are drawn smaller and lower, to leave room for their hats. */
export function bust(look: Look): string {
    // The call also records the look in `requestedPhotos`, so it is needed even when no file
    // exists yet.
    const photo = photoOf('bust', look, 256);
    if (photo) return photo;
    // The hat rises about 140 above the middle of the face. At the usual place its top would be at
    // 128 - 137 = -9, outside the square; at .8 and 156 it is at 44.
    const place = look.isCook ? 'translate(128 156) scale(.8)' : 'translate(128 128) scale(.98)';
    return group(
        { transform: place },
        backHair(look),
        shoulders(look.isCook ? '#FFF' : (look.dress ?? uniform)),
        face(look),
    );
}

export const portrait = (look: Look, size = 148): Picture => sticker(bust(look), { size, rim: 8, pad: 12 });

const limb = (d: string, fill: string) => line(d, fill, 30);

/** A whole person who raises a hand to greet, drawn in a box of 256 by 476 and scaled to `height`. */
export function figure(look: Look, height: number): Picture {
    const frame = (inside: string) => {
        // Keeps the proportions of the box: a height of 944 gives 507.7, rounded to 508.
        const width = Math.round((height * 256) / 476);
        return drawing(width, height, `<svg width="${width}" height="${height}" viewBox="0 0 256 476">${inside}</svg>`);
    };
    // The filter's region is a square of 476, the height of the box. With the default of 256,
    // everything below the waist would be cut off.
    const rimmed = (inside: string) => `${rimFilter(5, 3, 476)}<g filter="url(#rim)">${inside}</g>`;
    const photo = photoOf('figure', look, 476);
    if (photo) return frame(rimmed(photo));
    const dress = look.dress ?? uniform;
    // Back hair other than the tuft gives a flared dress and skin-coloured legs; without it, the
    // figure gets straight clothes and blue legs.
    const isGirl = Boolean(look.behind) && look.behind !== 'tuft';
    const legs = isGirl ? '#FFE4C8' : '#43509A';
    const body = [
        limb('M104 360V428M152 360V428', legs),
        box(80, 424, 40, 28, '#FF6B57', 13) + box(136, 424, 40, 28, '#FF6B57', 13),
        limb('M84 268Q58 296 60 330', '#FFE4C8') + limb('M172 268Q204 256 214 218', '#FFE4C8'),
        path(isGirl ? 'M90 244H166L192 378Q128 396 64 378Z' : 'M86 244H170L174 376Q128 388 82 376Z', dress),
        line('M92 262Q76 276 70 294M164 262Q184 262 196 246', dress, 34),
        path('M94 240Q128 266 162 240Q158 268 128 272Q98 268 94 240Z', '#FFF'),
    ];
    // Tails reach 126 to each side. At 1.16 they would extend 146 from the middle of a box that
    // has only 128 on each side; at 0.98 they take 123.
    const size = look.behind === 'tails' ? 0.98 : 1.16;
    const top = (inside: string) => group({ transform: `translate(128 146) scale(${size})` }, inside);
    // Without back hair this stays an empty string, so no empty group is added.
    const drawn = backHair(look) && top(backHair(look));
    const inner = `${skin}${gradient('hair', ...colors[look.color])}${drawn}${body.join('')}${top(face(look))}`;
    return frame(rimmed(inner));
}

/** The fourteen students, in the order of their models. */
export const students: Look[] = [
    { hair: 'short', behind: 'tuft', color: 'navy' },
    { hair: 'spiky', color: 'black' },
    { hair: 'parted', color: 'brown' },
    { hair: 'fringe', behind: 'tails', color: 'brown' },
    { hair: 'short', color: 'black', extra: 'glasses' },
    { hair: 'fringe', behind: 'bob', color: 'ginger', extra: 'bow' },
    { hair: 'spiky', color: 'ginger' },
    { hair: 'short', color: 'brown', extra: 'cap' },
    { hair: 'parted', color: 'navy', extra: 'pencil' },
    { hair: 'fringe', behind: 'long', color: 'black', extra: 'flower' },
    { hair: 'fringe', behind: 'tails', color: 'ginger' },
    { hair: 'parted', behind: 'bob', color: 'navy' },
    { hair: 'spiky', color: 'brown', extra: 'glasses' },
    { hair: 'short', color: 'ginger' },
];
