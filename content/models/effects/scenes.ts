/*
 * Builds looping scenes for what a character or place is doing, and still props that are carried,
 * used or looked for. Where pieces rise and vanish, a scene hands shapes and a path to `rising`,
 * which returns parts and the tracks that move them. `clip` and `effect` then bind both into a
 * model, and a track finds its part by name. Props go through `still`, which adds no clip. The
 * `scenes` record maps model names to builders, so a model is built only when its builder is
 * called.
 */
import { tray } from 'content/models/furniture/canteen';
import { book, openBook } from 'content/models/furniture/small';
import { box, cushion } from 'content/models/kit/box';
import { stroke, write } from 'content/models/kit/chalk';
import { blend, type Colour } from 'content/models/kit/colour';
import { badge, fan, plate, roundedRectangle } from 'content/models/kit/flat';
import { indoors, type Models } from 'content/models/kit/furniture';
import type { Model, Part, Track } from 'content/models/kit/model';
import { along, bob, breathe, clip, evenly, popped } from 'content/models/kit/motion';
import { P } from 'content/models/kit/palette';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, type Shape } from 'content/models/kit/shape';
import { TURN, type Vec } from 'content/models/kit/vector';
import { puffs } from './particles';
import { effect, TO_CAMERA } from './parts';

/** Things that grow, move along `path` and vanish, one after another in a loop. */
function rising(
    name: string,
    shapes: Shape[],
    seconds: number,
    path: (own: number, i: number) => Vec,
    size = 1,
    turn: Vec = TO_CAMERA,
) {
    // Shape i runs i / n of a loop ahead of shape 0, which spreads the pieces evenly. With three
    // shapes at t = 0 the shares are 0, 1/3 and 2/3. The remainder keeps the share below 1, so a
    // piece that finishes starts again.
    const share = (t: number, i: number) => (t + i / shapes.length) % 1;
    // The sine is 0 at both ends of a piece's life, which hides the jump from the end of the path
    // back to its start. The power 0.6 makes a piece swell early: at share 0.1 the sine is 0.31,
    // but the scale is already about 0.49 of `size`. The floor of 0.001 keeps the scale above
    // zero.
    const scale = (t: number, i: number) => evenly(Math.max(0.001, Math.sin(share(t, i) * Math.PI) ** 0.6 * size));
    // Position and scale at rest are those of t = 0, so the model at rest matches the first frame
    // of its clip. Sets that share a model need different prefixes, like `dust` and `star`, or
    // their tracks would name the same parts.
    const parts: Part[] = shapes.map((shape, i) => ({
        name: `${name}${i}`,
        shape,
        turn,
        at: path(share(0, i), i),
        scale: scale(0, i),
    }));
    const tracks: Track[] = parts.flatMap((part, i) => [
        along(part.name, 'translation', seconds, (t) => path(share(t, i), i)),
        along(part.name, 'scale', seconds, (t) => scale(t, i)),
    ]);
    return { parts, tracks };
}

const letterZ = (size: number): Shape =>
    join(
        ...(
            [
                [
                    [-0.1, 0.1],
                    [0.1, 0.1],
                ],
                [
                    [-0.1, -0.1],
                    [0.1, 0.1],
                ],
                [
                    [-0.1, -0.1],
                    [0.1, -0.1],
                ],
            ] as [number, number][][]
        ).map((points) =>
            // On the screen, +x points to the left.
            tube(
                points.map(([x, y]): Vec => [-x * size, y * size, 0]),
                0.028 * size,
                5,
                P.cobalt,
                1,
            ),
        ),
    ).shine();

/**
 * The path ignores the index, so the three letters follow one line, 0.8 seconds apart. They climb
 * from 0.1 to 0.82 while x goes from -0.08 to -0.22, which is to the right on the screen.
 */
function sleeping(): Model {
    const letters = rising(
        'z',
        [letterZ(1), letterZ(1), letterZ(1)],
        2.4,
        (own) => [-0.14 * own - 0.08, 0.1 + own * 0.72, -0.1 * own],
        1.1,
    );
    return effect(letters.parts, [clip('eff_shuijiao', ...letters.tracks)]);
}

