import { mkdtempSync, readdirSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { closeBrowser, runToEnd, serveSite } from '../game';
import { type HostGame, hasAll, openHost } from './open';

vi.setConfig({ testTimeout: 240_000, hookTimeout: 240_000 });

const site = mkdtempSync(join(tmpdir(), 'school-windows-'));
let served: Awaited<ReturnType<typeof serveSite>>;

beforeAll(async () => {
    await runToEnd('tools/hosts/main.ts', ['--host', 'windows', '--site', site]);
    served = await serveSite(site);
});

afterAll(async () => {
    await closeBrowser();
    await served?.stop();
});

declare let presses: number;

let game: HostGame;

const entered = () =>
    expect
        .poll(
            () =>
                game.worker.evaluate(() => {
                    const end = _$zu._modules.get('app_b/ecs/component/school_fun_c')?.exports?.LoginMainEndCmdC;
                    const { world } = _$zu._modules.get('app_b/scene/world_init')?.exports?.SceneMap ?? {};
                    return Boolean(end && world?.fetchSingle(end)?.data.state);
                }),
            { timeout: 120_000, interval: 200 },
        )
        .toBe(true);

afterEach(() => game?.close());

it('contains the game, but not its sources', () => {
    const files = readdirSync(site, { recursive: true }).map(String);
    expect(files).toContain(join('app_c', 'app_c.js'));
    expect(files.filter((file) => file.endsWith('.map'))).toEqual([]);
});

it('opens the school in the runtime on Windows, and later from cached files', async () => {
    const requests: string[] = [];
    game = await openHost('tests/hosts/windows_host.ts', site, {
        address: served.address,
        maker: 'pc',
        before: async (page) => {
            page.on('request', (request) => requests.push(new URL(request.url()).pathname));
        },
    });
    await entered();
    await game.picture('windows');
    expect(game.errors).toEqual([]);

    await expect.poll(() => hasAll(game), { timeout: 90_000 }).toBe(true);
    const isBusy = async () => {
        requests.length = 0;
        await game.page.waitForTimeout(3000);
        return requests.length > 0;
    };
    await expect.poll(isBusy, { timeout: 90_000 }).toBe(false);
    const startAgain = async () => {
        requests.length = 0;
        await game.restart();
        await entered();
        return requests;
    };
    // A sound that is first played after the restart is fetched then, and cached for the next start.
    await expect.poll(startAgain, { timeout: 120_000 }).not.toContain('/batch');
});

it.each([
    ['a finger', 'mobile', ['TouchStart', 'TouchEnd'], (place: object) => ({ changedTouches: [place] })],
    ['the mouse', 'pc', ['MouseDown', 'MouseUp'], (place: object) => place],
] as const)(
    '%s presses buttons, first that of the notice about missing files',
    async (_pointer, maker, names, eventAt) => {
        let isOnline = false;
        const before = (page: HostGame['page']) =>
            page.route(/\/batch\?/, (route) => (isOnline ? route.continue() : route.abort()));
        game = await openHost('tests/hosts/windows_host.ts', site, { address: served.address, maker, before });
        const press = async ([clientX, clientY]: [number, number]) => {
            for (const name of names) {
                await game.order({ touch: { name, event: eventAt({ clientX, clientY }) } });
                await game.page.waitForTimeout(60);
            }
        };
        const notices = () =>
            game.worker.evaluate(() => _$zu._modules.get('zu_sys/render/logo')?.exports?.overlays?.size);
        await expect.poll(notices, { timeout: 60_000 }).toBe(1);
        isOnline = true;
        game.errors.length = 0;
        await press([195, 460]);
        await entered();
        expect(await notices()).toBe(0);
        await press(await game.see('任命'));
        await game.see('本学期知识值：');

        // While a notice is open, the game below it receives no presses.
        await game.worker.evaluate(() => {
            const { addListener } = _$zu.require('zu_sys/native/base/event');
            const { EventType } = _$zu.require('zu_sys/native/base/screen_event');
            Object.assign(globalThis, { presses: 0 });
            addListener(EventType.PointerDown, () => presses++);
            addListener(EventType.PointerUp, () => presses++);
            _$zu.require('zu_sys/render/notice').showNotice('', '', '好的');
        });
        const look = async () => [await notices(), await game.worker.evaluate(() => presses)];
        await press([195, 300]);
        expect(await look()).toEqual([1, 0]);
        await press([195, 460]);
        expect(await look()).toEqual([0, 0]);
        // This runtime can't restart the game: the player is asked to do it.
        await game.worker.evaluate(() => location.reload());
        expect(await look()).toEqual([1, 0]);
        expect(game.errors).toEqual([]);
    },
);
