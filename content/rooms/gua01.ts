import { door, room } from './form';

export const gua01 = room('gua01', {
    roots: { gua01: [14, 24] },
    outline: [-4, -4.5, 0, 0],
    floor: 'planks',
    walkable: false,
    /** The first door is the school gate in the fence, east of the house. */
    doors: [door('gua01_door', [5, 1.5], 3, true), door('gua01_door02', [-2, 0], 1)],
    windows: { north: [-2], east: [-2.25] },
    light: 'm_light03',
});
