// The picture that greets the player while the game is on its way: the school from the front, on a sunny morning.

type Look = Record<string, string | number>;

const attributes = (look: Look) =>
    Object.entries(look)
        .map(([name, value]) => ` ${name}="${value}"`)
        .join('');

const shape = (tag: string, look: Look, inside = '') => `<${tag}${attributes(look)}>${inside}</${tag}>`;
const path = (d: string, fill: string, more: Look = {}) => shape('path', { d, fill, ...more });
const line = (d: string, stroke: string, width: number, more: Look = {}) =>
    path(d, 'none', { stroke, 'stroke-width': width, 'stroke-linecap': 'round', 'stroke-linejoin': 'round', ...more });
const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0, more: Look = {}) =>
    shape('rect', { x, y, width, height, fill, rx: radius, ...more });
const oval = (cx: number, cy: number, rx: number, ry: number, fill: string, more: Look = {}) =>
    shape('ellipse', { cx, cy, rx, ry, fill, ...more });
const group = (look: Look, ...parts: string[]) => shape('g', look, parts.join(''));
const place = (x: number, y: number, size = 1) => ({ transform: `translate(${x} ${y}) scale(${size})` });

const fade = (id: string, stops: string[], more: Look = { x1: 0, y1: 0, x2: 0, y2: 1 }, tag = 'linearGradient') =>
    shape(
        tag,
        { id, ...more },
        stops.map((color, i) => `<stop offset="${i / (stops.length - 1)}" stop-color="${color}"/>`).join(''),
    );
const ball = (id: string, stops: string[]) => fade(id, stops, { cx: 0.38, cy: 0.28, r: 0.8 }, 'radialGradient');

const shade = '#5C3A21';
const white = '#FFFDF6';

const paints = [
    fade('sky', ['#7CCFF5', '#BDE9FB', '#FFF4DE']),
    fade('lawn', ['#B4E272', '#8FCC5A', '#7DBE4C']),
    fade('hill', ['#CDEB95', '#A6DA68']),
    fade('way', ['#F0DCB4', '#FFF1D8']),
    fade('wall', ['#FFFBF2', '#FBEBD0']),
    fade('roof', ['#FF8A74', '#EE5F4B']),
    fade('glass', ['#8FD6F7', '#E4F8FF']),
    fade('wood', ['#F4BE79', '#D98B45']),
    fade('dress', ['#4C8AF0', '#3368CF']),
    fade('letters', ['#FFE98A', '#FFB92B']),
    ball('sun', ['#FFF9D8', '#FFD95C']),
    ball('leaf', ['#C4EC6A', '#6CC64B', '#3E9A52']),
    ball('blossom', ['#FFE4EA', '#FFA9C3', '#F07FA6']),
    ball('skin', ['#FFE4C8', '#FFD3AC', '#F0B488']),
    ball('brown', ['#8A5738', '#6B412F', '#4C2C22']),
    ball('navy', ['#4A5B8C', '#2F3C5E', '#222B47']),
    ball('ginger', ['#F0A35C', '#D9813C', '#AE5F28']),
    ball('bush', ['#B9E85F', '#5DB947', '#3E9A52']),
];

// Where the balls of a crown sit: outermost first, so that the light ones lie on top.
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

const tree = (x: number, y: number, size: number, paint: string, delay = 0) =>
    group(
        place(x, y, size),
        oval(0, 0, 92, 17, shade, { opacity: 0.2 }),
        path('M-15 0 Q-9 -40 -11 -92 L13 -92 Q11 -40 17 0 Q0 7 -15 0Z', '#9C6242'),
        path('M4 -92 L13 -92 Q11 -40 17 0 Q10 3 5 3 Q7 -50 4 -92Z', '#7E4A30'),
        group(
            { class: 'sway', style: `animation-delay:${-delay}s` },
            group(
                { transform: 'translate(0 -168)' },
                ...crown.map(([cx, cy, r]) => oval(cx, cy, r, r, `url(#${paint})`)),
            ),
        ),
    );

