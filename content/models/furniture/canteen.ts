/*
 * Builds the canteen's furniture in three levels: tables with stools, the kitchen, a drinks
 * counter and a fruit stand. Each builder joins simple solids into one shape, picks colours and
 * extras by level, and passes the shape to `furniture` with pads that repeat the footprint.
 * Heights are worked out by hand so that things rest on the surface below them, so moving a
 * surface means moving what stands on it. The lookup tables have entries for levels 1 to 3 and no
 * fallback. `tray` is exported on its own for the food that students carry.
 */
import { bar, box, cushion, pillow } from 'content/models/kit/box';
import type { Colour } from 'content/models/kit/colour';
import { badge } from 'content/models/kit/flat';
import { furniture, type Level, levels, type Models } from 'content/models/kit/furniture';
import { padBelow, roundPad } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { wallShelf } from 'content/models/rooms/decor';
import { apple } from './small';

/** Dishes in the trays of the counter: colour under the pieces, then the size and the colours of the pieces. */
const dishes: { bed: Colour; size: [number, number, number]; colours: Colour[] }[] = [
    { bed: '#FFF8E8', size: [0.075, 0.05, 0.06], colours: ['#FFF6E4'] },
    { bed: '#E8503F', size: [0.065, 0.05, 0.065], colours: ['#FF6A4D'] },
    { bed: '#7CC04B', size: [0.07, 0.055, 0.07], colours: ['#8ED35A', '#5FB043'] },
    { bed: '#FFC94D', size: [0.07, 0.045, 0.055], colours: ['#FFD766'] },
    { bed: '#B96A3B', size: [0.06, 0.045, 0.085], colours: ['#C97B45'] },
];

function dish(kind: number, width: number, depth: number): Shape {
    // The remainder lets any whole `kind` from 0 up pick one of the five dishes. The seed comes
    // from the full `kind`, so kinds 0 and 10 show the same food with a different scatter, and a
    // rebuild gives the same picture.
    const { bed, size, colours } = dishes[kind % dishes.length];
    const random = seeded(kind * 7 + 1);
    const shape = join(
        box(width, 0.05, depth, 0.02, P.steelDark),
        box(width - 0.07, 0.04, depth - 0.07, 0.015, bed).move(0, 0.025, 0),
    );
    for (let i = 0; i < 7; i++) {
        // Seven pieces fill a grid of three columns: two full rows and one piece in the third. The
        // random shift is small against the spacing of 0.14 and 0.11, so the rows loosen without
        // breaking up. Swapping the two `random` calls would change every layout.
        const [x, z] = [
            ((i % 3) - 1) * 0.14 + (random() - 0.5) * 0.04,
            (Math.floor(i / 3) - 1) * 0.11 + (random() - 0.5) * 0.03,
        ];
        shape.add(
            ball(...size, 6, 4, colours[i % colours.length])
                .turn(0, i * 50)
                .move(x, 0.062, z),
        );
    }
    return shape;
}

export function tray(colour: Colour, soup: Colour, side: Colour): Shape {
    // Picks out the soup's surface in the bowl's profile. The points at radius 0.075 and at the
    // centre pass; the rim fails on radius and the bottom on height. The test works from the
    // bowl's own axis, so the bowl is moved to its place on the tray only afterwards.
    const isSoup = ([x, y, z]: number[]) => y > 0.07 && Math.hypot(x, z) < 0.08;
    return join(
        box(0.46, 0.03, 0.34, 0.014, colour).move(0, 0.015, 0),
        lathe([0, 0.03, 0.06, 0.03, 0.1, 0.1, 0.088, 0.1, 0.075, 0.075, 0, 0.08], 10, (p) =>
            isSoup(p) ? soup : P.white,
        ).move(-0.1, 0, 0.02),
        ball(0.08, 0.025, 0.08, 8, 4, P.white).move(0.11, 0.035, 0.05),
        ball(0.055, 0.04, 0.05, 7, 4, side).move(0.11, 0.055, 0.05),
        tube([0, 0.04, -0.11, 0.19, 0.04, -0.11], 0.01, 4, P.woodDark),
    );
}

