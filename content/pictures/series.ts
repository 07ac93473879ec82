/*
 * Assembles groups of named pictures once, when the module is imported. Most groups are made the
 * same way: a table is mapped to pairs of name and picture, which `Object.fromEntries` turns into
 * a record. Emoji and badges are placed in a square of 256 units, and `sticker` or `drawing` sets
 * the final size in pixels. `series` collects the results; where it spreads several records into
 * one group, a repeated name would silently replace the earlier picture.
 */
import { emoji } from './emoji';
import { coverOf, items, shield } from './items';
import { type BlockColor, blocks, palette } from './palette';
import { figure, type Look, type Mood, portrait, students } from './people';
import { drawing, type Picture, sticker } from './picture';
import { staffLooks } from './staff';
import { box, disc, gradient, group, letters } from './svg';

/**
 * Expects a drawing of 256 by 256 and puts its top left corner at `x`, `y`. A book's icon with
 * size 116 at 84, 60 thus ends at 200, 176.
 */
const inSquare = (drawn: string, x: number, y: number, size: number) =>
    group({ transform: `translate(${x} ${y}) scale(${size / 256})` }, drawn);

/**
 * Book covers cycle through these six colours, so book 207 is red again like book 201.
 */
const colorsInTurn = ['red', 'blue', 'green', 'yellow', 'purple', 'teal'] as const;
/**
 * Dark outlines for the letters of the grades. The `Record` type requires an entry for every
 * colour in `blocks`.
 */
const edges: Record<BlockColor, string> = {
    green: palette['green-edge'],
    yellow: palette['yellow-edge'],
    red: palette['red-edge'],
    blue: palette['blue-edge'],
    purple: palette['purple-edge'],
    teal: palette['teal-edge'],
    grey: palette['grey-edge'],
};

/** Icons on the covers of the library's books, from book 201 on. */
const covers = [
    ...[
        'fox',
        'ant',
        'steaming-bowl',
        'ghost',
        'triangular-ruler',
        'pencil',
        'pirate-flag',
        'robot',
        'broom',
        'elephant',
    ],
    ...['cloud', 't-rex', 'fork-and-knife', 'goose', 'deciduous-tree', 'volcano', 'compass', 'toilet', 'envelope'],
    ...['desert-island', 'watermelon', 'fish', 'mouse', 'cat', 'love-letter', 'hourglass-done', 'rocket', 'dragon'],
    ...['thinking-face', 'sleeping-face'],
];

/**
 * The number of a book comes from its place in `covers`, so the thirty icons give 201 to 230. A
 * new icon belongs at the end, since one inserted earlier would shift the names and colours of
 * those after it.
 */
const books = Object.fromEntries(
    covers.map((sign, i) => {
        const [top, end, edge] = blocks[colorsInTurn[i % colorsInTurn.length]];
        return [
            `book_${201 + i}`,
            sticker(coverOf(top, end, edge, inSquare(emoji(sign), 84, 60, 116)), { rim: 8, pad: 14 }),
        ];
    }),
);

/** Emoji for the items of the daily schedule. */
const hours: Record<string, string> = {
    daoxiao: 'backpack',
    shangke: 'open-book',
    zuofan: 'cooking',
    xiuxi: 'teacup-without-handle',
    chifan: 'fork-and-knife-with-plate',
    huodong: 'soccer-ball',
    zixi: 'memo',
    fangxue: 'house-with-garden',
    shuijiao: 'sleeping-face',
};
/**
 * The darker disc lies 10 units lower, so only a crescent of it shows as a lip. The emoji is
 * centred on the upper disc: 46 + 82 = 128 and 44 + 82 = 126.
 */
const onDisc = (source: string) =>
    sticker(disc(128, 136, 118, '#2473B8') + disc(128, 126, 118, '#8FD8FF') + inSquare(emoji(source), 46, 44, 164), {
        rim: 7,
        pad: 12,
    });
/**
 * Each activity yields two images, hence `flatMap`. Only the white one for `shangke` reuses the
 * picture of an item; its blue one still takes the emoji from `hours`.
 */
const schedule = Object.fromEntries(
    Object.entries(hours).flatMap(([name, source]) => [
        [`richeng_icon_${name}_white`, name === 'shangke' ? items.lesson : sticker(emoji(source), { rim: 9, pad: 14 })],
        [`richeng_icon_${name}_blue`, onDisc(source)],
    ]),
);

const numbersTo = (count: number) => Array.from({ length: count }, (_, i) => i + 1);
/**
 * Two levels share a colour: 1 and 2 are green, 5 and 6 purple, 9 and 10 red. Level 11 would index
 * past the end of the list, so more levels need more colours here.
 */
const levelColor = (level: number) =>
    blocks[(['green', 'blue', 'purple', 'yellow', 'red'] as const)[Math.floor((level - 1) / 2)]];

/** The school's badge by level, in a large and a small size. */
const levels = Object.fromEntries(
    numbersTo(10).flatMap((level) => {
        const [top, end] = levelColor(level);
        // Both sizes wrap this same drawing, so they differ only in pixels.
        const badge = shield(String(level), [top, end, levelColor(level)[2]]);
        return [
            [`level${level}`, sticker(badge, { size: 256, rim: 8 })],
            [`tb_dengji_${level}`, sticker(badge, { size: 112, rim: 8 })],
        ];
    }),
);
/** Aliases of the large badges in `levels`. */
export const levelNames = Object.fromEntries(numbersTo(10).map((level) => [`level${level}_${level}`, `level${level}`]));

