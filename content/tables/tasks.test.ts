import { NpcType } from 'app_b/constant/npc_con';
import type { TaskCfg } from 'app_c/cfg/task/task.struct';
import { expect, test } from 'vitest';
import { taskTables } from './tasks';

/** How many the staff page has places for. */
const places: Record<number, (classrooms: number) => number> = {
    [NpcType.tea]: (classrooms) => 2 * classrooms,
    [NpcType.che]: (classrooms) => Math.ceil(classrooms / 2),
};

test('a task asks for nobody whose place still has a padlock', () => {
    const rows = new Map((taskTables[0]!.rows as unknown as TaskCfg[]).map((row) => [row.id, row]));
    const asked: string[] = [];
    let classrooms = 1;
    for (let task = rows.get(1); task; task = rows.get(task.next)) {
        const { k, v } = task.condition[0]!;
        if (/^school01\$cla0\d$/.test(String(v)) && k === 1) classrooms++;
        if (k !== 2) continue;
        asked.push(`${task.npcType} ${v}`);
        expect(places[task.npcType]!(classrooms), task.name).toBeGreaterThanOrEqual(Number(v));
    }
    expect(asked).toHaveLength(7);
});
