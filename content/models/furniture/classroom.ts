/*
 * Builds the furniture of a classroom from simple solids, most of it in three levels that differ
 * in colour, size and extras. A builder joins its basic parts, adds more behind level checks and
 * passes the result to furniture, with pads where it has them; chair, desk and teacherTable return
 * a bare shape for further use. A part is made round its own origin, turned, then moved, because a
 * turn after the move would also swing it round the origin. The results of add and shine are
 * dropped in places, so the code counts on them changing the shape itself.
 */
import { fern, roundTree } from 'content/models/campus/plants';
import { box, cushion, pillow } from 'content/models/kit/box';
import { arc, stroke, write } from 'content/models/kit/chalk';
import { blend } from 'content/models/kit/colour';
import { badge, disc, plate, rectangle, roundedRectangle, star } from 'content/models/kit/flat';
import { furniture, type Level, levels, type Models } from 'content/models/kit/furniture';
import { padBelow, roundPad } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { clamp } from 'content/models/kit/vector';
import { highWindow } from 'content/models/rooms/walls';
import { apple, book, globe, openBook, penCup } from './small';

/** Accent colour by level. */
const accent = { 1: P.mint, 2: P.coral, 3: P.violet };

/**
 * Modelled facing +z, with its back at z = -0.25, and turned half round at the end so that the
 * sitter looks towards -z, where studentPlace puts the desk. The offsets in here refer to the pose
 * before that turn.
 */
function chair(level: Level): Shape {
    const colour = accent[level];
    const seat = cushion(0.57, 0.11, 0.53, 0.046, 1, colour).move(0, 0.4, 0);
    // The warp hollows the back: its middle goes back by 0.03, while the edge at x = 0.285 moves
    // by 0.028 - 0.03, almost nothing. It has to run before the move, while x is still measured
    // from the middle.
    const back = cushion(0.57, level === 1 ? 0.33 : 0.42, 0.094, 0.044, 2, colour)
        .warp(([x, y, z]) => [x, y, z + x * x * 0.35 - 0.03], 60)
        .turn(-8, 0)
        .move(0, level === 1 ? 0.78 : 0.82, -0.25);
    const shape = join(seat, back);
    const leg = level === 3 ? P.sun : P.white;
    // The feet stand at 1.1 times the side, so 0.2 becomes 0.22 and the legs splay a little. The
    // rear tube starts at y = 0.79 instead of at the seat, so it holds the back as well.
    for (const side of [-0.2, 0.2]) {
        const foot = side * 1.1;
        const behind = tube([side, 0.79, -0.27, side, 0.4, -0.22, foot, 0.03, -0.24], 0.037, 6, leg);
        shape.add(behind, tube([side, 0.4, 0.19, foot, 0.03, 0.21], 0.037, 6, leg));
    }
    // Sits on the rear of the back: the half turn makes it face -z, and the same tilt of -8 as the
    // back keeps it flat against it.
    if (level === 3) shape.add(badge(0.13, P.sun, 0.03).turn(0, 180).turn(-8, 0).move(0, 0.83, -0.335));
    return shape.turn(0, 180);
}

/**
 * The surface lies at 0.695 + 0.11 / 2 = 0.75. That number is repeated for the things put on the
 * desk, here and in studentPlace, so a new height or thickness of the top must be carried over to
 * them.
 */
