import type { Level } from 'content/models/kit/furniture';
import { rooms, sideOf } from 'content/rooms/all';
import type { Thing } from './shoot';

const atStart = new Set(['cla01', 'fin01', 'off01', 'was01', 'gua01', 'hea01', 'aff01', 'ele01']);
const facing = { south: 0, east: 90, north: 180, west: -90 };

/** The school as a new game shows it, or with every room built and every piece bought at one level. */
export function schoolThings(built: 'start' | 'all', level: Level): Thing[] {
    const things: Thing[] = [{ id: 'schoolbg01', at: [0, 0, 0] }];
    for (const { name, root, plan } of rooms) {
        const put = (id: string, [x, z]: [number, number], turn = 0, y = 0) =>
            things.push({ id, at: [root[0] + x, y, root[1] + z], turn });
        if (built === 'start' && !atStart.has(name)) {
            if (plan.lockSign) put(`${plan.id}_plot`, [0, 0]);
            continue;
        }
        put(`${plan.id}wall`, [0, 0]);
        for (const door of plan.doors.filter(({ leaf }) => leaf)) {
            put(door.width === 1 ? 'cladoor' : 'gua01_gate', door.at, facing[sideOf(door, plan.outline) ?? 'south']);
        }
        for (const { model, at, turn, y, comes } of plan.pieces) {
            if (!model || comes === 'staff' || (built === 'start' && comes === 'bought')) continue;
            const canImprove = comes !== 'fixed' && model !== 'par01_chair';
            put(canImprove && level > 1 ? `${model}_${level}` : model, at, turn, y);
        }
    }
    return things;
}
