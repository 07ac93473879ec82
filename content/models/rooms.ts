import { highWall, lowWall, type Wall as PlannedWall, roomPlans, wallsOf } from 'content/rooms/all';
import type { Box, RoomPlan } from 'content/rooms/form';
import {
    bookcase,
    floorCushion,
    painting,
    pinBoard,
    rug,
    sofa,
    stackOfBooks,
    trophy,
    wallClock,
    wallShelf,
} from './decor';
import { concrete, type FloorStyle, planks, tiles } from './floors';
import { garden } from './gardens';
import { bar, box } from './kit/box';
import { slab } from './kit/flat';
import { indoors, type Models } from './kit/furniture';
import { type Model, type Part, wallShade } from './kit/model';
import { padBelow, roundPad } from './kit/pad';
import { P } from './kit/palette';
import { join, Shape } from './kit/shape';
import { officeChair, workbench, desk as workDesk } from './office';
import { fern, roundTree } from './plants';
import { pitch } from './playground';
import { globe, openBook, penCup } from './small';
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
    const windows = middles.map((x) => ({ from: along(x) - 0.95, to: along(x) + 0.95, low: 0.88, high: 1.82 }));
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

interface Decor {
    shape: Shape;
    pads?: Part[];
}

const place = (shape: Shape, x: number, z: number, turn = 0, y = 0) => shape.turn(0, turn).move(x, y, z);

/** Furniture that is simply part of a room; places count from the room's root. */
const decor: Record<string, (plan: RoomPlan) => Decor> = {
    cla01: () => classroomCorner([-4.5, -6.2], -14, -1, -7.05),
    cla04: () => classroomCorner([-6.75, -4.2], -11, -3, -10.05),
    fin01: () => ({
        shape: join(
            place(pinBoard(), -5, -6.39, 0, 1.35),
            place(roundTree(), -0.6, -0.6),
            place(fern(), -6.4, -5.9),
            place(rug(0.8, [P.mint, '#FFF0DA', P.mint]), -5, -1.9),
        ),
        pads: [roundPad(0.5, 0.5, -0.6, -0.6), roundPad(0.5, 0.5, -6.4, -5.9)],
    }),
    hea01: () => ({
        shape: join(
            place(workDesk('#C9764A', '#E39A50'), 0.9, -4),
            place(officeChair(P.coral), 0.9, -4.9),
            place(stackOfBooks(), 1.3, -4, 0, 0.8),
            place(globe(0.14), 0.4, -4.1, 0, 0.8),
            place(penCup(), 0.75, -3.85, 0, 0.8),
            place(bookcase(1.7, 3, '#C9764A', '#A85A35', 5), -1.2, -6.6),
            place(bookcase(1.3, 3, '#C9764A', '#A85A35', 9), 2.2, -6.6),
            place(trophy(), -1.5, -6.6, 0, 1.42),
            place(trophy(), -1, -6.6, 0, 1.42),
            place(sofa(1.7, P.coral, P.sun), 3, -0.9, -90),
            place(rug(1.05, [P.coral, '#FFF0DA', P.sun]), 0.6, -2),
            place(fern(true), -1.9, -0.6),
            place(roundTree(), 2.9, -2.9),
            place(painting(P.sun, '#8FD3F8', P.leaf), 3.38, -3.4, -90, 1.4),
        ),
        pads: [
            padBelow(1.4, 0.7, 0.9, -4),
            padBelow(1.7, 0.42, -1.2, -6.6),
            padBelow(1.3, 0.42, 2.2, -6.6),
            padBelow(0.7, 1.7, 3, -0.9),
            roundPad(0.5, 0.5, -1.9, -0.6),
            roundPad(0.5, 0.5, 2.9, -2.9),
        ],
    }),
    gua01: () => ({
        shape: join(
            place(workDesk(P.wood, P.deskTop), -2.1, -2.9),
            place(officeChair(P.mint), -2.1, -3.7),
            place(openBook(P.cobalt), -2.2, -2.85, 0, 0.8),
            place(roundTree(), -0.55, -3.9),
            place(wallClock(), -0.12, -0.55, -90, 1.6),
            place(rug(0.55, [P.cobalt, '#FFF0DA']), -1.9, -1.2),
        ),
        pads: [padBelow(1.4, 0.7, -2.1, -2.9), roundPad(0.5, 0.5, -0.55, -3.9)],
    }),
    aff01: () => ({
        shape: join(
            place(rug(1.7, ['#8FB86F', '#F6EFDD', '#B9D69A', '#F6EFDD']), 4, -6.3),
            ...[0, 60, 120, 180, 240, 300].map((a) => {
                const [x, z] = [Math.cos((a * Math.PI) / 180), Math.sin((a * Math.PI) / 180)];
                return place(
                    floorCushion(a % 120 ? P.mint : P.sun, a % 120 ? P.mintDark : P.sunDark),
                    4 + x * 1.15,
                    -6.3 + z * 1.15,
                );
            }),
            place(wallShelf(2, 4), 4, -9.88, 0, 1.35),
            place(fern(true), 0.8, -9.2),
            place(fern(), 7.3, -3.7),
            place(roundTree(), 7.3, -9.3),
            place(sofa(1.8, '#F6C9A0', P.mint), 7.2, -6.5, -90),
        ),
        pads: [
            roundPad(0.5, 0.5, 0.8, -9.2),
            roundPad(0.5, 0.5, 7.3, -3.7),
            roundPad(0.5, 0.5, 7.3, -9.3),
            padBelow(0.7, 1.8, 7.2, -6.5),
        ],
    }),
    ele01: () => ({
        shape: join(
            place(workbench(2.2, 3), -3.1, -10.4),
            place(workbench(1.8, 5), -0.55, -7, -90),
            place(wallShelf(1.6, 7), -0.12, -9.8, -90, 1.4),
            place(stackOfBooks(), -5.9, -5.9),
        ),
        pads: [padBelow(2.2, 0.6, -3.1, -10.4), padBelow(0.6, 1.8, -0.55, -7)],
    }),
    lib01: () => ({
        shape: join(place(fern(true), -10.9, -5.1), place(rug(1, [P.sky, '#FFF0DA', P.sky]), -3.6, -6.6)),
        pads: [roundPad(0.5, 0.5, -10.9, -5.1)],
    }),
    off01: () => ({
        shape: join(
            place(pinBoard(), -4, -12.89, 0, 1.35),
            place(fern(), -9.4, -3.6),
            place(wallClock(), -2.4, -12.89, 0, 1.65),
        ),
        pads: [roundPad(0.5, 0.5, -9.4, -3.6)],
    }),
    gam01: () => ({
        shape: join(
            place(painting(P.pink, '#6B5BD6', P.pink), -6.4, -9.39, 0, 1.45),
            place(fern(), -0.6, -1.1),
            place(sofa(1.8, P.pink, P.sun), -8.4, -1.3),
        ),
        pads: [roundPad(0.5, 0.5, -0.6, -1.1), padBelow(1.8, 0.7, -8.4, -1.3)],
    }),
};

