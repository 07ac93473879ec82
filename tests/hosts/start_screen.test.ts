import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from '../game';
import { openPage } from '../gui/open';
import type { tools as Tools } from './start_screen_page';

declare const tools: typeof Tools;

afterAll(closeBrowser);

it('draws the start picture with a progress bar of ten pixels along its lower edge', async () => {
    const { page, errors, close } = await openPage('tests/hosts/start_screen_page.ts');
    const [black, done, left] = ['0,0,0,255', '0,163,0,255', '41,41,41,255'];
    const rows = await page.evaluate(() => [tools.draw(0.3, 9), tools.draw(0.3, 10), tools.draw(1, 0)]);
    expect(rows).toEqual([
        [...Array(3).fill(done), ...Array(7).fill(left)],
        Array(10).fill(black),
        Array(10).fill(done),
    ]);
    expect(errors).toEqual([]);
    await close();
});
