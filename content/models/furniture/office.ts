/*
 * Builds the furniture of the offices: a pay counter, computers, telephones, teachers' desks,
 * shelves, a sofa and a copier. Smaller builders such as officeChair, monitor and keyboard return
 * bare shapes with their base at y = 0, and the larger ones turn them, set them at the height of a
 * surface and join them. The finished piece goes to furniture, and pieces that stand on the floor
 * also pass pads with the same offsets as their parts, so the two have to be changed together. The
 * office map at the end collects the results, while desk, officeChair, monitor and workbench are
 * exported as shapes for use elsewhere.
 */
import { bar, box, cushion, pillow } from 'content/models/kit/box';
import { blend, type Colour } from 'content/models/kit/colour';
import { badge, rectangle } from 'content/models/kit/flat';
import { furniture, type Level, levels, type Models } from 'content/models/kit/furniture';
import { padBelow } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, type Shape } from 'content/models/kit/shape';
import { bookcase, bookRow, sofa } from 'content/models/rooms/decor';
import { book, openBook, penCup } from './small';

/** A big desk that faces +z; its user sits behind it. */
export const desk = (body: Colour, top: Colour): Shape =>
    join(
        box(1.4, 0.74, 0.08, 0.02, body).move(0, 0.37, 0.28),
        ...[-0.52, 0.52].map((x) => box(0.34, 0.72, 0.6, 0.024, body).move(x, 0.36, 0)),
        box(1.5, 0.08, 0.76, 0.03, top).move(0, 0.76, 0),
        box(1.1, 0.4, 0.03, 0.012, top).move(0, 0.4, 0.325),
    );

/** An office chair that faces +z. */
export function officeChair(colour: Colour, frame: Colour = P.iron): Shape {
    // The back is curved before it is tilted and moved, because the warp measures x from its
    // middle: there it goes back by 0.03, while the edges at x = 0.27 come forward by about 0.006.
    const shape = join(
        cushion(0.56, 0.12, 0.54, 0.055, 2, colour).move(0, 0.46, 0),
        cushion(0.54, 0.52, 0.11, 0.05, 2, colour)
            .warp(([x, y, z]) => [x, y, z + x * x * 0.5 - 0.03], 60)
            .turn(-8, 0)
            .move(0, 0.88, -0.27),
        cylinder(0.04, 0.34, 0.005, 6, P.steelDark).move(0, 0.08, 0),
    );
    // Five feet, 72 degrees apart. With the sine on x and the cosine on z the first points to +z,
    // and the second ends near (0.24, 0.08). The ball at each end has radius 0.04 and its centre
    // at y = 0.04, so it just touches the floor.
    for (let i = 0; i < 5; i++) {
        const a = (i / 5) * Math.PI * 2;
        const [x, z] = [Math.sin(a) * 0.25, Math.cos(a) * 0.25];
        shape.add(tube([0, 0.11, 0, x, 0.06, z], 0.03, 4, frame), ball(0.04, 0.04, 0.04, 6, 4, frame).move(x, 0.04, z));
    }
    return shape;
}

/** A monitor whose screen faces +z. */
export function monitor(width: number, frame: Colour, picture: [Colour, Colour]): Shape {
    // Width sets nearly everything: 0.5 gives a height of 0.31. The margin round the picture stays
    // 0.03 on each side, so the width must be above roughly 0.1 or the picture would have no
    // height left.
    const height = width * 0.62;
    // Three lines of text that start at the same left edge and get longer downwards, ending at
    // 0.1, 0.2 and 0.3 of the width. Their y is a fraction of the width as well, not of the
    // height.
    const lines = [0.14, 0.02, -0.1].map((y, i) =>
        rectangle(-width * 0.36, y * width - 0.012, width * (0.1 + i * 0.1), y * width + 0.012, P.white).move(
            0,
            0,
            0.033,
        ),
    );
    // The case ends at z = 0.03, the picture lies at 0.031 and the lines at 0.033, so each stays
    // visible in front of the last. The blend divides by the full height, so the margin keeps it
    // off the pure end colours: at height 0.31 it runs from about 0.1 to 0.9.
    return join(
        box(0.26, 0.025, 0.2, 0.01, frame).move(0, 0.0125, -0.02),
        box(0.07, 0.16, 0.05, 0.012, frame).move(0, 0.09, -0.04),
        cushion(width, height, 0.06, 0.022, 1, frame).move(0, 0.14 + height / 2, 0),
        join(
            rectangle(-width / 2 + 0.03, -height / 2 + 0.03, width / 2 - 0.03, height / 2 - 0.03, (p) =>
                blend(picture[0], picture[1], p[1] / height + 0.5),
            ).move(0, 0, 0.031),
            ...lines,
        )
            .shine()
            .move(0, 0.14 + height / 2, 0),
    );
}

