import { numbered, piece, room, type Spot } from './form';

/** Benches on all four sides of the pool, facing it. */
const benches: [at: Spot, turn: number][] = [
    [[-5.5, -9.5], 0],
    [[-9.5, -5.5], 90],
    [[-2, -5.5], -90],
    [[-5.5, -2], 180],
];

export const par01 = room('par01', {
    roots: { par01: [25, 12] },
    outline: [-11, -12.5, 0, 0],
    floor: 'lawn',
    open: true,
    walkable: false,
    pieces: [
        ...benches.map(([at, turn], i) =>
            piece(numbered('par01_chair', i), 'par01_chair', at, { turn, comes: 'room', first: i === 0 }),
        ),
        piece('par01_pool', 'par01_pool', [-5.6, -5.7], { comes: 'fixed' }),
    ],
    lockSign: [-3, -6],
});
