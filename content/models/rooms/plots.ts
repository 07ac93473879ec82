import { LAWN } from 'content/models/campus/gardens';
import { flower } from 'content/models/campus/plants';
import { box, cushion } from 'content/models/kit/box';
import { stroke } from 'content/models/kit/chalk';
import { blend, type Colour } from 'content/models/kit/colour';
import { slab } from 'content/models/kit/flat';
import type { Models } from 'content/models/kit/furniture';
import { furnitureShade, type Model } from 'content/models/kit/model';
import { padBelow } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { ball, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';
import { roomPlans } from 'content/rooms/all';
import type { RoomPlan, Spot } from 'content/rooms/form';

/** Degrees about y that turn a sign's face to the camera. */
const TO_CAMERA = -55;

export function padlock(): Shape {
    const arch: Vec[] = [
        [-0.12, 0.14, 0],
        [-0.12, 0.26, 0],
        [-0.07, 0.34, 0],
        [0, 0.37, 0],
        [0.07, 0.34, 0],
        [0.12, 0.26, 0],
        [0.12, 0.14, 0],
    ];
    return join(
        cushion(0.42, 0.34, 0.14, 0.06, 2, P.sun),
        tube(arch, 0.036, 7, P.steelDark),
        ball(0.05, 0.05, 0.03, 8, 5, '#8A5433').move(0, 0.03, 0.065),
        box(0.035, 0.1, 0.03, 0.01, '#8A5433').move(0, -0.04, 0.07),
    );
}

/** Drawing on the sign of a plot: the future house, and three lines that stand for text. */
const housePlan = (): Shape =>
    join(
        // biome-ignore-start format: a drawing
        stroke([-0.42, -0.24, -0.42, 0.02, -0.12, 0.27, 0.18, 0.02, 0.18, -0.24, -0.42, -0.24], 0.045, P.cobalt),
        stroke([-0.2, -0.24, -0.2, -0.05, -0.04, -0.05, -0.04, -0.24], 0.04, P.coral),
        stroke([0.34, 0.16, 0.62, 0.16], 0.04, P.sky),
        stroke([0.34, 0.02, 0.56, 0.02], 0.04, P.sky),
        stroke([0.34, -0.12, 0.6, -0.12], 0.04, P.sky),
        // biome-ignore-end format: a drawing
    ).scale(-1, 1, 1);

function sign(): Shape {
    const shape = join(
        cushion(1.72, 0.98, 0.12, 0.05, 1, P.woodLight).move(0, 1.12, 0.02),
        cushion(1.52, 0.78, 0.05, 0.02, 1, '#FFF3DD').move(0, 1.12, 0.075),
        housePlan().move(0, 1.12, 0.104),
    );
    for (const side of [-0.62, 0.62]) shape.add(box(0.12, 1.15, 0.12, 0.03, P.woodDark).move(side, 0.57, -0.06));
    return shape;
}

const post = (): Shape =>
    lathe(
        [
            0.075, 0, 0.075, 0.08, 0.06, 0.1, 0.06, 0.25, 0.06, 0.255, 0.06, 0.45, 0.06, 0.455, 0.06, 0.56, 0.085, 0.58,
            0.085, 0.64, 0.04, 0.68, 0, 0.69,
        ],
        8,
        (p) => (p[1] > 0.252 && p[1] < 0.452 ? P.white : P.coral),
    );

const cone = (): Shape =>
    join(
        box(0.36, 0.04, 0.36, 0.014, '#FF8A3C').move(0, 0.02, 0),
        lathe(
            [0.14, 0.03, 0.105, 0.17, 0.104, 0.175, 0.075, 0.3, 0.074, 0.305, 0.04, 0.45, 0, 0.46],
            12,
            (p) => (p[1] > 0.172 && p[1] < 0.302 ? P.white : '#FF8A3C'),
            70,
        ),
    );

function boards(): Shape {
    const shape = new Shape();
    [0, 0, 0, 0, 1, 1, 2].forEach((layer, i) => {
        const z = layer === 0 ? i - 1.5 : layer === 1 ? i - 4.5 : 0;
        const board = box(1.7, 0.09, 0.2, 0.02, i % 2 ? P.woodLight : '#F9CC8C').turn(0, ((i * 31) % 9) - 4);
        shape.add(board.move(((i % 3) - 1) * 0.06, 0.05 + layer * 0.095, z * 0.23));
    });
    return shape;
}

function bricks(): Shape {
    const shape = new Shape();
    for (let i = 0; i < 12; i++) {
        const [layer, place] = [Math.floor(i / 5), i % 5];
        const odd = layer % 2 === 1;
        const brick = box(0.3, 0.13, 0.17, 0.022, i % 3 ? '#F08A68' : '#E07555').turn(0, odd ? 90 : 0);
        shape.add(
            brick.move(
                ((place % 3) - 1) * (odd ? 0.19 : 0.32),
                0.065 + layer * 0.135,
                (place > 2 ? 0.1 : -0.1) * (odd ? 0.9 : 1),
            ),
        );
    }
    return shape;
}

/** A dashed line along the sides of a rectangle. */
function dashes([west, north, east, south]: number[], colour: Colour): Shape {
    const shape = new Shape();
    const line = (from: number, to: number, dash: (a: number, b: number) => Shape) => {
        const count = Math.round((to - from) / 0.8);
        const step = (to - from) / count;
        for (let i = 0; i < count; i++) shape.add(dash(from + (i + 0.2) * step, from + (i + 0.8) * step));
    };
    for (const z of [north, south]) line(west, east, (a, b) => slab(a, z - 0.05, b, z + 0.05, -0.012, colour));
    for (const x of [west, east]) line(north, south, (a, b) => slab(x - 0.05, a, x + 0.05, b, -0.012, colour));
    return shape;
}

function rope(from: Spot, to: Spot): Shape {
    const points = Array.from({ length: 7 }, (_, i): Vec => {
        const t = i / 6;
        return [from[0] + (to[0] - from[0]) * t, 0.5 - 0.88 * t * (1 - t), from[1] + (to[1] - from[1]) * t];
    });
    return tube(points, 0.028, 4, P.white);
}

/** Plot of a room that isn't built yet: sand, ropes, a sign and building materials. */
function site({ outline: [west, north, east, south], lockSign }: RoomPlan): Model {
    const m = 0.3;
    const random = seeded(Math.round(west * 7 + north + 200));
    const sand = slab(
        west + m,
        north + m,
        east - m,
        south - m,
        -0.026,
        () => blend(P.sand, P.sandDark, random() * 0.6),
        1.2,
    ).shade(0);
    const shape = join(sand, dashes([west + 0.9, north + 0.9, east - 0.9, south - 0.9], P.white).shade(0));

    const corners: Spot[] = [
        [west + m, north + m],
        [east - m, north + m],
        [east - m, south - m],
        [west + m, south - m],
    ];
    corners.forEach((corner, i) => {
        const next = corners[(i + 1) % 4];
        const count = Math.max(2, Math.round(Math.hypot(next[0] - corner[0], next[1] - corner[1]) / 3));
        const at = (k: number): Spot => [
            corner[0] + ((next[0] - corner[0]) * k) / count,
            corner[1] + ((next[1] - corner[1]) * k) / count,
        ];
        for (let k = 0; k < count; k++) shape.add(post().move(at(k)[0], -0.02, at(k)[1]), rope(at(k), at(k + 1)));
    });
    const [x, z] = lockSign ?? [0, 0];
    shape.add(
        sign().turn(0, TO_CAMERA).move(x, 0, z),
        boards()
            .turn(0, 20)
            .move(west + 2.4, 0, north + 2.2),
        bricks()
            .turn(0, 60)
            .move(east - 2, 0, south - 1.8),
        cone().move(west + 1.4, 0, south - 1.4),
        cone().move(east - 1.5, 0, north + 1.6),
    );
    return {
        parts: [
            { name: 'site', shape, shading: furnitureShade, still: true },
            padBelow(1.7, 0.9, west + 2.4, north + 2.2),
            padBelow(0.95, 0.5, east - 2, south - 1.8),
            { ...padBelow(1.5, 0.3, x, z), turn: [0, TO_CAMERA, 0] },
        ],
    };
}

/** Plot of the sports ground: a meadow instead of a building site, since students play there before it is built. */
function meadow({ outline: [west, north, east, south], lockSign }: RoomPlan): Model {
    const random = seeded(9);
    const [width, depth] = [east - west, south - north];
    const shape = slab(
        west,
        north,
        east,
        south,
        LAWN + 0.006,
        (p) => blend('#9FD562', '#C9E985', Math.sin(p[0] * 0.9) * Math.cos(p[2] * 0.7) * 0.5 + 0.5),
        1.5,
    ).shade(0);
    for (let i = 0; i < 70; i++) {
        const [u, v] = [random(), random()];
        // Flowers grow only near the edge, since students play in the middle.
        const edge = Math.max(Math.abs(u - 0.5), Math.abs(v - 0.5));
        if (edge < 0.4) continue;
        const colour = [P.white, P.sun, P.pink, P.coral][i % 4];
        shape.add(
            flower(
                west + u * width,
                north + v * depth,
                0.2 + random() * 0.12,
                colour,
                colour === P.sun ? '#C97B2F' : P.sun,
            ).move(0, LAWN, 0),
        );
    }
    const [x, z] = lockSign ?? [0, 0];
    shape.add(sign().turn(0, TO_CAMERA).move(x, LAWN, z));
    return {
        parts: [
            { name: 'meadow', shape, shading: furnitureShade, still: true },
            { ...padBelow(1.5, 0.3, x, z), turn: [0, TO_CAMERA, 0] },
        ],
    };
}

export const plots: Models = Object.fromEntries(
    roomPlans
        .filter(({ lockSign }) => lockSign)
        .map((plan) => [`${plan.id}_plot`, () => (plan.id === 'cou01' ? meadow : site)(plan)]),
);
