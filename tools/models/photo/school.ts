import type { Level } from 'content/models/kit/furniture';
import { levelsOf, looks } from 'content/prefabs/pieces';
import { type Room, rooms, sideOf } from 'content/rooms/all';
import type { Box, Spot } from 'content/rooms/form';
import { newSchool } from 'content/tables/buildings';
import type { Thing } from './shoot';

const facing = { south: 0, east: 90, north: 180, west: -90 };

/** Returns the glow of a room at night, scaled to its floor. The model is one unit wide and deep. */
const glowOf = (id: string, [x, z]: Spot, [west, north, east, south]: Box): Thing => ({
    id,
    at: [x + east, 0, z + south],
    scale: [east - west, 1, south - north],
});

/**
 * Returns a room with its doors and pieces, but without those of employees. With `isNew`, it only has the pieces of a
 * new game.
 */
export function roomThings({ name, root, plan }: Room, level: Level, isNew = false): Thing[] {
    const things: Thing[] = [];
    const put = (id: string, [x, z]: Spot, turn = 0, y = 0) =>
        things.push({ id, at: [root[0] + x, y, root[1] + z], turn });
    put(`${plan.id}wall`, [0, 0]);
    for (const door of plan.doors.filter(({ leaf }) => leaf)) {
        put(door.width === 1 ? 'cladoor' : 'gua01_gate', door.at, facing[sideOf(door, plan.outline) ?? 'south']);
    }
    for (const piece of plan.pieces) {
        const { model, at, turn, y, comes } = piece;
        if (!model || comes === 'staff') continue;
        if (isNew && comes !== 'fixed' && !newSchool[name]?.includes(piece.name)) continue;
        put(looks(model, Math.min(level, levelsOf(piece))).at(-1)!, at, turn, y);
    }
    return things;
}

/** Returns the school with all rooms, or that of a new game. */
export function schoolThings(built: 'start' | 'all', level: Level, isNight = false): Thing[] {
    const things: Thing[] = [{ id: 'schoolbg01', at: [0, 0, 0] }];
    if (isNight) things.push({ id: 'm_light07', at: [0, 0, 0] });
    for (const room of rooms) {
        const { name, root, plan } = room;
        if (built === 'start' && plan.lockSign && !(name in newSchool)) {
            things.push({ id: `${plan.id}_plot`, at: [root[0], 0, root[1]] });
        } else {
            things.push(...roomThings(room, level, built === 'start'));
            if (isNight && plan.light) things.push(glowOf(plan.light, root, plan.outline));
        }
    }
    return things;
}
