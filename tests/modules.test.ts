/*
 * Loads all listed packages at the start and requires each of their modules once, so that a module
 * that fails while it runs is noticed even if no screen uses it.
 */
import { afterAll, expect, it } from 'vitest';
import { closeBrowser, openGame } from './game';

afterAll(closeBrowser);

it('every module of the game runs in a page without an error', async () => {
    const packages = ['zu_utils/', 'zu_gui/', 'zu_common/', 'zu_pt/', 'app_a/', 'zu_babylon/', 'app_b/', 'app_c/'];
    const env = { load: packages, next_load: [], exec: [], next_exec: [] };
    const game = await openGame({
        before: (page) => page.addInitScript(`window.winit = { env: ${JSON.stringify(env)} };`),
    });
    // Packages arrive in any order. `_modules` also lists modules that are imported but haven't arrived yet.
    await game.page.waitForFunction(() => {
        const modules = [..._$zu._modules.values()];
        // Checking the list alone could succeed too early, while it holds only the modules of the
        // first packages. The main module must therefore have arrived as well.
        return _$zu._modules.get('app_c/main/client/main')?.isDef && modules.every(({ isDef }) => isDef);
    });
    const count = await game.page.evaluate(() => {
        const names = [..._$zu._modules.values()].filter(({ isDef }) => isDef).map(({ name }) => name);
        // An exception in a module rejects `evaluate` and fails the test.
        for (const name of names) _$zu.require(name);
        return names.length;
    });
    expect(game.errors).toEqual([]);
    expect(count).toBeGreaterThan(500);
    await game.close();
});
