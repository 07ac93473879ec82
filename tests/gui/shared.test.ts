import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from '../game';
import { openPage } from './open';
import type { tools as Tools } from './shared_page';

declare const tools: typeof Tools;

afterAll(closeBrowser);

it('shares its WebGL context with a 3D scene and a second document, and changes neither of them', async () => {
    const { page, errors, close } = await openPage('tests/gui/shared_page.ts');
    const { covered, signed, left, error } = await page.evaluate(() => tools.play());
    expect({ left, error, errors }).toEqual({ left: 0, error: 0, errors: [] });
    expect(covered).toBeGreaterThan(1000);
    expect(signed).toBeGreaterThan(50);
    await close();
});
