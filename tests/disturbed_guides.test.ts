import type { Page } from 'playwright-core';
import { afterAll, expect, it, vi } from 'vitest';
import { closeBrowser } from './game';
import { tapAt } from './open_school';
import { enterQuickly, openNewGame, playAll } from './players/principal';
import { pass } from './players/quick_page';

vi.setConfig({ testTimeout: 600_000 });

afterAll(closeBrowser);

const DAY_MS = 720_000;

type Action = (page: Page) => Promise<unknown>;

const restart: Action = async (page) => {
    await page.reload();
    await enterQuickly(page);
};
const waitLong: Action = (page) => pass(page, DAY_MS / 2);
const tapAround: Action = async (page) => {
    for (let y = 60; y < 844; y += 90) {
        for (const x of [30, 120, 215, 300, 360]) await tapAt(page, x, y);
        await pass(page, 50);
    }
};
/** The back key, pressed until nothing more closes. */
const goBack: Action = (page) => page.evaluate(() => void _$zu.require('zu_gui/main').getRoot().closeBack());

/** What a player does in addition to following the finger, once a guide has reached a step. */
const DISTURBANCES: [guide: 'step' | 'middleEaxmStep' | 'libraryStep', step: number, action: Action][] = [
    ['step', 2, restart],
    ['step', 5, tapAround],
    ['step', 9, tapAround],
    ['step', 10, restart],
    ['step', 14, tapAround],
    ['step', 16, restart],
    ['step', 20, waitLong],
    ['step', 21, goBack],
    ['step', 24, restart],
    ['middleEaxmStep', 1, waitLong],
    ['middleEaxmStep', 2, tapAround],
    ['middleEaxmStep', 5, restart],
    ['middleEaxmStep', 7, tapAround],
    ['libraryStep', 1, tapAround],
    ['libraryStep', 2, restart],
];

it('a new player who waits, taps elsewhere and closes the game can still finish the guides', async () => {
    const game = await openNewGame();
    const left = [...DISTURBANCES];
    await playAll(game, async ({ guide, asks, isTalking }) => {
        const at = left.findIndex(([name, step]) => guide[name] >= step);
        if (at < 0 || !(asks || isTalking)) return;
        const [[, , action]] = left.splice(at, 1);
        await action(game.page);
    });
    expect(left).toEqual([]);
    expect(game.errors).toEqual([]);
    await game.close();
});
