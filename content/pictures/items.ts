import { blocks, palette } from './palette';
import { type Picture, type StickerLook, sticker } from './picture';
import { box, disc, gradient, group, letters, line, path, soft, star, turned } from './svg';

const white = '#FFF';
const glint = (d: string, width: number, opacity = 0.85) => line(d, white, width, { 'stroke-opacity': opacity });

const coin = [
    gradient('a', '#FFE27A', '#FFC531') + gradient('b', '#FFB21F', '#F39A12') + gradient('c', '#FFF3B8', '#FFDF73'),
    disc(128, 138, 112, '#D97B0E'),
    disc(128, 124, 112, 'url(#a)'),
    disc(128, 124, 88, 'url(#b)'),
    disc(128, 130, 84, '#FFC22E'),
    soft(star(62, 31, 128, 133), '#E88B0C', 18),
    soft(star(62, 31, 128, 125), 'url(#c)', 18),
    glint('M46 92a90 90 0 0 1 52-54', 13),
].join('');

const gem = [
    gradient('a', '#BFF0FF', '#5DB4F5') + gradient('b', '#8FDBFF', '#3E8FE0'),
    soft('M72 54H184L232 112L128 232L24 112Z', '#1D5E9B', 22),
    soft('M72 44H184L232 102L128 222L24 102Z', 'url(#b)', 20),
    path('M72 44L92 102H24ZM184 44L164 102H232ZM128 222L92 102H164Z', 'url(#a)', { 'fill-opacity': 0.8 }),
    glint('M60 78l18-22', 11),
].join('');

const oneStar = (top: string, end: string, edge: string, shines: boolean) =>
    gradient('a', top, end) +
    soft(star(98, 52, 128, 140), edge, 34) +
    soft(star(98, 52, 128, 130), 'url(#a)', 30) +
    (shines ? glint('M92 88l24-8M74 104l4-3', 13, 0.9) : '');

const video = [
    gradient('a', '#FF8F7D', '#F2593F'),
    box(20, 58, 216, 156, '#C63F2A', 40),
    box(20, 46, 216, 156, 'url(#a)', 40),
    soft('M104 92v64c0 6 6 9 11 6l52-32c5-3 5-9 0-12l-52-32c-5-3-11 0-11 6z', white, 10),
    box(44, 60, 80, 12, white, 6, { 'fill-opacity': 0.5 }),
].join('');

/** An arrow that points up. Images rotate it for other directions. */
const arrow = (top: string, end: string, edge: string) =>
    gradient('a', top, end) +
    soft('M128 40L222 140H168V222H88V140H34Z', edge, 26) +
    soft('M128 30L222 130H168V212H88V130H34Z', 'url(#a)', 26);

const cross = (width: number, colors: readonly string[]) =>
    line('M66 76L190 200M190 76L66 200', colors[2], width) + line('M66 66L190 190M190 66L66 190', colors[0], width);

const plusOf = (edge: string, face: string) =>
    [line('M128 60V216M50 138H206', edge, 64), line('M128 50V206M50 128H206', face, 64)].join('');
const minus = [line('M50 138H206', '#BD3D29', 64), line('M50 128H206', '#F26649', 64)].join('');

const trend = [
    gradient('a', '#B4F07C', '#55C043'),
    line('M30 200L98 128L142 168L218 74M152 66H222V136', '#2F8F2A', 44),
    line('M30 190L98 118L142 158L218 64M152 56H222V126', 'url(#a)', 40),
].join('');

const seal = (colors: string[], mark: string) =>
    gradient('a', colors[0], colors[1]) + disc(128, 138, 108, colors[2]) + disc(128, 126, 108, 'url(#a)') + mark;
const tick = line('M76 128l38 38 70-74', white, 32);
const check = seal(['#A5E86F', '#4DB83A', '#2F8F2A'], tick);
const wrong = seal(['#FF8F7D', '#F0492F', '#B9341F'], line('M88 86l80 80M168 86l-80 80', white, 30));
const bang = seal(['#FF8F7D', '#F0492F', '#B9341F'], line('M128 70v62', white, 36) + disc(128, 184, 20, white));
const question = seal(
    ['#7FD0FB', '#3E9FE9', '#2473B8'],
    line('M92 96c0-24 16-36 38-36s38 14 38 34c0 26-40 26-40 56', white, 26) + disc(128, 190, 17, white),
);

const lock = [
    gradient('a', '#C3CBD6', '#8F9BAB'),
    line('M80 122V88a48 48 0 0 1 96 0v34', '#7D8999', 28),
    box(46, 116, 164, 122, '#6D798A', 34),
    box(46, 106, 164, 120, 'url(#a)', 34),
    disc(128, 156, 16, '#56616F'),
    box(120, 160, 16, 36, '#56616F', 8),
].join('');

const card = (angle: number, y: number, fill: string, edge: string, mark = '') =>
    group(
        { transform: `rotate(${angle} 128 230)` },
        box(72, y + 8, 112, 158, edge, 22),
        box(72, y, 112, 158, white, 22),
        box(83, y + 11, 90, 136, fill, 14),
        mark,
    );
