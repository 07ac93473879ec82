import { numbered, piece, room, type Spot } from './form';

const benches: Spot[] = [
    [-8, -8],
    [-8, -3.5],
    [-3.5, -9],
    [-3.5, -2.5],
];

export const par01 = room('par01', {
    roots: { par01: [25, 12] },
    outline: [-11, -12.5, 0, 0],
    floor: 'lawn',
    open: true,
    walkable: false,
    pieces: [
        ...benches.map((at, i) =>
            piece(numbered('par01_chair', i), 'par01_chair', at, { comes: 'room', first: i === 0 }),
        ),
        piece('par01_pool', 'par01_pool', [-5.6, -5.7], { comes: 'fixed' }),
    ],
    lockSign: [-3, -6],
});
