/*
 * Starts the game in a browser from a site of small stub packages and checks the start, its
 * failures and the system layer. The site and the browser serve all tests, while each test opens
 * its own game, which is closed afterwards. The packages note their progress in the page's `calls`
 * array; tests wait for its 'setup' entry before they go on. Requests are recorded by the site,
 * and taking them empties the record, so a test can look at just those made since the last time.
 */
import type { Route } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { closeBrowser, type Game, openGame } from './game';
import { StubSite, stubPackages } from './stub_site';

/**
 * Lives in the page, not in this process. Declared for the functions that are sent there by
 * `evaluate` and `waitForFunction`.
 */
declare const calls: unknown[];

let site: StubSite;
let game: Game;

const open = (view: Parameters<typeof openGame>[0] = {}) =>
    openGame({
        address: site.address,
        ...view,
        // Stands after the spread and so replaces the test's own `before`, which it calls itself
        // once `calls` has been set up.
        before: async (page) => {
            // Init scripts run again at each navigation, so `calls` is empty after a reload and
            // `started` waits for the new start.
            await page.addInitScript('window.calls = [];');
            await view.before?.(page);
        },
    });

/**
 * 'setup' is the last entry of a normal start.
 */
const started = () => game.page.waitForFunction(() => calls.includes('setup'));

/** Reloads the page. Returns its requests, except those that every start makes. */
const comeBack = async () => {
    // Drops what has been recorded so far, so that only the requests of the reload are returned.
    site.takeRequests();
    await game.page.reload();
    await started();
    return site.takeRequests().filter((url) => url !== '/' && url !== '/game.version');
};

beforeAll(async () => {
    // The server logs errors of the page, which these tests cause on purpose.
    vi.spyOn(console, 'error').mockImplementation(() => {});
    site = await StubSite.open(process.env.GAME_ADDRESS!);
});

afterEach(async () => {
    // Some tests publish changed packages; the next test needs the usual ones again.
    await site.publish(stubPackages);
    await game.close();
});

afterAll(async () => {
    await closeBrowser();
    await site.close();
});

