import { door, numbered, piece, room, type Spot } from './form';

const stove = (at: Spot) => ({ at, use: 'chef_work', face: 's' as const });
const seat = (at: Spot) => ({ at, use: 'eat_used', face: at[1] < 0 ? ('s' as const) : ('n' as const), listen: true });
const seats = { seat01: seat([-0.5, -1]), seat02: seat([0.5, -1]), seat03: seat([-0.5, 1]), seat04: seat([0.5, 1]) };

export const can01 = room('can01', {
    roots: { can01: [8, 24] },
    outline: [-12, -28, 0, -12],
    floor: 'tiles',
    doors: [door('can01_door01', [-4, -12], 3)],
    windows: { north: [-10.5], east: [-26.5, -23.25, -20, -16.75, -13.5] },
    pieces: [
        ...[-7, -10, -2].flatMap((x, column) =>
            [-17, -20, -14].map((z, row) =>
                piece(numbered('can01_table', column * 3 + row), 'cantable', [x, z], {
                    first: column === 0 && row === 0,
                    places: seats,
                }),
            ),
        ),
        piece('can01_cookben', 'cancookben', [-7.5, -25], {
            comes: 'room',
            places: { enter01: stove([2.5, -1]), enter02: stove([4.5, -1]), enter03: stove([6.5, -1]) },
        }),
        piece('can01_item01', 'canitem01', [-11.5, -24], { turn: 90, comes: 'room' }),
        piece('can01_item02', 'canitem02', [-11.5, -22], { turn: 90, comes: 'room' }),
        piece('can01_plants', 'claplants', [-0.5, -12.5]),
        piece('can01_garden', 'can01_garden', [-5.75, -2.75], { comes: 'fixed' }),
        ...[-5, -3, -1].map((x, i) =>
            piece(numbered('lineup_byused', i), 'lineup_byused', [x, -24], {
                comes: 'staff',
                use: { use: 'diningroom_used', face: 'n', listen: true },
            }),
        ),
    ],
    recruitTip: [-3, 2, -26],
    lockSign: [-5.5, -13],
    light: 'm_light02',
});
