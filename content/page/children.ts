/*
 * Turns a list of looks into SVG markup for three children, plus the shadows under them. Limbs,
 * clothes and head are drawn in the child's own units, with the feet at the origin and y growing
 * negative upwards, and `place` then scales them and moves them to `at`. Hair shapes use the
 * colour word `currentColor` as a placeholder, which `body` swaps for the child's own gradient. A
 * waving arm gets a layer of its own so that it can move apart from the body, and a troupe holds
 * both.
 */
import { box, group, layer, line, oval, path, place, shade, troupe, white } from './draw';

/**
 * Drawn around its own origin, because `head` moves the whole face 14 units below the middle of
 * the head.
 */
const eyes = group(
    {},
    ...[-27, 27].map((x) =>
        group(
            place(x, 0),
            oval(0, 0, 10.5, 17, '#3A2B3F'),
            oval(-3, -7, 4.5, 6, '#FFFFFF'),
            oval(3, 8, 2.6, 3, '#9A7BE8'),
        ),
    ),
    ...[-50, 50].map((x) => oval(x, 19, 13, 8, '#FF9488', { opacity: 0.75 })),
    line('M-10 21 Q0 31 10 21', '#C4524F', 4.5),
);

/**
 * The arm is drawn for the right of the screen. A `side` of -1 mirrors it about x = 0, so the hand
 * at 57 lands at -57.
 */
const hangingArm = (side: number) =>
    group(
        { transform: `scale(${side} 1)` },
        line('M32 -104 Q56 -88 57 -60', white, 28),
        oval(57, -46, 12, 12, 'url(#skin)'),
    );

/**
 * Also drawn for the right. `child` mirrors it when the left arm waves.
 */
const raisedArm = line('M40 -100 Q74 -106 86 -140', white, 27) + oval(89, -153, 13, 13, 'url(#skin)');

interface Child {
    /** Where the feet stand, and how large the child is. */
    at: [x: number, y: number, size: number];
    /**
     * Id of a gradient in `paints`, used for everything drawn in `currentColor`.
     */
    paint: string;
    /**
     * Path data, not a colour, measured from the middle of the head.
     */
    hair: string;
    /** Drawn behind the head, such as pigtails. */
    behind?: string;
    /** Drawn in front of the head, such as a cap. */
    before?: string;
    bag: string;
    skirt?: boolean;
    /** The arm that waves: -1 is the left one on the screen, 1 the right one. */
    waves?: number;
}

/**
 * The tops of the legs need no finish, since `clothes` is painted over them later. With a skirt
 * they are thin and skin-coloured, otherwise wide enough to read as trousers.
 */
const legs = ({ skirt }: Child) =>
    [-19, 19]
        .flatMap((foot) => [
            line(`M${foot} -46 V-14`, skirt ? '#FFE4C8' : '#43509A', skirt ? 16 : 26),
            box(foot - 18, -14, 36, 15, white, 7),
            box(foot - 17, -25, 34, 18, skirt ? '#8A4636' : '#FF6B57', 9),
        ])
        .join('');

const clothes = ({ skirt, bag }: Child) =>
    skirt
        ? path('M-31 -122 H31 Q35 -78 54 -44 Q0 -28 -54 -44 Q-35 -78 -31 -122Z', 'url(#dress)') +
          path('M-39 -76 Q0 -66 39 -76 Q44 -58 54 -44 Q0 -28 -54 -44 Q-44 -58 -39 -76Z', '#43509A') +
          line('M-25 -120 Q-24 -96 -27 -78 M25 -120 Q24 -96 27 -78', bag, 9)
        : path('M-33 -122 H33 Q42 -80 40 -42 Q0 -32 -40 -42 Q-42 -80 -33 -122Z', 'url(#dress)') +
          line('M-25 -120 Q-24 -96 -27 -78 M25 -120 Q24 -96 27 -78', bag, 9);

const collar = [
    path('M-34 -128 Q0 -110 34 -128 Q30 -106 0 -104 Q-30 -106 -34 -128Z', white),
    path('M0 -112 L-14 -86 L-2 -94 L0 -80 L3 -94 L14 -86Z', '#FF6B57'),
    oval(0, -110, 8, 7, '#E4503E'),
];

/**
 * Order matters: `behind` comes before the ears and face so that they cover it, and `before` comes
 * after the hair so that a cap lies on top of it.
 */
const head = ({ hair, behind = '', before = '' }: Child) =>
    group(
        { transform: 'translate(0 -190)' },
        behind,
        oval(-78, 12, 13, 15, 'url(#skin)'),
        oval(78, 12, 13, 15, 'url(#skin)'),
        oval(0, 0, 82, 74, 'url(#skin)'),
        group({ transform: 'translate(0 14)' }, eyes),
        path(hair, 'currentColor'),
        before,
    );

