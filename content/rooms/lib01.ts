import { door, numbered, piece, room } from './form';

const shelf = { use: 'shujia_used', listen: true } as const;

export const lib01 = room('lib01', {
    roots: { lib01: [-16, -3] },
    outline: [-11.5, -13.5, -1, -4.5],
    floor: 'planks',
    doors: [door('lib01_door01', [-3.5, -4.5], 2)],
    windows: { north: [], east: [-6] },
    pieces: [
        ...[-2, -4, -6, -8, -10].map((x, i) =>
            piece(numbered('lib01_shujia', i), 'lib01_shujia', [x, -12], {
                comes: i === 0 ? 'room' : 'bought',
                first: i === 0,
                use: { ...shelf, face: 'n' },
            }),
        ),
        piece('lib01_shujia06', 'lib01_shujia', [-2.5, -9], { turn: -90, use: { ...shelf, face: 'e' } }),
        piece('lib01_readers', 'lib01_readers', [-8, -8.5], { comes: 'fixed' }),
    ],
    lockSign: [-10, -6],
    light: 'm_light05',
});