/**
 * The weight is clamped to 0 to 1 and rises with n[1]: -1 gives the plain lilac, 0 gives 0.6 of
 * `colour`, and about 0.67 or more gives all of it. The underside therefore stays darker and the
 * puff looks round.
 */
const puff = (size: number, colour: Colour = P.white): Shape =>
    ball(size, size * 0.88, size, 9, 6, (_p, n) =>
        blend('#D9CDE8', colour, Math.max(0, Math.min(1, n[1] * 0.6 + 0.6))),
    ).shine();

/**
 * The origin lies inside the handle, between its lower end at -0.34 and the head at 0.27, and it
 * is the point the hammer swings about. The coral end is 0.02 taller and deeper than the steel
 * head, so it covers the head's end.
 */
const hammer = (): Shape =>
    join(
        tube([0, -0.34, 0, 0, 0.22, 0], 0.045, 7, P.wood, 1),
        box(0.4, 0.18, 0.18, 0.04, P.steelDark).move(0, 0.27, 0),
        box(0.1, 0.2, 0.2, 0.03, P.coral).move(0.2, 0.27, 0),
    ).shine();

/** Dust, a busy hammer and flying stars while something is being built. */
function building(): Model {
    const ring = Array.from({ length: 9 }, (_, i) => puff(0.34 + (i % 3) * 0.08, i % 4 ? P.white : '#FFF0D6'));
    // Angle and phase both go by i / 9, so the swelling travels round the ring instead of pulsing
    // everywhere at once. Each puff moves out from radius 0.45 to 0.75. The 9 must match the
    // length of `ring`, or the circle gets a gap or an overlap.
    const dust = rising('dust', ring, 1.5, (own, i) => {
        const a = (i / 9) * TURN;
        return [Math.cos(a) * (0.45 + own * 0.3), 0.12 + own * 0.75, Math.sin(a) * (0.45 + own * 0.3)];
    });
    const stars = rising(
        'star',
        [P.sun, P.coral, P.mint].map((colour) => badge(0.14, colour, 0.03).shine()),
        1,
        (own, i) => {
            // A step of 2.1 radians is close to a third of a turn, so the three stars leave in
            // evenly spread directions.
            const a = i * 2.1 + 0.5;
            return [Math.cos(a) * own, 0.5 + own * 0.9, Math.sin(a) * own];
        },
    );
    // The camera turn sits on the parent because the clip animates the rotation of the child
    // `hammer`. With both on one node, the swing would take the place of the turn. The swing goes
    // from -30 to 20 degrees and back in half a second.
    const tool: Part = {
        name: 'tool',
        turn: TO_CAMERA,
        at: [0, 0.85, 0],
        children: [{ name: 'hammer', shape: hammer() }],
    };
    const site = effect(
        [...dust.parts, ...stars.parts, tool],
        [
            clip(
                'eff_building01',
                ...dust.tracks,
                ...stars.tracks,
                along('hammer', 'rotation', 0.5, (t) => [0, 0, 50 * Math.abs(Math.sin(t * Math.PI)) - 30]),
            ),
        ],
    );
    return { ...site, particles: puffs };
}

/** Cloud of dust and stars around a fight. */
function fight(): Model {
    const cloud = rising(
        'dust',
        Array.from({ length: 8 }, (_, i) => puff(0.3 + (i % 2) * 0.09)),
        0.9,
        (own, i) => {
            // Adding `own` slides each puff one radian, about 57 degrees, round the circle during
            // its life. The jump back happens while the puff is too small to see.
            const a = (i / 8) * TURN + own;
            return [Math.cos(a) * 0.42, 0.35 + Math.sin(own * Math.PI + i) * 0.25, Math.sin(a) * 0.42];
        },
    );
    const stars = rising(
        'star',
        [P.coral, P.sun].map((colour) => badge(0.16, colour, 0.03).shine()),
        0.8,
        (own, i) => [(i ? 1 : -1) * own * 0.7, 0.7 + own * 0.5, 0],
    );
    return effect([...cloud.parts, ...stars.parts], [clip('eff_dadouyanwu', ...cloud.tracks, ...stars.tracks)]);
}

