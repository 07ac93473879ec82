import { door, piece, room } from './form';

const toys: [name: string, model: string, x: number][] = [
    ['cou01_horibar01', 'cou01_horibar', -4],
    ['cou01_horibar02', 'cou01_horibar', -5.5],
    ['cou01_horibar03', 'cou01_horibar', -7],
    ['cou01_swing01', 'cou01_swing', -8.5],
    ['cou01_swing02', 'cou01_swing', -10.5],
    ['cou01_slide01', 'cou01_slide', -12.5],
    ['cou01_dome01', 'cou01_dome', -14.5],
    ['cou01_seesaw01', 'cou01_seesaw', -16.5],
    ['cou01_seesaw02', 'cou01_seesaw', -18],
];

export const cou01 = room('cou01', {
    roots: { cou01: [-6, 24] },
    outline: [-19, -22, -2.5, -3],
    floor: 'pitch',
    open: true,
    doors: [door('cou01_gate', [-2.5, -9.5], 3)],
    pieces: toys.map(([name, model, x], i) =>
        piece(name, model, [x, -19.5], {
            comes: 'room',
            first: i === 0,
            use: { use: 'palyground_used', face: 's', listen: true },
        }),
    ),
    lockSign: [-3, -6],
});
