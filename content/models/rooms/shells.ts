import { garden } from 'content/models/campus/gardens';
import { spill } from 'content/models/campus/glow';
import { pitch } from 'content/models/furniture/playground';
import { bar, box } from 'content/models/kit/box';
import { slab } from 'content/models/kit/flat';
import { indoors, type Models } from 'content/models/kit/furniture';
import { type Model, wallShade } from 'content/models/kit/model';
import { padBelow } from 'content/models/kit/pad';
import { P } from 'content/models/kit/palette';
import { join, Shape } from 'content/models/kit/shape';
import { highWall, lowWall, type Wall as PlannedWall, roomPlans, wallsOf } from 'content/rooms/all';
import type { Box, RoomPlan, Spot } from 'content/rooms/form';
import { concrete, planks, tiles } from './floors';
import { interiors } from './interiors';
import { styleOf } from './styles';
import { buildWall, type Opening, type Wall } from './walls';

const floors = { planks, tiles, concrete };
const HALF_WALL = 0.11;

const inset = ([west, north, east, south]: Box, by: number): Box => [west + by, north + by, east - by, south - by];

const inwards = { north: [0, 1], east: [-1, 0], south: [0, -1], west: [1, 0] } as const;

/** Windows of a low wall, at regular distances except where a door is. */
function windowStrips(length: number, doors: Opening[]): Opening[] {
    const strips: Opening[] = [];
    for (let from = 0.5; from + 1.6 < length; from += 2.1) {
        const to = from + 1.6;
        if (!doors.some((door) => from < door.to + 0.2 && to > door.from - 0.2))
            strips.push({ from, to, low: 0.2, high: 0.42 });
    }
    return strips;
}

function wallOf(plan: RoomPlan, { side, from, to, height, gaps }: PlannedWall): Wall {
    const alongX = side === 'north' || side === 'south';
    // High walls start at the corner where they meet, so that their posts stand at the free ends.
    const isBackwards = side === 'north';
    const [start, end] = isBackwards ? [to, from] : [from, to];
    const origin = start[alongX ? 0 : 1];
    const along = (x: number) => Math.abs(x - origin);
    const doors = gaps.map(([a, b]) => ({
        from: Math.min(along(a), along(b)),
        to: Math.max(along(a), along(b)),
        low: 0,
        high: 9,
    }));
    const middles = side === 'north' ? plan.windows.north : side === 'east' ? plan.windows.east : [];
    // Windows are narrower where a television or the like hangs beside them.
    const [axis, across] = alongX ? [0, 1] : [1, 0];
    const hung = plan.pieces
        .filter(({ y, at }) => y > 1 && Math.abs(at[across] - from[across]) < 1)
        .map(({ at }) => at[axis]);
    const windows = middles.map((x) => {
        const half = Math.min(0.95, ...hung.map((other) => Math.abs(other - x) - 0.72));
        return { from: along(x) - half, to: along(x) + half, low: 0.88, high: 1.82 };
    });
    const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
    return {
        from: start,
        to: end,
        inward: [...inwards[side]],
        height,
        openings: [...doors, ...windows, ...(height === lowWall ? windowStrips(length, doors) : [])],
        style: styleOf(plan.id),
        post: height === highWall,
    };
}

function innerWalls({ innerWalls: walls }: RoomPlan): Shape {
    return join(
        ...walls.map(({ from, to, height }) => {
            const alongX = from[1] === to[1];
            const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
            const wall = join(
                box(length, height - 0.06, 0.12, 0.01, '#BFE9F3').move(0, height / 2 - 0.03, 0),
                bar(length + 0.06, 0.09, 0.2, 0.03, P.white).move(0, height, 0),
                bar(length, 0.1, 0.16, 0.014, P.white).move(0, 0.05, 0),
            );
            return wall.turn(0, alongX ? 0 : 90).move((from[0] + to[0]) / 2, 0, (from[1] + to[1]) / 2);
        }),
    );
}

/** Doorsteps in the west and south walls. */
const thresholds = ({ doors, outline }: RoomPlan): Shape =>
    join(
        ...doors.map(({ at: [x, z], width }) => {
            const half = width / 2;
            if (x === outline[0]) return slab(x - 0.9, z - half, x + HALF_WALL, z + half, 0.004, P.threshold);
            if (z === outline[3]) return slab(x - half, z - HALF_WALL, x + half, z + 0.9, 0.004, P.threshold);
            return new Shape();
        }),
    ).shade(0.5);

/** Light that falls through doors and low windows at night. */
function spills(walls: Wall[]): Shape {
    const shape = new Shape();
    for (const { from, to, inward, height, openings } of walls) {
        if (height !== lowWall) continue;
        const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
        const at = (along: number): Spot => [
            from[0] + ((to[0] - from[0]) * along) / length - inward[0] * 0.13,
            from[1] + ((to[1] - from[1]) * along) / length - inward[1] * 0.13,
        ];
        for (const opening of openings) shape.add(spill(at(opening.from), at(opening.to), [-inward[0], -inward[1]]));
    }
    return shape;
}

function closedRoom(plan: RoomPlan): Model {
    const [west, north, east, south] = plan.outline;
    const { shape = new Shape(), pads = [] } = interiors[plan.id]?.() ?? {};
    const floor = floors[plan.floor as keyof typeof floors](inset(plan.outline, HALF_WALL), styleOf(plan.id).floor);
    const corner = box(0.3, lowWall + 0.1, 0.3, 0.04, P.white).move(west, lowWall / 2 + 0.05, south);
    const inside = indoors(join(floor, innerWalls(plan), shape, corner));
    const walls = wallsOf(plan).map((wall) => wallOf(plan, wall));
    return {
        parts: [
            {
                name: 'shell',
                shape: join(inside, ...walls.map(buildWall), thresholds(plan)),
                shading: wallShade,
                still: true,
            },
            {
                ...padBelow(east - west + 0.6, south - north + 0.6, (west + east) / 2, (north + south) / 2),
                at: [(west + east) / 2, -0.045, (north + south) / 2],
            },
            ...pads,
            { name: 'spill', shape: spills(walls), material: 'NIGHT' },
        ],
    };
}

const shells: Record<string, (plan: RoomPlan) => Model> = { cou01: pitch, par01: garden };

export const rooms: Models = Object.fromEntries(
    roomPlans.map((plan) => [`${plan.id}wall`, () => (shells[plan.id] ?? closedRoom)(plan)]),
);