/** A marker for a place: an arrow over a ring on the ground. */
function guide(): Model {
    // The outline is a list of x, y pairs that starts at the tip, so the arrow points down and its
    // tip is the origin. The colour weight grows with height and reaches about 0.94 at the top,
    // 0.72.
    const arrow = plate(
        [0, 0, 0.34, 0.36, 0.15, 0.36, 0.15, 0.72, -0.15, 0.72, -0.15, 0.36, -0.34, 0.36],
        0.16,
        0.03,
        (p) => blend(P.coral, P.sun, p[1] * 1.3),
    );
    const ring = lathe([0.62, 0.03, 0.5, 0.035], 28, P.sun).shine();
    return effect(
        [
            { name: 'ring', shape: ring },
            { name: 'root', turn: TO_CAMERA, at: [0, 0.55, 0], children: [{ name: 'arrow', shape: arrow.shine() }] },
        ],
        [clip('eff_begin02', bob('arrow', 0.9, [0, 0, 0], 0.26), breathe('ring', 0.9, 0.2))],
    );
}

function cooking(): Model {
    const steam = rising('steam', [puff(0.11), puff(0.13), puff(0.1), puff(0.12)], 1.8, (own, i) => [
        Math.sin(own * 5 + i) * 0.07,
        own * 0.8,
        0,
    ]);
    return effect(steam.parts, [clip('eff_cook', ...steam.tracks)]);
}

const note = (colour: Colour): Shape =>
    join(
        ball(0.055, 0.042, 0.02, 8, 5, colour).move(0.03, 0, 0),
        box(0.018, 0.18, 0.014, 0, colour).move(-0.015, 0.09, 0),
        plate([0, 0, -0.08, -0.04, -0.08, -0.08, 0, -0.04], 0.014, 0, colour).move(-0.015, 0.18, 0),
    ).shine();

/** Signs that rise in front of a screen or a blackboard. */
function wallSigns(name: string, shapes: Shape[], width: number, z: number): Model {
    // Cutting four characters drops the `eff_` prefix, so `eff_tv01` gives parts `tv010`, `tv011`
    // and so on, while the clip keeps the full name. Each sign rises in its own column: four signs
    // over a width of 3 stand at -1.125, -0.375, 0.375 and 1.125. The zero turn replaces the
    // camera turn and keeps them parallel to the wall.
    const signs = rising(
        name.slice(4),
        shapes,
        3,
        (own, i) => [
            ((i + 0.5) / shapes.length - 0.5) * width + Math.sin(own * 6) * 0.05,
            0.15 + own * 0.75,
            z + own * 0.2,
        ],
        1,
        [0, 0, 0],
    );
    return effect(signs.parts, [clip(name, ...signs.tracks)]);
}

/**
 * Mirrored in x for the same reason as the letter Z: the text would otherwise read backwards on
 * the screen.
 */
const chalked = (text: string, colour: Colour) =>
    write(text, -0.1, -0.1, 0.26, colour).scale(-1, 1, 1).bothSides(1).shine();

/**
 * The background of the progress ring over a character's head. The game attaches the ring itself to the node `ring`.
 */
function progress(): Model {
    // A corner radius of 0.2 is half of the side, so the rectangle becomes a disc. It is set back
    // by 0.02 to lie behind whatever hangs on `ring`.
    const back = plate(roundedRectangle(0.4, 0.4, 0.2, 6), 0.02, 0, P.white)
        .move(0, 0, -0.02)
        .shine();
    const bar: Part = {
        name: 'bar',
        children: [
            {
                name: 'turn',
                turn: TO_CAMERA,
                at: [0, 0.22, 0],
                children: [{ name: 'back', shape: back }, { name: 'ring' }],
            },
        ],
    };
    // All three clips scale the node `turn`, so the disc and the attached ring change size
    // together. The first lets them pop up, the second makes them throb twice a second by 4
    // percent, and the third shrinks them to 0.001.
    return effect(
        [bar],
        [
            clip(
                'eff_bar01_01',
                along('turn', 'scale', 0.25, (t) => evenly(popped(t))),
            ),
            clip(
                'eff_bar01_02',
                along('turn', 'scale', 1, (t) => evenly(1 + 0.04 * Math.sin(t * TURN * 2))),
            ),
            clip(
                'eff_bar01_03',
                along('turn', 'scale', 0.25, (t) => evenly(Math.max(0.001, 1 - t))),
            ),
        ],
    );
}

