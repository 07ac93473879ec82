import { boxInWorld, rooms } from 'content/rooms/all';
import type { Box } from 'content/rooms/form';

/** The part of the campus that players see most: the fenced ground and the road in front of it. */
export const yard: Box = [-30, -33, 44, 38];

export const buildings: Box[] = rooms.map(({ root, plan }) => boxInWorld(plan.outline, root));

export const within = (x: number, z: number, [west, north, east, south]: Box, margin = 0): boolean =>
    x > west - margin && x < east + margin && z > north - margin && z < south + margin;