function desk(level: Level): Shape {
    const top = { 1: P.deskTop, 2: P.white, 3: '#EFE3FF' }[level];
    const body = { 1: P.wood, 2: '#FF9C83', 3: '#B79BF2' }[level];
    const leg = level === 3 ? P.sun : P.white;
    const shape = join(
        box(1.16, 0.11, 0.74, 0.04, top).move(0, 0.695, 0),
        box(0.96, 0.16, 0.56, 0.022, body).move(0, 0.57, -0.01),
    );
    // The legs reach from 0.03 to 0.59, so their ends are hidden in the foot rail, which ends at
    // 0.08, and in the body, which starts at 0.49.
    for (const side of [-0.46, 0.46]) {
        for (const z of [-0.22, 0.22]) shape.add(box(0.095, 0.56, 0.095, 0.025, leg).move(side, 0.31, z));
        shape.add(box(0.11, 0.08, 0.7, 0.03, accent[level]).move(side, 0.04, 0));
    }
    if (level === 2) {
        shape.add(box(1.2, 0.05, 0.78, 0.02, P.coral).move(0, 0.65, 0), penCup().move(0.42, 0.75, -0.2));
        shape.add(openBook(P.sky).move(-0.1, 0.75, 0.06));
    }
    if (level === 3) {
        // The layers are stacked by z: the case ends at 0.0175, the screen lies at 0.02 and the
        // badge at 0.024. The factor 4 belongs to the screen's height: y from -0.125 to 0.125
        // gives a blend from 0 to 1.
        const tablet = join(
            cushion(0.44, 0.31, 0.035, 0.016, 1, P.iron),
            rectangle(-0.19, -0.125, 0.19, 0.125, (p) => blend('#8CE8FF', '#4FA9F5', p[1] * 4 + 0.5))
                .move(0, 0, 0.02)
                .shine(),
            badge(0.07, P.sun, 0.006).move(0, 0, 0.024).shine(),
        );
        shape.add(box(1.2, 0.05, 0.78, 0.02, P.sun).move(0, 0.65, 0), tablet.turn(-52, 0).move(-0.08, 0.86, -0.04));
        shape.add(book(P.pink, 0.24, 0.17).move(0.38, 0.775, 0.12), starLamp().move(0.42, 0.75, -0.22));
    }
    return shape;
}

/**
 * A const is not usable before its line has run. The call in desk, further up, works because
 * builders are first handed out by the classroom map at the end.
 */
const starLamp = () =>
    join(
        cylinder(0.08, 0.03, 0.01, 10, P.sun),
        tube([0, 0.02, 0, 0, 0.2, 0], 0.018, 5, P.sun),
        badge(0.14, '#FFF0A0', 0.06).turn(0, -40).move(0, 0.29, 0).shine(),
    );

/**
 * The origin is the seat, and the desk stands 0.66 in front of it towards -z; the first pad
 * repeats that offset and must follow it. Level 1 gets its open book here, since desk adds things
 * to the top only from level 2. The empty shape fills the place of the book in join.
 */
const studentPlace = (level: Level) =>
    furniture(
        join(
            chair(level),
            desk(level).move(0, 0, -0.66),
            level === 1 ? openBook(P.coral).move(0, 0.75, -0.64) : new Shape(),
        ),
        padBelow(1.1, 0.7, 0, -0.66),
        padBelow(0.57, 0.57),
    );

/**
 * Returns a bare shape; the classroom map adds the furniture call and the pad. Each level takes
 * its own return, so a part meant for all three has to be added before the first one.
 */
