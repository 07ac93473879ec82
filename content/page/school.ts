/*
 * Draws the school from the front in page units, symmetric about x = 512. Windows and doors are
 * small drawings that `wing` and `school` repeat at different positions. The result is split by
 * movement: `school` is still markup for a shared layer, while `schoolLife` holds separate layers
 * for the flag and the clock's long hand. Those layers repeat positions from the still drawing, so
 * the flagpole and the clock cannot be moved in one place alone.
 */
import { box, group, layer, line, oval, path, place, shade, shape, white } from './draw';

/**
 * Runs from back to front: shadow, frame, glass, glare, curtains, middle bar and sill. The bar
 * follows the curtains so that it stays visible where they meet it.
 */
const pane = (x: number, y: number) =>
    group(
        place(x, y, 0.84),
        box(-5, -1, 88, 100, shade, 10, { opacity: 0.14 }),
        box(-6, -8, 90, 102, white, 10),
        box(3, 1, 72, 84, 'url(#glass)', 5),
        path('M12 60 L46 4 L60 4 L26 60Z', '#FFFFFF', { opacity: 0.45 }),
        path('M3 1 H27 Q24 36 3 50Z M75 1 H51 Q54 36 75 50Z', '#FFC640'),
        path('M3 1 H15 Q13 30 3 41Z M75 1 H63 Q65 30 75 41Z', '#FFD970'),
        box(36, 1, 6, 84, white),
        box(-12, 92, 102, 12, white, 6),
    );

/**
 * x is the left wall, and heights are fixed page units. Each of the three columns holds two
 * windows, one per floor. The roof lines start 35.5 apart at the top and end 45 apart, so they fan
 * out with the slope, and the white eaves then cover their lower ends.
 */
const wing = (x: number) =>
    group(
        place(x, 0),
        box(0, 840, 300, 330, 'url(#wall)'),
        box(0, 1096, 300, 50, '#9BE3CA'),
        box(0, 1088, 300, 10, white),
        box(0, 1144, 300, 28, '#FF9E7A'),
        box(0, 1166, 300, 12, '#D9705A'),
        ...[24, 113, 202].flatMap((left) => [pane(left, 874), pane(left, 984)]),
        path('M-20 842 L22 762 H278 L320 842Z', 'url(#roof)'),
        ...[0, 1, 2, 3, 4, 5, 6, 7].map((i) =>
            line(`M${26 + i * 35.5} 766 L${-8 + i * 45} 836`, '#D94F3D', 4, { opacity: 0.3 }),
        ),
        box(-26, 832, 352, 20, white, 10),
        box(-20, 852, 340, 9, shade, 0, { opacity: 0.1 }),
    );

/**
 * Has the short hand only. The long one is in `schoolLife`, centred on the same point (512, 752).
 * Moving the origin there first lets the four marks turn about the middle of the dial.
 */
const clock = group(
    place(512, 752),
    oval(0, 4, 48, 48, shade, { opacity: 0.2 }),
    oval(0, 0, 48, 48, white),
    oval(0, 0, 39, 39, '#FFF3D6'),
    ...[0, 90, 180, 270].map((turn) => box(-2.5, -35, 5, 9, '#7B5A3D', 2, { transform: `rotate(${turn})` })),
    line('M0 0 L-15 -11', '#3A2B3F', 7),
    oval(0, 0, 5, 5, '#FF6B57'),
);

/**
 * x is the edge where two doors meet. A `side` of -1 mirrors the door to the left, which keeps
 * both handles next to the middle.
 */
const door = (x: number, side: number) =>
    group(
        { transform: `translate(${x} 0) scale(${side} 1)` },
        box(0, 1022, 56, 148, '#E45743', 6),
        box(0, 1022, 56, 142, '#FF7663', 6),
        box(11, 1038, 34, 56, 'url(#glass)', 12),
        box(6, 1106, 7, 26, '#FFC640', 3.5),
    );

/**
 * The wings come first, since the middle block covers 36 units of each: the left one ends at 430
 * and the block starts at 394. The awning's six stripes are 26 wide at the top and 36.7 at the
 * bottom, so the outer ones lean outwards: the first goes from 434 at its top left to 397 below.
 * The bar drawn after them hides their upper edge.
 */
export const school = group(
    {},
    wing(130),
    wing(594),
    box(394, 700, 236, 474, 'url(#wall)'),
    box(394, 1096, 236, 50, '#9BE3CA'),
    box(394, 1088, 236, 10, white),
    box(394, 1144, 236, 30, '#FF9E7A'),
    path('M364 704 L512 574 L660 704Z', 'url(#roof)'),
    path('M512 574 L660 704 L636 704 L512 596Z', '#D94F3D', { opacity: 0.35 }),
    line('M366 702 L512 574 L658 702', white, 19),
    box(380, 694, 264, 18, white, 9),
    box(394, 712, 236, 9, shade, 0, { opacity: 0.1 }),
    clock,
    // The sign over the door.
    box(408, 844, 208, 78, '#B9713D', 18),
    box(408, 838, 208, 76, white, 18),
    box(417, 847, 190, 58, '#2F8068', 12),
    shape('text', { x: 512, y: 890, class: 'sign' }, '好好学习'),
    box(428, 1000, 168, 176, white, 20),
    door(512, 1),
    door(512, -1),
    ...[0, 1, 2, 3, 4, 5].map((i) =>
        path(
            `M${434 + i * 26} 962 h26 L${438.7 + i * 36.7 + (i - 2.5) * 2} 1014 a18.3 18.3 0 0 1 -36.7 0Z`,
            i % 2 ? '#FFF1CF' : '#FF8A74',
        ),
    ),
    box(428, 954, 168, 13, white, 6),
    box(400, 1172, 224, 16, '#F3DAB4', 6),
    box(380, 1186, 264, 18, '#E8C999', 6),
    // The flagpole.
    box(506, 428, 12, 150, '#A6B2CB', 6),
    oval(512, 426, 11, 11, '#FFC640'),
);

/** Moving parts of the building: the flag and the clock's long hand. */
export const schoolLife = [
    layer(
        'part flag',
        [516, 420, 152, 110],
        path('M518 442 Q556 424 592 442 T664 440 V508 Q630 526 592 508 T518 510Z', '#3E7BE6') +
            path('M518 464 Q556 446 592 464 T664 462 V486 Q630 504 592 486 T518 488Z', white),
    ),
    layer('part hand', [480, 720, 64, 64], line('M512 752 V724', '#3A2B3F', 5) + oval(512, 752, 5, 5, '#FF6B57')),
];
