import { type Disc, fence, things, ways } from 'content/campus/land';
import { boxInWorld, inWorld, type Room, rooms, sideOf, wallsOf } from 'content/rooms/all';
import type { Box, Spot } from 'content/rooms/form';
import { coversOf } from 'content/rooms/furniture';

/** Distance that people keep from furniture. */
const clearance = 0.22;
/** Distance that people keep from walls: half a unit, so that their arms don't reach into them. */
const wallClearance = 0.5;

// Hot path, called millions of times for one grid: reads by index, as destructuring is slower.
const within = (at: Spot, box: Box, more = 0) =>
    at[0] >= box[0] - more && at[0] <= box[2] + more && at[1] >= box[1] - more && at[1] <= box[3] + more;

const inDisc = (at: Spot, disc: Disc, more = 0) => Math.hypot(at[0] - disc[0], at[1] - disc[1]) <= disc[2] + more;

/** A line as a box without width. */
const along = (from: Spot, to: Spot): Box => [
    Math.min(from[0], to[0]),
    Math.min(from[1], to[1]),
    Math.max(from[0], to[0]),
    Math.max(from[1], to[1]),
];

/** Returns the walkable floor in the doorways, which reaches half a unit to both sides of the wall. */
function doorways({ plan, root }: Room): Box[] {
    return plan.doors.flatMap((door) => {
        const side = sideOf(door, plan.outline);
        if (!side || !plan.walkable) return [];
        const free = door.width / 2 - wallClearance;
        const [x, z] = inWorld(door.at, root);
        const box: Box =
            side === 'north' || side === 'south'
                ? [x - free, z - wallClearance, x + free, z + wallClearance]
                : [x - wallClearance, z - free, x + wallClearance, z + free];
        return [box];
    });
}

/** Returns a function that tells whether people can stand at a place. */
export function makeWalkable(): (place: Spot) => boolean {
    const paved = ways.filter(({ walkable }) => walkable !== false);
    const floors = rooms
        .filter(({ plan }) => plan.walkable)
        .map(({ plan, root }) => {
            const [west, north, east, south] = boxInWorld(plan.outline, root);
            return [west + wallClearance, north + wallClearance, east - wallClearance, south - wallClearance] as Box;
        });
    const passages = rooms.flatMap(doorways);
    const furniture = rooms.flatMap(({ plan, root }) =>
        plan.pieces.flatMap(coversOf).map((box) => boxInWorld(box, root)),
    );
    const walls = rooms.flatMap(({ plan, root }) =>
        [...wallsOf(plan), ...plan.innerWalls].map(({ from, to }) => along(inWorld(from, root), inWorld(to, root))),
    );
    const barriers = [...walls, ...fence.map(([from, to]) => along(from, to))];

    const onGround = (place: Spot) =>
        floors.some((floor) => within(place, floor)) ||
        paved.some(({ box, disc, walkable }) => (box ? within(place, walkable || box) : inDisc(place, disc!)));
    const inTheWay = (place: Spot) =>
        barriers.some((wall) => within(place, wall)) ||
        furniture.some((box) => within(place, box, clearance)) ||
        things.some(
            ({ box, disc, height }) => height > 0 && (box ? within(place, box) : inDisc(place, disc!, clearance)),
        );

    return (place) => passages.some((box) => within(place, box)) || (onGround(place) && !inTheWay(place));
}
