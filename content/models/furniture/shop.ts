/*
 * Builds the furniture of the shop, the library and the internet café. A builder joins kit solids
 * into one shape, usually around the origin, and hands it to furniture together with one or more
 * pads of matching size and position. Where a piece has levels, small tables indexed by the level
 * choose colours and sizes, and later conditions add trim. The goods on the shelves come from one
 * seeded generator, so a given seed fills a row in the same way at each build. The tables at the
 * end connect the model names with the builders.
 */
import { bar, box, cushion, pillow } from 'content/models/kit/box';
import { blend, type Colour } from 'content/models/kit/colour';
import { badge, rectangle } from 'content/models/kit/flat';
import { furniture, type Level, levels, type Models } from 'content/models/kit/furniture';
import { padBelow } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { bookcase, bookRow } from 'content/models/rooms/decor';
import { monitor, officeChair } from './office';
import { openBook } from './small';

/**
 * The lollies at the checkout index this list directly with 0 to 4, so it needs at least five
 * entries.
 */
const goods: Colour[] = [P.coral, P.sun, P.mint, P.cobalt, P.violet, P.pink];

/** Boxes, bottles and tins, standing in a row along the x axis. */
function wares(from: number, to: number, seed: number): Shape {
    // The draws are taken in a fixed order: colour, kind and, for boxes, height. One more draw
    // anywhere changes all the goods after it in the row.
    const random = seeded(seed);
    const shape = new Shape();
    // Goods are 0.2 apart and start 0.1 inside the row. From -1 to 1 this gives ten, at -0.9 to
    // 0.9; the margin of 0.05 at the end keeps rounding in the repeated sum from adding or losing
    // one. A row that is too short stays empty.
    for (let x = from + 0.1; x < to - 0.05; x += 0.2) {
        const colour = goods[Math.floor(random() * goods.length)];
        const kind = Math.floor(random() * 3);
        if (kind === 0) shape.add(box(0.16, 0.2 + random() * 0.05, 0.18, 0.02, colour).move(x, 0.11, 0));
        else if (kind === 1)
            shape.add(lathe([0, 0, 0.07, 0, 0.075, 0.14, 0.03, 0.19, 0.03, 0.25, 0, 0.25], 8, colour).move(x, 0, 0));
        else shape.add(cylinder(0.075, 0.16, 0.014, 8, colour).move(x, 0, 0));
    }
    return shape;
}

function checkout(level: Level) {
    const [body, panel, top] = {
        1: [P.coral, '#FF9C83', P.white],
        2: ['#38AE93', '#7ADBC2', '#FFF1DC'],
        3: ['#7C5FCB', '#A98DF0', '#FFE7B0'],
    }[level];
    const shape = join(
        pillow(1.5, 0.72, 0.8, 0.05, 1, body),
        box(1.2, 0.44, 0.04, 0.016, panel).move(0, 0.38, 0.4),
        cushion(1.6, 0.09, 0.9, 0.04, 1, top).move(0, 0.75, 0),
        box(0.7, 0.02, 0.34, 0.008, '#5A6488').move(-0.34, 0.8, 0.08),
        pillow(0.42, 0.16, 0.36, 0.03, 1, P.steel).move(0.42, 0.79, 0),
        monitor(0.32, P.white, ['#8CD0FF', '#D5F3FF']).move(0.42, 0.92, -0.04),
        box(0.16, 0.2, 0.14, 0.02, P.sun).move(-0.5, 0.9, 0.08),
        cylinder(0.07, 0.16, 0.014, 8, P.pink).move(-0.26, 0.8, 0.06),
    );
    // The panel's face is at z = 0.42, so the badge sits just in front of it.
    if (level > 1) shape.add(badge(0.16, P.sun, 0.03).move(0, 0.38, 0.43));
    if (level === 3) {
        // This is 0.04 wider and deeper than the counter top, so it shows as a rim around it.
        shape.add(box(1.64, 0.05, 0.94, 0.02, P.sun).move(0, 0.7, 0));
        const lollies = join(cylinder(0.1, 0.16, 0.02, 10, P.white));
        for (let i = 0; i < 5; i++) {
            // An angle of 1.26 is about a fifth of a full turn, which spreads the five lollies
            // evenly. The sticks start at half the distance from the middle and so lean outwards.
            const [x, z] = [Math.cos(i * 1.26) * 0.09, Math.sin(i * 1.26) * 0.09];
            lollies.add(
                tube([x * 0.5, 0.14, z * 0.5, x, 0.32, z], 0.01, 4, P.white),
                ball(0.055, 0.055, 0.055, 7, 5, goods[i]).move(x, 0.36, z),
            );
        }
        shape.add(lollies.move(0.05, 0.79, 0.2));
    }
    return furniture(shape, padBelow(1.5, 0.8));
}