function teacherTable(level: Level) {
    const [front, top, panel] = {
        1: ['#E39A50', '#FFC069', '#F7B562'],
        2: ['#F2705C', P.white, '#FF9C83'],
        3: ['#8264D6', '#EFE3FF', '#A98DF0'],
    }[level];
    const shape = join(
        box(1.12, 0.78, 0.58, 0.03, front).move(0, 0.39, 0),
        box(1.22, 0.075, 0.7, 0.03, top).move(0, 0.815, 0),
        box(0.9, 0.48, 0.04, 0.018, panel).move(0, 0.4, 0.285),
        badge(0.16, level === 1 ? P.white : P.sun, 0.03).move(0, 0.41, 0.315),
        book(P.cobalt, 0.34, 0.24).turn(0, 8).move(-0.05, 0.885, 0.02),
        book(P.sun, 0.31, 0.22).turn(0, -6).move(-0.05, 0.945, 0.02),
    );
    if (level === 1) return shape.add(apple().move(-0.4, 0.85, 0.08), globe(0.13).move(0.36, 0.85, 0));
    // The trim is 0.04 wider and deeper than the top, so it shows as a rim of 0.02 all round, just
    // under the edge.
    shape.add(box(1.26, 0.045, 0.74, 0.018, level === 2 ? P.coral : P.sun).move(0, 0.77, 0));
    const laptop = join(
        box(0.4, 0.03, 0.27, 0.01, P.steel).move(0, 0.015, 0),
        cushion(0.4, 0.27, 0.03, 0.012, 1, P.steel).turn(12, 0).move(0, 0.16, 0.15),
        badge(0.05, P.white, 0.01).turn(12, 0).move(0, 0.17, 0.172),
    );
    shape.add(globe(0.14).move(0.42, 0.85, -0.08));
    if (level === 2) return shape.add(apple().move(-0.44, 0.85, 0.1), apple().move(-0.32, 0.85, 0.18));
    // Three flowers in a ring of radius 0.06. A step of 2.1 radians is about a third of a turn,
    // and each flower is 0.02 higher than the last: i = 1 lands at about (-0.03, 0.27, 0.05).
    const roses = join(
        lathe([0, 0, 0.07, 0, 0.09, 0.1, 0.06, 0.17, 0.075, 0.19], 10, P.white),
        ...[P.pink, P.coral, P.pink].map((colour, i) =>
            ball(0.07, 0.065, 0.07, 7, 5, colour).move(
                Math.cos(i * 2.1) * 0.06,
                0.25 + i * 0.02,
                Math.sin(i * 2.1) * 0.06,
            ),
        ),
    );
    return shape.add(laptop.move(0.12, 0.85, 0.05), roses.move(-0.45, 0.85, 0.02));
}

/** The chalk drawing of every board. It is mirrored, because +x points to the left on the screen. */
function lesson(): Shape {
    // Coordinates are measured from the middle of the board, with x growing to the right as in a
    // normal drawing. The board is 4.1 by 1.12, so strokes have to stay within 2.05 sideways and
    // 0.56 up or down.
    const [white, yellow, pink] = ['#F4FFF6', '#FFD98A', '#FFB0A0'];
    const shape = join(write('1+2=3', -1.86, 0.12, 0.27, white), write('ABC', -1.75, -0.4, 0.25, yellow));
    shape.add(stroke(arc(0.35, 0.16, 0.15), 0.032, yellow));
    // Eight rays, 45 degrees apart, run from radius 0.2 to 0.27, which leaves a gap to the circle
    // of radius 0.15. For i = 1 the ray starts near (0.49, 0.30) and ends near (0.54, 0.35).
    for (let i = 0; i < 8; i++) {
        const [x, y] = [Math.cos((i * Math.PI) / 4), Math.sin((i * Math.PI) / 4)];
        shape.add(stroke([0.35 + x * 0.2, 0.16 + y * 0.2, 0.35 + x * 0.27, 0.16 + y * 0.27], 0.03, yellow));
    }
    // biome-ignore format: a drawing
    shape.add(
        stroke([[0.12, -0.42], [0.12, -0.2], [0.35, -0.04], [0.58, -0.2], [0.58, -0.42], [0.12, -0.42]], 0.03, white),
        stroke([[0.3, -0.42], [0.3, -0.27], [0.4, -0.27], [0.4, -0.42]], 0.026, pink),
        stroke(arc(1.2, -0.02, 0.26, 16), 0.034, white),
        stroke(arc(1.2, 0, 0.15, 8, 205, 335), 0.03, pink),
        stroke([[1.1, 0.06], [1.1, 0.02]], 0.045, white),
        stroke([[1.3, 0.06], [1.3, 0.02]], 0.045, white),
        stroke([[1.72, -0.08], [1.6, 0.07], [1.66, 0.18], [1.72, 0.1], [1.78, 0.18], [1.84, 0.07], [1.72, -0.08]], 0.03, pink),
    );
    // Mirrors everything at once, so the sum that starts at x = -1.86 ends up at 1.86. Strokes
    // added after this step would stay unmirrored.
    return shape.scale(-1, 1, 1);
}

