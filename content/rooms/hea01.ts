import { door, room } from './form';

export const hea01 = room('hea01', {
    roots: { hea01: [38, 22] },
    outline: [-2.5, -7, 3.5, 0],
    floor: 'planks',
    walkable: false,
    doors: [door('hea01_door01', [-2.5, -6], 1)],
    windows: { north: [0.5], east: [-5.25, -1.75] },
    light: 'm_light03',
});