const cards = [
    gradient('a', '#8FD8FF', '#3E9FE9') + gradient('b', '#C9AEFB', '#9474DC') + gradient('c', '#FFE06A', '#FFAB2E'),
    card(-24, 44, 'url(#a)', '#2473B8'),
    card(20, 40, 'url(#b)', '#6D4FB0'),
    card(-2, 34, 'url(#c)', '#D98410', soft(star(32, 16, 128, 114), white, 14)),
].join('');

const chart = [
    gradient('a', '#FFB3A0', '#F26649') + gradient('b', '#FFE06A', '#FFAB2E') + gradient('c', '#A5E86F', '#4DB83A'),
    box(14, 28, 228, 212, '#B9CFE0', 42),
    box(14, 18, 228, 212, white, 42),
    box(26, 30, 204, 188, '#E6F4FD', 32),
    line('M44 84H212M44 134H212', '#C6E0F1', 8),
    box(50, 132, 42, 70, 'url(#a)', 13),
    box(107, 98, 42, 104, 'url(#b)', 13),
    box(164, 60, 42, 142, 'url(#c)', 13),
].join('');

/** An upright, closed book with `mark` on its cover. */
export const coverOf = (top: string, end: string, edge: string, mark: string) =>
    [
        gradient('a', top, end) + gradient('b', '#FFF0A8', '#FFC531'),
        path('M40 60a30 30 0 0 1 30-30h126a22 22 0 0 1 22 22v168a22 22 0 0 1-22 22H70a30 30 0 0 1-30-30z', edge),
        path('M52 196h158v22a12 12 0 0 1-12 12H68a18 18 0 0 1-16-18z', '#FFF6DF'),
        line('M58 206h150M58 218h150', '#E4D2AB', 4),
        path('M40 52a30 30 0 0 1 30-30h126a22 22 0 0 1 22 22v136a22 22 0 0 1-22 22H70a30 30 0 0 0-30 24z', 'url(#a)'),
        line('M70 24v176', edge, 9, { 'stroke-opacity': 0.75 }),
        mark,
        glint('M96 44h84', 11, 0.5),
    ].join('');
const secret = coverOf('#FF9D84', '#F0593C', '#A8331D', soft(star(38, 19, 146, 112), 'url(#b)', 18));

const page = (angle: number, x: number, y: number, ...marks: string[]) =>
    turned(angle, box(x, y + 10, 164, 208, '#CBB58B', 20), box(x, y, 164, 208, white, 20), ...marks);
const flyer = [
    gradient('a', '#7FD0FB', '#3E9FE9'),
    page(8, 56, 18),
    page(
        -7,
        40,
        22,
        box(54, 36, 136, 88, 'url(#a)', 14),
        path('M72 112V84l50-28 50 28v28z', '#FFF4D6'),
        line('M66 88l56-34 56 34', '#F26649', 14),
        box(110, 90, 24, 24, '#F2A33A', 6),
        line('M62 148h120M62 174h120M62 200h70', '#F2C06B', 13),
    ),
].join('');

const shieldPath = (y: number) => `M128 ${y}l88 26v74c0 54-40 84-88 104-48-20-88-50-88-104V${y + 26}z`;
/** A badge with a short text. */
export const shield = (text: string, [top, end, edge]: readonly string[]) =>
    [
        gradient('a', top, end),
        soft(shieldPath(30), '#C97A10', 26),
        soft(shieldPath(20), '#FFD24A', 26),
        soft('M128 38l70 20v62c0 44-32 68-70 86-38-18-70-42-70-86V58z', 'url(#a)', 14),
        letters(text, 128, 160, text.length > 1 ? 96 : 118, white, [edge, 16]),
    ].join('');

const task = [
    gradient('a', '#FFCF5E', '#FFAC2B'),
    box(34, 44, 188, 200, '#B9741A', 34),
    box(34, 34, 188, 200, 'url(#a)', 34),
    box(54, 62, 148, 154, white, 18),
    box(84, 16, 88, 48, '#5B6B86', 20),
    box(104, 8, 48, 30, '#7F90AC', 15),
    line('M72 104l12 12 20-24M72 162l12 12 20-24', '#4FBB45', 13),
    line('M122 106h60M122 164h60', '#F2C06B', 14),
].join('');

const appoint = [
    gradient('a', '#6CC9A6', '#3D9E7C'),
    line('M128 14v40M78 54l50-36 50 36', '#A8733C', 10),
    box(16, 62, 224, 160, '#9A6430', 32),
    box(16, 52, 224, 160, '#EAB26B', 32),
    box(34, 70, 188, 122, 'url(#a)', 20),
    disc(92, 112, 23, white),
    path('M54 176c0-26 16-38 38-38s38 12 38 38z', white),
    line('M146 132l20 20 36-42', '#FFE06A', 17),
].join('');