function blackboard(level: Level) {
    const [width, height] = [4.1, 1.12];
    const frame = { 1: P.wood, 2: P.coral, 3: P.sun }[level];
    const [dark, bright] = level === 3 ? ['#4B3FB5', '#5FA0F5'] : [P.board, P.boardLight];
    // Only the face whose normal points to +z gets the gradient; the edges stay dark. The middle
    // has 0.5, the top right corner 0.5 + 0.5 + 0.246, and the clamp is needed because such
    // corners leave the range of the blend.
    const surface = box(width, height, 0.05, 0.012, (p, n) =>
        n[2] > 0.5 ? blend(dark, bright, clamp(0.5 + p[1] / height + p[0] * 0.12)) : dark,
    );
    // The best board is a screen.
    if (level === 3) surface.shine();
    // The frame ends at z = 0.045 and the surface at 0.035 + 0.025 = 0.06. The lesson is added at
    // 0.064, just in front, since strokes in the same plane would flicker or vanish.
    const shape = join(
        box(width + 0.16, height + 0.16, 0.09, 0.03, frame),
        surface.move(0, 0, 0.035),
        box(width + 0.1, 0.05, 0.16, 0.018, level === 1 ? '#E7A35C' : P.white).move(0, -height / 2 - 0.06, 0.1),
    );
    // Without as const each pair would be typed as an array of mixed values, and x could not be
    // used as a number in the loop.
    const chalks = [
        [-0.6, P.white],
        [-0.45, P.sun],
        [0.2, P.coral],
    ] as const;
    for (const [x, colour] of chalks) shape.add(box(0.11, 0.03, 0.03, 0.01, colour).move(x, -height / 2 - 0.02, 0.13));
    shape.add(box(0.24, 0.07, 0.1, 0.02, P.cobalt).move(1.2, -height / 2, 0.12));
    shape.add(lesson().move(0, 0, 0.064));
    if (level > 1) {
        const corner = level === 2 ? star(0.17, 0.08) : star(0.2, 0.095);
        for (const side of [-1, 1]) {
            shape.add(
                plate(corner, 0.05, 0.014, level === 2 ? P.sun : P.violet).move(
                    (side * width) / 2,
                    height / 2 + 0.04,
                    0.07,
                ),
            );
        }
    }
    if (level === 3) {
        const projector = join(
            cushion(0.5, 0.15, 0.34, 0.05, 2, P.white),
            ball(0.06, 0.06, 0.03, 8, 5, '#8CE8FF').move(0.1, 0, 0.17),
        );
        shape.add(projector.move(0, height / 2 + 0.16, 0.2));
    }
    return furniture(shape.move(0, 1.24, 0.155));
}

