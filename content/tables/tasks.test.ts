import { NpcType } from 'app_b/constant/npc_con';
import type { TaskCfg } from 'app_c/cfg/task/task.struct';
import { expect, test } from 'vitest';
import { taskTables } from './tasks';

/** Number of places by character type, depending on the number of classrooms. */
const places: Record<number, (classrooms: number) => number> = {
    [NpcType.stu]: (classrooms) => 8 * classrooms,
    [NpcType.tea]: (classrooms) => 2 * classrooms,
    [NpcType.che]: (classrooms) => Math.ceil(classrooms / 2),
};

const rows = new Map((taskTables[0]!.rows as unknown as TaskCfg[]).map((row) => [row.id, row]));

test('saved games with the old order of tasks get the same tasks', () => {
    const namesFrom = (id: number): string[] => {
        const row = rows.get(id);
        return row ? [row.name, ...namesFrom(row.next)] : [];
    };
    const names = namesFrom(1);
    expect(new Set(names).size).toBe(46);
    // Both orders begin with the same eight tasks. Id 9 is the ninth task of the old order.
    expect(namesFrom(9).sort()).toEqual(names.slice(8).sort());
});

test('tasks ask only for people for whom there are already places', () => {
    const asked: string[] = [];
    let classrooms = 1;
    for (let task = rows.get(1); task; task = rows.get(task.next)) {
        const { k, v } = task.condition[0]!;
        if (/^school01\$cla0\d$/.test(String(v)) && k === 1) classrooms++;
        if (k !== 2) continue;
        asked.push(`${task.npcType} ${v}`);
        expect(places[task.npcType]!(classrooms), task.name).toBeGreaterThanOrEqual(Number(v));
    }
    expect(asked).toHaveLength(8);
});
