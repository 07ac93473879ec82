import { door, type Facing, numbered, piece, room, type Spot } from './form';

const counters: [Spot, Facing][] = [
    [[-7, -11], 'n'],
    [[-5, -11], 'n'],
    [[-3, -11], 'n'],
    [[-7.5, -9], 'w'],
    [[-6, -9], 's'],
    [[-4, -9], 's'],
    [[-6, -7], 'n'],
    [[-4, -7], 'n'],
    [[-1.5, -6], 'e'],
    [[-1.5, -8.5], 'n'],
];

export const sho01 = room('sho01', {
    roots: { sho01: [7, -4] },
    outline: [-9, -12.5, 0, -3.5],
    floor: 'tiles',
    doors: [door('sho01_door01', [-5, -3.5], 2)],
    windows: { north: [], east: [-11] },
    pieces: [
        piece('sho01_cashier', 'shocashier', [-1.5, -9.5], { comes: 'room', first: true }),
        piece('sho01_fridge', 'shofridge', [-0.5, -6], { turn: -90 }),
        piece('sho01_oven', 'shooven', [-8.5, -9], { turn: 90 }),
        piece('sho01_shelf', 'sho01_shelf', [-5, -12], { comes: 'fixed' }),
        piece('sho01_island', 'sho01_island', [-5, -8], { comes: 'fixed' }),
        ...counters.map(([at, face], i) =>
            piece(numbered('sho01_byused', i), '', at, {
                comes: 'fixed',
                use: { use: 'shop_used', face, listen: true },
            }),
        ),
    ],
    lockSign: [-3, -4.5],
    light: 'm_light04',
});