/**
 * `as const` keeps the colour names literal, which lets them index both `blocks` and `edges`.
 */
const grades = Object.fromEntries(
    Object.entries({ s: 'yellow', a: 'red', b: 'purple', c: 'blue', d: 'grey' } as const).map(([grade, color]) => {
        const [top, end, lip] = blocks[color];
        // The lip sits 12 units below the face and has the same radius, so it shows only at the
        // bottom.
        const seal = gradient('a', top, end) + disc(128, 138, 112, lip) + disc(128, 126, 112, 'url(#a)');
        const letter = letters(grade.toUpperCase(), 128, 180, 150, '#FFF', [edges[color], 20]);
        return [`testpinfen_icon_${grade}`, sticker(seal + letter, { size: 96, rim: 9 })];
    }),
);

/**
 * Names count from 01, so the first entry of `students` becomes `mod_student01_head`. `figures`
 * numbers the same list in the same way; reordering it changes both together.
 */
const heads = Object.fromEntries(
    students.map((look, i) => [`mod_student${String(i + 1).padStart(2, '0')}_head`, portrait(look)]),
);

/** The secretary, who guides new players. */
const secretary: Look = { hair: 'parted', behind: 'long', color: 'brown', extra: 'glasses', dress: '#9474DC' };
/**
 * Two names share the mood `calm` and therefore show the same face.
 */
const secretaryMoods: Record<string, Mood> = {
    kaixin: 'glad',
    weixiao: 'calm',
    zhengchang: 'calm',
    shengqi: 'cross',
    nanguo: 'sad',
};
/**
 * The mood is added after the spread, so it would also win over one set in `secretary`.
 */
const speakers = Object.fromEntries(
    Object.entries(secretaryMoods).map(([name, mood]) => [`js_${name}_h`, portrait({ ...secretary, mood }, 256)]),
);

/**
 * Heights are in pixels and the width follows from them: 420 gives 226. The students are made glad
 * here, whereas their heads in `heads` keep the default mood.
 */
const figures: Record<string, Picture> = {
    js_kaixin: figure({ ...secretary, mood: 'glad' }, 944),
    js_weixiao: figure({ ...secretary, mood: 'calm' }, 944),
    js_shengqi: figure({ ...secretary, mood: 'cross' }, 944),
    ...Object.fromEntries(
        students.map((look, i) => [
            `mod_student${String(i + 1).padStart(2, '0')}`,
            figure({ ...look, mood: 'glad' }, 420),
        ]),
    ),
    mod_teacher01: figure({ hair: 'parted', color: 'black', extra: 'glasses', dress: '#4FBB45' }, 420),
    mod_teacher08: figure({ hair: 'fringe', behind: 'long', color: 'brown', dress: '#F26649' }, 420),
    mod_manager02: figure({ hair: 'thin', color: 'brown', extra: 'sunglasses', mood: 'cross', dress: '#2A2530' }, 420),
};

/** Frame of a card. Its colour shows how rare the card is. */
const frame = (colors: readonly string[]) =>
    drawing(
        240,
        320,
        gradient('f', colors[0], colors[1]) + gradient('g', palette.paper, palette['paper-end']),
        box(0, 6, 240, 314, '#5C3A21', 34, { 'fill-opacity': 0.38 }),
        box(0, 0, 240, 314, palette.rim, 34),
        box(6, 6, 228, 302, 'url(#f)', 28),
        box(20, 20, 200, 274, 'url(#g)', 20),
    );
/**
 * The portrait's SVG is 256 wide, so the outer `viewBox` shrinks it to three quarters, rim
 * included.
 */
const person = (look: Look) =>
    drawing(192, 192, `<svg width="192" height="192" viewBox="0 0 256 256">${portrait(look, 256).svg}</svg>`);
/**
 * The emoji leaves 12 units free on the left and right, 22 above it and 2 below.
 */
const thing = (name: string) => drawing(192, 192, inSquare(emoji(name), 12, 22, 168));

const cards: Record<string, Picture> = {
    card_1010: person({ hair: 'short', color: 'black', mood: 'glad', dress: '#F26649', isCook: true }),
    card_1020: person({ hair: 'fringe', behind: 'bun', color: 'black', extra: 'glasses', dress: '#9474DC' }),
    card_1030: person({ hair: 'thin', color: 'grey', extra: 'moustache', mood: 'glad', dress: '#35405C' }),
    card_1040: thing('love-letter'),
    card_1050: thing('pig-face'),
    card_1060: thing('deciduous-tree'),
    card_biankuang: frame(blocks.blue),
    card_biankuang_zi: frame(blocks.purple),
    card_biankuang_cheng: frame(blocks.yellow),
    card_biankuang_hong: frame(blocks.red),
};

/**
 * Still a list of pairs; `series` turns it into a record and adds the secretary's portraits.
 */
const staff = Object.entries(staffLooks).map(([id, look]) => [`staff_${id}`, portrait(look, 240)]);

const people: Record<string, Picture> = {
    student: portrait({ ...students[0], mood: 'glad' }),
    teacher: portrait({ hair: 'fringe', behind: 'long', color: 'black', mood: 'glad', dress: '#F26649' }),
    principal: portrait({ hair: 'thin', color: 'grey', extra: 'sunglasses', mood: 'glad', dress: '#35405C' }),
};

/** Series of images by group. Most groups get an atlas of their own. */
export const series: Record<string, Record<string, Picture>> = {
    common: { ...people, ...schedule, ...grades, ...heads },
    library: books,
    staff: { ...Object.fromEntries(staff), ...speakers },
    figures,
    cards,
    level: levels,
};
