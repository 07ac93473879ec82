import { roomPlans, sideOf } from 'content/rooms/all';

const outward = { south: 0, east: 90, north: 180, west: -90 };

/** Returns the rotations about y, in degrees, at which rooms place a model, whatever its level. */
export function turnsOf(id: string): number[] {
    const base = id.replace(/_[23]$/, '');
    const pieces = roomPlans.flatMap(({ pieces: placed }) => placed.filter(({ model }) => model === base));
    const doors = roomPlans.flatMap(({ doors: planned, outline }) =>
        planned.filter(({ leaf }) => leaf).map((door) => outward[sideOf(door, outline) ?? 'south']),
    );
    const turns = base === 'cladoor' ? doors : pieces.map(({ turn }) => turn);
    return turns.length ? [...new Set(turns)] : [0];
}
