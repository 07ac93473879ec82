/*
 * Draws the plants, ground, fence and clouds around the school. Plants are drawn about a point on
 * the ground and then placed, while the ground and fence use page units directly. Most results are
 * markup for a shared layer, but a cloud comes as a troupe with its own layer because it moves.
 * The lines between the paving stones are computed from `halfWay`, which has to agree with the
 * outline of the path in `ground`.
 */
import { box, group, layer, line, oval, path, place, shade, troupe, white } from './draw';

// Position and radius of each ball of a crown, from back to front.
const crown = [
    ...[
        [-74, 18, 46],
        [74, 20, 46],
        [-48, 52, 44],
        [46, 54, 44],
        [0, 60, 46],
        [-66, -32, 48],
        [66, -30, 48],
    ],
    ...[
        [-28, -68, 48],
        [32, -66, 46],
        [0, 8, 66],
        [-38, -14, 46],
        [36, -12, 44],
        [-4, -40, 46],
        [14, 28, 40],
    ],
];

/**
 * The point (x, y) is the foot of the trunk, and `paint` is a gradient id. The gradient fits
 * itself to each ball separately, so every ball of the crown gets its own highlight.
 */
export const tree = (x: number, y: number, size: number, paint: string) =>
    group(
        place(x, y, size),
        oval(0, 0, 92, 17, shade, { opacity: 0.2 }),
        path('M-15 0 Q-9 -40 -11 -92 L13 -92 Q11 -40 17 0 Q0 7 -15 0Z', '#9C6242'),
        path('M4 -92 L13 -92 Q11 -40 17 0 Q10 3 5 3 Q7 -50 4 -92Z', '#7E4A30'),
        group({ transform: 'translate(0 -168)' }, ...crown.map(([cx, cy, r]) => oval(cx, cy, r, r, `url(#${paint})`))),
    );

export const bush = (x: number, y: number, size: number) =>
    group(
        place(x, y, size),
        oval(0, 0, 62, 9, shade, { opacity: 0.18 }),
        ...[
            [-34, -20, 25],
            [34, -20, 25],
            [0, -29, 33],
        ].map(([cx, cy, r]) => oval(cx, cy, r, r, 'url(#bush)')),
    );

/**
 * x is the first bloom, not the left edge. With 8 blooms at a step of 27 the hedge is 7 * 27 + 44
 * = 233 wide, which leaves 22 units beyond the outer blooms.
 */
export const flowers = (x: number, y: number, count: number, step: number) => {
    const colors = ['#FF6B57', '#FFFDF6', '#FFC640', '#9A7BE8', '#FFA9C3'];
    const blooms = Array.from({ length: count }, (_, i) => {
        // Blooms alternate between two heights, -8 and 5.
        const [cx, cy] = [i * step, (i % 2) * 13 - 8];
        // Five petals, 72 degrees apart. The rotation names the bloom's own centre, as it would
        // otherwise turn about the origin of the row.
        const petals = [0, 72, 144, 216, 288].map((turn) =>
            oval(cx, cy - 7, 5, 6.5, colors[i % colors.length], { transform: `rotate(${turn} ${cx} ${cy})` }),
        );
        // Petals of colour 2 are as yellow as the usual centre, so those blooms get a brown one to
        // stay visible.
        return petals.join('') + oval(cx, cy, 4, 4, i % colors.length === 2 ? '#B9713D' : '#FFC640');
    });
    const width = (count - 1) * step + 44;
    return group(
        place(x, y),
        box(-22, -14, width, 38, '#4F9E45', 19),
        box(-22, -20, width, 36, '#6CC64B', 18),
        ...blooms,
    );
};

/** Returns half the width of the path at `y`. */
const halfWay = (y: number) => 74 + (y - 1196) * 0.348;

/**
 * The gaps grow from 52 to 130 towards the viewer, which gives the path its depth. The last row
 * draws no line of its own and just ends the joints above it.
 */
const rows = [1238, 1290, 1352, 1424, 1508, 1604, 1712, 1830, 1960];

const stones = rows.slice(0, -1).map((y, i) => {
    const next = rows[i + 1];
    // Shares of half the path's width. Odd rows have three joints and even rows two, so joints do
    // not line up from row to row, and scaling with `halfWay` makes them fan out downwards.
    const joints = (i % 2 ? [-0.66, 0, 0.66] : [-0.33, 0.33]).map(
        (part) => `M${512 + halfWay(y) * part} ${y} L${512 + halfWay(next) * part} ${next}`,
    );
    const across = `M${512 - halfWay(y)} ${y} H${512 + halfWay(y)}`;
    // One path for the whole row, so the transparent strokes do not darken where they cross.
    return line(`${across} ${joints.join(' ')}`, '#E0C294', 4 + i * 0.5, { opacity: 0.75 });
});

/**
 * Reaches well past both sides of the page. The white edges come last and cover the ends of the
 * stone lines. `halfWay` follows this outline: 74 at y = 1196 and about 340 at y = 1960.
 */
export const ground = group(
    {},
    path('M-400 1090 Q-60 960 260 1070 T900 1050 T1500 1080 V1300 H-400Z', 'url(#hill)'),
    path('M-400 1168 Q512 1130 1424 1168 V1960 H-400Z', 'url(#lawn)'),
    path('M438 1196 H586 L852 1960 H172Z', 'url(#way)'),
    ...stones,
    line('M438 1196 L172 1960 M586 1196 L852 1960', white, 11),
);

/**
 * One picket for every full 30 units; what remains at the right end has rails alone. From -400 to
 * 404 that makes 26 pickets.
 */
export const fence = (from: number, to: number) =>
    group(
        {},
        box(from, 1196, to - from, 9, '#F3E3C8', 4),
        box(from, 1220, to - from, 9, '#F3E3C8', 4),
        ...Array.from({ length: Math.floor((to - from) / 30) }, (_, i) =>
            path(`M${from + 6 + i * 30} 1242 v-56 l9 -12 l9 12 v56Z`, white),
        ),
    );

/**
 * There is no x: the picture is centred on the page's left edge, and the animation has to carry it
 * across. `delay` is negated, so 12 means that the cloud starts 12 seconds into its drift.
 */
export const cloud = (y: number, size: number, time: number, delay: number) => {
    const picture = group(
        place(0, y, size),
        path('M-110 30 a40 40 0 0 1 14 -78 a62 62 0 0 1 112 -20 a48 48 0 0 1 80 38 a32 32 0 0 1 2 60Z', '#D3EEFA'),
        path('M-110 20 a38 38 0 0 1 14 -72 a62 62 0 0 1 112 -18 a48 48 0 0 1 80 36 a28 28 0 0 1 2 54Z', white),
    );
    // Must enclose the scaled picture. For y = 470 and size 0.9 it is [-135, 371, 270, 135].
    const frame = [-150 * size, y - 110 * size, 300 * size, 150 * size];
    return troupe('drift', `animation-duration:${time}s;animation-delay:${-delay}s`, layer('part', frame, picture));
};