/**
 * The dark field reaches from 0.021 to 0.031, so it rises 0.006 above the body, which ends at
 * 0.025.
 */
const keyboard = (colour: Colour): Shape =>
    join(
        box(0.36, 0.025, 0.13, 0.008, colour).move(0, 0.0125, 0),
        box(0.32, 0.01, 0.09, 0, P.steelDark).move(0, 0.026, 0).shade(0),
    );

/** Counter of the finance office: students pay in front (+z), the clerk sits behind. */
function payDesk(level: Level) {
    const [front, panel, top] = {
        1: [P.wood, '#F7B562', P.deskTop],
        2: ['#F2705C', '#FF9C83', '#FFF1DC'],
        3: ['#7C5FCB', '#A98DF0', '#FFE7B0'],
    }[level];
    const shape = join(
        bar(2.3, 0.7, 0.6, 0.03, front).move(0, 0.35, 0),
        bar(2.4, 0.08, 0.7, 0.03, top).move(0, 0.71, 0),
        box(2.28, 0.09, 0.64, 0.02, level === 3 ? P.sun : P.white).move(0, 0.06, 0),
    );
    // Each of the three panels gets a coin from level 2 on; at level 1 only the middle one does.
    // The quarter turn lays the coin's axis along z, so it reaches from 0.312 to 0.342, and the
    // badge at 0.348 lies in front of it.
    for (const x of [-0.75, 0, 0.75]) {
        shape.add(box(0.62, 0.4, 0.03, 0.014, panel).move(x, 0.37, 0.3));
        const coin = cylinder(0.12, 0.03, 0.01, 14, P.sun).turn(90, 0).move(x, 0.37, 0.312);
        if (level > 1 || x === 0) shape.add(coin, badge(0.07, P.white, 0.012).move(x, 0.37, 0.348));
    }
    if (level > 1) {
        // Built with its lower edge at y = 0 and then set on the counter, whose top is at 0.71 +
        // 0.04 = 0.75. It covers x from -1.1 to 0, which leaves the other half of the counter
        // open.
        const glass = join(
            box(1.1, 0.42, 0.03, 0.01, '#CFF1FC').move(0, 0.21, 0),
            box(1.16, 0.04, 0.06, 0.012, level === 3 ? P.sun : P.coral).move(0, 0.43, 0),
        );
        shape.add(glass.move(-0.55, 0.75, 0.27));
    }
    if (level === 3) {
        const safe = join(
            pillow(0.42, 0.4, 0.36, 0.04, 1, P.violet),
            cylinder(0.1, 0.04, 0.01, 12, P.sun).turn(90, 0).move(0, 0.21, 0.17),
        );
        shape.add(safe.move(0.9, 0.75, -0.05));
    }
    // The chair already faces +z, towards the counter, so it needs no turn. Its offset of -1 is
    // repeated in the second pad.
    shape.add(officeChair({ 1: P.mint, 2: P.coral, 3: P.violet }[level]).move(0, 0, -1));
    return furniture(shape, padBelow(2.3, 0.62), padBelow(0.5, 0.5, 0, -1));
}

function computer(level: Level) {
    const picture: [Colour, Colour] = level === 3 ? ['#C9A7FF', '#8CE8FF'] : ['#8CD0FF', '#D5F3FF'];
    const frame = { 1: P.steel, 2: P.white, 3: P.sun }[level];
    const shape = join(
        monitor({ 1: 0.42, 2: 0.5, 3: 0.56 }[level], frame, picture).move(0, 0, -0.06),
        keyboard({ 1: P.steel, 2: P.coral, 3: P.violet }[level]).move(0, 0, 0.16),
    );
    // Added before the final turn, so that the second monitor keeps its place beside the first
    // when the whole set is turned.
    if (level === 3) shape.add(monitor(0.4, frame, ['#FFD6E2', '#FFF3C4']).turn(0, -34).move(-0.44, 0, 0));
    // Turned a little towards the camera.
    return furniture(shape.turn(0, -20));
}

