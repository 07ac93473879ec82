import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest';
import { closeBrowser, type Game, openGame } from './game';
import { StubSite, stubPackages } from './stub_site';

declare const calls: string[];

let site: StubSite;
let game: Game;

const open = (view: Parameters<typeof openGame>[0] = {}) =>
    openGame({
        address: site.address,
        ...view,
        before: async (page) => {
            await page.addInitScript('window.calls = [];');
            await view.before?.(page);
        },
    });

const started = () => game.page.waitForFunction(() => calls.includes('setup'));

/** Loads the page again, as a player does who comes back. */
const comeBack = async () => {
    site.takeRequests();
    await game.page.reload();
    await started();
    return site.takeRequests().filter((url) => url !== '/' && url !== '/game.version');
};

beforeAll(async () => {
    site = await StubSite.open(process.env.GAME_ADDRESS!);
});

afterEach(async () => {
    await site.publish(stubPackages);
    await game.close();
});

afterAll(async () => {
    await closeBrowser();
    await site.close();
});

describe('the start of the game', () => {
    it('brings in the packages, starts them in order and leaves one canvas', async () => {
        game = await open();
        await started();
        expect(await game.page.evaluate(() => calls)).toEqual(['utils', 'gui CANVAS 67108864', 'setup']);
        const shown = () => [...document.querySelectorAll('#frame *')].map((element) => element.tagName);
        await game.page.waitForFunction(() => !document.querySelector('[zu]'));
        expect(await game.page.evaluate(shown)).toEqual(['CANVAS']);
        expect(site.takeRequests().some((url) => url.includes('picture'))).toBe(false);
        expect(game.errors).toEqual([]);
    });

    it('asks for nothing again at the next start, and then for just the file that has changed', async () => {
        game = await open();
        await started();
        expect(await comeBack()).toEqual([]);

        await site.publish({ ...stubPackages, 'zu_common/b.jcfg': '{"new":1}' });
        const [list, batch, ...more] = await comeBack();
        expect(list).toMatch(/\.depend$/);
        expect(batch).toMatch(/^\/batch\?s=9&f=:zu_common\(jcfg\(b\):\)&h=\d+$/);
        expect(more).toEqual([]);
    });

    it('goes on with the next server when the first is dead', async () => {
        const domains = ['http://127.0.0.1:9', site.address];
        game = await open({
            before: (page) => page.addInitScript(`window.winit = { env: { domains: ${JSON.stringify(domains)} } };`),
        });
        await started();
    });

    it('starts without a connection from what it has kept', async () => {
        game = await open();
        await started();
        await game.page.route(/game\.version|depend|batch/, (route) => route.abort());
        await game.page.reload();
        await started();
    });

    it('says so when a package cannot be had, and offers to try again', async () => {
        let isBroken = true;
        game = await open({
            before: (page) => page.route(/\/batch/, (route) => (isBroken ? route.abort() : route.continue())),
        });
        const again = game.page.getByText('再试一次', { exact: true });
        await again.waitFor();
        expect(await game.page.evaluate(() => calls)).toEqual([]);
        isBroken = false;
        await again.click();
        await started();
    });

    it('says so when a start-up function fails', async () => {
        const broken = stubPackages['zu_gui/zu_gui.js'].replace('await new', 'throw new Error("no GUI"); new');
        await site.publish({ ...stubPackages, 'zu_gui/zu_gui.js': broken });
        game = await open();
        await game.page.getByText('再试一次', { exact: true }).waitFor();
        expect(game.errors.join()).toContain('no GUI');
    });

    it('stands upright in the middle of a wide window', async () => {
        game = await open({ width: 1400, height: 900 });
        await started();
        const { x, width, height } = (await game.page.locator('#frame').boundingBox())!;
        expect(width / height).toBeCloseTo(1024 / 1920, 2);
        expect(x + width / 2).toBeCloseTo(700, 0);
    });
});
