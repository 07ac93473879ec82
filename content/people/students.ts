import { bonesOf } from 'engine/crowd/bake';
import type { Figure, Person } from 'engine/crowd/body';
import { FigureShape } from './shape';
import { skeleton } from './skeleton';

const COLUMNS = ['skin', 'hair', 'top', 'trim', 'legs', 'skirt', 'shoe', 'dark', 'white', 'cheek', 'mouth', 'bag'];

const HEAD = { at: [0, 1.1, 0], size: [0.385, 0.335, 0.365] } as const;
const NECK_SHADE = 0.75;
const SKIRT = { slot: 1, variant: 1 };
const BAG = { slot: 2, variant: 1 };
const BOOK = { slot: 3, variant: 1 };

const addBody = (shape: FigureShape) => {
    shape
        .loft(
            [
                { at: [0, 0.8, 0], wide: 0.07, bone: 'chest', shade: 0.9 },
                { at: [0, 0.76, 0], wide: 0.13, deep: 0.11, bone: 'chest', shade: NECK_SHADE },
                { at: [0, 0.68, 0], wide: 0.165, deep: 0.142, bone: 'chest', shade: 0.25 },
                { at: [0, 0.54, 0], wide: 0.185, deep: 0.16, bone: 'waist', shade: 0.05 },
                { at: [0, 0.35, 0], wide: 0.205, deep: 0.176, bone: 'hips', shade: 0.1 },
                { at: [0, 0.31, 0], wide: 0.19, deep: 0.163, bone: 'hips', shade: 0.6 },
            ],
            12,
            { color: 'top' },
        )
        .loft(
            [
                { at: [0, 0.79, 0.02], wide: 0.1, deep: 0.1, bone: 'chest', shade: 0.4 },
                { at: [0, 0.72, 0.05], wide: 0.12, deep: 0.11, bone: 'chest', shade: 0.1 },
            ],
            8,
            { color: 'trim' },
        )
        .loft(
            [
                { at: [0, 0.42, 0], wide: 0.2, deep: 0.175, bone: 'waist' },
                { at: [0, 0.34, 0], wide: 0.24, deep: 0.21, bone: 'hips' },
                { at: [0, 0.24, 0], wide: 0.265, deep: 0.235, bone: 'hips', shade: 0.15 },
            ],
            12,
            { color: 'skirt', ...SKIRT },
        );
    for (const [side, sign] of [
        ['L', -1],
        ['R', 1],
    ] as const) {
        shape
            .loft(
                [
                    { at: [sign * 0.135, 0.745, 0], wide: 0.045, bone: `arm${side}`, shade: 0.5 },
                    { at: [sign * 0.17, 0.68, 0], wide: 0.074, bone: `arm${side}`, shade: 0.2 },
                    { at: [sign * 0.23, 0.525, 0], wide: 0.072, bone: `elbow${side}`, shade: 0.05 },
                    { at: [sign * 0.26, 0.425, 0], wide: 0.07, bone: `fore${side}` },
                ],
                7,
                { color: 'top' },
            )
            .ball([sign * 0.265, 0.39, 0], [0.06, 0.06, 0.06], [7, 5], `fore${side}`, { color: 'skin' })
            .loft(
                [
                    { at: [sign * 0.1, 0.41, 0], wide: 0.08, bone: `leg${side}`, shade: 0.8 },
                    { at: [sign * 0.1, 0.2, 0], wide: 0.078, bone: `knee${side}`, shade: 0.25 },
                    { at: [sign * 0.1, 0.1, 0], wide: 0.072, bone: `shin${side}`, shade: 0.1 },
                ],
                7,
                { color: 'legs' },
            )
            .loft(
                [
                    { at: [sign * 0.1, 0.14, 0.01], wide: 0.06, deep: 0.07, bone: `shin${side}` },
                    { at: [sign * 0.1, 0.09, 0.03], wide: 0.08, deep: 0.115, bone: `shin${side}` },
                    { at: [sign * 0.1, 0, 0.035], wide: 0.08, deep: 0.12, bone: `shin${side}`, shade: 0.3 },
                ],
                8,
                { color: 'shoe' },
            );
    }
};

