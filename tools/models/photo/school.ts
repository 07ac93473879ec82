import type { Level } from 'content/models/kit/furniture';
import { type Room, rooms, sideOf } from 'content/rooms/all';
import type { Box, Spot } from 'content/rooms/form';
import type { Thing } from './shoot';

const atStart = new Set(['cla01', 'fin01', 'off01', 'was01', 'gua01', 'hea01', 'aff01', 'ele01']);
const facing = { south: 0, east: 90, north: 180, west: -90 };

/** Returns the glow of a room at night, scaled to its floor. The model is one unit wide and deep. */
const glowOf = (id: string, [x, z]: Spot, [west, north, east, south]: Box): Thing => ({
    id,
    at: [x + east, 0, z + south],
    scale: [east - west, 1, south - north],
});

/** One room with its doors and pieces. */
export function roomThings({ root, plan }: Room, level: Level, isFurnished = true): Thing[] {
    const things: Thing[] = [];
    const put = (id: string, [x, z]: Spot, turn = 0, y = 0) =>
        things.push({ id, at: [root[0] + x, y, root[1] + z], turn });
    put(`${plan.id}wall`, [0, 0]);
    for (const door of plan.doors.filter(({ leaf }) => leaf)) {
        put(door.width === 1 ? 'cladoor' : 'gua01_gate', door.at, facing[sideOf(door, plan.outline) ?? 'south']);
    }
    for (const { model, at, turn, y, comes } of plan.pieces) {
        if (!model || comes === 'staff' || (!isFurnished && comes === 'bought')) continue;
        const canImprove = comes !== 'fixed' && model !== 'par01_chair';
        put(canImprove && level > 1 ? `${model}_${level}` : model, at, turn, y);
    }
    return things;
}

/** Returns all rooms with all pieces, or the rooms of a new game without the pieces that can be bought. */
export function schoolThings(built: 'start' | 'all', level: Level, isNight = false): Thing[] {
    const things: Thing[] = [{ id: 'schoolbg01', at: [0, 0, 0] }];
    if (isNight) things.push({ id: 'm_light07', at: [0, 0, 0] });
    for (const room of rooms) {
        const { root, plan } = room;
        if (built === 'all' || atStart.has(room.name)) {
            things.push(...roomThings(room, level, built === 'all'));
            if (isNight && plan.light) things.push(glowOf(plan.light, root, plan.outline));
        } else if (plan.lockSign) {
            things.push({ id: `${plan.id}_plot`, at: [root[0], 0, root[1]] });
        }
    }
    return things;
}
