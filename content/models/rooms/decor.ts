import { book } from 'content/models/furniture/small';
import { box, cushion, pillow } from 'content/models/kit/box';
import { blend, type Colour } from 'content/models/kit/colour';
import { badge, disc, plate, roundedRectangle } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { clamp } from 'content/models/kit/vector';

// Things that hang on a wall face +z. The wall's surface is at z = 0.

export const wallClock = (): Shape =>
    join(
        cylinder(0.24, 0.07, 0.02, 20, P.coral).turn(90, 0),
        cylinder(0.195, 0.02, 0.005, 20, P.white).turn(90, 0).move(0, 0, 0.06),
        box(0.022, 0.13, 0.012, 0, P.ink).move(0, 0.055, 0.087).shade(0),
        box(0.1, 0.022, 0.012, 0, P.ink).move(-0.045, 0, 0.087).shade(0),
    );

export function pinBoard(): Shape {
    const shape = join(box(1.5, 0.78, 0.06, 0.025, '#FFFFFF'), box(1.4, 0.68, 0.05, 0.01, '#F2C27E').move(0, 0, 0.012));
    const notes = [P.coral, P.sun, P.mint, P.sky, P.pink, P.white, P.violet, P.white];
    notes.forEach((colour, i) => {
        const [x, y] = [-0.52 + (i % 4) * 0.345, i < 4 ? 0.16 : -0.16];
        shape.add(
            box(0.26, 0.24, 0.012, 0.004, i % 3 === 0 ? P.white : colour)
                .turn(0, 0, ((i * 47) % 13) - 6)
                .move(x, y, 0.045),
            disc(0.06, 8, notes[(i + 2) % 8], 0.05)
                .move(x, y - 0.01, 0.054)
                .shade(0),
            ball(0.02, 0.02, 0.02, 5, 3, P.coral).move(x, y + 0.1, 0.055),
        );
    });
    return shape;
}

/** A board with today's dishes. */
export function menuBoard(): Shape {
    const shape = join(
        cushion(2.3, 0.74, 0.08, 0.035, 1, P.wood),
        box(2.16, 0.6, 0.05, 0.01, '#4A3558').move(0, 0, 0.025),
    );
    [P.sun, '#E8503F', '#7CC04B', '#FFB35C'].forEach((dish, i) => {
        const x = (i - 1.5) * 0.53;
        shape.add(
            cylinder(0.15, 0.02, 0, 14, P.white).turn(90, 0).move(x, 0.07, 0.05),
            ball(0.1, 0.09, 0.04, 8, 5, dish).move(x, 0.07, 0.07),
            box(0.28, 0.035, 0.01, 0, '#FFE9B0').move(x, -0.16, 0.054).shade(0),
            box(0.16, 0.03, 0.01, 0, P.coral).move(x, -0.225, 0.054).shade(0),
        );
    });
    return shape;
}

export function painting(frame: Colour, sky: Colour, hill: Colour): Shape {
    const scene = plate(roundedRectangle(0.78, 0.52, 0.02, 1), 0.02, 0, (p) =>
        blend('#FFFDF0', sky, clamp(p[1] * 2 + 0.5)),
    );
    const ground = disc(0.36, 16, hill).warp(([x, y, z]) => [x, Math.max(0, y) * 0.7, z]);
    return join(
        box(0.92, 0.66, 0.06, 0.02, frame),
        scene.move(0, 0, 0.03),
        ground.move(0.02, -0.25, 0.042),
        disc(0.07, 12, P.sun).move(-0.2, 0.12, 0.042),
    );
}

export const rug = (radius: number, colours: Colour[]): Shape =>
    join(
        ...colours.map((colour, i) => {
            const r = radius * (1 - i * 0.22);
            const top = 0.018 + i * 0.003;
            return lathe([r, 0, r, top - 0.008, r - 0.03, top, 0, top], 26, colour);
        }),
    );

export const floorCushion = (colour: Colour, dark: Colour): Shape =>
    ball(0.3, 0.14, 0.3, 12, 7, (_p, n) => blend(dark, colour, clamp(n[1] + 0.3)))
        .shade(0.5)
        .move(0, 0.13, 0);

