import { desks, locker, water } from './classroom';
import { door, piece, room } from './form';

export const cla04 = room('cla04', {
    roots: { cla04: [30, -19], cla05: [18, -19], cla06: [6, -19] },
    outline: [-11, -11, -2, -3],
    floor: 'planks',
    doors: [door('cla04_door01', [-5, -3], 1), door('cla04_door02', [-9, -3], 1)],
    windows: { north: [], east: [-4.2] },
    pieces: [
        ...desks('cla04', [-4.5, -7]),
        piece('cla04_table', 'clatable', [-4, -9], {
            turn: -90,
            comes: 'room',
            places: { enter: { at: [-2.5, -1], use: 'tea_work', face: 's' } },
        }),
        piece('cla04_blackbo', 'clablackbo', [-6.5, -11], { comes: 'room', effect: 'eff_blackbo01' }),
        piece('cla04_tv', 'clatv', [-2.5, -9], { y: 1.4, turn: -90, effect: 'eff_tv01' }),
        piece('cla04_waterdis', 'clawaterdis', [-10, -10.5], { places: water }),
        piece('cla04_lockers', 'lockers', [-2.5, -6], { turn: -90, places: locker }),
        piece('cla04_aircon', 'claaircon', [-2.5, -7.5], { y: 1.8, turn: -90 }),
        piece('cla04_plants', 'claplants', [-2.5, -10.5]),
        piece('cla04_trash', 'clatrash', [-9, -10.5], { comes: 'room' }),
    ],
    lockSign: [-3, -6],
    light: 'm_light01',
    starts: { water: [-10, -8.5], locker: [-3.5, -4.5] },
    // biome-ignore format: a list of places
    stroll: [
        [-10, -7], [-10, -6], [-10, -4], [-8.5, -4], [-8, -3.5], [-7, -4], [-6, -3.5], [-5.5, -4], [-4, -3.5], [-3, -4], [-3, -8.5], [-8, -8.5],
    ],
});