function stool(colour: Colour, foot: Colour, level: Level): Shape {
    // The widest part of the seat is 0.02 more than this. At level 3 that is 0.25, and a stool
    // placed 0.98 from the table's middle then just meets the edge of the top at 0.73.
    const seat = { 1: 0.19, 2: 0.21, 3: 0.23 }[level];
    const shape = join(
        lathe(
            [
                [0, 0.33],
                [seat, 0.335],
                [seat + 0.02, 0.36],
                [seat + 0.015, 0.395],
                [seat - 0.02, 0.41],
                [0, 0.412],
            ],
            12,
            colour,
            60,
        ),
        lathe([0.03, 0.02, 0.035, 0.33], 6, foot),
        lathe([0.15, 0, 0.15, 0.02, 0.04, 0.045], 10, foot),
    );
    // The backrest is on the -z side, so an unturned stool faces +z. `table` relies on this when
    // it turns the stools.
    if (level === 3)
        shape.add(
            cushion(0.4, 0.26, 0.07, 0.033, 1, colour).move(0, 0.6, -0.19),
            tube([0, 0.36, -0.17, 0, 0.56, -0.2], 0.03, 5, foot),
        );
    return shape;
}

/** Things on a table: chopsticks, sauce and napkins at level 1, a cloth with flowers and fruit at higher levels. */
function tableware(level: Level, top: number): Shape {
    // The sign of x * z gives mats on the same diagonal the same colour. They are laid only at
    // level 1; a cloth along the middle takes their place at higher levels.
    const mats = [-0.5, 0.5].flatMap((x) =>
        [-0.52, 0.52].map((z) =>
            box(0.56, 0.016, 0.38, 0.006, x * z > 0 ? '#FFC0AE' : '#FFDF94').move(x * 0.96, 0.004, z),
        ),
    );
    if (level === 1)
        return join(
            ...mats,
            lathe([0, 0, 0.065, 0, 0.07, 0.13, 0.055, 0.13, 0, 0.03], 9, P.cobalt),
            ...[-0.03, 0, 0.03].map((x) => tube([x, 0.03, 0, x * 1.8, 0.25, x / 2], 0.012, 4, P.wood)),
            lathe([0, 0, 0.05, 0, 0.05, 0.11, 0.022, 0.15, 0.022, 0.19, 0, 0.2], 8, ([, y]) =>
                y > 0.16 ? P.coral : '#8A4A2C',
            ).move(-0.2, 0, 0.03),
            box(0.2, 0.1, 0.14, 0.025, P.sun).move(0.24, 0.05, 0),
            box(0.1, 0.06, 0.02, 0.005, P.white).move(0.24, 0.12, 0),
        ).move(0, top, 0);
    // Everything here is built as if the table top were at y = 0, and the last step lifts it to
    // `top`. Any level other than 2 gets the violet set, which at this point means level 3.
    const [cloth, pot, petals] = level === 2 ? [P.coral, P.white, P.sun] : [P.violet, P.sun, P.pink];
    const shape = join(
        box(1.5, 0.02, 0.36, 0.006, cloth).move(0, 0.005, 0),
        lathe([0, 0, 0.06, 0, 0.045, 0.1, 0.06, 0.14], 8, pot),
        ball(0.1, 0.09, 0.1, 7, 5, P.leaf).move(0, 0.19, 0),
        lathe([0, 0, 0.08, 0, 0.16, 0.09, 0.14, 0.09, 0, 0.04], 10, P.white).move(0.45, 0, 0),
        ball(0.07, 0.065, 0.07, 7, 5, P.coral).move(0.4, 0.1, 0.02),
        ball(0.07, 0.065, 0.07, 7, 5, P.sun).move(0.5, 0.1, -0.03),
        ball(0.065, 0.06, 0.065, 7, 5, P.leafLight).move(0.47, 0.12, 0.06),
    );
    // Five blossoms stand 72 degrees apart at radius 0.08, partly sunk into the ball of leaves.
    for (let i = 0; i < 5; i++) {
        const a = (i / 5) * Math.PI * 2;
        shape.add(ball(0.045, 0.04, 0.045, 6, 4, petals).move(Math.cos(a) * 0.08, 0.23, Math.sin(a) * 0.08));
    }
    return shape.move(0, top, 0);
}

