import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { enterSchool, openPage, openSchool, tapAt } from './open_school';
import { find } from './screen_walk';

afterAll(closeBrowser);

it('the school runs in only one window, the one that was opened last', async () => {
    const { page, close } = await openSchool();
    const other = await page.context().newPage();
    await other.goto(page.url());
    await enterSchool(other);
    const comeBack = page.getByText('回到这里继续', { exact: true });
    await comeBack.waitFor();
    const { frame } = await page.evaluate(() => visit.see());
    await page.waitForTimeout(500);
    expect((await page.evaluate(() => visit.see())).frame).toBe(frame);
    // The stopped window ignores taps, because changes there would be lost.
    await tapAt(page, ...(await find(page, '员工'))!);
    await page.waitForTimeout(500);
    expect(await find(page, 'recruit_details')).toBeUndefined();

    // Until the page has reloaded, the old school still seems to be open.
    await Promise.all([page.waitForEvent('load'), comeBack.click()]);
    await enterSchool(page);
    await other.getByText('回到这里继续', { exact: true }).waitFor();
    await close();
}, 180_000);

/** Returns the horizontal and the vertical scale at which the canvas shows the school. */
const pixelsOfStep = () => {
    const { camera } = _$zu.require('app_b/constant/scene_data').SchoolScene;
    const { width, height } = document.querySelector('canvas')!;
    const { m } = camera.getProjectionMatrix();
    return [m[0] * width, m[5] * height];
};

it.each([
    ['a phone that is turned', { width: 390, height: 664 }, { width: 664, height: 390 }],
    ['a tablet that is turned', { width: 1024, height: 1366 }, { width: 1366, height: 1024 }],
])(
    'the school keeps its shape on %s',
    async (_device, before, after) => {
        const { page, errors, close } = await openSchool(before);
        await page.setViewportSize(after);
        const stretch = async () => {
            const [across, down] = await page.evaluate(pixelsOfStep);
            return across / down;
        };
        const isFitted = () => {
            const { width, height } = document.querySelector('canvas')!;
            return Math.abs(width / height - 1024 / 1920) < 0.01;
        };
        await page.waitForFunction(isFitted);
        await expect.poll(stretch).toBeCloseTo(1, 2);
        expect(errors).toEqual([]);
        await close();
    },
    180_000,
);

/** Whether the code of the GUI has loaded, but its root widget doesn't exist yet. */
const isBetween = () => {
    const gui = globalThis._$zu?._modules.get('zu_gui/main')?.exports;
    return gui ? !gui.getRoot() : false;
};

it('the game fits a window that changes while it starts', async () => {
    const { page, close } = await openPage({ height: 720 });
    await page.waitForFunction(isBetween, null, { polling: 10 });
    await page.setViewportSize({ width: 390, height: 614 });
    await enterSchool(page);
    expect(await page.evaluate(() => document.querySelector('canvas')!.clientHeight)).toBe(614);
    await close();
}, 180_000);
