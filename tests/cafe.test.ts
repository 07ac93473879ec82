import type { NpcStoreC } from 'app_b/ecs/component/npc_store_c';
import type { InterNetBarC } from 'app_b/ecs/component/school_fun_c';
import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { enterSchool, openSchool, seeText, tapText } from './open_school';

afterAll(closeBrowser);

const students = () => {
    const { NpcStoreC } = _$zu.require('app_b/ecs/component/npc_store_c');
    return [...(visit.world.single(NpcStoreC) as NpcStoreC).enrolmentMap.keys()];
};
const pause = (isPaused: boolean) => _$zu.require('app_b/utils/school_time_tool').pauseFrameTime(isPaused);
const callHook = (name: string) => (globalThis as unknown as Record<string, () => void>)[name]();
const isOpen = (name: string) => !!_$zu.require('app_b/widget/utils/page_manage').PageManage.getPage(name);

const TABLE = 'app_c-internet_bar-client-internet_bar';

/** Changes the board: two students have been found, and the last one, already revealed, lies beside the teacher. */
const findLast = () => {
    const { InterNetBarC } = _$zu.require('app_b/ecs/component/school_fun_c');
    const { getInternetCfg } = _$zu.require('app_b/ecs/utils/cfg_tool');
    const { initCard } = _$zu.require('app_b/scene/manage/internet_manage');
    const { internetForelet } = _$zu.require('app_c/internet_bar/client/internet_bar');
    const board = visit.world.single(InterNetBarC) as InterNetBarC;
    const [row, column] = board.currIdx;
    board.cardList[row][column ^ 1] = initCard(getInternetCfg().get(1007));
    Object.assign(board, { lastCard: 1019, stuNum: 0, addStuNum: 2 });
    const table = internetForelet.getWidget('app_c-internet_bar-client-internet_bar');
    table.initCardData(board);
    table.paint();
};

it('three students caught in the internet café belong to the school, also after a restart', async () => {
    const { page, errors, close } = await openSchool({ path: '/#debug' });
    await page.evaluate(callHook, 'testPage');
    await seeText(page, '抓学生');
    // No student has been caught, so the game ends without a result.
    await page.evaluate(callHook, 'interOver');
    await expect.poll(() => page.evaluate(isOpen, TABLE)).toBe(false);

    // No other students enrol while the school is stopped.
    await page.evaluate(pause, true);
    const before = await page.evaluate(students);
    await page.evaluate(callHook, 'testPage');
    await seeText(page, '抓学生');
    await page.evaluate(findLast);
    await tapText(page, '最后一个');
    await seeText(page, '确认');
    await page.waitForTimeout(500);
    await tapText(page, '确认');
    const found = (await page.evaluate(students)).filter((name) => !before.includes(name));
    expect(found).toHaveLength(3);

    await page.evaluate(pause, false);
    await page.waitForTimeout(1000);
    await page.reload();
    await enterSchool(page);
    expect(await page.evaluate(students)).toEqual(expect.arrayContaining(found));
    expect(errors).toEqual([]);
    await close();
}, 240_000);