/**
 * Four seats stand where students sit: 0.5 to each side, 1 in front and behind. The table top is 0.6 high, so that the
 * students' trays stand on it.
 */
function table(level: Level) {
    const [top, edge, leg] = {
        1: ['#FFF3DE', P.mint, P.steelDark],
        2: ['#FFF1DC', P.coral, P.white],
        3: ['#FFF6E0', P.violet, P.sun],
    }[level];
    const seats = { 1: [P.coral, P.sun], 2: [P.mint, P.coral], 3: [P.violet, P.pink] }[level];
    const height = 0.6;
    // The top is 0.08 thick and centred 0.04 below `height`, so its upper face is exactly at 0.6,
    // where the tableware is placed.
    const shape = join(
        cushion(1.66, 0.08, 1.46, 0.04, 2, top).move(0, height - 0.04, 0),
        box(1.5, 0.06, 0.8, 0.02, edge).move(0, height - 0.1, 0),
        tableware(level, height),
    );
    for (const side of [-0.5, 0.5]) {
        shape.add(
            tube([side, 0.5, 0, side, 0.06, 0], 0.05, 7, leg),
            box(0.12, 0.05, 0.7, 0.02, leg).move(side, 0.03, 0),
        );
        for (const row of [-1, 1]) {
            // Seats on the same diagonal share a colour, because side * row is positive for one
            // pair and negative for the other.
            const colour = seats[side * row > 0 ? 0 : 1];
            // Turning comes before moving, so a stool spins about its own axis. The row at +z is
            // turned half round, which makes both rows face the table and puts the level 3
            // backrests on the outside.
            shape.add(
                stool(colour, leg, level)
                    .turn(0, row > 0 ? 180 : 0)
                    .move(side, 0, row * 0.98),
            );
        }
    }
    // These positions repeat those of the stools, 0.5 to the side and 0.98 out, and have to change
    // with them.
    const pads = [-0.5, 0.5].flatMap((x) => [-0.98, 0.98].map((z) => roundPad(0.34, 0.34, x, z)));
    return furniture(shape, padBelow(1.5, 1.2), ...pads);
}

/**
 * Stripes are 0.15 wide with gaps of the same width, centred on x = 0. A width of 6 gives 20
 * stripes from -2.85 to 2.85. A width that is no multiple of 0.3 is rounded down and leaves the
 * spare room at the +x end.
 */
const stripes = (width: number, y: number, z: number, colour: Colour): Shape =>
    join(
        ...Array.from({ length: Math.floor(width / 0.3) }, (_, i) =>
            box(0.15, 0.42, 0.03, 0.012, colour).move(0.15 + i * 0.3 - width / 2, y, z),
        ),
    );

/**
 * Only the last two points of the profile, the inner wall at 0.26 and the centre at 0.25, are both
 * high and narrow enough to count as food. The rim is wider than 0.24 and keeps the pan's colour.
 */
const pan = (colour: Colour, food: Colour): Shape =>
    join(
        lathe(
            [0, 0, 0.24, 0, 0.26, 0.02, 0.26, 0.28, 0.275, 0.3, 0.25, 0.305, 0.235, 0.26, 0, 0.25],
            14,
            ([x, y, z]) => (y > 0.24 && Math.hypot(x, z) < 0.24 ? food : colour),
        ),
        ball(0.05, 0.03, 0.05, 6, 4, '#8ED35A').move(0.05, 0.26, 0.05),
        ball(0.05, 0.03, 0.05, 6, 4, '#FFF6E4').move(-0.08, 0.26, -0.04),
    );