const addHead = (shape: FigureShape) => {
    const { at, size } = HEAD;
    shape.ball(at, size, [14, 9], 'head', { color: 'skin' }, undefined, (y) => (y < -0.55 ? 0.5 : 0));
    const spot = (place: [number, number], wide: [number, number], lift: number, bone: string, color: string) =>
        shape.spot(at, size, place, wide, lift, bone, { color });
    for (const side of [-1, 1]) {
        spot([side * 0.15, 1.085], [0.049, 0.012], 0.005, 'head', 'dark');
        spot([side * 0.15, 1.1], [0.049, 0.084], 0.01, 'eyes', 'dark');
        spot([side * 0.15 + 0.014, 1.14], [0.019, 0.025], 0.016, 'eyes', 'white');
        spot([side * 0.235, 1], [0.052, 0.034], 0.008, 'head', 'cheek');
    }
    spot([0, 0.985], [0.045, 0.014], 0.008, 'head', 'mouth');
};

const addThings = (shape: FigureShape) => {
    shape
        .loft(
            [
                { at: [0, 0.73, -0.22], wide: 0.13, deep: 0.075, bone: 'chest' },
                { at: [0, 0.68, -0.23], wide: 0.15, deep: 0.09, bone: 'chest' },
                { at: [0, 0.47, -0.24], wide: 0.15, deep: 0.095, bone: 'chest', shade: 0.15 },
                { at: [0, 0.43, -0.23], wide: 0.12, deep: 0.07, bone: 'chest', shade: 0.4 },
            ],
            8,
            { color: 'bag', ...BAG },
        )
        .loft(
            [
                { at: [0.265, 0.44, 0.09], wide: 0.12, deep: 0.03, bone: 'hold' },
                { at: [0.265, 0.28, 0.09], wide: 0.12, deep: 0.03, bone: 'hold' },
            ],
            4,
            { color: 'trim', ...BOOK },
        );
};

const cap = (shape: FigureShape, front: number, back: number, grow = 1.09) =>
    shape.ball(
        [0, 1.115, -0.015],
        [HEAD.size[0] * grow, HEAD.size[1] * grow, HEAD.size[2] * grow],
        [16, 5],
        'head',
        { color: 'hair' },
        (share) => front + (back - front) * Math.min(1, share * 1.6),
    );
const tuft = (shape: FigureShape, at: [number, number, number], size: number, tall = size) =>
    shape.ball(at, [size, tall, size], [8, 6], 'head', { color: 'hair' });

const hairStyles: Record<string, (shape: FigureShape) => void> = {
    short: (shape) => cap(shape, 0.86, 1.95),
    bob: (shape) => cap(shape, 0.9, 2.4, 1.12),
    bun: (shape) => tuft(cap(shape, 0.84, 2), [0, 1.5, -0.05], 0.14),
    tails: (shape) => tuft(tuft(cap(shape, 0.84, 2), [-0.44, 1.08, -0.06], 0.1, 0.19), [0.44, 1.08, -0.06], 0.1, 0.19),
    pony: (shape) => tuft(cap(shape, 0.84, 2), [0, 1.12, -0.47], 0.12, 0.22),
    spiky: (shape) => {
        cap(shape, 0.82, 1.9);
        for (let i = 0; i < 5; i++)
            tuft(shape, [Math.sin(i * 1.26) * 0.16, 1.45, Math.cos(i * 1.26) * 0.16], 0.11, 0.12);
    },
};

export const figures: Figure[] = Object.entries(hairStyles).map(([name, addHair]) => {
    const shape = new FigureShape(bonesOf(skeleton), COLUMNS);
    addBody(shape);
    addHead(shape);
    addThings(shape);
    addHair(shape);
    return shape.build(name, 'student');
});

const SKINS = ['FFD8B5', 'F6C39A', 'E3A57A'];
const HAIRS = ['42303F', '6B412F', '9A5A33', 'D9813C', '2F3C5E', 'F0BE62', '8A3F45'];
const BAGS = ['FF6B57', 'FFC640', '5CCFB0', '9A7BE8', '3E7BE6'];

export const people: Person[] = Array.from({ length: 14 }, (_, i) => {
    const figure = figures[i % figures.length].name;
    const inSkirt = ['bob', 'bun', 'tails', 'pony'].includes(figure);
    const skin = SKINS[i % SKINS.length];
    const legs = inSkirt ? skin : '43509A';
    const bag = BAGS[i % BAGS.length];
    return {
        id: `mod_student${String(i + 1).padStart(2, '0')}`,
        figure,
        outfit: [
            skin,
            HAIRS[(i * 3) % HAIRS.length],
            '3E7BE6',
            'FFFDF6',
            legs,
            '43509A',
            'FFFDF6',
            '3A2B3F',
            'FFFFFF',
            'FF9488',
            'C4524F',
            bag,
        ],
        wears: [inSkirt ? 1 : 0, i % 3 === 2 ? 0 : 1, 0],
    };
});