function television(level: Level) {
    // Both sides are scaled by the same factor, so the picture keeps its proportions: level 1
    // gives about 0.98 by 0.58, level 3 about 1.32 by 0.79.
    const [width, height] = [1.14, 0.68].map((x) => x * { 1: 0.86, 2: 1, 3: 1.16 }[level]);
    const frame = { 1: '#5A6488', 2: '#39406B', 3: P.white }[level];
    const picture = new Shape();
    // Takes x and y as fractions of the screen, so the scene fits each size; y = -0.5 is the lower
    // edge. Only z is absolute, and it sets which flat piece covers which.
    const at = (shape: Shape, x: number, y: number, z: number) => picture.add(shape.move(x * width, y * height, z));
    // Flattens the lower half of the disc onto y = 0. A hill placed on the lower edge would
    // otherwise hang out below the screen.
    const hill = (radius: number, colour: string) =>
        disc(radius * width, 18, colour).warp(([x, y, z]) => [x, Math.max(0, y), z]);
    picture.add(
        rectangle(-width / 2, -height / 2, width / 2, height / 2, (p) =>
            blend('#BDF0FF', '#58B9F5', p[1] / height + 0.5),
        ),
    );
    at(disc(0.1 * width, 14, '#FFE27A'), 0.28, 0.24, 0.002);
    at(hill(0.26, '#7FD35C'), -0.22, -0.5, 0.003);
    at(hill(0.22, '#5CBF56'), 0.18, -0.5, 0.004);
    for (const [x, r] of [
        [-0.27, 0.06],
        [-0.18, 0.08],
        [-0.09, 0.05],
    ]) {
        at(disc(r * width, 10, P.white), x, 0.2 + r * 0.3, 0.003);
    }
    // The case ends at 0.09 + 0.05 = 0.14, and the picture lies 0.0015 in front of that. Anything
    // that makes the case deeper must push the picture forward too.
    const shape = join(
        cushion(width + 0.14, height + 0.14, 0.1, 0.04, 1, frame).move(0, 0, 0.09),
        box(0.3, 0.3, 0.08, 0.02, P.steelDark).move(0, 0, 0.02),
        picture.shine().move(0, 0, 0.1415),
    );
    if (level === 3) {
        shape.add(box(width + 0.2, 0.05, 0.12, 0.02, P.sun).move(0, -height / 2 - 0.1, 0.09));
        for (const side of [-1, 1]) {
            shape.add(cushion(0.15, height + 0.1, 0.13, 0.04, 1, P.violet).move(side * (width / 2 + 0.17), 0, 0.08));
            for (const y of [-0.2, 0.14]) {
                shape.add(
                    cylinder(0.055, 0.02, 0.005, 10, P.sun)
                        .turn(90, 0)
                        .move(side * (width / 2 + 0.17), y, 0.14),
                );
            }
        }
    }
    return furniture(shape.move(0, 0, -0.39));
}

function airConditioner(level: Level) {
    const width = { 1: 1.05, 2: 1.25, 3: 1.4 }[level];
    const body = { 1: '#F3EBDD', 2: P.white, 3: P.white }[level];
    // The unit is built forward from a back plane at z = 0, and the final move takes that plane to
    // -0.39. Details on the front therefore sit near z = 0.28, the depth of the body.
    const shape = join(
        cushion(width, 0.38, 0.28, level === 1 ? 0.05 : 0.08, 2, body).move(0, 0, 0.14),
        box(width - 0.17, 0.05, 0.06, 0.02, '#B9C6DB').move(0, -0.155, 0.22),
        box(width - 0.19, 0.025, 0.14, 0.01, '#E8EEF7')
            .turn(28, 0)
            .move(0, -0.2, 0.3),
        box(0.1, 0.035, 0.01, 0, accent[level])
            .move(width / 2 - 0.16, 0.06, 0.283)
            .shine(),
    );
    if (level === 1)
        for (const y of [0, 0.06, 0.12])
            shape.add(
                box(width - 0.35, 0.016, 0.01, 0, '#D9CDBA')
                    .move(-0.08, y, 0.282)
                    .shade(0),
            );
    // With a depth of 0.285 around z = 0.145 the band ends at 0.2875, so it stands out from the
    // body, which ends at 0.28.
    if (level > 1) shape.add(box(width - 0.02, 0.06, 0.285, 0.02, accent[level]).move(0, 0.12, 0.145));
    if (level === 3) {
        shape.add(badge(0.1, P.sun, 0.02).move(0, 0, 0.29));
        for (const x of [-0.4, -0.1, 0.25]) {
            shape.add(
                tube(
                    [x, -0.26, 0.32, x + 0.05, -0.36, 0.38, x, -0.46, 0.42],
                    [0.016, 0.014, 0.002],
                    4,
                    '#BFEFFF',
                ).shine(),
            );
        }
    }
    return furniture(shape.move(0, 0, -0.39));
}

