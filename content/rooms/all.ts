import { aff01 } from './aff01';
import { can01 } from './can01';
import { cla01 } from './cla01';
import { cla04 } from './cla04';
import { cou01 } from './cou01';
import { ele01 } from './ele01';
import { fin01 } from './fin01';
import type { Box, Door, RoomPlan, Side, Spot } from './form';
import { gam01 } from './gam01';
import { gua01 } from './gua01';
import { hea01 } from './hea01';
import { lib01 } from './lib01';
import { off01 } from './off01';
import { par01 } from './par01';
import { sho01 } from './sho01';
import { was01 } from './was01';

export const roomPlans: RoomPlan[] = [
    cla01,
    cla04,
    can01,
    fin01,
    off01,
    sho01,
    lib01,
    was01,
    cou01,
    gam01,
    par01,
    gua01,
    hea01,
    aff01,
    ele01,
];

export interface Room {
    name: string;
    root: Spot;
    plan: RoomPlan;
}

/** The nineteen rooms, each with its place in the world. */
export const rooms: Room[] = roomPlans.flatMap((plan) =>
    Object.entries(plan.roots).map(([name, root]) => ({ name, root, plan })),
);

export function roomNamed(name: string): Room {
    const room = rooms.find((candidate) => candidate.name === name);
    if (!room)
        throw new Error(`There is no room "${name}"; the rooms are ${rooms.map((each) => each.name).join(', ')}`);
    return room;
}

export const highWall = 2.15;
export const lowWall = 0.5;

export interface Wall {
    side: Side;
    from: Spot;
    to: Spot;
    height: number;
    /** Doorways in this wall, as ranges on the axis that the wall follows. */
    gaps: [from: number, to: number][];
}

const runsAlongX = (side: Side) => side === 'north' || side === 'south';

/** The wall that contains a door. Undefined for a gate away from the house. */
export function sideOf({ at: [x, z] }: Door, [west, north, east, south]: Box): Side | undefined {
    if (z >= north && z <= south) {
        if (x === west) return 'west';
        if (x === east) return 'east';
    }
    if (x < west || x > east) return undefined;
    return z === north ? 'north' : z === south ? 'south' : undefined;
}

/** The four outer walls, relative to the room's root. The camera looks from the south-west over the low walls. */
export function wallsOf({ outline, doors, open }: RoomPlan): Wall[] {
    const [west, north, east, south] = outline;
    const ends: Record<Side, [Spot, Spot]> = {
        east: [
            [east, north],
            [east, south],
        ],
        north: [
            [west, north],
            [east, north],
        ],
        west: [
            [west, north],
            [west, south],
        ],
        south: [
            [west, south],
            [east, south],
        ],
    };
    return (Object.keys(ends) as Side[]).map((side) => ({
        side,
        from: ends[side][0],
        to: ends[side][1],
        height: !open && (side === 'east' || side === 'north') ? highWall : lowWall,
        gaps: doors
            .filter((door) => sideOf(door, outline) === side)
            .map(({ at, width }) => {
                const middle = at[runsAlongX(side) ? 0 : 1];
                return [middle - width / 2, middle + width / 2];
            }),
    }));
}

export const inWorld = ([x, z]: Spot, [rootX, rootZ]: Spot): Spot => [rootX + x, rootZ + z];

export const boxInWorld = ([west, north, east, south]: Box, [x, z]: Spot): Box => [
    west + x,
    north + z,
    east + x,
    south + z,
];