/** A shelf of cold drinks, taller at each level. */
function cooler(level: Level) {
    const colour = { 1: P.sky, 2: P.coral, 3: P.violet }[level];
    const height = { 1: 0.95, 2: 1.35, 3: 1.55 }[level];
    const shape = join(
        pillow(2.3, height, 0.62, 0.06, 1, colour),
        box(2.06, height - 0.3, 0.06, 0.014, '#E4F8FF').move(0, height / 2 - 0.02, 0.29),
    );
    // More rows share a taller body. The step stays near 0.3: 0.295, 0.33 and 0.2975 for levels 1
    // to 3.
    const rows = level + 1;
    const step = (height - 0.36) / rows;
    for (let row = 0; row < rows; row++) {
        const y = 0.17 + row * step;
        // The tallest goods measure 0.25, so they are squeezed where a row is too low: to 0.94 at
        // level 1 and 0.95 at level 3, while level 2 keeps full height. Scaling comes before
        // moving, so the goods shrink towards their base and stay on the shelf. The seed differs
        // for every row and level.
        shape.add(
            box(2.04, 0.03, 0.16, 0.008, P.white).move(0, y, 0.34),
            wares(-1, 1, row * 5 + level)
                .scale(1, Math.min(1, (step - 0.06) / 0.25), 0.7)
                .move(0, y + 0.015, 0.36),
        );
    }
    // The slice leaves no dividers at level 1 and both at the higher levels.
    for (const x of [-0.52, 0.52].slice(0, level > 1 ? 2 : 0))
        shape.add(box(0.035, height - 0.3, 0.05, 0.01, P.white).move(x, height / 2, 0.44));
    const sign = box(2.1, 0.14, 0.05, 0.02, level === 3 ? P.sun : P.white).move(0, height - 0.09, 0.31);
    shape.add(sign);
    if (level === 3) for (const x of [-0.7, 0, 0.7]) shape.add(badge(0.09, P.white, 0.02).move(x, height - 0.09, 0.35));
    return furniture(shape, padBelow(2.3, 0.64));
}

function oven(level: Level) {
    const colour = { 1: P.steel, 2: '#FF8A76', 3: '#A98DF0' }[level];
    const shape = join(pillow(1.14, 0.8, 0.62, 0.05, 1, colour), bar(1.2, 0.06, 0.68, 0.02, P.white).move(0, 0.82, 0));
    // Colours the oven window by height. The points are those of the rectangle before it is moved,
    // with y from -0.14 to 0.14, so the blend runs from 0.08 at the bottom to 0.92 at the top.
    const glow = (p: number[]) => blend('#FF9A3D', '#FFE08A', p[1] * 3 + 0.5);
    const doors = level === 1 ? [0] : [-0.27, 0.27];
    for (const x of doors) {
        const width = level === 1 ? 0.9 : 0.46;
        // The door's face is at z = 0.33 and the window at 0.334, just far enough in front not to
        // flicker.
        shape.add(
            box(width, 0.44, 0.04, 0.02, '#5A6488').move(x, 0.44, 0.31),
            rectangle(-width / 2 + 0.07, -0.14, width / 2 - 0.07, 0.14, glow)
                .move(x, 0.44, 0.334)
                .shine(),
            box(width * 0.7, 0.035, 0.05, 0.012, P.white).move(x, 0.7, 0.345),
        );
    }
    const loaf = (x: number, z: number, colour2: Colour) => ball(0.13, 0.08, 0.09, 8, 5, colour2).move(x, 0.9, z);
    const shelf = box(1, 0.03, 0.5, 0.01, P.woodLight).move(0, 0.86, 0);
    shape.add(shelf);
    // Two rows of three loaves. As a row has an odd number, switching the colour by i gives a
    // chequered pattern across both rows.
    for (let i = 0; i < 6; i++)
        shape.add(loaf(-0.32 + (i % 3) * 0.32, i < 3 ? -0.1 : 0.12, i % 2 ? '#E8A355' : '#F6C27A'));
    if (level === 3) {
        const cake = join(
            cylinder(0.19, 0.13, 0.02, 14, P.pink),
            cylinder(0.13, 0.11, 0.02, 14, P.white).move(0, 0.13, 0),
            ball(0.04, 0.04, 0.04, 7, 5, P.coral).move(0, 0.27, 0),
        );
        // The cake stands in the middle, among the loaves, and the second box forms a rim just
        // below the top.
        shape.add(cake.move(0, 0.94, 0), box(1.24, 0.05, 0.72, 0.02, P.sun).move(0, 0.77, 0));
    }
    return furniture(shape, padBelow(1.14, 0.62));
}

