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
import { concrete, type FloorStyle, planks, tiles } from './floors';
import { interiors } from './interiors';
import { buildWall, type Opening, type Wall, type WallStyle } from './walls';

interface RoomStyle extends WallStyle {
    floor: FloorStyle;
}

const plank = (tones: string[], gap: string): FloorStyle => ({ tones, gap });

/** Each kind of room has its own floor and lower wall, so that one finds it from afar. */
const styles: Record<string, RoomStyle> = {
    cla: {
        inside: '#FFF8EA',
        lower: '#9BE3CA',
        outside: '#FF9E7A',
        plinth: '#D9705A',
        floor: plank(['#F8DCAE', '#F3D3A0', '#FAE2B9'], '#E3C08C'),
    },
    can: {
        inside: '#FFF8EE',
        lower: '#FFBE9C',
        outside: '#7FC9D9',
        plinth: '#5AA9BD',
        floor: plank(['#FFF9EC', '#CDEEDF'], '#B9DCCB'),
    },
    fin: {
        inside: '#FFF9EE',
        lower: '#FFD277',
        outside: '#9A7BE8',
        plinth: '#7C5FCB',
        floor: plank(['#FFEBD0', '#FFE2BE', '#FFF0DB'], '#EBCBA0'),
    },
    off: {
        inside: '#FFF8F0',
        lower: '#C9B8FF',
        outside: '#5CCFB0',
        plinth: '#38AE93',
        floor: plank(['#EFE4FF', '#E5D8FB', '#F5EDFF'], '#CFC0EC'),
    },
    sho: {
        inside: '#FFFAF0',
        lower: '#FFC6D2',
        outside: '#FFC640',
        plinth: '#E59A25',
        floor: plank(['#FFF6DE', '#FFEBC0'], '#E8CE98'),
    },
    lib: {
        inside: '#FFF8EC',
        lower: '#A9D4FF',
        outside: '#B9713D',
        plinth: '#8F5630',
        floor: plank(['#EBCDA4', '#E2BF92', '#F0D7B3'], '#CDA877'),
    },
    was: {
        inside: '#F6FCFF',
        lower: '#A8E6F2',
        outside: '#7FB7F2',
        plinth: '#5D97D8',
        floor: plank(['#FFFFFF', '#D6F0F7'], '#B4D9E4'),
    },
    hea: {
        inside: '#FFF6EE',
        lower: '#FFB3A6',
        outside: '#FF6B57',
        plinth: '#D9503F',
        floor: plank(['#FBDCC9', '#F5CFB8', '#FFE6D6'], '#E3B79D'),
    },
    gua: {
        inside: '#FFF8EE',
        lower: '#FFD9A0',
        outside: '#3E7BE6',
        plinth: '#2F5FC4',
        floor: plank(['#F3DDBE', '#ECD2AE', '#F8E6CC'], '#D6B68A'),
    },
    gam: {
        inside: '#F4EEFF',
        lower: '#B9A2F5',
        outside: '#5B4BB8',
        plinth: '#46389A',
        floor: plank(['#D9CDF7', '#CDBFF2', '#E3DAFB'], '#B3A2DF'),
    },
    aff: {
        inside: '#FFFAF0',
        lower: '#C9DDB0',
        outside: '#8FB86F',
        plinth: '#6F9652',
        floor: plank(['#EFE3CC', '#E7D8BD', '#F4EBD9'], '#CFBD9B'),
    },
    ele: {
        inside: '#F8FAFD',
        lower: '#FFD277',
        outside: '#7F8FB5',
        plinth: '#5F6F98',
        floor: plank(['#DDE3EC', '#D2DAE6'], '#B5C0D1'),
    },
};

export const styleOf = (id: string): RoomStyle => styles[id.slice(0, 3)] ?? styles.gua;

const floors = { planks, tiles, concrete };
const HALF_WALL = 0.11;

const inset = ([west, north, east, south]: Box, by: number): Box => [west + by, north + by, east - by, south - by];

const inwards = { north: [0, 1], east: [-1, 0], south: [0, -1], west: [1, 0] } as const;

/** Windows in the low walls wherever there is room between the doors. */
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
    // High walls run away from the corner where they meet; their posts stand at the free ends.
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
    // Narrower where a television or the like hangs beside it.
    const hung = plan.pieces.filter(({ y }) => y > 1).map(({ at }) => at[alongX ? 0 : 1]);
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

/** A warm doorstep in every opening. */
const thresholds = ({ doors, outline }: RoomPlan): Shape =>
    join(
        ...doors.map(({ at: [x, z], width }) => {
            const half = width / 2;
            if (x === outline[0]) return slab(x - 0.9, z - half, x + HALF_WALL, z + half, 0.004, P.threshold);
            if (z === outline[3]) return slab(x - half, z - HALF_WALL, x + half, z + 0.9, 0.004, P.threshold);
            return new Shape();
        }),
    ).shade(0.5);

/** What falls out of doors and low windows at night. */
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