const wok = (): Shape =>
    join(
        lathe([0, 0, 0.13, 0, 0.29, 0.12, 0.3, 0.13, 0.27, 0.12, 0.12, 0.03, 0, 0.03], 14, '#3F4568'),
        tube([0, 0.11, 0.27, 0, 0.16, 0.55], 0.025, 6, P.woodDark),
        ball(0.13, 0.05, 0.13, 8, 4, '#FFC94D').move(0, 0.06, 0),
        ball(0.05, 0.04, 0.05, 6, 4, '#E8503F').move(0.06, 0.09, 0.04),
    );

/**
 * The kitchen: a counter where students queue, and a row of stoves behind the cooks. The origin is one unit west of the
 * counter.
 */
function kitchen(level: Level) {
    const [front, stripe, worktop] = {
        1: [P.coral, '#FFF0DE', P.white],
        2: ['#38AE93', '#FFF0DE', '#FFF1DC'],
        3: ['#7C5FCB', P.sun, '#FFF6E0'],
    }[level];
    // With its middle at 4.05 and a width of 6.1, the counter runs from x = 1 to 7.1. That is what
    // puts the origin one unit to its west.
    const [width, middle] = [6.1, 4.05];
    const counter = join(
        bar(width, 0.74, 0.66, 0.03, front).move(0, 0.37, 0),
        bar(width + 0.06, 0.08, 0.78, 0.03, worktop).move(0, 0.78, 0),
        bar(width + 0.02, 0.1, 0.7, 0.02, P.white).move(0, 0.07, 0),
        stripes(width - 0.1, 0.42, 0.33, stripe),
    );
    // Stepping the kind by two gives the dishes 0, 2, 4, 1, 3, 0, 2, 4, so neighbours always
    // differ. The last dish ends at about 2.35, which leaves the east end free for the stack of
    // plates.
    for (let i = 0; i < 8; i++) counter.add(dish(i * 2, 0.58, 0.44).move(-2.56 + i * 0.66, 0.83, 0.04));
    const rail = level === 1 ? P.steel : P.sun;
    const [end, high] = [width / 2 - 0.08, 1.12];
    counter.add(
        ...[-end, 0, end].map((x) => tube([x, 0.82, 0.31, x, high, 0.31], 0.022, 5, rail)),
        tube([-end, high, 0.31, end, high, 0.31], 0.024, 6, rail, 1),
        ...[0, 1, 2, 3].map((i) =>
            cylinder(0.13, 0.016, 0.004, 12, i % 2 ? '#F3E9F2' : P.white).move(end - 0.08, 0.82 + i * 0.022, -0.1),
        ),
    );

    const stoves = new Shape();
    const steel = { 1: '#E9EEF7', 2: '#FFF1DC', 3: '#EDE5FF' }[level];
    const back = 5.2;
    stoves.add(
        bar(back, 0.74, 0.64, 0.03, steel).move(0, 0.37, 0),
        bar(back + 0.05, 0.07, 0.72, 0.026, P.steel).move(0, 0.775, 0),
    );
    // Seven fronts stand 0.735 apart around the middle. Numbers 1 and 4 are ovens, with a dark
    // door and a glowing window that stands slightly in front of it.
    for (let i = 0; i < 7; i++) {
        const x = (i - 3) * 0.735;
        const isOven = i % 3 === 1;
        stoves.add(
            box(0.64, 0.5, 0.04, 0.02, isOven ? '#5A6488' : level === 3 ? '#FFF6E0' : P.white).move(x, 0.38, 0.315),
            box(0.3, 0.035, 0.05, 0.012, level === 3 ? P.sun : P.steelDark).move(x, 0.57, 0.35),
        );
        if (isOven) stoves.add(box(0.42, 0.26, 0.02, 0.01, '#FFB45A').move(x, 0.34, 0.337).shine());
    }
    // The level decides how many are cooking: three, four or five, taken from the start of the
    // list.
    const things = [pan(P.sky, '#FF9A4D'), wok(), pan('#E8503F', '#FFE08A'), wok(), pan(P.mint, '#FFF6E4')].slice(
        0,
        level + 2,
    );
    things.forEach((thing, i) => {
        // Five pans end at x = 1.3, so even the last one stays clear of the chopping board, whose
        // edge is at 1.96. The hob plates fill the height from 0.81 to 0.84, and the pans stand on
        // them.
        const x = -2.1 + i * 0.85;
        stoves.add(cylinder(0.22, 0.03, 0.008, 12, '#4B5278').move(x, 0.81, 0), thing.move(x, 0.84, 0));
    });
    stoves.add(
        box(0.48, 0.03, 0.34, 0.012, P.woodLight).move(2.2, 0.825, 0.02),
        ball(0.06, 0.06, 0.16, 8, 5, '#FF9440').turn(0, 50).move(2.13, 0.88, 0.05),
        apple().move(2.32, 0.84, -0.04),
    );

    // The two door panels leave a gap of 0.06 between 0.5 and 0.56. Their faces reach z = 0.34, so
    // the notes and handles are set further out to stay visible.
    const fridge = join(
        pillow(0.86, 1.66, 0.66, 0.07, 2, { 1: '#8FDCC8', 2: '#FF8A76', 3: '#A98DF0' }[level]),
        ...[
            [1.05, 0.98],
            [0.3, 0.4],
        ].map(([y, h]) =>
            box(0.72, h, 0.03, 0.015, { 1: '#A8E8D6', 2: '#FFA593', 3: '#C3ADF6' }[level]).move(0, y, 0.325),
        ),
        box(0.04, 0.32, 0.05, 0.014, P.white).move(-0.27, 0.86, 0.36),
        box(0.04, 0.16, 0.05, 0.014, P.white).move(-0.27, 0.36, 0.36),
        box(0.12, 0.1, 0.012, 0.003, P.sun).turn(0, 0, 8).move(0.12, 1.3, 0.345),
        box(0.1, 0.12, 0.012, 0.003, P.coral).turn(0, 0, -8).move(0.2, 1.1, 0.345),
    );
    if (level === 3) fridge.add(badge(0.15, P.sun, 0.03).move(0, 0.92, 0.35));

    // Each group was built around its own origin and is placed only here. The worktops end at z =
    // -0.39 and begin again at -2.14, which leaves an aisle of 1.75 for the cooks. The fridge
    // starts at 6.17, just past the stoves.
    const shape = join(
        counter.move(middle, 0, 0),
        stoves.move(3.4, 0, -2.5),
        fridge.move(6.6, 0, -2.5),
        wallShelf(3.2, level * 2).move(3.4, 1.42, -2.89),
    );
    // Sizes and positions repeat the placement above, so a group that moves needs its pad moved
    // too.
    return furniture(
        shape,
        padBelow(width, 0.7, middle, 0),
        padBelow(back, 0.66, 3.4, -2.5),
        padBelow(0.86, 0.66, 6.6, -2.5),
    );
}

