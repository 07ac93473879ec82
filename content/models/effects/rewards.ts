import { box, pillow } from 'content/models/kit/box';
import { blend, type Colour, rgb, tone } from 'content/models/kit/colour';
import { badge, fan, type Point, plate, rectangle, roundedRectangle, sheet } from 'content/models/kit/flat';
import type { Models } from 'content/models/kit/furniture';
import type { Model, Part, Track } from 'content/models/kit/model';
import { along, breathe, clip, comeAndGo, evenly, popped } from 'content/models/kit/motion';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { ball, cylinder, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { clamp, dot, TURN, unit, type Vec } from 'content/models/kit/vector';
import type { Emitter } from 'zu_babylon/look/particles';
import { coinBurst, coinTrail, streamers } from './particles';
import { coin, effect, gleam } from './parts';

// Effects over the whole screen. Their scene is 24 units high and has no lights, so the shading is painted on the
// shapes. The camera looks along +z, so models must face -z unless the game turns them round.

const LIGHT = unit([-0.45, 0.75, 0.6]);
const GLOSS = unit([-0.3, 0.55, 1]);

/** Paints light from above, a warm shade below, and highlights. */
function sunny(shape: Shape): Shape {
    const heights = shape.positions.map((p) => p[1]);
    const low = Math.min(...heights);
    const tall = Math.max(...heights) - low || 1;
    return shape
        .paint(([, y], normal, colour) => {
            const [r, g, b] = rgb(colour);
            // Some shapes turn round, so their backs are lit like their fronts.
            const n: Vec = [normal[0], normal[1], Math.abs(normal[2])];
            const lit = clamp(0.28 + 0.5 * dot(n, LIGHT) + 0.42 * ((y - low) / tall));
            const gloss = 0.55 * Math.max(0, dot(n, GLOSS)) ** 14;
            return tone(blend([r * 0.7, g * 0.5, b * 0.52], colour, lit), 1 + gloss);
        })
        .shine();
}

/** Pointed beams that start at the origin, alternately long and short. */
function rays(count: number, length: number, spread = 360): Shape {
    const colour = ([x, y]: Vec) => blend('#FFF8DC', '#FFD565', Math.hypot(x, y) / length);
    return join(
        ...Array.from({ length: count }, (_, i) => {
            const far = i % 2 ? 0.7 * length : length;
            const beam = sheet(
                [0, 0.35, 0.7, 1].map((share) => {
                    const wide = (0.03 + 0.2 * share * (1 - share)) * far * (1 - share ** 4);
                    return [-wide, 0, wide].map((x): Point => [x, share * far]);
                }),
                colour,
            );
            return beam.turn(0, 0, (spread === 360 ? i / count : i / (count - 1) - 0.5) * spread);
        }),
    ).shine();
}

/** Rays behind the medal and the cup. */
const halo = (): Part => ({
    name: 'rays',
    shape: rays(16, 8.5).bothSides(1),
    at: [0, 0, -2],
    scale: evenly(0.001),
});

/** Stars that fly outward from the middle. */
function burst(
    count: number,
    reach: number,
    size: number,
    seconds: number,
    colours: Colour[],
): { parts: Part[]; tracks: Track[] } {
    const random = seeded(count);
    const paths = Array.from({ length: count }, (_, i) => ({
        a: ((i + random() * 0.6) / count) * TURN,
        far: reach * (0.6 + random() * 0.4),
    }));
    const parts: Part[] = paths.map((_, i) => ({
        name: `spark${i}`,
        shape: badge(size, colours[i % colours.length], 0.1).shine(),
        scale: evenly(0.001),
    }));
    const tracks = parts.flatMap(({ name }, i) => [
        along(name, 'translation', seconds, (t): Vec => {
            const r = paths[i].far * (1 - (1 - t) ** 3);
            return [Math.cos(paths[i].a) * r, Math.sin(paths[i].a) * r - t * t * 2, 1];
        }),
        along(name, 'scale', seconds, (t) => evenly(Math.max(0.001, comeAndGo(t)))),
    ]);
    return { parts, tracks };
}

const festive: Colour[] = [P.sun, P.coral, P.mint, P.pink, P.violet];

/** A medal with a tick, shown when the principal's skill ends. */
function skillEnd(): Model {
    const tail = (side: number) =>
        join(
            plate([-0.75, 0, 0.75, 0, 0.95, -3.5, 0, -2.7, -0.95, -3.5], 0.4, 0.12, P.coral),
            plate([-0.22, 0, 0.22, 0, 0.26, -2.85, 0, -2.75, -0.26, -2.85], 0.2, 0.06, '#FFE9D6').move(0, 0, 0.2),
        )
            .turn(0, 0, side * 17)
            .move(side * 0.85, -1.7, -0.6);
    // Twelve round folds, which swell towards the rim.
    const folds = lathe([3.1, -0.35, 3.3, 0, 3.1, 0.4, 2.6, 0.62, 0, 0.62], 96, P.sun, 80).warp(([x, y, z]) => {
        const out = 1 + 0.055 * Math.cos(Math.atan2(x, z) * 12);
        return [x * out, y * (0.7 + 0.3 * out), z * out];
    });
    const rim = lathe([2.62, 0.5, 2.66, 0.85, 2.45, 1, 2.2, 0.9, 2.15, 0.6], 48, '#FFDF70', 80);
    const enamel = lathe([2.2, 0.62, 1.9, 0.9, 1.2, 1.12, 0, 1.2], 48, '#59C24E', 80);
    const tick = tube([1.1, 0.15, 0, 0.3, -0.65, 0, -1.15, 0.95, 0], 0.34, 10, P.white, 3);
    const medal = join(
        sunny(join(tail(-1), tail(1))),
        ...[folds, rim, enamel].map((one) => sunny(one.turn(90, 0))),
        sunny(tick.move(0, -0.1, 1.35)),
    );
    const sparks = burst(14, 7, 0.6, 1.2, festive);
    return effect(
        [halo(), { name: 'medal', shape: medal, scale: evenly(0.001) }, ...sparks.parts],
        [
            clip(
                'eff_wancheng',
                along('medal', 'scale', 1.2, (t) => evenly(popped(Math.min(1, t * 2)))),
                along('medal', 'rotation', 1.2, (t) => [0, (1 - Math.min(1, t * 1.6)) ** 2 * 540, 0]),
                along('rays', 'scale', 1.2, (t) => evenly(Math.max(0.001, Math.min(1, t * 2 - 0.4)))),
                ...sparks.tracks,
            ),
            clip(
                'eff_wanchengcx',
                breathe('medal', 2, 0.04),
                along('rays', 'rotation', 2, (t) => [0, 0, t * 60]),
            ),
        ],
    );
}

/**
 * The principal's skill: a golden cup rises among stars. It disappears again soon, since the students cheer behind it
 * for only five seconds.
 */
function principalSkill(): Model {
    const cup = join(
        lathe([1.3, 0, 1.3, 0.5, 0.4, 0.75, 0.32, 1.6, 1.5, 2.6, 1.9, 4.3, 1.75, 4.4, 1.4, 2.9, 0, 2.5], 24, P.sun),
        ...[-1, 1].map((side) =>
            tube(
                [side * 1.7, 3.9, 0, side * 2.7, 3.7, 0, side * 2.5, 2.8, 0, side * 1.45, 2.6, 0],
                0.2,
                8,
                P.sunDark,
                1,
            ),
        ),
        box(2.7, 0.7, 2.7, 0.1, P.coral).move(0, -0.3, 0),
        badge(0.95, P.white, 0.3).move(0, 3.4, 1.72),
    ).move(0, -2, 0);
    const sparks = burst(18, 8, 0.7, 1.8, festive);
    return effect(
        [halo(), { name: 'cup', shape: sunny(cup), scale: evenly(0.001) }, ...sparks.parts],
        [
            clip(
                'eff_shifangjineng',
                along('cup', 'scale', 1.8, (t) => evenly(comeAndGo(t) * 1.15)),
                along('cup', 'translation', 1.8, (t) => [0, -5 * (1 - Math.min(1, t * 2)) ** 2, 0]),
                along('rays', 'scale', 1.8, (t) => evenly(comeAndGo(t))),
                along('rays', 'rotation', 1.8, (t) => [0, 0, t * 50]),
                ...sparks.tracks,
            ),
        ],
    );
}

/** An alarm clock with fast hands, shown while a night is skipped. */
function nightClock(): Model {
    const body = join(
        cylinder(3, 1.1, 0.3, 36, P.cobalt).turn(90, 0).move(0, 0, -0.6),
        cylinder(2.45, 0.3, 0.06, 36, '#FFF9E6').turn(90, 0).move(0, 0, 0.35),
        ...[-1, 1].map((side) =>
            ball(0.85, 0.62, 0.6, 14, 8, P.sun)
                .turn(0, 0, side * -38)
                .move(side * 1.9, 2.75, 0),
        ),
        ...[-1, 1].map((side) => tube([side * 1.7, -2.4, 0, side * 2.2, -3.3, 0], 0.28, 8, P.sun, 2)),
        ...Array.from({ length: 12 }, (_, i) =>
            box(i % 3 ? 0.12 : 0.2, i % 3 ? 0.3 : 0.5, 0.1, 0.02, i % 3 ? '#C9BBD8' : P.coral)
                .move(0, 2.02, 0.68)
                .turn(0, 0, i * 30),
        ),
        fan(crescent(0.62), P.violet).move(0, -1, 0.67),
    );
    const hand = (length: number, width: number, colour: Colour) =>
        sunny(box(width, length, 0.14, 0.05, colour).move(0, length / 2 - 0.2, 0));
    const run = (seconds: number, hours: number): Track[] => [
        along('minutes', 'rotation', seconds, (t) => [0, 0, t * 360 * hours]),
        along('hours', 'rotation', seconds, (t) => [0, 0, t * 30 * hours]),
    ];
    return effect(
        [
            {
                name: 'clock',
                scale: evenly(0.001),
                children: [
                    { name: 'body', shape: sunny(body) },
                    { name: 'hours', shape: hand(1.3, 0.3, P.ink), at: [0, 0, 0.78] },
                    { name: 'minutes', shape: hand(1.9, 0.2, P.coral), at: [0, 0, 0.95] },
                ],
            },
        ],
        [
            clip(
                'eff_tgywkt',
                along('clock', 'scale', 0.6, (t) => evenly(popped(t))),
                ...run(0.6, 1),
            ),
            clip(
                'eff_tgywcx',
                along('clock', 'rotation', 2, (t) => [0, 0, Math.sin(t * TURN * 4) * 3]),
                ...run(2, 12),
            ),
            clip(
                'eff_tgywbt',
                along('clock', 'scale', 0.5, (t) => evenly(Math.max(0.001, (1 - t) * (1 + t * 0.9)))),
                ...run(0.5, 1),
            ),
        ],
    );
}

const crescent = (size: number): Point[] =>
    Array.from({ length: 20 }, (_, i): Point => {
        const outer = i < 12;
        const a = outer ? -1.9 + (i / 11) * 3.8 : 1.5 - ((i - 12) / 7) * 3;
        return outer
            ? [Math.cos(a) * size, Math.sin(a) * size]
            : [Math.cos(a) * size * 0.72 - size * 0.1, Math.sin(a) * size * 0.86];
    });

/** Half a barrel along x, hollow, with its round side up. */
function vault(width: number, radius: number, thick: number, paint: Colour, inside: Colour): Shape {
    const ring = (r: number, x: number, colour: Colour) => (shape: Shape, normal: (a: number) => Vec) =>
        Array.from({ length: 13 }, (_, i) => {
            const a = (i / 12) * Math.PI;
            return shape.vertex([x, Math.sin(a) * r, Math.cos(a) * r], normal(a), colour);
        });
    const out = (a: number): Vec => [0, Math.sin(a), Math.cos(a)];
    const into = (a: number): Vec => [0, -Math.sin(a), -Math.cos(a)];
    const half = width / 2;
    const skin = (r: number, colour: Colour, normal: (a: number) => Vec) => {
        const shape = new Shape();
        return shape.sheet([-half, half].map((x) => ring(r, x, colour)(shape, normal)));
    };
    const end = (side: number) => {
        const shape = new Shape();
        return shape.sheet([radius, 0.01].map((r) => ring(r, side * half, paint)(shape, () => [side, 0, 0])));
    };
    return join(skin(radius, paint, out), skin(radius - thick, inside, into), end(-1), end(1));
}

/** The lottery's chest: it drops in, trembles, and bursts open. */
function chest(): Model {
    const [wood, gold] = ['#C9764A', P.sun];
    const rivets = (x: number, heights: number[]) =>
        heights.map((y) => ball(0.11, 0.11, 0.08, 8, 5, '#FFE79A').move(x, y, 1.72));
    const body = join(
        ...[0, 1, 2].map((i) => box(4.6, 0.7, 3, 0.1, tone(wood, 0.9 + 0.09 * i)).move(0, 0.37 + 0.7 * i, 0)),
        box(4.84, 0.42, 3.24, 0.12, gold).move(0, 2.05, 0),
        box(4.84, 0.3, 3.24, 0.1, gold).move(0, 0.12, 0),
        ...[-1.75, 1.75].map((x) => box(0.5, 2.2, 3.3, 0.1, gold).move(x, 1.1, 0)),
        ...[-1.75, 1.75].flatMap((x) => rivets(x, [0.55, 1.1, 1.65])),
        pillow(1.15, 1.2, 0.45, 0.2, 1, '#FFD24A').move(0, 1.25, 1.65),
        ball(0.2, 0.2, 0.1, 12, 6, '#7A4526').move(0, 1.98, 1.88),
        box(0.16, 0.42, 0.1, 0.04, '#7A4526').move(0, 1.7, 1.88),
    );
    const lid = join(
        vault(4.6, 1.5, 0.16, '#DB8B52', '#8E4A33'),
        ...[-1.75, 0, 1.75].map((x) => vault(x ? 0.5 : 0.42, 1.6, 0.22, gold, P.sunDark).move(x, 0, 0)),
        ...[-1, 1].map((side) => box(4.84, 0.26, 0.24, 0.08, gold).move(0, 0.1, side * 1.52)),
    )
        .scale(1, 0.92, 1)
        .move(0, 0, 1.5);
    const light = rays(9, 4.4, 120);
    const coins = join(
        sunny(ball(2.1, 0.75, 1.3, 20, 10, P.sun).move(0, 2.15, 0)),
        ...Array.from({ length: 14 }, (_, i) => {
            const [x, z] = [((i % 5) - 2) * 0.78, (Math.floor(i / 5) - 1) * 0.6];
            return sunny(coin(0.52).turn(-52 + (i % 3) * 14, ((i * 47) % 80) - 40)).move(x, 2.72 - 0.12 * x * x, z);
        }),
    );
    const sparks = burst(14, 7, 0.6, 1, festive);
    const lidTrack = (seconds: number, angle: (t: number) => number) =>
        along('lid', 'rotation', seconds, (t) => [angle(t), 0, 0]);
    return effect(
        [
            {
                name: 'front',
                turn: [0, 180, 0],
                at: [0, -2.5, 0],
                children: [
                    {
                        name: 'chest',
                        turn: [14, 0, 0],
                        scale: evenly(0.001),
                        children: [
                            { name: 'body', shape: sunny(body) },
                            { name: 'gold', shape: coins },
                            { name: 'light', shape: light, at: [0, 2.2, -1], scale: evenly(0.001) },
                            { name: 'lid', shape: sunny(lid), at: [0, 2.25, -1.5] },
                        ],
                    },
                    ...sparks.parts,
                ],
            },
        ],
        [
            clip(
                'eff_chouka_kaibao',
                along('chest', 'scale', 0.8, (t) => evenly(popped(t) * 1.45)),
                along('chest', 'translation', 0.8, (t) => [0, 8 * (1 - Math.min(1, t * 1.5)) ** 2, 0]),
            ),
            clip(
                'eff_chouka_kaibao_idle',
                along('chest', 'rotation', 1.6, (t) => [14, 0, t < 0.4 ? Math.sin((t / 0.4) * TURN * 3) * 4 : 0]),
                lidTrack(1.6, (t) => (t < 0.4 ? -5 * Math.abs(Math.sin((t / 0.4) * TURN * 1.5)) : 0)),
            ),
            clip(
                'eff_chouka_kaibao_open',
                lidTrack(1, (t) => -112 * popped(Math.min(1, t * 2.5))),
                along('light', 'scale', 1, (t) => evenly(Math.max(0.001, Math.min(1, t * 2)))),
                ...sparks.tracks,
            ),
            clip(
                'eff_chouka_kaibao_open_idle',
                breathe('light', 1.6, 0.08),
                lidTrack(1.6, (t) => -112 + Math.sin(t * TURN) * 2),
            ),
        ],
    );
}

/** A prize card. It shows its back first, then turns over to an image that the game sets. */
function prizeCard(): Model {
    const [width, height] = [2.5, 3.4];
    const outline = roundedRectangle(width, height, 0.3, 4);
    const frame = join(
        plate(outline, 0.12, 0.03, P.sun),
        fan(roundedRectangle(width - 0.24, height - 0.24, 0.22, 4), '#FFF6E0').move(0, 0, 0.065),
        fan(roundedRectangle(width - 0.24, height - 0.24, 0.22, 4), P.violet)
            .turn(0, 180)
            .move(0, 0, -0.065),
        badge(0.75, P.sun, 0.05).turn(0, 180).move(0, 0, -0.09),
    );
    return effect(
        [
            {
                name: 'card',
                children: [
                    { name: 'frame', shape: sunny(frame) },
                    {
                        name: 'picture',
                        shape: rectangle(-0.95, -0.95, 0.95, 0.95, P.white),
                        material: 'PICTURE',
                        at: [0, 0.1, 0.08],
                    },
                    { name: 'gleam', shape: gleam(0.8), at: [-0.9, 1.3, 0.2], scale: evenly(0.001) },
                ],
            },
        ],
        [
            clip(
                'eff_chouka_fanpai_cheng_open',
                along('card', 'rotation', 0.7, (t) => [0, 180 * popped(t), 0]),
                along('card', 'scale', 0.7, (t) => evenly(1 + 0.2 * Math.sin(t * Math.PI))),
            ),
            clip(
                'eff_chouka_fanpai_cheng_open_idle',
                along('gleam', 'scale', 2, (t) => evenly(Math.max(0.001, Math.sin(Math.min(1, t * 2) * Math.PI)))),
                along('gleam', 'rotation', 2, (t) => [0, 0, t * 180]),
            ),
        ],
    );
}

/** A model that consists only of particles. */
const flying = (particles: Emitter[]) => (): Model => ({ parts: [{ name: 'particles' }], particles });

export const rewards: Models = {
    eff_wancheng: skillEnd,
    eff_shifangjineng: principalSkill,
    eff_tgywkt: nightClock,
    eff_chouka_kaibao: chest,
    eff_chouka_fanpai_cheng: prizeCard,
    eff_money04: flying(coinBurst),
    eff_money05: flying(coinTrail),
    eff_caidai: flying(streamers),
};
