import { arrivals, waitingPlaces } from 'content/campus/points';
import { boxInWorld, inWorld, rooms } from 'content/rooms/all';
import type { Spot } from 'content/rooms/form';
import { usePlaces } from 'content/tables/queues';
import type { Check, School } from './school';

const step = 0.5;
/** One number for each place of the grid. */
const key = (at: Spot) => at[0] * 4096 + at[1];
const format = ([x, z]: Spot) => `[${x}, ${z}]`;

/** All places that can be reached on foot from `from`, without cutting corners. */
function reachable(school: School, from: Spot): Set<number> {
    const free = new Set([...school.cells.values()].map(({ at }) => key(at)));
    const reached = new Set([key(from)]);
    const open = [from];
    for (let at = open.pop(); at; at = open.pop()) {
        const [x, z] = at;
        for (const dx of [-step, 0, step]) {
            for (const dz of [-step, 0, step]) {
                const next: Spot = [x + dx, z + dz];
                if (!free.has(key(next)) || reached.has(key(next))) continue;
                if (!free.has(key([x + dx, z])) || !free.has(key([x, z + dz]))) continue;
                reached.add(key(next));
                open.push(next);
            }
        }
    }
    return reached;
}

function nearest(school: School, [x, z]: Spot): Spot {
    const distance = ([a, b]: Spot) => Math.hypot(a - x, b - z);
    return [...school.cells.values()]
        .map(({ at }) => at)
        .reduce((best, at) => (distance(at) < distance(best) ? at : best));
}

/** Returns the places that must be reachable from the gate, with their names in messages. */
function destinations(school: School): [name: string, at: Spot][] {
    const nodes = [...school.nodes.values()];
    const used = new Set(usePlaces.map(({ uname }) => uname));
    return [
        ...nodes
            .filter(({ uname, own }) => used.has(uname) || own.listen || uname.startsWith('school01$eventPoint$'))
            .map(({ uname, at }): [string, Spot] => [uname, at]),
        ...Object.entries(arrivals).map(([who, at]): [string, Spot] => [`starting point of ${who}`, at]),
        ...[...school.cells.values()]
            .filter(({ attributes }) => attributes.typeId ?? attributes.event)
            .map(({ at, attributes }): [string, Spot] => [`a point of "${attributes.typeId ?? attributes.event}"`, at]),
    ];
}

export const placesCanBeReached: Check = function* (school) {
    const gate = school.nodes.get('school01$eventPoint$sch_enter');
    if (!gate) return;
    const reached = reachable(school, gate.at);
    for (const [name, at] of destinations(school)) {
        if (reached.has(key(at))) continue;
        const onGrid = school.cellUnder(at)?.at;
        yield onGrid && key(onGrid) === key(at)
            ? `${name}: ${format(at)} can't be reached from the gate; a wall or a piece blocks every path`
            : `${name}: ${format(at)} is no point of the grid; the nearest is ${format(nearest(school, at))}`;
    }
};

/** People walk through furniture in a doorway, since doorways are always walkable. */
export const furnitureStandsInItsRoom: Check = function* (school) {
    const furniture = [...school.nodes.values()].filter(({ placed }) => placed.isDecoration);
    for (const { name, root, plan } of rooms) {
        const [west, north, east, south] = boxInWorld(plan.outline, root);
        const doors = plan.doors.map((door) => ({ spot: inWorld(door.at, root), reach: Math.max(1, door.width / 2) }));
        for (const { uname, at } of furniture.filter((piece) => piece.uname.startsWith(`school01$${name}$`))) {
            const [x, z] = at;
            if (x < west || x > east || z < north || z > south) yield `${uname}: ${format(at)} is outside its room`;
            if (doors.some(({ spot, reach }) => Math.abs(x - spot[0]) < reach && Math.abs(z - spot[1]) < reach))
                yield `${uname}: ${format(at)} is in a doorway`;
        }
    }
};

/** A character that steps on a point would trigger every queue head and place of use on it. */
export const placesDontShareAPoint: Check = function* (school) {
    const taken = new Map<number, string>();
    for (const { uname, at, own } of school.nodes.values()) {
        if (!own.listen) continue;
        const other = taken.get(key(at));
        if (other) yield `${uname}: shares the point ${format(at)} with "${other}"; move one of them by half a step`;
        taken.set(key(at), uname);
    }
};

export const waitingPlacesAreOnGrid: Check = function* (school) {
    for (const [typeId, places] of Object.entries(waitingPlaces)) {
        const found = [...school.cells.values()].filter(({ attributes }) => attributes.typeId === typeId).length;
        if (found !== places.length) {
            yield `The queue "${typeId}" has ${places.length} waiting places, but only ${found} of them are on the grid`;
        }
    }
};
