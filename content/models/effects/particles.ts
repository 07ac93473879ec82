import type { Emitter } from 'zu_babylon/look/particles';

const everyWhichWay: Emitter['directions'] = [
    [-1, 0.1, -0.2],
    [1, 1.2, 0.2],
];

const paper = (color: string, side: number): Emitter => ({
    sprite: 'paper',
    color,
    burst: 26,
    lasts: 3,
    life: [2.2, 3.2],
    size: [0.35, 0.6],
    speed: [14, 25],
    directions: [
        [side * -0.05, 0.9, 0],
        [side * -0.5, 1, 0],
    ],
    at: [side * 5.5, -12, 0],
    room: [0.4, 1, 0],
    gravity: -11,
    spin: [-7, 7],
});

/** Confetti from both sides. */
export const streamers = ['FF6B57', 'FFC640', '5CCFB0', '3E7BE6', '9A7BE8'].flatMap((color) => [
    paper(color, -1),
    paper(color, 1),
]);

export const coinBurst: Emitter[] = [
    {
        sprite: 'coin',
        color: 'FFC640',
        burst: 44,
        lasts: 1,
        life: [0.8, 1.3],
        size: [0.7, 1.2],
        speed: [6, 15],
        directions: everyWhichWay,
        gravity: -18,
        spin: [-4, 4],
    },
];

export const coinTrail: Emitter[] = [
    {
        sprite: 'coin',
        color: 'FFC640',
        rate: 34,
        lasts: 1,
        life: [0.25, 0.5],
        size: [0.5, 0.95],
        speed: [0.4, 2],
        directions: everyWhichWay,
        room: [0.5, 0.5, 0],
    },
];

export const puffs: Emitter[] = [
    {
        sprite: 'puff',
        color: 'FAE7C8',
        rate: 9,
        lasts: 0,
        life: [0.7, 1.2],
        size: [0.4, 0.9],
        speed: [0.3, 0.8],
        directions: everyWhichWay,
        room: [0.5, 0.05, 0.5],
    },
];
