/*
 * Draws a heap of coins, rays of light, coloured scraps and two halves of a ring. `coin` is the
 * unit that `stack` repeats and `heap` arranges. Coins and rays take their fill from the gradients
 * `top` and `ray`, which are defined in the pictures `coins` and `light`, so they need the same
 * definitions when used elsewhere.
 */
import { blocks } from './palette';
import { drawing, type Picture, rimFilter } from './picture';
import { box, gradient, group, path, shape, soft, star } from './svg';

/** A coin. `flat` is its height in relation to its width, `angle` its rotation in degrees. */
const coin = (x: number, y: number, radius: number, flat: number, angle = 0) => {
    const face = (dy: number, r: number, fill: string) =>
        shape('ellipse', { cx: 0, cy: dy, rx: r, ry: r * flat, fill });
    // The more a coin is tilted, the more of its edge shows: face on, with `flat` 1, only 3 units
    // remain, while radius 76 at 0.46 gives about 19. A `flat` above 1 would make the root NaN.
    const thick = radius * 0.24 * Math.sqrt(1 - flat * flat) + 3;
    const edge =
        face(thick, radius, '#E08A12') +
        box(-radius, 0, radius * 2, thick, '#E08A12') +
        face(thick * 0.45, radius, '#F7AE22');
    // Squeezed by the same factor as the face, so that the star seems to lie on it.
    const mark = group(
        { transform: `scale(1 ${flat})` },
        soft(star(radius * 0.46, radius * 0.23, 0, radius * 0.05), '#EFA51C', radius * 0.12),
        soft(star(radius * 0.46, radius * 0.23, 0, 0), '#FFF39A', radius * 0.12),
    );
    return group(
        { transform: `translate(${x} ${y}) rotate(${angle})` },
        ...[edge, face(0, radius, 'url(#top)'), face(0, radius * 0.82, '#F5B521')],
        ...[face(radius * 0.03, radius * 0.78, '#FFD53B'), mark],
    );
};

/**
 * The lowest coin comes first, so each next one, 21 units higher, covers the one beneath.
 */
const stack = (x: number, y: number, radius: number, count: number) =>
    Array.from({ length: count }, (_, i) => coin(x, y - i * 21, radius, 0.46)).join('');

/**
 * Rows go from back to front; the two nearly upright coins come last and lean against the heap.
 */
const heap = [
    stack(90, 216, 62, 2) + stack(470, 210, 64, 2),
    stack(262, 170, 76, 6) + stack(180, 236, 74, 5) + stack(394, 238, 74, 5),
    coin(306, 292, 72, 0.46) + coin(74, 286, 66, 0.5, -6) + coin(492, 290, 64, 0.5, 8) + coin(474, 184, 66, 0.72, 60),
    coin(140, 318, 66, 0.42, 4) + coin(418, 316, 70, 0.44, -5) + coin(270, 334, 72, 0.4),
    coin(324, 208, 76, 0.94, -14) + coin(196, 268, 78, 0.94, 10),
].join('');

/**
 * The ray widens from 16 units at the middle to 140 at its end, pointing up before it is rotated.
 */
const ray = (angle: number) =>
    path('M-8 0L-70 -560H70L8 0Z', 'url(#ray)', { transform: `translate(560 560) rotate(${angle})` });
/**
 * Rays stand about 25.7 degrees apart and are some 14 degrees wide, which leaves gaps between
 * them.
 */
const RAYS = 14;

/**
 * Positions get an offset of 20 and 10 when drawn, so the first scrap turns around 76, 170.
 */
const scraps: [x: number, y: number, color: keyof typeof blocks, angle: number][] = [
    [56, 160, 'red', 20],
    [140, 66, 'blue', -30],
    [748, 92, 'green', 40],
    [832, 210, 'yellow', -15],
    [18, 330, 'purple', 60],
    [862, 350, 'red', -50],
    [244, 26, 'yellow', 10],
    [642, 20, 'purple', -20],
];

/**
 * Both arcs run from top to bottom; sweep 0 goes counterclockwise, through the left side. Radius
 * 42 plus half the stroke reaches 49, just inside the image.
 */
const halfRing = (sweep: 0 | 1) =>
    path(`M50 8A42 42 0 0 ${sweep} 50 92`, 'none', { stroke: '#FFBD2B', 'stroke-width': 14 });

/** Images for prizes and celebrations, and for circular progress bars. */
export const rewards: Record<string, Picture> = {
    coins: drawing(
        560,
        420,
        rimFilter(6, 5, 560) + gradient('top', '#FFE05A', '#FFC42A'),
        group({ filter: 'url(#rim)' }, heap),
    ),
    /** Rays of light, drawn smaller than most screens show them, since their soft edges hide the low resolution. */
    light: drawing(
        560,
        560,
        '<linearGradient id="ray" x1="0" y1="1" x2="0" y2="0"><stop offset="0" stop-color="#FFE38A" stop-opacity=".75"/>' +
            '<stop offset="1" stop-color="#FFE38A" stop-opacity="0"/></linearGradient>',
        group({ transform: 'scale(.5)' }, ...Array.from({ length: RAYS }, (_, i) => ray((i * 360) / RAYS + 6))),
    ),
    scraps: drawing(
        920,
        410,
        ...scraps.map(([x, y, color, angle]) =>
            box(-13, -20, 26, 40, blocks[color][0], 8, {
                transform: `translate(${x + 20} ${y + 10}) rotate(${angle})`,
            }),
        ),
    ),
    /** Left half of a ring. Both halves together make a circular progress bar. */
    circle_left: drawing(100, 100, halfRing(0)),
    circle_right: drawing(100, 100, halfRing(1)),
};
