import { type Colour, rgb } from 'content/models/kit/colour';
import { badge } from 'content/models/kit/flat';
import type { Models } from 'content/models/kit/furniture';
import type { Model, Part, Track } from 'content/models/kit/model';
import { along, clip, comeAndGo, evenly, popped } from 'content/models/kit/motion';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { join, Shape } from 'content/models/kit/shape';
import { TURN, type Vec } from 'content/models/kit/vector';
import { coin, effect, gleam, TO_CAMERA } from './parts';

// Small flying things: coins, stars and light. All things of one kind are instances of one mesh.

const spark = gleam(0.16);
const small = badge(0.11, P.sun, 0.03).shine();
const money = coin(0.15);

/** `count` copies of a shape, each with its own path. */
function swarm(
    count: number,
    instanceID: string,
    shape: Shape,
    seconds: number,
    path: (t: number, i: number) => { at: Vec; size: number; turn?: Vec },
) {
    const parts: Part[] = Array.from({ length: count }, (_, i) => {
        const { at, size } = path(0, i);
        return {
            name: `${instanceID}${i}`,
            instanceID,
            shape,
            at,
            turn: TO_CAMERA,
            scale: evenly(Math.max(size, 0.001)),
        };
    });
    const tracks: Track[] = parts.flatMap(({ name }, i) => [
        along(name, 'translation', seconds, (t) => path(t, i).at),
        along(name, 'scale', seconds, (t) => evenly(Math.max(path(t, i).size, 0.001))),
    ]);
    return { parts, tracks };
}

/** Coins that fly up when the school earns money. */
function payment(): Model {
    const random = seeded(3);
    const throws = Array.from({ length: 6 }, (_, i) => ({
        a: (i / 6) * TURN + random(),
        reach: 0.3 + random() * 0.3,
        high: 0.75 + random() * 0.4,
    }));
    const { parts, tracks } = swarm(6, 'eff_coin', money, 1.1, (t, i) => {
        const { a, reach, high } = throws[i];
        const y = 4 * high * t * (1 - t) * (1 - 0.25 * t);
        return { at: [Math.cos(a) * reach * t, y, Math.sin(a) * reach * t], size: comeAndGo(t) };
    });
    return effect(parts, [clip('eff_money', ...tracks)]);
}

/** Stars and gleams that burst outwards. */
function shine(): Model {
    const burst = (shift: number) => (t: number, i: number) => {
        const a = ((i + shift) / 7) * TURN;
        const far = (0.5 + (i % 3) * 0.22) * (1 - (1 - t) ** 3);
        const at: Vec = [Math.cos(a) * far, 0.3 + Math.sin(a * 2) * 0.2 + far * 0.7, Math.sin(a) * far];
        return { at, size: (1 - t) * popped(Math.min(1, t * 4)) * 1.3 };
    };
    const stars = swarm(7, 'eff_star', small, 1, burst(0));
    const gleams = swarm(7, 'eff_gleam', spark, 1, burst(0.5));
    return effect([...stars.parts, ...gleams.parts], [clip('eff_shine', ...stars.tracks, ...gleams.tracks)]);
}

/**
 * A curtain of light, one unit high, that stands on the ground and fades upward. `end` is the share of the light that is
 * left at `to`.
 */
function curtain(from: [number, number], to: [number, number], colour: Colour, strength: number, end = 1): Shape {
    const shape = new Shape();
    const rows = [
        [0, strength],
        [0.35, strength * 0.55],
        [1, 0],
    ].map(([y, opacity]) =>
        Array.from({ length: 7 }, (_, i) => {
            const t = i / 6;
            const vertex = shape.vertex(
                [from[0] + (to[0] - from[0]) * t, y, from[1] + (to[1] - from[1]) * t],
                [0, 1, 0],
                rgb(colour),
            );
            shape.opacities[vertex] = opacity * (i % 2 ? 1 : 0.6) * (1 + (end - 1) * t * t);
            return vertex;
        }),
    );
    return shape.sheet(rows).bothSides(1);
}

