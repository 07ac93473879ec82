import type { HandleTaskCmd } from 'app_b/ecs/component/school_cmd_c';
import type { RewardC, RewardStateC } from 'app_b/scene/component/reward_c';
import { afterAll, expect, it, vi } from 'vitest';
import { closeBrowser } from './game';
import { openSchool } from './open_school';

vi.setConfig({ testTimeout: 240_000 });

afterAll(closeBrowser);

/** Asks for the principal's next task, and tells what it is once it has begun. */
const askForTask = () => {
    const { world, until, see } = visit;
    const get = <T>(module: string, name: string) => world.fetchData(_$zu.require(module)[name]).data as T;
    get<RewardStateC>('app_b/scene/component/reward_c', 'RewardStateC').resetState();
    get<HandleTaskCmd>('app_b/ecs/component/school_cmd_c', 'HandleTaskCmd').deal();
    until(see().time.sec + 2);
    const { type, taskId } = get<RewardC>('app_b/scene/component/reward_c', 'RewardC').getReward();
    return { type, taskId };
};

const isOffered = (button: string) =>
    !!_$zu.require('app_b/scene/manage/right_popbtn_manage').RightBtnManage.getBtn(button);

const liesInSchool = (item: string) =>
    !!_$zu.require('app_b/scene/manage/stage_reward_manage').StageRewardModelManage.getModel(item);

it('what the day brings is offered at the edge of the screen, and a lost thing lies in the school', async () => {
    const { page, errors, close } = await openSchool();
    const seeOffer = (button: string) => page.waitForFunction(isOffered, button, { timeout: 60_000 });
    await page.evaluate(() => visit.until(400));
    let task = await page.evaluate(askForTask);
    for (let i = 0; i < 5 && task.type !== 'find_item'; i++) task = await page.evaluate(askForTask);
    expect(await page.evaluate(liesInSchool, `mod_finditem0${task.taskId}`)).toBe(true);
    await seeOffer('rewardTask');
    await page.evaluate(() => visit.until(680));
    await seeOffer('skipNight');
    expect(await page.evaluate(liesInSchool, `mod_finditem0${task.taskId}`)).toBe(false);
    expect(errors).toEqual([]);
    await close();
});