describe('the start of the game', () => {
    it('loads the packages, starts them in order and leaves one canvas', async () => {
        game = await open();
        await started();
        // Compares the whole list, so a step that ran twice or in another order would fail too.
        expect(await game.page.evaluate(() => calls)).toEqual(['utils', 'gui CANVAS 67108864', 'setup']);
        const shown = () => [...document.querySelectorAll('#frame *')].map((element) => element.tagName);
        await game.page.waitForFunction(() => !document.querySelector('[zu]'));
        expect(await game.page.evaluate(shown)).toEqual(['CANVAS']);
        expect(site.takeRequests().some((url) => url.includes('picture'))).toBe(false);
        expect(game.errors).toEqual([]);
    });

    it('requests nothing at the next start, and only the changed file after an update', async () => {
        game = await open();
        await started();
        expect(await comeBack()).toEqual([]);

        await site.publish({ ...stubPackages, 'zu_common/b.jcfg': '{"new":1}' });
        // The update costs exactly two requests: the new file list and a batch with the one
        // changed file. Anything else would land in `more`.
        const [list, batch, ...more] = await comeBack();
        expect(list).toMatch(/\.depend$/);
        expect(batch).toMatch(/^\/batch\?s=9&f=:zu_common\(jcfg\(b\):\)&h=\d+$/);
        expect(more).toEqual([]);
    });

    it('uses the next server if the first one is down', async () => {
        // The first address is expected to refuse connections. The second is the same site under
        // another host name.
        const domains = ['http://127.0.0.1:9', site.address.replace('127.0.0.1', 'localhost')];
        game = await open({
            before: (page) => page.addInitScript(`window.winit = { env: { domains: ${JSON.stringify(domains)} } };`),
        });
        await started();
    });

    it('starts from cached files without a connection', async () => {
        game = await open();
        await started();
        // The page itself still comes from the server. Only the version, the file list and the
        // batches fail, so the files must come from what the first start stored.
        await game.page.route(/game\.version|depend|batch/, (route) => route.abort());
        await game.page.reload();
        await started();
    });

    it('shows a notice while a package cannot be loaded, and continues once it has loaded', async () => {
        let isBroken = true;
        game = await open({
            // Reads `isBroken` at each request, so changing the variable is enough to let later
            // attempts through.
            before: (page) => page.route(/\/batch/, (route) => (isBroken ? route.abort() : route.continue())),
        });
        await game.page.getByText('再试一次', { exact: true }).waitFor();
        expect(await game.page.evaluate(() => calls)).toEqual([]);
        isBroken = false;
        // Nobody presses the button here: the game has to try again by itself and remove the
        // notice.
        await started();
        expect(await game.page.locator('.notice').count()).toBe(0);
    });

    it('shows a notice if a package lacks a module that another one imports', async () => {
        // Adds a module that no package contains to the imports of the stub. The name must then
        // appear in the reported errors.
        const needy = stubPackages['app_a/app_a.js'].replace('"module"', '"module", "app_a/gone"');
        await site.publish({ ...stubPackages, 'app_a/app_a.js': needy });
        game = await open();
        await game.page.getByText('再试一次', { exact: true }).waitFor();
        expect(game.errors.join()).toContain('app_a/gone');
    });

    it('shows a notice if the browser has no WebGL', async () => {
        // A context of null is what a browser returns if it doesn't support the requested kind.
        const script = 'HTMLCanvasElement.prototype.getContext = () => null;';
        game = await open({ before: (page) => page.addInitScript(script) });
        await game.page.getByText('无法运行游戏', { exact: true }).waitFor();
        expect(await game.page.evaluate(() => calls)).toEqual([]);
    });

    // In the third case the handler neither answers nor aborts, so the request stays open and only
    // a time limit can bring up the notice.
    it.each([
        ['cannot be loaded', '连不上学校', (route: Route) => route.abort()],
        ['cannot be read by the browser', '无法运行游戏', (route: Route) => route.fulfill({ body: 'class { ?? }' })],
        ['hangs', '连不上学校', () => {}],
    ])('shows a notice if the first script %s, and loads it again', async (_fault, title, answer) => {
        game = await open({
            before: async (page) => {
                // Installed before the page loads, so that its timers follow the fake clock and
                // the test needn't really wait.
                await page.clock.install();
                await page.route(/zu_sys\.js/, answer);
            },
        });
        await game.page.getByText('校门马上就开……').waitFor({ state: 'attached' });
        const again = game.page.getByText('再试一次', { exact: true });
        // The second round proves that the button really loads the script again, as the notice has
        // to come back. It leaves the button alone, because the route must be removed before the
        // last attempt.
        for (let tries = 0; tries < 2; tries++) {
            await game.page.clock.fastForward(10_000);
            await game.page.getByText(title, { exact: true }).waitFor();
            if (tries === 0) await again.click();
        }
        await game.page.unroute(/zu_sys\.js/);
        // Clicks in the page, because the button is gone if the hanging script has loaded in the meantime.
        await game.page.evaluate(() => document.querySelector<HTMLElement>('.notice-button')?.click());
        await started();
    });

    it('shows a notice if a start-up function fails', async () => {
        // Turns `await new X` into a throw followed by `new X`, so the script still parses and
        // fails only when the function runs.
        const broken = stubPackages['zu_gui/zu_gui.js'].replace('await new', 'throw new Error("no GUI"); new');
        await site.publish({ ...stubPackages, 'zu_gui/zu_gui.js': broken });
        game = await open();
        await game.page.getByText('再试一次', { exact: true }).waitFor();
        expect(game.errors.join()).toContain('no GUI');
    });

    it('has portrait format in the middle of a wide window', async () => {
        game = await open({ width: 1400, height: 900 });
        await started();
        const { x, width, height } = (await game.page.locator('#frame').boundingBox())!;
        // At a height of 900, the width is 900 · 1024 / 1920 = 480, and the middle lies at 1400 /
        // 2 = 700.
        expect(width / height).toBeCloseTo(1024 / 1920, 2);
        expect(x + width / 2).toBeCloseTo(700, 0);
    });

    it('adapts to a new window size', async () => {
        game = await open();
        await started();
        const layout = () => _$zu.require('zu_sys/util/env').Env.get('adaptiveResult').layoutSize;
        expect(await game.page.evaluate(layout)).toEqual({ width: 1024, height: 2216 });
        // This window is wider in proportion than 1024 × 1920. Scaling by width alone would give a
        // height of 693 · 1024 / 390 ≈ 1820, but the layout keeps 1920.
        await game.page.setViewportSize({ width: 390, height: 693 });
        await game.page.waitForFunction(() => {
            const { Env } = _$zu.require('zu_sys/util/env');
            return Env.get('adaptiveResult').layoutSize.height === 1920;
        });
    });
});

