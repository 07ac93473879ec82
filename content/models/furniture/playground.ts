import { box, cushion } from 'content/models/kit/box';
import type { Colour } from 'content/models/kit/colour';
import { slab } from 'content/models/kit/flat';
import type { Level, Models } from 'content/models/kit/furniture';
import { levels } from 'content/models/kit/furniture';
import { furnitureShade, type Model, type Part } from 'content/models/kit/model';
import { padBelow, roundPad } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { ball, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';
import type { RoomPlan } from 'content/rooms/form';

/** Toys stand behind the child that uses them: wood and steel at first, then painted, then a dream. */
const paints: Record<Level, [post: Colour, bar: Colour, seat: Colour]> = {
    1: [P.cobalt, P.white, P.sun],
    2: [P.coral, P.sun, P.mint],
    3: [P.violet, P.sun, P.pink],
};

const toy = (shape: Shape, ...pads: Part[]): Model => ({
    parts: [{ name: 'body', shape, shading: furnitureShade, still: true }, ...pads],
});

const post = (x: number, z: number, height: number, colour: Colour, radius = 0.07) =>
    join(
        tube([x, 0, z, x, height, z], radius, 8, colour, 1),
        ball(radius * 1.3, radius * 1.3, radius * 1.3, 8, 5, P.white).move(x, height + 0.05, z),
    );

function highBar(level: Level) {
    const [frame, rod, seat] = paints[level];
    const z = -0.7;
    const shape = join(
        post(-0.6, z, 1.62, frame),
        post(0.6, z, 1.62, frame),
        tube([-0.6, 1.5, z, 0.6, 1.5, z], 0.045, 7, rod),
    );
    if (level > 1)
        shape.add(box(1.3, 0.08, 0.9, 0.034, seat).move(0, 0.04, z), tube([-0.6, 1.1, z, 0.6, 1.1, z], 0.04, 7, rod));
    if (level === 3)
        for (const x of [-0.25, 0.25])
            shape.add(
                tube([x, 1.5, z, x, 1.24, z], 0.02, 5, P.white),
                ball(0.09, 0.09, 0.03, 10, 5, P.pink).move(x, 1.16, z),
            );
    return toy(shape, padBelow(1.3, 0.2, 0, z));
}

function swing(level: Level) {
    const [frame, beam, seat] = paints[level];
    const z = -0.7;
    const shape = join(tube([-0.5, 1.9, z, 0.5, 1.9, z], 0.06, 7, beam, 1));
    for (const side of [-0.48, 0.48])
        for (const lean of [-0.38, 0.38]) shape.add(tube([side, 0, z + lean, side, 1.9, z], 0.055, 6, frame, 1));
    for (const x of [-0.2, 0.2]) shape.add(tube([x, 0.5, z, x, 1.88, z], 0.02, 4, level === 3 ? P.sun : P.iron));
    shape.add(
        level === 1
            ? box(0.5, 0.06, 0.26, 0.02, seat).move(0, 0.5, z)
            : cushion(0.52, 0.12, 0.34, 0.05, 2, seat).move(0, 0.5, z),
    );
    if (level > 1) shape.add(cushion(0.5, 0.3, 0.08, 0.035, 1, seat).move(0, 0.72, z - 0.15));
    if (level === 3)
        for (let i = 0; i < 5; i++)
            shape.add(ball(0.08, 0.07, 0.08, 7, 5, [P.pink, P.white, P.sun][i % 3]).move(-0.4 + i * 0.2, 1.95, z));
    return toy(shape, padBelow(0.9, 0.8, 0, z));
}

function slide(level: Level) {
    const [frame, rail, chute] = paints[level];
    const shape = new Shape();
    const rows = Array.from({ length: 9 }, (_, i) => {
        const t = i / 8;
        const [y, z] = [1.25 * (1 - t) ** 1.4 + 0.14, -1.05 + t * 1.75];
        return [-0.32, -0.26, -0.2, 0.2, 0.26, 0.32].map((x, k) =>
            shape.vertex([x, y + (k === 1 || k === 4 ? 0.16 : 0), z], [0, 1, 0], k === 2 || k === 3 ? chute : rail),
        );
    });
    shape.sheet(rows).smoothNormals(60).bothSides();
    shape.add(box(0.8, 0.1, 0.7, 0.03, chute).move(0, 1.3, -1.4));
    for (const x of [-0.36, 0.36]) {
        for (const z of [-1.7, -1.1]) shape.add(post(x, z, 1.95, frame, 0.055));
        shape.add(tube([x, 1.75, -1.7, x, 1.75, -1.1], 0.035, 6, rail));
    }
    for (let i = 0; i < 4; i++)
        shape.add(tube([-0.34, 0.3 + i * 0.28, -1.72, 0.34, 0.3 + i * 0.28, -1.72], 0.03, 5, rail));
    if (level > 1) {
        const roof = join(
            ...[-1, 1].map((side) =>
                box(0.62, 0.07, 0.86, 0.024, side > 0 ? rail : P.white)
                    .turn(0, 0, side * -38)
                    .move(side * 0.23, 2.16, -1.4),
            ),
        );
        shape.add(roof);
    }
    if (level === 3) shape.add(ball(0.12, 0.12, 0.12, 9, 6, P.sun).move(0, 2.42, -1.4));
    return toy(shape, padBelow(0.8, 0.7, 0, -1.4));
}

function dome(level: Level) {
    const [frame, rod, fill] = paints[level];
    const shape = new Shape();
    const z = -1;
    const at = (ring: number, i: number): Vec => {
        const t = (ring / 3) * (Math.PI / 2);
        const a = ((i + ring / 2) / 7) * Math.PI * 2;
        return [Math.cos(a) * Math.cos(t) * 0.95, Math.sin(t) * 0.95 + 0.03, Math.sin(a) * Math.cos(t) * 0.95 + z];
    };
    for (let ring = 0; ring < 3; ring++) {
        for (let i = 0; i < 7; i++) {
            shape.add(tube([at(ring, i), at(ring, i + 1)], 0.035, 5, ring % 2 ? rod : frame, 1));
            shape.add(tube([at(ring, i), at(ring + 1, i)], 0.035, 5, frame));
            if (level > 1 && ring < 2 && (i + ring) % 2) {
                const panel = new Shape();
                const corners = [at(ring, i), at(ring, i + 1), at(ring + 1, i)].map((p) =>
                    panel.vertex(p, [p[0], p[1], p[2] - z], i % 4 ? fill : P.sun),
                );
                panel.triangle(corners[0], corners[1], corners[2]);
                shape.add(panel.smoothNormals().bothSides());
            }
        }
    }
    if (level === 3) shape.add(ball(0.16, 0.16, 0.16, 10, 7, P.sun).move(0, 1.1, z));
    return toy(shape, roundPad(1.7, 1.7, 0, z));
}

function seesaw(level: Level) {
    const [frame, plank, seat] = paints[level];
    const z = -0.75;
    const beam = box(1.36, 0.09, 0.28, 0.03, plank);
    for (const side of [-1, 1]) {
        beam.add(
            cushion(0.3, 0.1, 0.34, 0.045, 1, seat).move(side * 0.5, 0.08, 0),
            tube(
                [
                    [side * 0.3, 0.04, -0.1],
                    [side * 0.3, 0.22, -0.1],
                    [side * 0.3, 0.22, 0.1],
                    [side * 0.3, 0.04, 0.1],
                ],
                0.024,
                5,
                frame,
            ),
        );
        if (level === 3) beam.add(ball(0.13, 0.13, 0.13, 9, 6, P.pink).move(side * 0.68, 0.14, 0));
    }
    return toy(
        join(beam.turn(0, 0, 9).move(0, 0.42, z), box(0.26, 0.4, 0.3, 0.05, frame).move(0, 0.2, z)),
        padBelow(1.2, 0.3, 0, z),
    );
}

/** A band round a rectangle with round corners: running lanes and their lines. */
function track(
    west: number,
    north: number,
    east: number,
    south: number,
    radius: number,
    width: number,
    colour: Colour,
    height: number,
): Shape {
    const shape = new Shape();
    const corners: [number, number, number][] = [
        [east - radius, south - radius, 0],
        [west + radius, south - radius, 1],
        [west + radius, north + radius, 2],
        [east - radius, north + radius, 3],
    ];
    const ring = corners.flatMap(([x, z, quarter]) =>
        Array.from({ length: 11 }, (_, i) => {
            const a = ((quarter + i / 10) * Math.PI) / 2;
            return [0, width].map((inset) =>
                shape.vertex(
                    [x + Math.cos(a) * (radius - inset), height, z + Math.sin(a) * (radius - inset)],
                    [0, 1, 0],
                    colour,
                ),
            );
        }),
    );
    return shape.sheet([...ring, ring[0]]).shade(0);
}

/** Football field inside a running track; the toys stand along its north edge. */
export function pitch({ outline: [west, north, east, south] }: RoomPlan): Model {
    const [a, b, c, d] = [west + 0.4, north + 4, east - 0.4, south - 0.4];
    const shape = new Shape();
    // Mown stripes.
    const [left, top, right, bottom] = [west + 4.2, north + 7, east - 4.2, south - 3.4];
    for (let i = 0; i < 6; i++) {
        const step = (right - left) / 6;
        shape.add(slab(left + i * step, top, left + (i + 1) * step, bottom, -0.045, i % 2 ? '#B5E274' : '#A2D665'));
    }
    shape.add(track(a, b, c, d, 5.5, 2.4, '#FF9E7A', -0.035));
    for (const k of [0, 0.8, 1.6, 2.34]) shape.add(track(a + k, b + k, c - k, d - k, 5.5 - k, 0.07, P.white, -0.025));

    const line = (x0: number, z0: number, x1: number, z1: number) => shape.add(slab(x0, z0, x1, z1, -0.025, P.white));
    const [x0, z0, x1, z1] = [west + 4.6, north + 7.4, east - 4.6, south - 3.8];
    const [middle, centre] = [(x0 + x1) / 2, (z0 + z1) / 2];
    line(x0, z0, x1, z0 + 0.08);
    line(x0, z1, x1, z1 + 0.08);
    line(x0, z0, x0 + 0.08, z1);
    line(x1, z0, x1 + 0.08, z1);
    line(middle, z0, middle + 0.08, z1);
    shape.add(track(middle - 1.2, centre - 1.2, middle + 1.2, centre + 1.2, 1.2, 0.07, P.white, -0.025));
    shape.shade(0);

    for (const [x, behind] of [
        [x0, -0.7],
        [x1, 0.7],
    ]) {
        shape.add(
            tube([x, 0, centre - 1, x, 1.1, centre - 1, x, 1.1, centre + 1, x, 0, centre + 1], 0.06, 6, P.white, 1),
            tube(
                [
                    [x, 1.1, centre - 1],
                    [x + behind, 0, centre - 1],
                    [x + behind, 0, centre + 1],
                    [x, 1.1, centre + 1],
                ],
                0.03,
                5,
                P.white,
            ),
        );
    }
    // Soft ground below the toys.
    shape.add(slab(west + 0.6, north + 0.5, east - 0.6, north + 3.3, -0.04, P.sand).shade(0));
    return { parts: [{ name: 'field', shape, shading: furnitureShade, still: true }] };
}

export const playground: Models = {
    ...levels('cou01_horibar', highBar),
    ...levels('cou01_swing', swing),
    ...levels('cou01_slide', slide),
    ...levels('cou01_dome', dome),
    ...levels('cou01_seesaw', seesaw),
};