function waterDispenser(level: Level) {
    const [body, panel] = { 1: ['#F7EFE2', '#C9D6EA'], 2: ['#FF8A76', '#FFF1DC'], 3: ['#A98DF0', '#FFF1DC'] }[level];
    // Extra height of the level 3 body. It is added to the y of the parts from the tray upwards,
    // bottle included, while the lower panel and the base trim stay where they are.
    const tall = level === 3 ? 0.12 : 0;
    const shape = join(
        pillow(0.44, 0.98 + tall, 0.42, 0.07, 2, body),
        box(0.32, 0.3, 0.03, 0.012, panel).move(0, 0.66 + tall, 0.205),
        box(0.34, 0.04, 0.14, 0.014, P.steelDark).move(0, 0.5 + tall, 0.25),
        ball(0.032, 0.032, 0.05, 7, 5, P.coral).move(-0.075, 0.73 + tall, 0.235),
        ball(0.032, 0.032, 0.05, 7, 5, P.cobalt).move(0.075, 0.73 + tall, 0.235),
        box(0.3, 0.24, 0.02, 0.01, level === 1 ? '#EEF3FB' : panel).move(0, 0.25, 0.208),
    );
    // The profile lists radius and height from the bottom up. It starts at 0.97, slightly inside
    // the body that ends at 0.98, so no gap shows. The blend runs from y = 1 to 1.45, with 0.5 at
    // 1.225.
    const bottle = lathe(
        // biome-ignore format: a profile
        [[0.09, 0.97], [0.1, 1.02], [0.185, 1.1], [0.19, 1.2], [0.18, 1.22], [0.19, 1.25], [0.19, 1.36], [0.17, 1.42], [0.1, 1.45], [0, 1.455]],
        14,
        (p) => blend('#4FA9EE', '#BFEBFF', clamp((p[1] - 1) / 0.45)),
        60,
    );
    shape.add(bottle.move(0, tall, 0));
    if (level > 1) {
        for (let i = 0; i < 3; i++)
            shape.add(
                cylinder(0.045, 0.08, 0.008, 8, [P.sun, P.white, P.mint][i]).move(-0.1 + i * 0.1, 0.52 + tall, 0.25),
            );
    }
    if (level === 3) {
        shape.add(
            box(0.47, 0.05, 0.45, 0.02, P.sun).move(0, 0.97 + tall, 0),
            box(0.47, 0.05, 0.45, 0.02, P.sun).move(0, 0.05, 0),
        );
        shape.add(badge(0.1, P.sun, 0.02).move(0, 0.26, 0.225));
    }
    return furniture(shape, padBelow(0.44, 0.42));
}

function lockers(level: Level) {
    const doors = {
        1: [P.coral, P.sun, P.mint, P.sky],
        2: [P.coral, '#FFB199', P.coral, '#FFB199'],
        3: [P.violet, P.pink, P.violet, P.pink],
    }[level];
    const body = { 1: '#FFF0D8', 2: P.white, 3: '#FFE7B0' }[level];
    // The number of rows drives the height: two rows give 1.12, three give 1.62. The things on top
    // are placed from height, so they follow.
    const rows = level === 1 ? 2 : 3;
    const height = rows * 0.5 + 0.12;
    const shape = join(box(1.78, height, 0.46, 0.03, body).move(0, height / 2, 0));
    for (let row = 0; row < rows; row++) {
        for (let column = 0; column < 4; column++) {
            // Shifts the colours from row to row so that equal doors never meet vertically. At
            // level 1 the second row starts at index 3, giving sky, coral, sun, mint; at the other
            // levels a shift of one makes a chequered pattern of two colours.
            const colour = doors[(column + row * (level === 1 ? 3 : 1)) % 4];
            const [x, y] = [-0.635 + column * 0.424, 0.33 + row * 0.5];
            shape.add(
                box(0.38, 0.45, 0.05, 0.02, colour).move(x, y, 0.235),
                ball(0.024, 0.024, 0.02, 6, 4, level === 3 ? P.sun : P.white).move(x + 0.125, y, 0.27),
            );
            if (level === 3) shape.add(badge(0.07, P.sun, 0.012).move(x - 0.03, y + 0.08, 0.264));
            else
                shape.add(
                    box(0.17, 0.018, 0.01, 0, blend(colour, P.ink, 0.22))
                        .move(x, y + 0.15, 0.262)
                        .shade(0),
                );
        }
    }
    // Points within 0.02 of the planes x = 0 and y = 0 are dark, which draws two crossing seams.
    const basketball = ball(0.17, 0.17, 0.17, 12, 8, (p) =>
        Math.abs(p[0]) < 0.02 || Math.abs(p[1]) < 0.02 ? '#A34A22' : '#FF9440',
    );
    shape.add(
        basketball.move(0.56, height + 0.16, 0),
        pillow(0.42, 0.2, 0.3, 0.03, 1, '#D9A066').move(-0.46, height, 0),
        box(0.43, 0.03, 0.06, 0.008, '#F4E3C1').move(-0.46, height + 0.205, 0),
        book(level === 3 ? P.mint : P.violet, 0.3, 0.22)
            .turn(0, 20)
            .move(0.1, height + 0.03, 0),
    );
    if (level === 3) shape.add(box(1.84, 0.06, 0.52, 0.024, P.sun).move(0, height, 0));
    return furniture(shape, padBelow(1.78, 0.46));
}