/** Rug with cushions, a board of drawings and a clock: each classroom has them from the first day. */
function classroomCorner([rugX, rugZ]: [number, number], north: number, east: number, _clockZ: number): Decor {
    const wall = north + HALF_WALL;
    return {
        shape: join(
            place(rug(0.98, [P.coral, '#FFF0DA', P.mint, '#FFF0DA']), rugX, rugZ),
            place(floorCushion(P.sun, P.sunDark), rugX - 0.5, rugZ + 0.25),
            place(floorCushion(P.sun, P.sunDark), rugX + 0.6, rugZ - 0.2),
            place(pinBoard(), east, wall, 0, 1.3),
            place(wallClock(), east - 6, wall, 0, 1.72),
        ),
    };
}

function closedRoom(plan: RoomPlan): Model {
    const [west, north, east, south] = plan.outline;
    const { shape = new Shape(), pads = [] } = decor[plan.id]?.(plan) ?? {};
    const floor = floors[plan.floor as keyof typeof floors](inset(plan.outline, HALF_WALL), styleOf(plan.id).floor);
    const corner = box(0.3, lowWall + 0.1, 0.3, 0.04, P.white).move(west, lowWall / 2 + 0.05, south);
    const inside = indoors(join(floor, innerWalls(plan), shape, corner));
    return {
        parts: [
            {
                name: 'shell',
                shape: join(inside, ...wallsOf(plan).map((wall) => buildWall(wallOf(plan, wall))), thresholds(plan)),
                shading: wallShade,
                still: true,
            },
            {
                ...padBelow(east - west + 0.6, south - north + 0.6, (west + east) / 2, (north + south) / 2),
                at: [(west + east) / 2, -0.045, (north + south) / 2],
            },
            ...pads,
        ],
    };
}

const shells: Record<string, (plan: RoomPlan) => Model> = { cou01: pitch, par01: garden };

export const rooms: Models = Object.fromEntries(
    roomPlans.map((plan) => [`${plan.id}wall`, () => (shells[plan.id] ?? closedRoom)(plan)]),
);
