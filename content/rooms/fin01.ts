import { door, piece, room } from './form';

export const fin01 = room('fin01', {
    roots: { fin01: [33, 24] },
    outline: [-7, -6.5, 0, 0],
    floor: 'planks',
    doors: [door('fin01_door01', [-7, -4], 2)],
    windows: { north: [], east: [-4.75, -1.5] },
    pieces: [
        piece('fin01_table', 'fintable', [-3, -4], {
            turn: -90,
            comes: 'room',
            first: true,
            places: { enter02: { at: [1, 0], use: 'fin_work', face: 'w' } },
        }),
        piece('fin01_computer02', 'fincomputer', [-3, -4.5], { y: 0.75, comes: 'room', effect: 'eff_computer01' }),
        piece('fin01_telephone', 'fintelephone', [-3, -3.5], { y: 0.75, comes: 'room' }),
        piece('fin01_shelf', 'fin01_shelf', [-1.5, -6], { comes: 'fixed' }),
        piece('fin01_sofa', 'fin01_sofa', [-5.5, -0.5], { comes: 'fixed' }),
        piece('lineup_byused02', 'lineup_byused', [-4, -4], {
            comes: 'staff',
            use: { use: 'paycost_used', face: 'e', listen: true },
        }),
    ],
    recruitTip: [-3, 2, -4],
    light: 'm_light03',
});
