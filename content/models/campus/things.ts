import { box, cushion } from 'content/models/kit/box';
import type { Colour } from 'content/models/kit/colour';
import { slab } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { ball, tube } from 'content/models/kit/round';
import { join, Shape } from 'content/models/kit/shape';
import { dot, TURN, unit, type Vec } from 'content/models/kit/vector';

export function bicycle(colour: Colour): Shape {
    const shape = new Shape();
    for (const z of [-0.42, 0.42]) {
        const rim = (a: number, r: number): Vec => [0, 0.27 + Math.sin(a) * r, z + Math.cos(a) * r];
        shape.add(
            tube(
                Array.from({ length: 15 }, (_, i) => rim((i / 14) * TURN, 0.24)),
                0.034,
                4,
                P.iron,
            ),
            ball(0.03, 0.05, 0.05, 5, 3, P.steel).move(0, 0.27, z),
        );
        for (let i = 0; i < 3; i++)
            shape.add(tube([rim(i * 1.047, 0.22), rim(i * 1.047 + Math.PI, 0.22)], 0.008, 3, P.steel));
    }
    const frame: [Vec, Vec][] = [
        [
            [0, 0.27, -0.42],
            [0, 0.3, -0.03],
        ],
        [
            [0, 0.3, -0.03],
            [0, 0.66, -0.18],
        ],
        [
            [0, 0.27, -0.42],
            [0, 0.6, -0.16],
        ],
        [
            [0, 0.3, -0.03],
            [0, 0.64, 0.3],
        ],
        [
            [0, 0.58, -0.15],
            [0, 0.66, 0.29],
        ],
        [
            [0, 0.27, 0.42],
            [0, 0.78, 0.27],
        ],
    ];
    for (const [from, to] of frame) shape.add(tube([from, to], 0.033, 5, colour));
    return shape.add(
        cushion(0.15, 0.07, 0.26, 0.03, 1, P.iron).move(0, 0.71, -0.2),
        tube([-0.2, 0.84, 0.17, -0.1, 0.83, 0.26, 0.1, 0.83, 0.26, 0.2, 0.84, 0.17], 0.026, 5, P.iron, 1),
        cushion(0.28, 0.2, 0.22, 0.03, 1, P.woodLight).move(0, 0.7, 0.45),
        box(0.2, 0.02, 0.15, 0, P.woodDark).move(0, 0.802, 0.45),
    );
}

export function cat(): Shape {
    const fur = '#FFB057';
    const striped = ([, y, z]: Vec) => (Math.sin(z * 32) > 0.55 && y > 0.02 ? '#E98A35' : fur);
    const face = ([, y, z]: Vec) => (y < -0.02 && z > 0.03 ? P.white : fur);
    const shape = join(
        ball(0.15, 0.15, 0.24, 14, 12, striped).move(0, 0.15, 0),
        ball(0.15, 0.135, 0.135, 14, 9, face).move(0, 0.29, 0.22),
    );
    for (const side of [-1, 1]) {
        shape.add(
            tube([side * 0.085, 0.38, 0.21, side * 0.11, 0.455, 0.2], [0.05, 0.012], 6, fur, 1),
            ball(0.05, 0.04, 0.07, 7, 5, P.white).move(side * 0.07, 0.045, 0.2),
            ball(0.018, 0.024, 0.01, 6, 4, P.ink)
                .move(side * 0.055, 0.305, 0.345)
                .shade(0),
            ball(0.026, 0.014, 0.008, 5, 3, '#FF9488')
                .move(side * 0.095, 0.265, 0.325)
                .shade(0),
        );
    }
    const tail = tube(
        [0, 0.12, -0.2, 0.1, 0.1, -0.3, 0.22, 0.1, -0.26, 0.27, 0.13, -0.14],
        [0.045, 0.045, 0.042, 0.03],
        7,
        fur,
        2,
    );
    return shape.add(ball(0.014, 0.01, 0.01, 5, 3, P.coral).move(0, 0.28, 0.36).shade(0), tail);
}

export function football(): Shape {
    const patches: Vec[] = [
        [0, 1, 0],
        [0.89, 0.45, 0],
        [0.28, 0.45, 0.85],
        [-0.72, 0.45, 0.53],
        [-0.72, 0.45, -0.53],
        [0.28, 0.45, -0.85],
    ];
    const leather = (p: Vec) => (patches.some((patch) => Math.abs(dot(unit(p), patch)) > 0.93) ? P.iron : P.white);
    return ball(0.2, 0.2, 0.2, 14, 10, leather).move(0, 0.2, 0);
}

/** Chalk squares for hopping, from the origin to the south. */
export function hopscotch(): Shape {
    const [size, half] = [0.62, 0.035];
    const shape = new Shape();
    const square = (x: number, z: number, colour: Colour) => {
        for (const at of [z, z + size])
            shape.add(slab(x - size / 2, at - half, x + size / 2, at + half, 0.006, colour));
        for (const at of [x - size / 2, x + size / 2])
            shape.add(slab(at - half, z, at + half, z + size, 0.0065, colour));
    };
    [1, 2, 1, 2, 1].forEach((count, i) => {
        const colour = ['#FFFFFF', '#FF8E7C', '#FFFFFF', '#5FB9F0'][i % 4];
        for (const x of count === 1 ? [0] : [-size / 2, size / 2]) square(x, i * size, colour);
    });
    return shape.shade(0);
}