/** An open book with a sign on its left page. */
export const lessonOf = (sign: string, color: string) =>
    [
        gradient('a', '#FFFFFF', '#E9F1FB'),
        soft('M14 62c40-14 84-12 114 10 30-22 74-24 114-10v146c-40-12-84-10-114 10-30-20-74-22-114-10z', '#2473B8', 14),
        path('M24 50c38-12 78-8 104 12v136c-28-18-66-22-104-12z', 'url(#a)'),
        path('M232 50c-38-12-78-8-104 12v136c28-18 66-22 104-12z', 'url(#a)'),
        line('M128 62v136', '#C5D6EA', 6),
        letters(sign, 76, 150, 74, color),
        line('M154 88c18-6 36-6 54-2M154 118c18-6 36-6 54-2M154 148c18-6 36-6 54-2', '#8FC3EE', 11),
    ].join('');

const hand = [
    gradient('a', '#FFE7CF', '#FFC79B'),
    soft(
        'M104 20c12 0 20 9 20 21v66l64 14c20 5 30 18 28 40l-6 42c-3 24-18 39-42 39h-42c-18 0-32-7-42-21l-48-62c-12-18 8-38 26-26l22 16V41c0-12 8-21 20-21z',
        '#B97845',
        18,
    ),
    soft(
        'M104 14c12 0 20 9 20 21v66l64 14c20 5 30 18 28 40l-6 42c-3 24-18 39-42 39h-42c-18 0-32-7-42-21l-48-62c-12-18 8-38 26-26l22 16V35c0-12 8-21 20-21z',
        'url(#a)',
        14,
    ),
    line('M124 118v22M158 126v20M188 134v18', '#E8A877', 7),
].join('');

const clock = [
    gradient('a', '#8FD8FF', '#3E8FE0'),
    disc(128, 138, 108, '#1D5E9B'),
    disc(128, 126, 108, 'url(#a)'),
    disc(128, 126, 82, white),
    line('M128 74v54l36 22', palette.ink, 15),
    disc(128, 126, 11, '#F26649'),
].join('');

const dark: StickerLook = { rim: 0, pad: 4 };
const clear: StickerLook = { rim: 10, pad: 22 };

/** Images of things, arrows and marks. */
export const items: Record<string, Picture> = {
    coin: sticker(coin, { rim: 8 }),
    gem: sticker(gem, { rim: 8 }),
    star: sticker(oneStar('#FFE36B', '#FFB81F', '#E58A10', true), { ...dark, size: 96 }),
    star_off: sticker(oneStar('#E9DCC3', '#DCCBAA', '#CDB991', false), { ...dark, size: 96 }),
    video: sticker(video, { ...dark, size: 112 }),
    up: sticker(arrow('#A5E86F', '#4DB83A', '#2F8F2A'), { rim: 12, pad: 30, size: 96 }),
    up_off: sticker(arrow('#A5E86F', '#4DB83A', '#2F8F2A'), { rim: 12, pad: 30, size: 96, isGrey: true }),
    left: sticker(turned(-90, arrow('#FFE06A', '#FFAB1F', '#D97B0E')), { ...clear, size: 112 }),
    right: sticker(turned(90, arrow('#FFE06A', '#FFAB1F', '#D97B0E')), { ...clear, size: 112 }),
    down: sticker(turned(180, arrow('#FFE06A', '#FFAB1F', '#D97B0E')), { ...clear, size: 96 }),
    plus: sticker(plusOf('#D97B0E', '#FFBA2E'), { rim: 12, pad: 30, size: 96 }),
    plus_green: sticker(plusOf('#2F9136', '#6CCB52'), { rim: 12, pad: 30, size: 96 }),
    minus: sticker(minus, { rim: 12, pad: 30, size: 96 }),
    trend: sticker(trend, clear),
    cross: sticker(cross(50, ['#FFF', '#FFF', '#F0DAD2']), { rim: 0, size: 80 }),
    check: sticker(check, { rim: 10, size: 112 }),
    wrong: sticker(wrong, { rim: 10, size: 112 }),
    bang: sticker(bang, { rim: 10, size: 80 }),
    question: sticker(question, { rim: 10, size: 112 }),
    lock: sticker(lock, { rim: 10, size: 112 }),
    cards: sticker(cards, { rim: 8, pad: 14 }),
    chart: sticker(chart, { rim: 7, pad: 14 }),
    secret: sticker(secret, { rim: 8, pad: 14 }),
    flyer: sticker(flyer, { rim: 6, pad: 14 }),
    task: sticker(task, { rim: 8 }),
    appoint: sticker(appoint, { rim: 8 }),
    lesson: sticker(lessonOf('课', '#F26649'), { rim: 8 }),
    hand: sticker(hand, { rim: 10, pad: 18, size: 160 }),
    clock: sticker(clock, { rim: 8 }),
    /** Button that closes a page: a red block with a cross. */
    close: sticker(
        gradient('a', ...blocks.red.slice(0, 2)) +
            box(10, 18, 236, 230, blocks.red[2], 76) +
            box(10, 8, 236, 220, 'url(#a)', 76) +
            box(48, 24, 160, 26, white, 13, { 'fill-opacity': 0.34 }) +
            group({ transform: 'translate(28 22) scale(.78)' }, cross(50, ['#FFF', '#FFF', '#BD3D29'])),
        { rim: 9, pad: 12, size: 112 },
    ),
};