/**
 * Light that rises around a room that has just been built. The model reaches from -1 to 0 in x and z, and is scaled so
 * that its north-west corner is the room's. It fades out towards the south, because the position of the south wall in
 * the model differs between rooms.
 */
function levelUp(): Model {
    const [west, north, east, south] = [-1, -1, 0, 0];
    const gold: Colour = [1, 0.82, 0.36];
    const wall = join(
        curtain([west, north], [east, north], gold, 0.85),
        ...[west, east].map((x) => curtain([x, north], [x, south], gold, 0.85, 0)),
    );
    const random = seeded(8);
    const rays = Array.from({ length: 12 }, () => ({
        x: west + random(),
        z: north + random() * 0.65,
        late: random() * 0.4,
    }));
    const ray = curtain([-0.012, 0.007], [0.012, -0.007], [1, 0.92, 0.6], 1);
    const beams: Part[] = rays.map(({ x, z }, i) => ({
        name: `ray${i}`,
        instanceID: 'eff_ray',
        shape: ray,
        material: 'GLOW',
        at: [x, 0, z],
        scale: [1, 0.001, 1],
    }));
    return effect(
        [{ name: 'wall', shape: wall, material: 'GLOW', scale: [1, 0.001, 1] }, ...beams],
        [
            clip(
                'eff_leveup',
                along('wall', 'scale', 2, (t) => [
                    1,
                    Math.max(0.001, Math.sin(Math.min(1, t * 1.15) * Math.PI) ** 0.7 * 3.4),
                    1,
                ]),
                ...beams.flatMap(({ name, at = [0, 0, 0] }, i) => {
                    const own = (t: number) => Math.min(1, Math.max(0, (t - rays[i].late) / 0.6));
                    return [
                        along(name, 'scale', 2, (t) => [1, Math.max(0.001, Math.sin(own(t) * Math.PI) * 1.6), 1]),
                        along(name, 'translation', 2, (t): Vec => [at[0], own(t) * 2.6, at[2]]),
                    ];
                }),
            ),
        ],
    );
}

/** Sparkles over the wishing pool. */
function wishes(): Model {
    const random = seeded(21);
    const places = Array.from({ length: 9 }, () => ({ a: random() * TURN, r: 0.3 + random() * 1.1, shift: random() }));
    const { parts, tracks } = swarm(9, 'eff_gleam', spark, 3, (t, i) => {
        const { a, r, shift } = places[i];
        const own = (t + shift) % 1;
        return { at: [Math.cos(a) * r, 0.3 + own * 1.5, Math.sin(a) * r], size: Math.sin(own * Math.PI) * 0.9 };
    });
    return effect(parts, [clip('eff_sce', ...tracks)]);
}

/** Golden light round something that was lost. */
function found(): Model {
    const { parts, tracks } = swarm(6, 'eff_gleam', spark, 4, (t, i) => {
        const own = (t * 2 + i / 6) % 1;
        const a = (i / 6 + t) * TURN;
        return { at: [Math.cos(a) * 0.42, 0.1 + own * 0.8, Math.sin(a) * 0.42], size: Math.sin(own * Math.PI) };
    });
    return effect(parts, [clip('eff_finditemshow', ...tracks)]);
}

/** Coins that fly around the sponsor. */
function sponsor(): Model {
    const { parts, tracks } = swarm(8, 'eff_coin', money, 2.4, (t, i) => {
        const own = (t + i / 8) % 1;
        const a = (i / 8 + t) * TURN;
        return { at: [Math.cos(a) * 0.6, 0.25 + own * 1.5, Math.sin(a) * 0.6], size: Math.sin(own * Math.PI) * 0.9 };
    });
    return effect(parts, [clip('eff_songqian', ...tracks)]);
}

export const sparks: Models = {
    eff_money: payment,
    eff_shine: shine,
    eff_leveup: levelUp,
    eff_sce01: wishes,
    eff_finditemshow: found,
    eff_songqian: sponsor,
};
