import { bar, box, cushion, pillow } from 'content/models/kit/box';
import { blend, type Colour } from 'content/models/kit/colour';
import { badge, slab } from 'content/models/kit/flat';
import { type Level, levels, type Models } from 'content/models/kit/furniture';
import { furnitureShade, leafShade, type Model, type Part } from 'content/models/kit/model';
import { padBelow, roundPad } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { ball, lathe, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';
import type { RoomPlan } from 'content/rooms/form';
import { bush, flower, hedge } from './plants';

/** Height at which things stand on the lawn, a little below paths and floors. */
export const LAWN = -0.05;

const outdoor = (name: string, shape: Shape, ...pads: Part[]): Model => ({
    parts: [{ name, shape, shading: furnitureShade, still: true }, ...pads],
});

/** Rows of flowers along x, between white and cream stones. */
export function flowerBed(width: number): Shape {
    const depth = 0.95;
    const shape = box(width - 0.2, 0.12, depth - 0.2, 0.04, P.trunk).move(0, 0.08, 0);
    const stones = Math.round(width / 0.375);
    for (let i = 0; i < stones; i++) {
        const x = ((i + 0.5) / stones - 0.5) * width;
        for (const side of [-1, 1]) {
            shape.add(
                box(width / stones - 0.015, 0.2, 0.15, 0.045, i % 2 ? '#FFE6CF' : P.white).move(
                    x,
                    0.1,
                    side * (depth / 2 - 0.06),
                ),
            );
        }
    }
    for (const side of [-1, 1])
        shape.add(box(0.15, 0.2, depth - 0.2, 0.045, P.white).move(side * (width / 2 - 0.06), 0.1, 0));
    const random = seeded(4);
    const colours = [P.coral, P.white, P.sun, '#FF8FB0', P.violet];
    const columns = Math.round((width - 0.3) / 0.35);
    for (let i = 0; i < columns * 3; i++) {
        const [column, row] = [i % columns, Math.floor(i / columns)];
        const x = ((column + 0.5) / columns - 0.5) * (width - 0.36) + (random() - 0.5) * 0.1;
        const colour = colours[(column + row * 2) % 5];
        shape.add(
            flower(
                x,
                (row - 1) * 0.23 + (random() - 0.5) * 0.06,
                0.3 + random() * 0.1,
                colour,
                colour === P.sun ? '#C97B2F' : P.sun,
            ),
        );
    }
    return shape;
}

/** A clipped hedge: a bar with single leaves on it. */
function clippedHedge(from: [number, number], to: [number, number]): Shape {
    const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
    const shape = bar(length + 0.34, 0.52, 0.42, 0.12, (p) => blend(P.leafDark, '#7DCB4E', p[1] + 0.62));
    const random = seeded(Math.round(length * 10));
    for (let i = 0; i < length * 9; i++) {
        const [x, top] = [(random() - 0.5) * length, random() > 0.45];
        const place: Vec = top
            ? [x, 0.265, (random() - 0.5) * 0.3]
            : [x, (random() - 0.4) * 0.34, 0.215 * (random() > 0.5 ? 1 : -1)];
        const leaf = new Shape();
        const [a, size] = [random() * 3, 0.07 + random() * 0.04];
        const normal: Vec = top ? [0, 1, 0] : [0, 0.4, Math.sign(place[2])];
        const corners = [0, 1, 2, 3].map((k) => {
            const [u, v] = [Math.cos(a + k * 1.571) * size, Math.sin(a + k * 1.571) * size * 0.6];
            return leaf.vertex(
                top ? [place[0] + u, place[1], place[2] + v] : [place[0] + u, place[1] + v, place[2]],
                normal,
                random() > 0.5 ? P.leafLight : P.leaf,
            );
        });
        leaf.quad(corners[0], corners[1], corners[2], corners[3]);
        shape.add(leaf.shade(0));
    }
    const turn = from[0] === to[0] ? 90 : 0;
    return shape
        .move(0, 0.24, 0)
        .turn(0, turn)
        .move((from[0] + to[0]) / 2, LAWN, (from[1] + to[1]) / 2);
}

/** A flower bed in the shape of a heart. It lies on the ground and looks upright from the camera. */
function heartBed(x: number, z: number): Shape {
    const at = (turn: number, size: number): [number, number] => {
        const a = turn * Math.PI * 2;
        const right = (16 * Math.sin(a) ** 3 * size) / 16;
        const up = ((13 * Math.cos(a) - 5 * Math.cos(2 * a) - 2 * Math.cos(3 * a) - Math.cos(4 * a)) * size) / 16;
        return [x + up * 0.82 - right * 0.57, z - up * 0.57 - right * 0.82];
    };
    const soil = new Shape();
    const points = Array.from({ length: 28 }, (_, i) => at(i / 28, 1.22));
    const [middle, ...rim] = [[x, z], ...points].map(([px, pz]) => soil.vertex([px, 0.02, pz], [0, 1, 0], P.soilLight));
    rim.forEach((point, i) => {
        soil.triangle(middle, point, rim[(i + 1) % rim.length]);
    });
    const shape = soil.bothSides();
    const rows: [count: number, size: number, colours: Colour[]][] = [
        [24, 1.08, [P.white, P.white, '#FFE6CF']],
        [17, 0.77, ['#FF8FB0', P.pink]],
        [11, 0.46, [P.coral, '#FF8FB0']],
        [4, 0.15, [P.coral]],
    ];
    for (const [count, size, colours] of rows)
        for (let i = 0; i < count; i++)
            shape.add(flower(...at((i + 0.5) / count, size), 0.22 + (i % 3) * 0.03, colours[i % colours.length]));
    return shape.move(0, LAWN, 0);
}

/** The wishing garden: hedges round a lighter lawn, a ring of stepping stones, and a heart of flowers. */
export function garden({ outline: [west, north, east, south] }: RoomPlan): Model {
    const corners: [number, number][] = [
        [west, north],
        [east, north],
        [east, south],
        [west, south],
    ];
    const hedges = join(...corners.map((corner, i) => clippedHedge(corner, corners[(i + 1) % 4])));
    const lawn = slab(
        west,
        north,
        east,
        south,
        LAWN + 0.008,
        (p) => blend('#B5E274', P.lawnLight, Math.sin(p[0] * 1.7) * 0.5 + 0.5),
        1,
    ).shade(0);
    const stones = new Shape();
    const [x, z] = [-5.6, -5.7];
    for (let i = 0; i < 22; i++) {
        const a = (i / 22) * Math.PI * 2;
        const stone = lathe([0.3, 0, 0.27, 0.03, 0, 0.03], 8, i % 3 ? P.pavingLight : P.pavingDark).scale(1.1, 1, 0.8);
        stones.add(stone.turn(0, i * 50).move(x + Math.cos(a) * 3.05, LAWN + 0.01, z + Math.sin(a) * 3.05));
    }
    const bushes = join(
        ...[
            [west + 1, north + 1.1, 1.25],
            [west + 1.9, north + 0.8, 0.9],
            [west + 1, south - 1, 1.2],
            [west + 1.1, south - 1.9, 0.85],
            [east - 1, south - 1.1, 1.25],
            [east - 1.9, south - 0.9, 0.9],
        ].map(([bx, bz, size]) => bush().scale(size, size, size).move(bx, LAWN, bz)),
    );
    const shape = join(lawn, stones, hedges, bushes, heartBed(east - 1.8, north + 1.75));
    return { parts: [{ name: 'garden', shape, shading: leafShade, still: true }] };
}

export function bench(level: Level = 1): Shape {
    const shape = new Shape();
    const [wood, legs] = {
        1: [P.woodLight, P.iron],
        2: [P.mint, P.white],
        3: [P.white, P.violet],
    }[level];
    for (const z of [-0.13, 0.02, 0.17]) shape.add(box(1.5, 0.06, 0.13, 0.02, wood).move(0, 0.4, z));
    for (const y of [0.62, 0.78])
        shape.add(
            box(1.5, 0.12, 0.05, 0.02, wood)
                .turn(-10, 0)
                .move(0, y, -0.23 - (y - 0.6) * 0.18),
        );
    for (const side of [-0.58, 0.58]) {
        shape.add(
            box(0.08, 0.4, 0.42, 0.02, legs).move(side, 0.2, 0.01),
            box(0.07, 0.5, 0.05, 0.015, legs).turn(-10, 0).move(side, 0.62, -0.26),
        );
        if (level > 1) shape.add(tube([side, 0.42, 0.2, side, 0.6, 0.18, side, 0.6, -0.22], 0.035, 6, legs, 1));
    }
    if (level > 1) shape.add(cushion(1.02, 0.09, 0.4, 0.04, 1, level === 2 ? P.sun : P.pink).move(0, 0.46, 0.02));
    if (level === 3)
        shape.add(
            badge(0.13, P.sun, 0.05).move(0, 0.98, -0.28),
            ...[-0.5, -0.25, 0.25, 0.5].map((x, i) =>
                ball(0.07, 0.06, 0.07, 7, 5, i % 2 ? P.pink : P.sun).move(x, 0.87, -0.28),
            ),
        );
    return shape;
}

/** The wishing pool: a stone rim, clear water with coins in it, and a small fountain. */
function pool(): Model {
    const water = (p: Vec): Vec => blend('#5CC6EE', '#B9ECFB', Math.min(1, Math.hypot(p[0], p[2]) / 1.8));
    const rim = lathe([2.2, 0, 2.2, 0.3, 2.14, 0.37, 1.92, 0.37, 1.86, 0.31, 1.86, 0.2], 36, P.pavingLight);
    const surface = lathe([1.87, 0.22, 1.2, 0.221, 0.5, 0.222, 0, 0.223], 36, water).shade(0.3);
    const shape = join(rim, surface);
    for (let i = 0; i < 18; i++) {
        const a = (i / 18) * Math.PI * 2;
        shape.add(
            box(0.03, 0.02, 0.34, 0, P.pavingGroove)
                .move(0, 0.366, 2.03)
                .turn(0, (a * 180) / Math.PI)
                .shade(0),
        );
    }
    const random = seeded(12);
    for (let i = 0; i < 26; i++) {
        const [a, r] = [random() * 6.283, 0.65 + random() * 1.05];
        shape.add(
            lathe([0.07, 0, 0.06, 0.012, 0, 0.012], 8, i % 4 ? P.sun : P.white)
                .move(Math.cos(a) * r, 0.222, Math.sin(a) * r)
                .shade(0),
        );
    }
    shape.add(
        lathe(
            [0.3, 0.2, 0.2, 0.34, 0.1, 0.42, 0.09, 0.72, 0.34, 0.84, 0.38, 0.9, 0.3, 0.92, 0, 0.88],
            18,
            ([x, y, z]) => (y > 0.86 && Math.hypot(x, z) < 0.32 ? '#8EDCF7' : P.pavingLight),
        ),
        lathe([0.07, 0.88, 0.05, 1, 0.06, 1.12, 0.13, 1.18, 0, 1.2], 10, '#D5F5FF').shine(),
    );
    for (let i = 0; i < 5; i++) {
        const a = i * 1.2566;
        const drop = (r: number, y: number): Vec => [Math.cos(a) * r, y, Math.sin(a) * r];
        shape.add(
            tube(
                [drop(0.1, 1.16), drop(0.32, 1.14), drop(0.52, 0.8), drop(0.62, 0.24)],
                [0.04, 0.035, 0.03, 0.02],
                5,
                '#CDF1FD',
            ).shine(),
        );
    }
    return outdoor('pool', shape, roundPad(4.4));
}

const kinds: [leaf: Colour, crop: Colour][] = [
    [P.leaf, '#FF6B57'],
    ['#8ED35A', '#C5F07E'],
    [P.leafDark, '#FFC640'],
    ['#6CC24A', '#FF9440'],
];

/** The canteen's vegetable beds. */
function kitchenGarden(): Model {
    const shape = new Shape();
    const random = seeded(31);
    for (let row = 0; row < 4; row++) {
        const z = (row - 1.5) * 1.44;
        const [leaf, crop] = kinds[row];
        shape.add(bar(11.1, 0.3, 0.9, 0.1, (p) => blend(P.soil, P.soilLight, p[1] * 3 + 0.5)).move(0, 0.08, z));
        for (let i = 0; i < 17; i++) {
            const x = -5.2 + i * 0.65 + (random() - 0.5) * 0.08;
            const size = 0.19 + random() * 0.04;
            shape.add(
                ball(size, size * 0.9, size, 6, 4, (_p, n) => blend(leaf, '#E4F7A0', Math.max(0, n[1]) * 0.35)).move(
                    x,
                    0.32,
                    z,
                ),
            );
            shape.add(
                ball(0.09, 0.08, 0.09, 6, 4, crop).move(x + 0.1, 0.45, z + 0.1),
                ball(0.075, 0.07, 0.075, 5, 3, crop).move(x - 0.12, 0.4, z + 0.13),
            );
        }
    }
    const can = join(
        pillow(0.26, 0.26, 0.2, 0.05, 1, P.cobalt),
        tube([0.12, 0.08, 0, 0.3, 0.28, 0], 0.03, 5, P.cobalt),
        tube([-0.1, 0.26, 0, 0, 0.38, 0, 0.1, 0.26, 0], 0.02, 5, P.sun),
    );
    shape.add(can.move(5.4, LAWN, 1.3));
    return { parts: [{ name: 'garden', shape, shading: furnitureShade, still: true }] };
}

const classroomGarden = (): Model => ({
    parts: [
        { name: 'hedge', shape: hedge(4).move(0.2, LAWN, -0.75), shading: leafShade, still: true },
        {
            name: 'bed',
            shape: flowerBed(3.4).move(0.2, LAWN, 0.15),
            shading: { ...furnitureShade, reach: 0.3 },
            still: true,
        },
        { ...padBelow(4, 0.5, 0.2, -0.75), at: [0.2, LAWN + 0.006, -0.75] },
    ],
});

export const gardens: Models = {
    ...levels('par01_chair', (level) => outdoor('bench', bench(level), padBelow(1.5, 0.5))),
    par01_pool: pool,
    cla01_garden: classroomGarden,
    can01_garden: kitchenGarden,
};
