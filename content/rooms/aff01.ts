import { door, room } from './form';

export const aff01 = room('aff01', {
    roots: { aff01: [-27, -19] },
    outline: [0, -10, 8, -3],
    floor: 'planks',
    walkable: false,
    doors: [door('aff01_door01', [4, -3], 1)],
    windows: { north: [6, 2], east: [-8.25, -4.75] },
    light: 'm_light06',
});
