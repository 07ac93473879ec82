import { boxInWorld, rooms } from 'content/rooms/all';

const floors = rooms.filter(({ plan }) => !plan.open).map(({ plan, root }) => boxInWorld(plan.outline, root));

/** Whether a place lies in one of the rooms that have lamps. */
export const isIndoors = (x: number, z: number): boolean =>
    floors.some(([west, north, east, south]) => x > west && x < east && z > north && z < south);
