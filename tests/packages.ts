import type { Page } from 'playwright-core';
import { addEmptyPage, type Game, openGame } from './game';

/** Loads every package of the built game without starting it. */
const loadPackages = async (page: Page) => {
    const scripts = await page.evaluate(async () => {
        const json = async (path: string) => (await fetch(path)).json();
        const files: [string][] = await json(`/${(await json('/game.version')).depend}`);
        return files.map(([path]) => path).filter((path) => path.endsWith('.js') && !path.startsWith('boot/'));
    });
    const first = 'zu_sys/zu_sys.js';
    for (const path of [first, ...scripts.filter((path) => path !== first)])
        await page.addScriptTag({ url: `/${path}` });
};

/** Opens a page with all of the game's modules, for tests that combine some of them themselves. */
export const openPackages = async (width = 390, height = 844): Promise<Game> => {
    const game = await openGame({ path: '/empty', width, height, before: addEmptyPage });
    await loadPackages(game.page);
    return game;
};
