import { door, numbered, piece, room, type Spot } from './form';

/** Boys on the west side, girls on the east side. */
const stalls: { x: number; turn: number; face: 'e' | 'w' }[] = [
    { x: -3.5, turn: 90, face: 'e' },
    { x: 0.5, turn: -90, face: 'w' },
];
const basins: { z: number; turn: number; face: 's' | 'n' }[] = [
    { z: 9, turn: 180, face: 's' },
    { z: 10.5, turn: 0, face: 'n' },
];

export const was01 = room('was01', {
    roots: { was01: [-6, -19] },
    outline: [-4.5, 1.5, 1.5, 11.5],
    floor: 'tiles',
    doors: [door('was01_door01', [-3.5, 11.5], 1, false)],
    windows: { north: [], east: [9.75] },
    innerWalls: [
        { from: [-1.5, 1.5], to: [-1.5, 8], height: 1.1 },
        { from: [-3, 8], to: [0, 8], height: 1.1 },
    ],
    pieces: [
        ...stalls.flatMap(({ x, turn, face }, side) =>
            [2.5, 3.5, 4.5, 5.5].map((z, i) =>
                piece(numbered('was01_toilets', side * 4 + i), 'was01_toilets', [x, z], {
                    turn,
                    first: side === 0 && i === 0,
                    use: { use: 'toilet_used', face, listen: true },
                }),
            ),
        ),
        ...basins.flatMap(({ z, turn, face }, row) =>
            [-2.5, -1.5, -0.5].map((x, i) =>
                piece(numbered('was01_washbasin', row * 3 + i), 'was01_washbasin', [x, z], {
                    turn,
                    use: { use: 'wash_used', face, listen: true },
                }),
            ),
        ),
        ...(
            [
                [-2.5, 5.5],
                [-2.5, 6.5],
            ] as Spot[]
        ).map((at, i) =>
            piece(numbered('was01_urinal', i), 'was01_urinal', at, {
                turn: -90,
                comes: 'fixed',
                use: { use: 'toilet_used', face: 'e', listen: true },
            }),
        ),
    ],
    light: 'm_light06',
});
