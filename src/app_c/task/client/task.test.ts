import { CurrencyStoreC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test } from 'vitest';
import type { Task } from './task';
import { getTaskCfg } from './task_data';

const TASK = 'app_c-task-client-task';

test('pays for the task that it shows, and not for the next one as well', async () => {
    const stage = await openScreenStage(TASK);
    const { world } = await openSchool();
    const tasks = world.single(TaskStoreC);
    const purse = world.single(CurrencyStoreC);
    // The prepared school has all that the first tasks ask for.
    tasks.setNextTask(1);
    const { next, awards } = getTaskCfg()!.get(1)!;
    const before = purse.hasCurrency();
    const page = stage.show(TASK, {}) as Task;
    page.receive();
    page.receive();
    expect(tasks.getCurrentTask()).toBe(next);
    expect(purse.hasCurrency()).toBe(before + awards[0].v);
});