function drinks(level: Level) {
    const colour = { 1: P.sky, 2: P.coral, 3: P.violet }[level];
    const shape = join(
        pillow(1.3, 0.72, 0.56, 0.04, 1, colour),
        bar(1.36, 0.07, 0.62, 0.026, level === 3 ? '#FFE7B0' : P.white).move(0, 0.75, 0),
    );
    const jars = [P.sun, '#FF8E5C', P.pink].slice(0, level === 1 ? 2 : 3);
    jars.forEach((juice, i) => {
        const jar = join(
            lathe([0, 0, 0.13, 0, 0.14, 0.03, 0.14, 0.26, 0.11, 0.3], 12, juice),
            lathe([0.12, 0.3, 0.13, 0.31, 0.13, 0.35, 0, 0.37], 12, level === 3 ? P.sun : P.white),
            ball(0.03, 0.03, 0.04, 6, 4, P.iron).move(0, 0.07, 0.15),
        );
        // The row is centred for any number of jars: two stand at -0.19 and 0.19, three at -0.38,
        // 0 and 0.38. They are set back by 0.06 so that the taps end short of the cups in front.
        shape.add(jar.move((i - (jars.length - 1) / 2) * 0.38, 0.79, -0.06));
    });
    for (let i = 0; i < 4; i++)
        shape.add(cylinder(0.045, 0.09, 0.008, 8, i % 2 ? P.white : P.mint).move(-0.45 + i * 0.3, 0.79, 0.2));
    if (level > 1) shape.add(badge(0.16, P.sun, 0.03).move(0, 0.4, 0.29));
    return furniture(shape, padBelow(1.3, 0.56));
}