describe('the system layer', () => {
    it('loads single files in one request, and from the store afterwards', async () => {
        game = await open();
        await started();
        site.takeRequests();
        const load = () => {
            // Asks for the picture twice at the same time, and for a file that the start has
            // already stored. One request for the picture alone must be enough.
            const { loadFile } = _$zu.require('zu_sys/index').ZUSYS.ResLoadTool;
            const paths = ['app_a/picture.png', 'zu_common/a.jcfg', 'app_a/picture.png'];
            return Promise.all(paths.map(async (path) => (await loadFile(path)).length));
        };
        const sizes = [stubPackages['app_a/picture.png'].length, 2, stubPackages['app_a/picture.png'].length];
        expect(await game.page.evaluate(load)).toEqual(sizes);
        // A file may be delivered before it is stored. Without this wait, the second load could
        // send another request.
        await game.page.waitForFunction(() => _$zu.require('zu_sys/load/sign').isLocal('app_a/picture.png'));
        expect(await game.page.evaluate(load)).toEqual(sizes);
        // Covers both loads, since the record was last emptied before the first one.
        expect(site.takeRequests()).toEqual([expect.stringContaining('f=:app_a(png(picture):)&h=')]);
    });

    it('reports a failed package to its caller, and loads it at the next attempt', async () => {
        game = await open({ path: '/#debug' });
        await started();
        const load = () =>
            new Promise((done) => {
                const { BatchLoad, LoadPolicy } = _$zu.require('zu_sys/index').ZUSYS.BatchLoad;
                const batch = new BatchLoad(['app_a/picture.png']);
                // Reduces result and error to booleans, which can be passed back from the page.
                batch.addResult((results: unknown, error: unknown) => done([!!results, !!error]));
                batch.start(LoadPolicy.All, LoadPolicy.All);
            });
        await game.page.route(/\/batch/, (route) => route.abort());
        expect(await game.page.evaluate(load)).toEqual([false, true]);
        // The same load must now succeed, so the earlier failure may not be remembered.
        await game.page.unroute(/\/batch/);
        expect(await game.page.evaluate(load)).toEqual([true, false]);
    });

    it('refuses files of a newer version to an open page, and reloads it once everything is saved', async () => {
        game = await open();
        await started();
        // Three bytes long, which is the length expected after the reload.
        await site.publish({ ...stubPackages, 'app_a/picture.png': 'new' });
        const load = () =>
            _$zu
                .require('zu_sys/index')
                .ZUSYS.ResLoadTool.loadFile('app_a/picture.png')
                .then(
                    ({ length }: Uint8Array) => length,
                    () => 'nothing',
                );
        expect(await game.page.evaluate(load)).toBe('nothing');
        await game.page.evaluate(() =>
            _$zu.require('zu_sys/setup/shutdown').addShutdownTask(async () => {
                // The delay makes the test meaningful: the value is written only if the reload
                // waits for the task.
                await new Promise((done) => setTimeout(done, 200));
                localStorage.setItem('save', 'written');
            }),
        );
        // Starts listening before the click, so that the load event can't be missed.
        const begun = game.page.waitForEvent('load');
        await game.page.getByText('重新打开', { exact: true }).click();
        await begun;
        await started();
        expect(await game.page.evaluate(() => localStorage.getItem('save'))).toBe('written');
        expect(await game.page.evaluate(load)).toBe(3);
    });

    it('runs the code of a package once, however often the package is loaded', async () => {
        game = await open();
        await started();
        const load = () => new (_$zu.require('zu_sys/index').ZUSYS.BatchLoad.BatchLoad)(['app_a/', 'zu_gui/']).start();
        expect(await game.page.evaluate(load)).toEqual([false, false]);
        expect(game.errors).toEqual([]);
    });

    // The frame is 480 wide in the middle of 1400, so its left edge is at 460. A pointer at 480
    // must be reported as 20. The frame starts at the top of the window, so the vertical position
    // stays 30.
    it('forwards touches relative to the corner of the game, but not those on a notice', async () => {
        game = await open({ width: 1400, height: 900 });
        await started();
        await game.page.evaluate(() => {
            const { event } = _$zu.require('zu_sys/index').ZUSYS;
            for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel', 'wheel']) {
                event.addListener(type, ({ type, clientX, clientY }: PointerEvent) => {
                    calls.push([type, Math.round(clientX), clientY]);
                });
            }
            // Empties the array in place, so that only the events that follow are compared.
            calls.length = 0;
        });
        const { x } = (await game.page.locator('#frame').boundingBox())!;
        await game.page.mouse.move(x + 20, 30);
        await game.page.mouse.down();
        await game.page.mouse.up();
        await game.page.mouse.wheel(0, 10);
        // Dispatched directly, as the mouse functions used above have no way to cancel a pointer.
        await game.page.dispatchEvent('canvas', 'pointercancel', { clientX: x + 20, clientY: 30 });
        const types = ['pointermove', 'pointerdown', 'pointerup', 'wheel', 'pointercancel'];
        await expect.poll(() => game.page.evaluate(() => calls)).toEqual(types.map((type) => [type, 20, 30]));

        await game.page.evaluate(() => _$zu.require('zu_sys/render/notice').showNotice('Wait', 'for it', 'OK'));
        await game.page.getByText('OK', { exact: true }).click();
        // The click on the notice also presses the pointer. The count stays at 1, from the press
        // on the game before.
        const presses = () => calls.filter((call) => (call as string[])[0] === 'pointerdown').length;
        expect(await game.page.evaluate(presses)).toBe(1);
    });

    it('reads text from an input element of the page', async () => {
        game = await open();
        await started();
        await game.page.evaluate(() => {
            const keyboard = _$zu.require('zu_sys/native/device/keyboard');
            // With 'a' in place and a limit of 3, 'b' and 'c' are accepted and reported, while 'd'
            // changes nothing and causes no event.
            keyboard.show({ attribute: { maxLength: 3 }, defaultValue: 'a' });
            keyboard.onInput(({ value }: { value: string }) => calls.push(value));
            keyboard.onComplete(({ value }: { value: string }) => calls.push(`${value}!`));
            calls.length = 0;
        });
        await game.page.keyboard.type('bcd');
        // Leaving the field completes the input, which gives 'abc!'.
        await game.page.locator('input').blur();
        const end = () => {
            // The input has already ended by then, so `hide` is expected to call `fail`.
            _$zu.require('zu_sys/native/device/keyboard').hide({ fail: () => calls.push('over') });
            return calls;
        };
        expect(await game.page.evaluate(end)).toEqual(['ab', 'abc', 'abc!', 'over']);
    });
});
