import { desks, locker, water } from './classroom';
import { door, piece, room } from './form';

export const cla01 = room('cla01', {
    roots: { cla01: [38, 17], cla02: [38, 5], cla03: [38, -7] },
    outline: [-8, -14, 0, -5],
    floor: 'planks',
    doors: [door('cla01_door01', [-8, -6.5], 1), door('cla01_door02', [-8, -11.5], 1)],
    windows: { north: [], east: [-10.5, -7.3] },
    pieces: [
        ...desks('cla01', [-1.5, -9.5]),
        piece('cla01_table', 'clatable', [-3.5, -12], {
            comes: 'room',
            places: { enter: { at: [-1, -1], use: 'tea_work', face: 's' } },
        }),
        piece('cla01_blackbo', 'clablackbo', [-4, -14], { comes: 'room', effect: 'eff_blackbo01' }),
        piece('cla01_tv', 'clatv', [-0.5, -12], { y: 1.4, turn: -90, effect: 'eff_tv01' }),
        piece('cla01_waterdis', 'clawaterdis', [-7, -13.5], { places: water }),
        piece('cla01_lockers', 'lockers', [-0.5, -6], { turn: -90, places: locker }),
        piece('cla01_aircon', 'claaircon', [-0.5, -9], { y: 1.8, turn: -90 }),
        piece('cla01_plants', 'claplants', [-0.5, -13.5]),
        piece('cla01_trash', 'clatrash', [-6, -13.5], { comes: 'room' }),
        piece('cla01_garden', 'cla01_garden', [-5.5, -3.5], { comes: 'fixed' }),
    ],
    lockSign: [-3, -6],
    light: 'm_light01',
    starts: { water: [-6.5, -11], locker: [-2.5, -5.5] },
    // biome-ignore format: a list of places
    stroll: [
        [-7.5, -10.5], [-7, -6], [-6, -6.5], [-6, -5.5], [-5, -6], [-4.5, -6.5], [-4, -5.5], [-3, -6], [-5.5, -11], [-2, -11], [-1.5, -11], [-1, -11],
    ],
});