function wallOfGoods() {
    const [width, x, z] = [8.6, 0.5, -0.1];
    const shape = join(bar(width, 0.1, 0.56, 0.02, P.white).move(0, 0.05, 0));
    for (let row = 0; row < 3; row++) {
        const y = 0.1 + row * 0.42;
        // Shelves get shallower towards the top, 0.52, 0.42 and 0.32. Moving them back by half the
        // difference keeps their rear edges in line at z = -0.26, so the steps are at the front.
        const depth = 0.52 - row * 0.1;
        shape.add(bar(width, 0.05, depth, 0.016, P.woodLight).move(0, y, (0.52 - depth) / -2));
        // The goods move back by 0.1 per row like the front edge, and so stay 0.12 behind it.
        shape.add(wares(-width / 2 + 0.05, width / 2 - 0.05, row * 13 + 2).move(0, y + 0.025, 0.14 - row * 0.1));
    }
    shape.add(
        bar(width, 1.36, 0.05, 0.014, '#FFE3A8').move(0, 0.68, -0.27),
        bar(width + 0.06, 0.07, 0.12, 0.026, P.sun).move(0, 1.38, -0.25),
    );
    // The shape and its pad are shifted separately, so both need the same x and z.
    return furniture(shape.move(x, 0, z), padBelow(width, 0.56, x, z));
}

function island() {
    const shape = join(
        bar(2.6, 0.5, 0.86, 0.04, P.mint).move(0, 0.27, 0),
        bar(2.7, 0.07, 0.94, 0.03, P.white).move(0, 0.54, 0),
        bar(2.62, 0.09, 0.9, 0.02, P.white).move(0, 0.06, 0),
    );
    // The seeds become 27, 41 and 55, so the three rows differ. The top of the white board is at
    // 0.575, where the goods stand.
    for (const z of [-0.26, 0.02, 0.3]) shape.add(wares(-1.25, 1.25, Math.round(z * 50) + 40).move(0, 0.575, z));
    return furniture(shape, padBelow(2.6, 0.86));
}

/** A bookcase. The reader stands at the node's position and faces the books. */
function libraryShelf(level: Level) {
    const [body, back] = { 1: [P.woodLight, '#D99A5B'], 2: ['#FFF1DC', '#F2A08D'], 3: ['#8E6FE0', '#6A4FBD'] }[level];
    const rows = level + 1;
    const shape = bookcase(1.66, rows, body, back, level * 17);
    // The height of the case is worked out here as 0.94, 1.38 or 1.82, and has to agree with what
    // bookcase builds for that number of rows. The things on top are placed from it.
    const top = rows * 0.44 + 0.06;
    if (level === 1) shape.add(bookRow(-0.7, -0.1, 0.3, 0.2, 5).move(0, top, 0));
    else shape.add(badge(0.17, P.sun, 0.05).move(0, top + 0.14, 0.1));
    if (level === 3)
        shape.add(
            box(1.76, 0.06, 0.5, 0.02, P.sun).move(0, top, 0),
            ball(0.15, 0.15, 0.15, 12, 8, '#57B7F0').move(-0.55, top + 0.18, 0),
            ball(0.12, 0.12, 0.12, 8, 6, P.pink).move(0.55, top + 0.14, 0),
        );
    // The case is built at the origin and then pushed back, with its pad, to leave the reader room
    // at the node.
    return furniture(shape.move(0, 0, -1.1), padBelow(1.66, 0.42, 0, -1.1));
}