const bush = (x: number, y: number, size: number) =>
    group(
        place(x, y, size),
        oval(0, 0, 62, 9, shade, { opacity: 0.18 }),
        ...[
            [-34, -20, 25],
            [34, -20, 25],
            [0, -29, 33],
        ].map(([cx, cy, r]) => oval(cx, cy, r, r, 'url(#bush)')),
    );

const flowers = (x: number, y: number, count: number, step: number) => {
    const colors = ['#FF6B57', '#FFFDF6', '#FFC640', '#9A7BE8', '#FFA9C3'];
    const blooms = Array.from({ length: count }, (_, i) => {
        const [cx, cy] = [i * step, (i % 2) * 13 - 8];
        const petals = [0, 72, 144, 216, 288].map((turn) =>
            oval(cx, cy - 7, 5, 6.5, colors[i % colors.length], { transform: `rotate(${turn} ${cx} ${cy})` }),
        );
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

const cloud = (y: number, size: number, time: number, delay: number) =>
    group(
        { class: 'drift', style: `animation-duration:${time}s;animation-delay:${-delay}s` },
        group(
            { ...place(0, y, size), opacity: 0.95 },
            path('M-110 30 a40 40 0 0 1 14 -78 a62 62 0 0 1 112 -20 a48 48 0 0 1 80 38 a32 32 0 0 1 2 60Z', '#D3EEFA'),
            path('M-110 20 a38 38 0 0 1 14 -72 a62 62 0 0 1 112 -18 a48 48 0 0 1 80 36 a28 28 0 0 1 2 54Z', white),
        ),
    );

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

const clock = group(
    place(512, 752),
    oval(0, 4, 48, 48, shade, { opacity: 0.2 }),
    oval(0, 0, 48, 48, white),
    oval(0, 0, 39, 39, '#FFF3D6'),
    ...[0, 90, 180, 270].map((turn) => box(-2.5, -35, 5, 9, '#7B5A3D', 2, { transform: `rotate(${turn})` })),
    line('M0 0 L-15 -11', '#3A2B3F', 7),
    group({ class: 'hand' }, line('M0 0 V-28', '#3A2B3F', 5)),
    oval(0, 0, 5, 5, '#FF6B57'),
);

const door = (x: number, side: number) =>
    group(
        { transform: `translate(${x} 0) scale(${side} 1)` },
        box(0, 1022, 56, 148, '#E45743', 6),
        box(0, 1022, 56, 142, '#FF7663', 6),
        box(11, 1038, 34, 56, 'url(#glass)', 12),
        box(6, 1106, 7, 26, '#FFC640', 3.5),
    );

const school = group(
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
    // The flag.
    box(506, 428, 12, 150, '#A6B2CB', 6),
    oval(512, 426, 11, 11, '#FFC640'),
    group(
        { class: 'flag' },
        path('M518 442 Q556 424 592 442 T664 440 V508 Q630 526 592 508 T518 510Z', '#3E7BE6'),
        path('M518 464 Q556 446 592 464 T664 462 V486 Q630 504 592 486 T518 488Z', white),
    ),
);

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

const arm = (side: number, isUp: boolean) =>
    group(
        { transform: `scale(${side} 1)` },
        group(
            isUp ? { class: 'wave' } : {},
            line(isUp ? 'M34 -104 Q66 -116 74 -150' : 'M32 -104 Q56 -88 57 -60', white, 28),
            isUp ? oval(76, -162, 13, 13, 'url(#skin)') : oval(57, -46, 12, 12, 'url(#skin)'),
        ),
    );

interface Child {
    hair: string;
    /** What tells the child from the others: tails, a cap, a tuft. Drawn behind and before the head. */
    behind?: string;
    before: string;
    bag: string;
    skirt?: boolean;
    waves?: number;
}

const child = (x: number, y: number, size: number, delay: number, look: Child) =>
    group(
        place(x, y, size),
        oval(0, 2, 62, 13, shade, { opacity: 0.24 }),
        group(
            { class: 'hop', style: `animation-delay:${-delay}s` },
            ...[-19, 19].flatMap((foot) => [
                line(`M${foot} -46 V-14`, look.skirt ? '#FFE4C8' : '#43509A', look.skirt ? 16 : 26),
                box(foot - 18, -14, 36, 15, white, 7),
                box(foot - 17, -25, 34, 18, look.skirt ? '#8A4636' : '#FF6B57', 9),
            ]),
            box(-46, -120, 92, 74, look.bag, 20),
            arm(-1, look.waves === -1),
            path(
                look.skirt
                    ? 'M-31 -122 H31 Q35 -78 54 -44 Q0 -28 -54 -44 Q-35 -78 -31 -122Z'
                    : 'M-33 -122 H33 Q42 -80 40 -42 Q0 -32 -40 -42 Q-42 -80 -33 -122Z',
                'url(#dress)',
            ),
            look.skirt ? path('M-39 -76 Q0 -66 39 -76 Q44 -58 54 -44 Q0 -28 -54 -44 Q-44 -58 -39 -76Z', '#43509A') : '',
            line('M-25 -120 Q-24 -96 -27 -78 M25 -120 Q24 -96 27 -78', look.bag, 9),
            arm(1, look.waves === 1),
            path('M-34 -128 Q0 -110 34 -128 Q30 -106 0 -104 Q-30 -106 -34 -128Z', white),
            path('M0 -112 L-14 -86 L-2 -94 L0 -80 L3 -94 L14 -86Z', '#FF6B57'),
            oval(0, -110, 8, 7, '#E4503E'),
            group(
                { transform: 'translate(0 -190)' },
                look.behind ?? '',
                oval(-78, 12, 13, 15, 'url(#skin)'),
                oval(78, 12, 13, 15, 'url(#skin)'),
                oval(0, 0, 82, 74, 'url(#skin)'),
                group({ transform: 'translate(0 14)' }, eyes),
                path(look.hair, 'currentColor', { class: 'hair' }),
                look.before,
            ),
        ),
    );

const colored = (paint: string, text: string) => text.replaceAll('currentColor', `url(#${paint})`);

const fringe =
    'M-86 8 Q-98 -88 0 -92 Q98 -88 86 8 Q78 -4 70 -26 Q52 -14 34 -34 Q10 -8 -22 -32 Q-46 -8 -66 -22 Q-80 -4 -86 8Z';
const shortHair =
    'M-85 2 Q-94 -90 2 -94 Q96 -88 85 2 Q74 -10 70 -34 Q44 -22 24 -42 Q16 -20 -8 -28 Q-34 -14 -44 -36 Q-70 -18 -85 2Z';

const tails = [-1, 1]
    .map((side) =>
        group(
            { transform: `scale(${side} 1)` },
            path('M72 -58 Q128 -104 126 -24 Q124 24 98 26 Q84 4 72 -30Z', 'currentColor'),
            oval(78, -48, 13, 13, '#FF6B57'),
        ),
    )
    .join('');

const children = [
    colored(
        'brown',
        child(352, 1560, 1.12, 0, { hair: fringe, behind: tails, before: '', bag: '#FF6B57', skirt: true, waves: -1 }),
    ),
    colored(
        'navy',
        child(664, 1532, 1.06, 0.7, {
            hair: shortHair,
            before: path('M-14 -88 Q-26 -128 14 -122 Q4 -112 22 -88Z', 'currentColor'),
            bag: '#5CCFB0',
            waves: 1,
        }),
    ),
    colored(
        'ginger',
        child(512, 1676, 1.22, 1.3, {
            hair: fringe,
            behind: path('M-88 -10 Q-104 56 -66 62 Q0 80 66 62 Q104 56 88 -10Z', 'currentColor'),
            before:
                path('M-84 -40 Q-80 -116 0 -118 Q80 -116 84 -40 Q0 -66 -84 -40Z', '#FFC640') +
                path('M-86 -50 Q0 -84 86 -50 L88 -36 Q0 -68 -88 -36Z', '#FF6B57') +
                path('M-88 -38 Q0 -70 88 -38 Q122 -28 114 -18 Q0 -56 -114 -18 Q-122 -28 -88 -38Z', '#FFB21F'),
            bag: '#9A7BE8',
            skirt: true,
        }),
    ),
];

/** Half of the way's width at a height of the picture. */
const halfWay = (y: number) => 74 + (y - 1196) * 0.348;

const rows = [1238, 1290, 1352, 1424, 1508, 1604, 1712, 1830, 1960];

const stones = rows.slice(0, -1).map((y, i) => {
    const next = rows[i + 1];
    const joints = (i % 2 ? [-0.66, 0, 0.66] : [-0.33, 0.33]).map(
        (part) => `M${512 + halfWay(y) * part} ${y} L${512 + halfWay(next) * part} ${next}`,
    );
    const across = `M${512 - halfWay(y)} ${y} H${512 + halfWay(y)}`;
    return line(`${across} ${joints.join(' ')}`, '#E0C294', 4 + i * 0.5, { opacity: 0.75 });
});

const titleLayers = [
    { dy: 12, fill: shade, stroke: shade, width: 46, opacity: 0.3 },
    { dy: 0, fill: white, stroke: white, width: 44, opacity: 1 },
    { dy: 5, fill: '#B35412', stroke: '#B35412', width: 15, opacity: 1 },
    { dy: 0, fill: 'url(#letters)', stroke: 'none', width: 0, opacity: 1 },
];

const title = (text: string, y: number) =>
    titleLayers
        .map(({ dy, fill, stroke, width, opacity }) =>
            shape('text', { class: 'title', x: 515, y: y + dy, fill, stroke, 'stroke-width': width, opacity }, text),
        )
        .join('');

const ground = group(
    {},
    path('M-400 1090 Q-60 960 260 1070 T900 1050 T1500 1080 V1300 H-400Z', 'url(#hill)'),
    path('M-400 1168 Q512 1130 1424 1168 V1960 H-400Z', 'url(#lawn)'),
    path('M438 1196 H586 L852 1960 H172Z', 'url(#way)'),
    ...stones,
    line('M438 1196 L172 1960 M586 1196 L852 1960', white, 11),
);

const fence = (from: number, to: number) =>
    group(
        {},
        box(from, 1196, to - from, 9, '#F3E3C8', 4),
        box(from, 1220, to - from, 9, '#F3E3C8', 4),
        ...Array.from({ length: Math.floor((to - from) / 30) }, (_, i) =>
            path(`M${from + 6 + i * 30} 1242 v-56 l9 -12 l9 12 v56Z`, white),
        ),
    );

export const scene = shape(
    'svg',
    { viewBox: '0 0 1024 1920', preserveAspectRatio: 'xMidYMid slice', 'aria-hidden': 'true' },
    [
        shape('defs', {}, paints.join('')),
        box(-400, -100, 1824, 1300, 'url(#sky)'),
        oval(856, 388, 190, 190, '#FFF6C9', { opacity: 0.35 }),
        oval(856, 388, 126, 126, '#FFF6C9', { opacity: 0.6 }),
        oval(856, 388, 74, 74, 'url(#sun)'),
        cloud(470, 0.9, 90, 12),
        cloud(610, 0.62, 120, 84),
        cloud(360, 0.7, 105, 60),
        ground,
        tree(60, 1176, 1.02, 'leaf', 1),
        tree(978, 1180, 1.08, 'leaf', 2),
        school,
        fence(-400, 404),
        fence(620, 1424),
        tree(-40, 1300, 1.3, 'blossom', 0),
        tree(152, 1282, 0.98, 'blossom', 2.4),
        tree(884, 1288, 1.06, 'blossom', 1.4),
        tree(1070, 1330, 1.3, 'leaf', 3),
        bush(322, 1262, 0.9),
        bush(706, 1262, 0.9),
        flowers(110, 1372, 8, 27),
        flowers(726, 1372, 8, 27),
        tree(20, 1700, 1.5, 'leaf', 1.7),
        tree(1012, 1726, 1.56, 'blossom', 0.6),
        bush(196, 1660, 1.2),
        bush(846, 1592, 1),
        ...children,
        title('希望小学', 292),
    ].join(''),
);
