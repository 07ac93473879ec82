/*
 * Follows offers through a school day that is simulated at high speed. The helpers run in the page
 * and use `visit`: one ends the current task, one requests the next, and two check for a button
 * and for a model in the school. The test repeats the first two until the task is a lost item,
 * checks its button and model, and then moves on to the evening. Times are seconds of the school
 * day and have to increase, as `until` only simulates forwards.
 */
import type { HandleTaskCmd } from 'app_b/ecs/component/school_cmd_c';
import type { RewardC, RewardStateC } from 'app_b/scene/component/reward_c';
import { afterAll, expect, it, vi } from 'vitest';
import { closeBrowser } from './game';
import { openSchool } from './open_school';

vi.setConfig({ testTimeout: 240_000 });

afterAll(closeBrowser);

/**
 * Clears the state of the current task and simulates one more second, so that the game can react
 * to it.
 */
const endTask = () => {
    const { RewardStateC } = _$zu.require('app_b/scene/component/reward_c');
    (visit.world.single(RewardStateC) as RewardStateC).resetState();
    visit.until(visit.see().time.sec + 1);
};

/** Requests the principal's next task. Returns the model of the lost item, or "" if the task is another one. */
const loseSomething = () => {
    const { world, until, see } = visit;
    const get = <T>(module: string, name: string) => world.fetchData(_$zu.require(module)[name]).data as T;
    // Fetched before the request but read after the simulation, so the same object has to show the
    // change.
    const state = get<RewardStateC>('app_b/scene/component/reward_c', 'RewardStateC');
    get<HandleTaskCmd>('app_b/ecs/component/school_cmd_c', 'HandleTaskCmd').deal();
    // Gives the request two seconds of the school's time to take effect: from second 400, it runs
    // to 402.
    until(see().time.sec + 2);
    const { type, taskId } = get<RewardC>('app_b/scene/component/reward_c', 'RewardC').getReward();
    // `state` stays true until the task starts. One about a sleeping student waits for a lesson.
    return !state.state && type === 'find_item' ? `mod_finditem0${taskId}` : '';
};

const isOffered = (button: string) =>
    !!_$zu.require('app_b/scene/manage/right_popbtn_manage').RightBtnManage.getBtn(button);

const liesInSchool = (item: string) =>
    !!_$zu.require('app_b/scene/manage/stage_reward_manage').StageRewardModelManage.getModel(item);

it('tasks and a quick night are offered at the edge of the screen, and a lost item lies in the school', async () => {
    const { page, errors, close } = await openSchool();
    const seeOffer = (button: string, isThere = true) =>
        expect.poll(() => page.evaluate(isOffered, button), { timeout: 60_000 }).toBe(isThere);
    await page.evaluate(() => visit.until(400));
    let item = '';
    // Which task comes next isn't fixed, so up to six are tried. The loop ends at the first lost
    // item, whose model name is never empty: a `taskId` of 3 gives "mod_finditem03".
    for (let i = 0; i < 6 && !item; i++) {
        await page.evaluate(endTask);
        // Waits until the button of the previous task has slid out.
        await seeOffer('rewardTask', false);
        item = await page.evaluate(loseSomething);
    }
    expect(await page.evaluate(liesInSchool, item)).toBe(true);
    await seeOffer('rewardTask');
    // Later in the same day, the quick night must be offered and the lost item must be gone again.
    await page.evaluate(() => visit.until(680));
    await seeOffer('skipNight');
    expect(await page.evaluate(liesInSchool, item)).toBe(false);
    expect(errors).toEqual([]);
    await close();
});