function readingTable() {
    const shape = join(
        cushion(3.1, 0.1, 1.24, 0.05, 2, P.deskTop).move(0, 0.7, 0),
        bar(2.7, 0.08, 0.9, 0.02, P.wood).move(0, 0.62, 0),
    );
    for (const x of [-1.3, 1.3])
        for (const z of [-0.42, 0.42]) shape.add(box(0.1, 0.62, 0.1, 0.026, P.white).move(x, 0.31, z));
    for (const x of [-0.9, 0.9]) {
        shape.add(
            cylinder(0.09, 0.03, 0.01, 10, P.sun).move(x, 0.75, 0),
            tube([x, 0.76, 0, x, 1, 0], 0.02, 5, P.sun),
            lathe([0.17, 0, 0.1, 0.13, 0, 0.14], 12, P.mint).move(x, 0.98, 0),
            ball(0.07, 0.05, 0.07, 7, 4, '#FFF3C4').move(x, 0.97, 0).shine(),
        );
    }
    shape.add(bookRow(-0.25, 0.25, 0.26, 0.2, 21).move(0, 0.75, -0.1));
    // Side is the long side of the table, 1 for +z and -1 for -z. Five places are taken, and the
    // middle one at -z stays free.
    const seats: [x: number, side: number, colour: Colour, cover: Colour][] = [
        [-0.95, -1, P.coral, P.cobalt],
        [0, 1, P.sun, P.coral],
        [0.95, -1, P.mint, P.violet],
        [-0.95, 1, P.mint, P.sun],
        [0.95, 1, P.coral, P.mint],
    ];
    // The book lies between the stool and the middle of the table. On the -z side it is turned by
    // 180 degrees, so that it faces its reader.
    for (const [x, side, colour, cover] of seats)
        shape.add(
            cushion(0.42, 0.12, 0.42, 0.05, 2, colour).move(x, 0.42, side * 0.76),
            lathe([0.15, 0, 0.15, 0.03, 0.04, 0.05, 0.04, 0.38], 8, P.white).move(x, 0, side * 0.76),
            openBook(cover)
                .turn(0, side > 0 ? 0 : 180)
                .move(x + 0.05, 0.75, side * 0.4),
        );
    return furniture(shape, padBelow(3, 1.5));
}

/** A gaming place of the internet café. The student sits at the node's position and looks at the screen. */
function gamingPlace(level: Level) {
    // The cast gives the mixed strings and palette colours one type; each row must keep three
    // entries, since the compiler does not check this after the cast.
    const [body, accent, trim]: Colour[] = {
        1: ['#6B5BD6', P.mint, P.white],
        2: ['#46389A', P.coral, P.white],
        3: ['#33297A', P.pink, P.sun],
    }[level] as Colour[];
    const desk = join(
        box(1.2, 0.08, 0.72, 0.03, body).move(0, 0.7, 0),
        ...[-0.52, 0.52].map((x) => box(0.09, 0.66, 0.62, 0.02, trim).move(x, 0.34, 0)),
        box(1.22, 0.035, 0.02, 0.006, accent).move(0, 0.7, 0.365).shine(),
        box(0.4, 0.025, 0.14, 0.008, accent).move(0, 0.753, 0.16),
        pillow(0.2, 0.42, 0.42, 0.03, 1, trim).move(0.46, 0.74, -0.1),
    );
    // The third level has two screens, the others one in the middle.
    const screens = { 1: [0], 2: [0], 3: [-0.28, 0.28] }[level];
    for (const x of screens)
        desk.add(
            monitor(level === 1 ? 0.5 : 0.56, trim, ['#FF8AC9', '#7CE8FF'])
                .turn(0, -x * 50)
                .move(x - 0.12, 0.74, -0.18),
        );
    const chair = officeChair(accent, trim);
    // The headrest is placed in the chair's own coordinates, so it must be added before the chair
    // is turned to face the desk.
    if (level > 1) chair.add(cushion(0.3, 0.14, 0.13, 0.05, 1, trim).move(0, 1.14, -0.27));
    return furniture(join(desk.move(0, 0, -0.7), chair.turn(0, 180)), padBelow(1.15, 0.7, 0, -0.7), padBelow(0.5, 0.5));
}

/**
 * Pieces made by levels are spread into the table, where a repeated name would replace the earlier
 * entry. The wall shelf and the island have a single form and are listed directly.
 */
export const shop: Models = {
    ...levels('shocashier', checkout),
    ...levels('shofridge', cooler),
    ...levels('shooven', oven),
    sho01_shelf: wallOfGoods,
    sho01_island: island,
};

export const library: Models = { ...levels('lib01_shujia', libraryShelf), lib01_readers: readingTable };
export const netCafe: Models = levels('gamdesk', gamingPlace);