/**
 * Later strings paint over earlier ones: the bag lies behind the clothes, the left arm is partly
 * covered by them, and the right arm lies on top. An arm that waves is left out here, as `child`
 * draws it; without `waves` both arms hang. The colour swap comes last so that it also reaches
 * `behind` and `before`.
 */
const body = (look: Child) =>
    [
        legs(look),
        box(-46, -120, 92, 74, look.bag, 20),
        look.waves === -1 ? '' : hangingArm(-1),
        clothes(look),
        look.waves === 1 ? '' : hangingArm(1),
        ...collar,
        head(look),
    ]
        .join('')
        .replaceAll('currentColor', `url(#${look.paint})`);

/** A layer for a part of a child. The numbers are the layer's middle (x, y) and half its size, in the child's units. */
const childLayer = (name: string, { at: [x, y, size] }: Child, [middle, height, room]: number[], inside: string) =>
    layer(
        name,
        [x + (middle - room) * size, y + (height - room) * size, 2 * room * size, 2 * room * size],
        group(place(x, y, size), inside),
    );

/**
 * The index gives the children different phases: the third one gets a delay of -1.4s, which starts
 * its animation 1.4 seconds in.
 */
const child = (look: Child, i: number) => {
    const { waves } = look;
    // This markup does not pass through `body`, so `currentColor` would not be replaced in it.
    const arm = waves && group({ transform: `scale(${waves} 1)` }, raisedArm);
    // Both frames must enclose their drawing. For the first child the body frame starts at x = 352
    // - 165 * 1.12 = 167.2 and is 330 * 1.12 = 369.6 wide.
    return troupe(
        'hop',
        `animation-delay:${i * -0.7}s`,
        childLayer('part', look, [0, -150, 165], body(look)),
        arm ? childLayer(waves > 0 ? 'part wave' : 'part wave back', look, [34 * waves, -104, 90], arm) : '',
    );
};

const fringe =
    'M-86 8 Q-98 -88 0 -92 Q98 -88 86 8 Q78 -4 70 -26 Q52 -14 34 -34 Q10 -8 -22 -32 Q-46 -8 -66 -22 Q-80 -4 -86 8Z';
const shortHair =
    'M-85 2 Q-94 -90 2 -94 Q96 -88 85 2 Q74 -10 70 -34 Q44 -22 24 -42 Q16 -20 -8 -28 Q-34 -14 -44 -36 Q-70 -18 -85 2Z';

/**
 * Joined into one string because `behind` holds a single piece of markup. The hair takes the
 * child's gradient, while the bands keep their fixed colour.
 */
const tails = [-1, 1]
    .map((side) =>
        group(
            { transform: `scale(${side} 1)` },
            path('M72 -58 Q128 -104 126 -24 Q124 24 98 26 Q84 4 72 -30Z', 'currentColor'),
            oval(78, -48, 13, 13, '#FF6B57'),
        ),
    )
    .join('');

/**
 * The list runs from back to front: the last child stands lowest and is the largest, so it has to
 * be drawn over the other two.
 */
const looks: Child[] = [
    {
        at: [352, 1560, 1.12],
        paint: 'brown',
        hair: fringe,
        behind: tails,
        bag: '#FF6B57',
        skirt: true,
        waves: -1,
    },
    {
        at: [664, 1532, 1.06],
        paint: 'navy',
        hair: shortHair,
        before: path('M-14 -88 Q-26 -128 14 -122 Q4 -112 22 -88Z', 'currentColor'),
        bag: '#5CCFB0',
        waves: 1,
    },
    {
        at: [512, 1676, 1.22],
        paint: 'ginger',
        hair: fringe,
        behind: path('M-88 -10 Q-104 56 -66 62 Q0 80 66 62 Q104 56 88 -10Z', 'currentColor'),
        before:
            path('M-84 -40 Q-80 -116 0 -118 Q80 -116 84 -40 Q0 -66 -84 -40Z', '#FFC640') +
            path('M-86 -50 Q0 -84 86 -50 L88 -36 Q0 -68 -88 -36Z', '#FF6B57') +
            path('M-88 -38 Q0 -70 88 -38 Q122 -28 114 -18 Q0 -56 -114 -18 Q-122 -28 -88 -38Z', '#FFB21F'),
        bag: '#9A7BE8',
        skirt: true,
    },
];

/**
 * Kept out of the troupes, so a shadow stays on the ground while its child moves.
 */
export const shadows = looks.map(({ at }) => group(place(...at), oval(0, 2, 62, 13, shade, { opacity: 0.24 })));

export const children = looks.map(child);
