import { door, numbered, piece, room } from './form';

export const gam01 = room('gam01', {
    roots: { gam01: [60.5, 24] },
    outline: [-9.5, -9.5, 0, -0.5],
    floor: 'planks',
    doors: [door('gam01_door01', [-5.5, -0.5], 2)],
    windows: { north: [-1.5, -4.75, -8], east: [-8, -5, -2] },
    pieces: [-7, -4].flatMap((z, row) =>
        [-8, -6.5, -5, -3.5, -2].map((x, column) => {
            const index = row * 5 + column;
            return piece(numbered('gam01_pc', index), 'gamdesk', [x, z], {
                pid: 'gampc',
                comes: index < 2 ? 'room' : 'bought',
                first: index === 0,
                use: { use: 'computer_used', face: 'n', listen: true },
            });
        }),
    ),
    lockSign: [-3, -6],
    light: 'm_light04',
});