/**
 * Every shape goes through `indoors` and becomes a part of its own. A tuple without a position
 * leaves `at` undefined.
 */
const still = (...shapes: [part: string, shape: Shape, at?: Vec][]): Model =>
    effect(shapes.map(([name, shape, at]) => ({ name, shape: indoors(shape), at })));

/** Things that students carry or work with. */
const carried: Models = {
    eff_food: () => still(['tray', tray(P.mint, '#FFB35C', '#E8503F')]),
    eff_book01: () =>
        still(
            ['notebook', openBook(P.coral).scale(0.8), [0.36, 0.73, 0]],
            ['pen', tube([-0.1, 0.01, 0.06, 0.08, 0.01, -0.06], 0.013, 5, P.sun, 1), [0.371, 0.81, -0.012]],
            [
                'books',
                join(
                    book(P.violet, 0.26, 0.2).move(0, 0.03, 0),
                    book(P.mint, 0.24, 0.18).turn(0, 12).move(0, 0.085, 0),
                ),
                [-0.478, 0.73, -0.029],
            ],
            ['eraser', box(0.1, 0.05, 0.06, 0.014, P.pink).move(0, 0.03, 0), [-0.056, 0.75, 0.259]],
        ),
    // The sheet is centred on its own height, so its upper face is at 0.006. The lines are 0.004
    // thick and centred at 0.008, so they rest exactly on it. The whole sheet is lifted to 0.76
    // last.
    eff_book02: () =>
        still([
            'paper',
            join(
                box(0.34, 0.012, 0.44, 0.004, P.white),
                ...[-0.12, -0.04, 0.04, 0.12].map((z) =>
                    box(0.22, 0.004, 0.02, 0, '#B9C4DA').move(0, 0.008, z).shade(0),
                ),
                box(0.06, 0.004, 0.06, 0, P.coral).move(-0.11, 0.008, -0.17).shade(0),
            ).move(0, 0.76, 0),
        ]),
};

/** Lost things that students ask for. Flat ones are tilted towards the camera. */
const lost: Models = {
    // The envelope is built upright around the origin, then tilted, then lifted. With the lift
    // first, the tilt would also swing it away from its place. The other tilted things below keep
    // the same order.
    mod_finditem01: () =>
        still([
            'envelope',
            join(
                cushion(0.34, 0.46, 0.06, 0.03, 1, P.coralDark),
                plate([-0.17, 0.21, 0.17, 0.21, 0, 0.05], 0.02, 0, P.coral).move(0, 0, 0.032),
                cylinder(0.07, 0.03, 0.006, 12, P.sun).turn(90, 0).move(0, 0.04, 0.03),
            )
                .turn(-35, -55)
                .move(0, 0.24, 0),
        ]),
    // The spiral takes 26 points, half a radian apart, which is almost two turns. Its radius ends
    // at 25 * 0.0064 = 0.16, inside the disc's 0.19. The disc is centred in depth with its front
    // at 0.045, so the stroke at 0.05 stays visible.
    mod_finditem02: () =>
        still([
            'lollipop',
            join(
                tube([0, -0.36, 0, 0, 0, 0], 0.022, 6, P.white, 1),
                cylinder(0.19, 0.09, 0.03, 16, P.pink).turn(90, 0).move(0, 0.1, -0.045),
                stroke(
                    Array.from({ length: 26 }, (_, i): [number, number] => [
                        Math.cos(i * 0.5) * i * 0.0064,
                        0.1 + Math.sin(i * 0.5) * i * 0.0064,
                    ]),
                    0.035,
                    P.white,
                ).move(0, 0, 0.05),
            )
                .turn(-30, -55, 14)
                .move(0, 0.36, 0),
        ]),
    mod_finditem03: () =>
        still([
            'folder',
            join(
                box(0.4, 0.5, 0.05, 0.016, P.sun),
                box(0.34, 0.44, 0.04, 0.006, P.white).move(0.02, 0.03, 0.014),
                box(0.4, 0.4, 0.02, 0.01, P.sunDark).move(0, -0.05, 0.04),
                badge(0.09, P.coral).move(0, -0.05, 0.055),
            )
                .turn(-35, -55)
                .move(0, 0.28, 0),
        ]),
    // The screen reaches 0.19 above and below its centre, so the colour weight runs from about
    // 0.04 to 0.96 and uses nearly the whole blend.
    mod_finditem04: () =>
        still([
            'phone',
            join(
                cushion(0.25, 0.46, 0.05, 0.024, 2, P.iron),
                plate(roundedRectangle(0.21, 0.38, 0.02), 0.01, 0, (p) => blend('#FF9FB5', '#8CE8FF', p[1] * 2.4 + 0.5))
                    .move(0, 0, 0.024)
                    .shine(),
            )
                .turn(-35, -55, 10)
                .move(0, 0.26, 0),
        ]),
    mod_finditem05: () => still(['cube', magicCube().turn(0, 20).move(0, 0.19, 0)]),
    mod_finditem06: () =>
        still([
            'pad',
            join(
                cushion(0.5, 0.22, 0.1, 0.05, 2, P.violet),
                ...[-0.18, 0.18].map((x) => ball(0.1, 0.13, 0.065, 9, 6, P.violet).move(x, -0.09, 0)),
                box(0.13, 0.04, 0.02, 0.008, P.white).move(0.13, 0.02, 0.055),
                box(0.04, 0.13, 0.02, 0.008, P.white).move(0.13, 0.02, 0.055),
                ...[P.coral, P.sun, P.mint, P.sky].map((colour, i) =>
                    ball(0.026, 0.026, 0.016, 7, 4, colour).move(
                        -0.13 + Math.cos(i * 1.571) * 0.045,
                        0.02 + Math.sin(i * 1.571) * 0.045,
                        0.055,
                    ),
                ),
            )
                .turn(-40, -55)
                .move(0, 0.24, 0),
        ]),
};

