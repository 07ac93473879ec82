import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { enterSchool, openSchool } from './open_school';

afterAll(closeBrowser);

it('the school is open in one window at a time, and goes on in the one that was opened last', async () => {
    const { page, close } = await openSchool();
    const other = await page.context().newPage();
    await other.goto(page.url());
    await enterSchool(other);
    const comeBack = page.getByText('回到这里继续', { exact: true });
    await comeBack.waitFor();
    const { frame } = await page.evaluate(() => visit.see());
    await page.waitForTimeout(500);
    expect((await page.evaluate(() => visit.see())).frame).toBe(frame);

    await comeBack.click();
    await enterSchool(page);
    await other.getByText('回到这里继续', { exact: true }).waitFor();
    await close();
}, 180_000);
