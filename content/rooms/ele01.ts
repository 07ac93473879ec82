import { door, room } from './form';

export const ele01 = room('ele01', {
    roots: { ele01: [38, -19] },
    outline: [-6.5, -11, 0, -5.5],
    floor: 'concrete',
    walkable: false,
    doors: [door('ele01_door01', [-6.5, -6.5], 1)],
    windows: { north: [-1.5, -4.75], east: [-8.25] },
    light: 'm_light06',
});
