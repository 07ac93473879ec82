import type { Box, Spot } from 'content/rooms/form';

// Fixed parts of the campus that belong to no room, in world coordinates.

export type Disc = [x: number, z: number, radius: number];

/** Paved path. `walkable` is the part on which people can walk: all of the path if undefined, nothing if false. */
export interface Way {
    name: string;
    box?: Box;
    disc?: Disc;
    walkable?: false | Box;
}

export const ways: Way[] = [
    { name: 'School street', box: [-8, 13, 26, 16] },
    { name: 'Flag plaza', disc: [27.5, 14.5, 3.1] },
    { name: 'Gate walk', box: [17.5, 16, 20.5, 28] },
    { name: 'Cherry alley', box: [26, -21.5, 29, 13] },
    { name: 'Middle lane', box: [-28, -7, 26, -4.5] },
    { name: 'North lane', box: [-27, -21.5, 26, -18.5] },
    { name: 'Clock lane', box: [9.5, -18.5, 12.5, 13] },
    { name: 'Book path', box: [-14.5, -18.5, -11.5, -7] },
    { name: 'Sports path', box: [-8, -4.5, -5, 13] },
    { name: 'Canteen terrace', box: [-4, 12, 8, 13] },
    { name: 'Finance forecourt', box: [20.5, 19, 26, 24] },
    { name: 'Pavement', box: [-80, 28, 97, 30.5], walkable: [-7, 28, 62, 30.5] },
    { name: 'Bus bay', box: [4, 30.5, 16, 32.2] },
    { name: 'Café yard', box: [53.5, 24, 56.5, 28] },
    { name: "Principal's path", box: [30, 15.2, 35.3, 16.5], walkable: false },
    { name: 'Workshop path', box: [29.3, -26.2, 31.2, -21.5], walkable: false },
    { name: 'Guard path', box: [11.4, 24.2, 17.5, 25.1], walkable: false },
];

// biome-ignore format: one stretch a line
export const fence: [from: Spot, to: Spot][] = [
    [[-29, 25.5], [17.5, 25.5]],
    [[20.5, 25.5], [42.5, 25.5]],
    [[42.5, 25.5], [42.5, -31.5]],
    [[42.5, -31.5], [-29, -31.5]],
    [[-29, -31.5], [-29, 25.5]],
];
export const road: Box = [-80, 32.5, 97, 37.5];

/** How far the ground reaches, so that no view shows its edge, also on a tablet. */
export const land: Box = [-80, -79, 97, 56];

export interface Thing {
    kind: string;
    box?: Box;
    disc?: Disc;
    height: number;
}

/** The bus, the shelter and the kiosk must be large enough to hide characters that appear or disappear behind them. */
export const things: Thing[] = [
    { kind: 'flag bed', disc: [27.5, 14.5, 1.1], height: 0.4 },
    { kind: 'school bus', box: [5, 32.5, 14, 35], height: 3.1 },
    { kind: 'bus shelter', box: [46.6, 30.4, 54, 31.4], height: 2.7 },
    { kind: 'kiosk', box: [-6.6, 30.4, 0, 31.4], height: 2.7 },
    { kind: 'duck pond', box: [-16.5, -29.5, -7.5, -23], height: 0 },
];

export type Small = [model: string, x: number, z: number, turn?: number, scale?: number, y?: number];

export const smalls: Small[] = [
    ['bench', 21.5, 12.75, 0],
    ['cat', 21.1, 12.7, 20, 1.1, 0.39],
    ['bench', 15.5, 12.75, 0],
    ['bench', 13.2, 6, -90],
    ['bench', 13.2, -12, -90],
    ['bench', -14.9, -12, 90],
    ['bike', 22.2, 24.7, 4],
    ['bike2', 23.1, 24.7, 0],
    ['bike3', 24, 24.7, -3],
    ['hop', 11, 7, 0, 1, 0],
    ['hop', 11, -13, 0, 1, 0],
    ['bush', 25.2, 17.8, 40, 0.9],
    ['bush', 17, 17.2, 20, 0.8],
    ['bush', 21, 17, 70, 0.9],
    ['football', -13, 13],
    ['bed', 22.8, 17.4, 0],
    ['bed', 16.4, 20, 90],
    ['bed', 16.4, 23, 90],
];

export const lamps: Spot[] = [
    [29.4, -20.5],
    [29.4, -10],
    [29.4, 1.5],
    [23.5, 12.6],
    [20.9, 17.5],
    [20.9, 26.5],
    [13, -7.4],
    [7.5, -7.4],
    [-4, -7.4],
    [-16.5, -7.4],
    [5, -21.9],
    [17, -21.9],
    [-7.5, -21.9],
    [-16, -21.9],
    [12.9, -15],
    [12.9, -2],
    [-11.1, -17],
    [-4.6, -3.5],
    [33, 27.6],
    [45, 27.6],
    [10, 27.6],
    [-2, 27.6],
    [56.9, 26],
];
