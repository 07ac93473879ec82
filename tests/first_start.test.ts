import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { parseTree, rawParameter } from '../server/files/batch';
import { splitCharacters } from '../tools/fonts/make';
import { closeBrowser, type Game } from './game';
import { NetworkProxy } from './network_proxy';
import { enterSchool, seeText } from './open_school';
import { openNewGame } from './players/principal';

const MAX_BYTES = 3_800_000;

let proxy: NetworkProxy;
let game: Game;

beforeEach(async () => {
    proxy = await NetworkProxy.open();
});

afterEach(async () => {
    await game.close();
    await proxy.close();
    await closeBrowser();
});

const requestedFiles = () =>
    proxy.requests.flatMap((address) => parseTree(rawParameter(address.split('?')[1] ?? '', 'f') ?? ''));

/** Waits for the images that are loading, and returns the texts on the screen. */
const readTexts = async () => {
    const { waitForImages } = _$zu.require('zu_gui/res/res_mgr');
    const { vdocument } = _$zu.require('zu_gui/main').getRoot();
    const texts = vdocument.elementMap.flatMap((one?: { nodeValue?: unknown }) => one?.nodeValue ?? []);
    await waitForImages();
    return texts.join('');
};

it('starts a new school with few files and no missing pictures, and loads the rest in the order of the guide', async () => {
    let resume = () => {};
    const spoken = new Promise<void>((done) => {
        resume = done;
    });
    const before = async (page: Page) => {
        // The music isn't needed for the secretary's first words.
        await page.route(/mp3/, (route) => route.abort());
        // Delays the fonts that load after the start: on a fast connection, `proxy.bytes` could include them.
        await page.route(/-more/, (route) => spoken.then(() => route.continue()));
    };
    game = await openNewGame({ address: proxy.address, before });
    await seeText(game.page, '秘书小乐');
    expect(proxy.bytes).toBeLessThan(MAX_BYTES);
    const loaded = requestedFiles();
    const text = await game.page.evaluate(readTexts);
    expect(requestedFiles()).toEqual(loaded);
    const pages = ['first.png', 'loading.png', 'scenery.jpg', 'secretary.png', 'thumbs.png'];
    expect(loaded.filter((path) => /^psd.*\.(png|jpg)$/.test(path)).sort()).toEqual(pages.map((page) => `psd/${page}`));
    resume();
    const characters = splitCharacters()[''];
    expect(
        [...text].filter((character) => /[\u3400-\u9fff]/.test(character) && !characters.includes(character)),
    ).toEqual([]);

    const guided = ['font/FZZZHONGJW--GB1-0-more', 'psd/common', 'mod/mod_teacher01', 'v2/can01wall', 'v2/lib01wall'];
    const places = () => guided.map((name) => requestedFiles().findIndex((path) => path.includes(name)));
    await expect.poll(() => places().at(-1), { timeout: 60_000 }).toBeGreaterThan(0);
    expect(places()).toEqual(places().sort((a, b) => a - b));
    expect(requestedFiles().length).toBe(new Set(requestedFiles()).size);
});

it('opens a grown school with all of its models, also without cached files', async () => {
    Object.assign(proxy, { rate: 1_000_000, latency: 100 });
    game = await openNewGame({ address: proxy.address, path: '/#debug-prepared' });
    await enterSchool(game.page);
    const missing = await game.page.evaluate(() => {
        const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
        const { modelMap } = SchoolScene.recycle!.optModel;
        return [...modelMap].flatMap(([name, { model }]) => (model.isLoaded ? [] : name));
    });
    expect(missing).toEqual([]);
});