/** A shelf with a jar, a bowl or three books every 0.4 units. */
export function wallShelf(length: number, seed: number): Shape {
    const shape = box(length, 0.07, 0.3, 0.022, P.woodLight).move(0, 0, 0.15);
    const colours = [P.coral, P.sun, P.mint, P.sky, P.white, P.violet];
    const count = Math.floor((length - 0.2) / 0.4);
    const random = seeded(seed);
    for (let i = 0; i < count; i++) {
        const x = (i - (count - 1) / 2) * 0.4;
        const colour = colours[(i + seed) % colours.length];
        const kind = Math.floor(random() * 3);
        if (kind === 0) {
            shape.add(lathe([0, 0.03, 0.13, 0.03, 0.17, 0.1, 0.165, 0.14, 0, 0.14], 10, colour).move(x, 0, 0.15));
        } else if (kind === 1) {
            shape.add(
                lathe([0, 0.03, 0.1, 0.03, 0.115, 0.06, 0.115, 0.22, 0.08, 0.25], 10, colour).move(x, 0, 0.15),
                lathe([0.085, 0.24, 0.1, 0.25, 0.1, 0.29, 0, 0.3], 10, P.woodDark).move(x, 0, 0.15),
            );
        } else {
            for (let k = 0; k < 3; k++) {
                const height = 0.25 + random() * 0.07;
                const spine = colours[(i + k + seed) % colours.length];
                shape.add(box(0.08, height, 0.2, 0.012, spine).move(x - 0.1 + k * 0.09, 0.035 + height / 2, 0.15));
            }
        }
    }
    return shape;
}

const BOOKS: Colour[] = [P.coral, P.sun, P.mint, P.cobalt, P.violet, P.pink, P.white, P.sky];

/** Books that stand upright at y = 0, between two positions on the x axis. */
export function bookRow(from: number, to: number, height: number, depth: number, seed: number): Shape {
    const random = seeded(seed);
    const shape = new Shape();
    for (let x = from; x < to - 0.06; ) {
        const width = Math.min(0.07 + random() * 0.06, to - x);
        const tall = height * (0.76 + random() * 0.24);
        const colour = BOOKS[Math.floor(random() * BOOKS.length)];
        shape.add(box(width - 0.01, tall, depth, 0.01, colour).move(x + width / 2, tall / 2, 0));
        x += width;
    }
    return shape;
}

/** A case with rows of books behind its open front. */
export function bookcase(width: number, rows: number, body: Colour, back: Colour, seed: number): Shape {
    const [row, depth, board] = [0.44, 0.42, 0.06];
    const height = rows * row + board;
    const shape = join(box(width - 0.04, height, 0.06, 0.01, back).move(0, height / 2, -depth / 2 + 0.03));
    for (const side of [-1, 1])
        shape.add(box(board, height, depth, 0.016, body).move((side * (width - board)) / 2, height / 2, 0));
    for (let i = 0; i <= rows; i++) {
        const over = i === rows ? 0.06 : -0.04;
        shape.add(box(width + over, board, depth + Math.max(0, over), 0.018, body).move(0, i * row + board / 2, 0));
        if (i < rows)
            shape.add(
                bookRow(-width / 2 + 0.09, width / 2 - 0.09, row - 0.1, 0.26, seed + i * 7).move(
                    0,
                    i * row + board,
                    0.03,
                ),
            );
    }
    return shape;
}

export function sofa(width: number, colour: Colour, pillowColour: Colour): Shape {
    const shape = join(
        pillow(width, 0.4, 0.7, 0.09, 2, colour),
        pillow(width, 0.78, 0.24, 0.1, 2, colour).move(0, 0, -0.24),
        ...[-1, 1].map((side) => pillow(0.22, 0.58, 0.72, 0.09, 2, colour).move(side * (width / 2 - 0.1), 0, 0)),
    );
    for (const side of [-1, 1]) {
        shape.add(
            cushion(0.36, 0.34, 0.14, 0.06, 1, pillowColour)
                .turn(-16, side * 12, 0)
                .move(side * (width / 2 - 0.42), 0.56, -0.04),
        );
    }
    return shape;
}

export const stackOfBooks = (): Shape =>
    join(book(P.violet, 0.3, 0.22).move(0, 0.027, 0), book(P.sun, 0.27, 0.2).turn(0, 14).move(0.01, 0.084, 0));

export const trophy = (): Shape =>
    join(
        box(0.14, 0.06, 0.14, 0.014, P.woodDark).move(0, 0.03, 0),
        lathe([0.05, 0.06, 0.02, 0.1, 0.025, 0.15, 0.09, 0.24, 0.095, 0.3, 0, 0.28], 10, P.sun),
        ...[-1, 1].map((side) =>
            tube([side * 0.08, 0.28, 0, side * 0.14, 0.25, 0, side * 0.06, 0.18, 0], 0.014, 5, P.sun),
        ),
        badge(0.05, P.white, 0.015).move(0, 0.25, 0.092),
    );