function telephone(level: Level) {
    const colour = { 1: P.mint, 2: P.coral, 3: P.violet }[level];
    const trim = level === 3 ? P.sun : P.white;
    // The twelve numbers of the tube are four points, and the second list gives one radius for
    // each: 0.045 at the ends and 0.032 between them make the shape of a handset.
    const shape = join(
        pillow(0.26, 0.1, 0.24, 0.035, 1, colour),
        cylinder(0.075, 0.025, 0.008, 12, trim).move(0, 0.1, 0.02),
        tube(
            [-0.15, 0.16, -0.05, -0.1, 0.2, -0.05, 0.1, 0.2, -0.05, 0.15, 0.16, -0.05],
            [0.045, 0.032, 0.032, 0.045],
            7,
            colour,
            1,
        ),
    );
    if (level > 1)
        shape.add(
            box(0.16, 0.02, 0.2, 0.006, P.white).move(0.26, 0.01, 0),
            box(0.11, 0.006, 0.02, 0, colour).move(0.26, 0.022, -0.04).shade(0),
        );
    if (level === 3)
        shape.add(
            cylinder(0.05, 0.09, 0.01, 8, P.pink).move(-0.24, 0, 0.04),
            ball(0.06, 0.06, 0.06, 7, 5, P.leaf).move(-0.24, 0.12, 0.04),
        );
    return furniture(shape);
}

/** A teacher's desk. The teacher sits at the node's position and looks over the desk. */
function teacherDesk(level: Level) {
    const [body, top] = { 1: [P.wood, P.deskTop], 2: ['#FF9C83', '#FFF1DC'], 3: ['#A98DF0', '#FFE7B0'] }[level];
    const accent = { 1: P.mint, 2: P.coral, 3: P.violet }[level];
    // Laid out round the desk's own middle, with the drawer fronts on the +z side, and moved by
    // -0.66 only at the end. The seat then stays at the origin, with the drawers towards it. The
    // top ends at 0.705 + 0.045 = 0.75, the height used for the things on it.
    const shape = join(
        box(1.16, 0.09, 0.74, 0.034, top).move(0, 0.705, 0),
        box(0.34, 0.64, 0.62, 0.022, body).move(-0.38, 0.34, 0),
        ...[0.16, 0.34, 0.52].map((y) => box(0.26, 0.14, 0.03, 0.01, top).move(-0.38, y, 0.31)),
        ...[-0.24, 0.24].map((z) => box(0.09, 0.6, 0.09, 0.024, level === 3 ? P.sun : P.white).move(0.47, 0.33, z)),
        bookRow(-0.52, -0.18, 0.26, 0.18, level * 3).move(0, 0.75, -0.2),
        openBook(accent).turn(0, 180).move(0.05, 0.75, 0.14),
        penCup().move(0.46, 0.75, -0.2),
    );
    if (level === 2) shape.add(monitor(0.42, P.white, ['#8CD0FF', '#D5F3FF']).turn(0, 180).move(0.18, 0.75, -0.2));
    if (level === 3) {
        shape.add(
            box(1.2, 0.04, 0.78, 0.016, P.sun).move(0, 0.66, 0),
            monitor(0.52, P.sun, ['#C9A7FF', '#8CE8FF']).turn(0, 180).move(0.18, 0.75, -0.2),
            lathe([0, 0, 0.05, 0, 0.06, 0.1], 8, P.white).move(-0.1, 0.75, 0.02),
        );
    }
    // Turned half round because officeChair faces +z, while this desk lies towards -z.
    const chair = officeChair(accent, level === 3 ? P.sun : P.iron).turn(0, 180);
    return furniture(join(shape.move(0, 0, -0.66), chair), padBelow(1.1, 0.7, 0, -0.66), padBelow(0.5, 0.5));
}

