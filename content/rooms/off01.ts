import { door, numbered, piece, room } from './form';

export const off01 = room('off01', {
    roots: { off01: [25, -4.5] },
    outline: [-10, -13, 0, -3],
    floor: 'planks',
    doors: [door('off01_door01', [-5, -3], 2)],
    windows: { north: [], east: [-11.25, -8] },
    pieces: [
        ...[-5.5, -8, -10.5].flatMap((z, row) =>
            [-8, -6, -4, -2].map((x, column) =>
                piece(numbered('off01_desk', row * 4 + column), 'offdesk', [x, z], {
                    turn: 180,
                    first: row === 0 && column === 0,
                    use: { use: 'off_desk_used', face: 's', listen: true },
                }),
            ),
        ),
        piece('off01_shelf', 'off01_shelf', [-7.5, -12.5], { comes: 'fixed' }),
        piece('off01_copier', 'off01_copier', [-0.5, -5.5], { turn: -90, comes: 'fixed' }),
    ],
    recruitTip: [-5, 2, -8],
    lockSign: [-3, -6],
    light: 'm_light03',
});
