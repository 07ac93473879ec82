import { afterAll, expect, it } from 'vitest';
import type { ControlPanel } from 'zu_common/control_panel/main';
import { closeBrowser } from './game';
import { openSchool, tapText } from './open_school';

afterAll(closeBrowser);

const look = () => {
    const { baseJson, isActive } = _$zu.require('zu_common/control_panel/main').ControlPanel as typeof ControlPanel;
    const [, , { data }] = baseJson.find(([tab]) => tab === 'Rendering')!;
    const { impl } = _$zu.require('app_b/constant/scene_data').SchoolScene.sceneStruct;
    return { isActive, hasShadows: impl.shadowsEnabled as boolean, figures: { ...(data as Record<string, number>) } };
};

it('the developer panel shows live figures, turns shadows off, and closes', async () => {
    const { page, errors, close } = await openSchool({ path: '/#debug' });
    const see = () => page.evaluate(look);
    const wait = { timeout: 20_000 };

    await page.evaluate('panel()');
    await expect.poll(async () => (await see()).figures.DrawCalls, wait).toBeGreaterThan(5);
    await tapText(page, '3D');
    await tapText(page, '阴影渲染');
    await expect.poll(async () => (await see()).hasShadows, wait).toBe(false);

    await tapText(page, '关闭');
    await expect.poll(async () => (await see()).isActive, wait).toBe(false);
    const { figures } = await see();
    await page.waitForTimeout(1500);
    expect((await see()).figures).toEqual(figures);
    expect(errors).toEqual([]);
    await close();
}, 120_000);

it('console commands show tasks, lost items and cameras; there are no shadows late at night', async () => {
    const { page, errors, close } = await openSchool({ path: '/#debug' });
    const see = () =>
        page.evaluate(() => {
            const { RightBtnManage } = _$zu.require('app_b/scene/manage/right_popbtn_manage');
            const { StageRewardModelManage } = _$zu.require('app_b/scene/manage/stage_reward_manage');
            const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
            return {
                task: RightBtnManage.getBtn('rewardTask')?.props.time as string | undefined,
                isLost: Boolean(StageRewardModelManage.getModel('mod_finditem06')),
                hasShadows: SchoolScene.shadowGenerator.darkness === 0,
            };
        });
    await page.evaluate('rewardTask(); findItem()');
    await expect.poll(see).toEqual({ task: expect.stringMatching(/^00:00:\d\d$/), isLost: true, hasShadows: true });
    // The engine's inspector isn't part of the game. A developer adds it to the page.
    const inspected = await page.evaluate(`
        INSPECTOR = { seen: [], Inspector: { Show: (scene) => INSPECTOR.seen.push(scene.activeCamera.name) } };
        debugMianScene();
        debugEffScene();
        [...INSPECTOR.seen, canvas.tagName];
    `);
    expect(inspected).toEqual(['indexCamera', 'effectOrthoCamera', 'CANVAS']);
    const logged = await page.evaluate(`
        const [log, lines] = [console.log, []];
        console.log = (...line) => lines.push(line);
        findS();
        getMainPos(512, 960);
        console.log = log;
        [lines[0].length, lines[1][0], Number.isFinite(lines[1][1].x + lines[1][1].z)];
    `);
    expect(logged).toEqual([5, 'get mainSecne pos', true]);
    await page.evaluate('rewardMoney(); rewardnight()');
    const buttons = () =>
        page.evaluate(() => {
            const { RightBtnManage } = _$zu.require('app_b/scene/manage/right_popbtn_manage');
            return ['skipNight', 'sendMoney'].map((name) => RightBtnManage.getBtn(name)?.props.info);
        });
    await expect.poll(buttons).toEqual(['tb_tiaoguoyewan', 'tb_jinqianbuff']);
    // The simulated day may have brought another lost item.
    await page.evaluate('visit.until(690); findItem(false)');
    await expect.poll(see).toMatchObject({ isLost: false, hasShadows: false });
    expect(errors).toEqual([]);
    await close();
}, 120_000);
