import { CurrencyStoreC, NewBieStepStorC, TaskStoreC } from 'app_b/ecs/component/school_store_c';
import { openSchool } from 'content/school/open';
import { openScreenStage } from 'tools/widgets/screens.fixture';
import { expect, test } from 'vitest';
import type { Task } from './task';
import type { TaskBtn } from './task_btn/task_btn';
import { getTaskCfg } from './task_data';

const TASK = 'app_c-task-client-task';
const BUTTON = 'app_c-task-client-task_btn-task_btn';

test('a double tap pays only for the task that is shown, not for the next one too', async () => {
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

test('the button shines for the first fifteen tasks', async () => {
    const stage = await openScreenStage(BUTTON);
    const { world } = await openSchool();
    world.single(NewBieStepStorC).isNewbie = false;
    const tasks = world.single(TaskStoreC);
    const shines: boolean[] = [];
    for (let id = 1; id; id = getTaskCfg()!.get(id)!.next) {
        tasks.setNextTask(id);
        shines.push((stage.show(BUTTON) as TaskBtn).props.isGuide);
    }
    expect(shines.indexOf(false)).toBe(15);
    expect(shines.lastIndexOf(true)).toBe(14);
});