function bin(level: Level) {
    const [colour, lid] = { 1: [P.sky, P.sun], 2: [P.coral, P.white], 3: [P.violet, P.sun] }[level];
    // Both profiles are pairs of radius and height. The lid starts at radius 0.215, just outside
    // the widest part of the bin at 0.21, so it closes over the rim.
    const shape = join(
        lathe([0, 0, 0.17, 0, 0.18, 0.02, 0.21, 0.4, 0.2, 0.42], 14, colour),
        lathe([0.215, 0.4, 0.235, 0.41, 0.235, 0.45, 0.2, 0.48, 0.12, 0.54, 0, 0.555], 14, lid),
        box(0.2, 0.1, 0.02, 0.008, '#6B5A3A').turn(-62, 0).move(0, 0.5, 0.15),
    );
    // At level 3 this plate also serves as the face: its front is at about z = 0.215, and the eyes
    // are placed at 0.22 to show on it.
    if (level > 1) shape.add(plate(roundedRectangle(0.17, 0.17, 0.05), 0.03, 0.008, P.white).move(0, 0.22, 0.2));
    if (level === 3) {
        // The best bin has a face, with ears and eyes.
        for (const side of [-1, 1]) {
            shape.add(
                ball(0.08, 0.08, 0.04, 8, 5, P.sun).move(side * 0.15, 0.56, -0.02),
                ball(0.022, 0.032, 0.012, 6, 4, P.ink).move(side * 0.045, 0.24, 0.22),
            );
        }
    }
    return furniture(shape, roundPad(0.44));
}

/**
 * The first argument of levels is the name under which a builder is registered, so changing it
 * breaks whoever looks that name up. For the plants the table holds functions and only the chosen
 * one is called; level 3 needs a wrapper because it passes an argument to fern.
 */
export const classroom: Models = {
    ...levels('cladesk', studentPlace),
    ...levels('clatable', (level) => furniture(teacherTable(level), padBelow(1.15, 0.62))),
    ...levels('clablackbo', blackboard),
    ...levels('clatv', television),
    ...levels('claaircon', airConditioner),
    ...levels('clawaterdis', waterDispenser),
    ...levels('lockers', lockers),
    ...levels('clatrash', bin),
    ...levels('claplants', (level) =>
        furniture({ 1: fern, 2: roundTree, 3: () => fern(true) }[level](), roundPad(0.5)),
    ),
    /** A single window, like those in the walls of the rooms. */
    window: () => furniture(highWindow({ from: -0.95, to: 0.95, low: 0.88, high: 1.82 })),
};