/** A long low bookcase that stands along a wall, with a book and a box on top. */
function filingShelf(width: number, x: number, z: number, seed: number) {
    // Splits the width into bookcases of about 1.45: 2.7 gives two of 1.35 and 4.2 gives three of
    // 1.4. A width below about 0.72 rounds to zero parts and leaves only the book and the box.
    const parts = Math.round(width / 1.45);
    // The index is centred so that the row is symmetric: three parts of 1.4 stand at -1.4, 0 and
    // 1.4. Adding i to the seed hands each bookcase a different one.
    const shape = join(
        ...Array.from({ length: parts }, (_, i) =>
            bookcase(width / parts, 2, P.woodLight, '#E2A765', seed + i).move(
                (i - (parts - 1) / 2) * (width / parts),
                0,
                0,
            ),
        ),
        book(P.coral, 0.3, 0.22).move(-width * 0.3, 0.97, 0),
        pillow(0.4, 0.18, 0.28, 0.03, 1, '#D9A066').move(width * 0.2, 0.94, 0),
    );
    return furniture(shape.move(x, 0, z), padBelow(width, 0.42, x, z));
}

function copier() {
    const shape = join(
        pillow(0.9, 0.74, 0.58, 0.05, 1, P.steel),
        cushion(0.94, 0.14, 0.62, 0.05, 1, P.white).move(0, 0.82, 0),
        box(0.5, 0.03, 0.3, 0.01, '#8CD0FF').move(-0.12, 0.9, -0.05),
        box(0.16, 0.04, 0.1, 0.01, P.mint).move(0.3, 0.905, 0.16),
        box(0.6, 0.03, 0.24, 0.01, P.white).move(0, 0.5, 0.36),
        ...[0.14, 0.3].map((y) => box(0.76, 0.12, 0.02, 0.008, '#BFC9DC').move(0, y, 0.285)),
    );
    return furniture(shape, padBelow(0.9, 0.58));
}

export function workbench(width: number, seed: number): Shape {
    // Legs, the blue box and the coloured boxes are placed from the ends and follow the width, but
    // the yellow cylinder and its tube stay at x = 0.1. On a narrow bench the boxes therefore move
    // up to them.
    const shape = join(
        bar(width, 0.1, 0.62, 0.03, '#C98B50').move(0, 0.78, 0),
        ...[-1, 1].map((side) => box(0.12, 0.74, 0.5, 0.02, P.coral).move(side * (width / 2 - 0.14), 0.37, 0)),
        bar(width - 0.3, 0.06, 0.44, 0.014, P.woodDark).move(0, 0.26, 0),
        pillow(0.3, 0.18, 0.22, 0.03, 1, P.cobalt).move(-width / 2 + 0.36, 0.83, -0.05),
        cylinder(0.12, 0.12, 0.02, 10, P.sun).move(0.1, 0.83, -0.1),
        tube([0.1, 0.9, -0.1, 0.1, 1.16, -0.1, 0.28, 1.2, 0.04], 0.03, 6, P.sun, 1),
    );
    const colours = [P.mint, P.pink, P.sky, P.sun];
    // The seed only rotates the colours: 3 gives sun, mint, pink. It must be a whole number of
    // zero or more, since a negative remainder would find no colour. At width 2 the boxes stand at
    // x = 0.7, 0.46 and 0.22, each turned 24 degrees further.
    for (let i = 0; i < 3; i++) {
        shape.add(
            box(0.2, 0.16, 0.2, 0.02, colours[(i + seed) % 4])
                .turn(0, i * 24)
                .move(width / 2 - 0.3 - i * 0.24, 0.91, 0.08),
        );
    }
    return shape;
}

/**
 * Entries made with levels receive a level; the single ones below ignore it and fix their own
 * size, position and seed.
 */
export const office: Models = {
    ...levels('fintable', payDesk),
    ...levels('fincomputer', computer),
    ...levels('fintelephone', telephone),
    ...levels('offdesk', teacherDesk),
    fin01_shelf: () => filingShelf(2.7, -0.1, -0.17, 3),
    fin01_sofa: () => furniture(sofa(1.9, P.mint, P.sun).turn(0, 180).move(0.1, 0, 0), padBelow(1.9, 0.7, 0.1, 0)),
    off01_shelf: () => filingShelf(4.2, -0.15, -0.14, 11),
    off01_copier: copier,
};