/**
 * Only the front, the top and the -x side get tiles; the other faces stay plain ink. The tiles lie
 * at 0.181, just outside the box's half edge of 0.18, so that they don't flicker against its
 * surface.
 */
function magicCube(): Shape {
    const shape = box(0.36, 0.36, 0.36, 0.02, P.ink);
    const colours = [P.coral, P.sun, P.mint, P.cobalt, P.white, '#FF9440'];
    for (let i = 0; i < 9; i++) {
        const [u, v] = [((i % 3) - 1) * 0.115, (Math.floor(i / 3) - 1) * 0.115];
        // The colour index is k * (i + 1) modulo 6. The factors 1, 5 and 7 share no divisor with
        // 6, so each face goes through all six colours before one repeats. For i = 2 and k = 5 it
        // is 15 % 6 = 3, cobalt.
        const tile = (k: number) => fan(roundedRectangle(0.1, 0.1, 0.02, 1), colours[(i * k + k) % 6]);
        shape.add(
            tile(1).move(u, v, 0.181),
            tile(5).turn(-90, 0).move(u, 0.181, v),
            tile(7).turn(0, -90).move(-0.181, v, u),
        );
    }
    return shape;
}

/**
 * Apart from `eff_bar01`, an animated model here has one clip with the same name as its key, so
 * the two have to be renamed together.
 */
export const scenes: Models = {
    eff_shuijiao: sleeping,
    eff_building01: building,
    eff_dadouyanwu: fight,
    eff_begin02: guide,
    eff_cook: cooking,
    eff_tv01: () => wallSigns('eff_tv01', [note(P.coral), note(P.violet), note(P.sunDark)], 1.2, -0.12),
    eff_blackbo01: () =>
        wallSigns(
            'eff_blackbo01',
            [chalked('A', '#FFD98A'), chalked('2', '#FFFFFF'), chalked('+', '#FFB0A0'), chalked('B', '#FFFFFF')],
            3,
            0.3,
        ),
    eff_computer01: () =>
        wallSigns(
            'eff_computer01',
            [badge(0.07, P.mint), badge(0.07, P.sun), badge(0.07, P.sky)].map((shape) => shape.shine()),
            0.5,
            0.1,
        ),
    eff_bar01: progress,
    ...carried,
    ...lost,
};