/** Fruit in crates: two on the first level, three on the others. */
function fruit(level: Level) {
    const wood = { 1: P.woodLight, 2: '#FFF1DC', 3: P.sun }[level];
    const fruits: Colour[][] = [
        ['#FF6A4D', '#8ED35A'],
        ['#FFC94D', '#FF9440'],
        ['#B58AF2', '#FF9FB5'],
    ];
    const shape = new Shape();
    const crates = level === 1 ? 2 : 3;
    // The crates share the fixed width of 1.32, so two are 0.66 wide and three are 0.44. `fruits`
    // has one pair of colours for each crate, which limits the count to three.
    const width = 1.32 / crates;
    for (let i = 0; i < crates; i++) {
        const x = (i - (crates - 1) / 2) * width;
        const crate = join(
            box(width - 0.05, 0.05, 0.46, 0.01, wood).move(0, 0.03, 0),
            ...[-1, 1].map((side) => box(width - 0.04, 0.2, 0.04, 0.012, wood).move(0, 0.12, side * 0.22)),
            ...[-1, 1].map((side) => box(0.04, 0.2, 0.46, 0.012, wood).move(side * (width / 2 - 0.04), 0.12, 0)),
        );
        // Six fruits lie in two columns and three rows. Since k % 2 picks both the column and the
        // colour, each column has one kind of fruit.
        for (let k = 0; k < 6; k++) {
            const [fx, fz] = [((k % 2) - 0.5) * width * 0.42, (Math.floor(k / 2) - 1) * 0.14];
            crate.add(ball(0.09, 0.085, 0.09, 7, 5, fruits[i][k % 2]).move(fx, 0.22, fz));
        }
        // The tilt of 14 degrees lowers the front edge and shows the fruit. It is done about the
        // crate's own origin, before the crate is lifted onto the stand.
        shape.add(crate.turn(14, 0).move(x, 0.5, 0));
    }
    const body = { 1: P.wood, 2: P.mint, 3: P.violet }[level];
    shape.add(
        bar(1.32, 0.44, 0.5, 0.03, body).move(0, 0.24, -0.02),
        bar(1.36, 0.06, 0.54, 0.02, P.white).move(0, 0.06, -0.02),
    );
    if (level === 3) shape.add(badge(0.14, P.sun, 0.03).move(0, 0.27, 0.24));
    return furniture(shape, padBelow(1.32, 0.5));
}

/**
 * `levels` receives a base name and a builder that takes the level. The results are spread into
 * one record, where a repeated name would silently replace the earlier entry.
 */
export const canteen: Models = {
    ...levels('cantable', table),
    ...levels('cancookben', kitchen),
    ...levels('canitem01', drinks),
    ...levels('canitem02', fruit),
};
