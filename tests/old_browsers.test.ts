/*
 * Checks in two ways that the game suits old browsers: it opens the school with newer features
 * removed, and it searches the built scripts for syntax that removing features can't imitate.
 */
import { readFileSync } from 'node:fs';
import { afterAll, expect, it } from 'vitest';
import { filesBelow } from '../tools/build/sources';
import { closeBrowser } from './game';
import { makeOld } from './make_old';
import { openSchool } from './open_school';

afterAll(closeBrowser);

it('the school opens in browsers that are years old', async () => {
    // An init script runs before the page's own scripts, so the game never sees the removed
    // features.
    const { page, errors, close } = await openSchool({ before: (page) => page.addInitScript(makeOld) });
    // Proves that the removal took effect; otherwise the test would pass in a modern browser
    // without testing anything.
    expect(await page.evaluate(() => typeof globalThis.structuredClone)).toBe('undefined');
    expect(errors).toEqual([]);
    await close();
}, 180_000);

it('no script contains a regular expression that is a syntax error in old browsers', () => {
    const scripts = filesBelow(process.env.GAME_SITE!).filter((file) => file.endsWith('.js'));
    // An empty list would pass the next check.
    expect(scripts.length).toBeGreaterThan(10);
    // Finds lookbehinds, `(?<=` and `(?<!`, but not named groups such as `(?<year>`.
    expect(scripts.filter((file) => /\(\?<[=!]/.test(readFileSync(file, 'utf8')))).toEqual([]);
});
