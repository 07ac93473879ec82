import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import { Job } from '../tools/build/maker';
import { writePackages } from '../tools/code/make';
import { closeBrowser } from './game';
import { openSchool } from './open_school';

vi.setConfig({ testTimeout: 240_000 });

const out = mkdtempSync(join(tmpdir(), 'school-app-'));

afterAll(async () => {
    await closeBrowser();
    rmSync(out, { recursive: true });
});

type Message = [name: string, method: string, objectId: number, callbackId: number, args: string];

/** Runs in the page as a stand-in for the surrounding app. Records and answers calls; `app.emit` sends its events. */
const standForApp = () => {
    const userAgent = `${navigator.userAgent} Mobile ZU_ANDROID ZU_WEBVIEW`;
    Object.defineProperty(navigator, 'userAgent', { get: () => userAgent });
    const page = globalThis as unknown as Record<string, (...values: unknown[]) => void>;
    const calls: string[] = [];
    const listeners = new Map<string, number>();
    const info = {
        ...{ pixelRatio: 2, screenWidth: 2 * innerWidth, screenHeight: 2 * innerHeight, statusBarHeight: 0 },
        ...{ safearea_left: 0, safearea_top: 0, safearea_right: 2 * innerWidth, safearea_bottom: 2 * innerHeight },
    };
    const answers: Record<string, unknown[]> = { 'App.getInfo': [info], 'App.getVersionName': ['1.0'] };
    const postMessage = (...[name, method, , callbackId]: Message) => {
        const call = `${name}.${method}`;
        calls.push(call);
        listeners.set(call, callbackId);
        if (/^(on|regist)/.test(method)) return;
        const answer = method === 'init' ? [calls.length] : (answers[call] ?? []);
        setTimeout(() => page.handle_native_message(callbackId, 0, JSON.stringify(answer)));
    };
    const emit = (call: string, value: unknown) =>
        page.handle_native_message(listeners.get(call), 0, JSON.stringify([value]));
    Object.assign(globalThis, { JSBridge: { postMessage }, app: { calls, emit } });
};

declare const app: { calls: string[]; emit(call: string, value: unknown): void };

/** Returns the names that a module in `zu_sys/native_impl` exports. Scripts of the app load such modules by path. */
const namesOf = (module: string) => Object.keys(_$zu.require(`zu_sys/native_impl/${module}`));

const isPaused = () => {
    const { PauseSingle } = _$zu.require('zu_common/scene/single/global');
    return (visit.world.single(PauseSingle) as { isPause: boolean }).isPause;
};

/** Shows a reward video. Returns the result that a screen receives for it. */
const watch = async (result: boolean) => {
    const { AdManage } = _$zu.require('app_a/ad/ad');
    const outcome = new Promise((resolve) =>
        AdManage.loadAd(
            'reward',
            (isReady: boolean) => {
                if (isReady) setTimeout(() => AdManage.showAd('reward'));
            },
            resolve,
        ),
    );
    while (!app.calls.includes('Ad.show')) await new Promise((resolve) => setTimeout(resolve, 20));
    app.calls.length = 0;
    app.emit('Ad.onClose', result);
    return outcome;
};

it('the game runs in the wrapper app, is paused in its background and receives the results of its videos', async () => {
    await writePackages(new Job({ name: 'code', out, made: {}, cache: '.cache/pieces' }), ['app']);
    const { page, errors, close } = await openSchool({
        before: async (page) => {
            await page.addInitScript(standForApp);
            await page.route('**/zu_sys/zu_sys.js*', (route) => route.fulfill({ path: join(out, 'zu_sys/zu_sys.js') }));
        },
    });
    expect(await page.evaluate(() => _$zu.require('zu_sys/index').ZUSYS.Env.get('system_info').app)).toBe('webview');
    for (const [event, isAtRest] of [
        ['onPause', true],
        ['onResume', false],
    ] as const) {
        await page.evaluate((name) => app.emit('App.registerAppLifeListener', name), event);
        expect(await page.evaluate(isPaused)).toBe(isAtRest);
    }
    expect(await page.evaluate(watch, true)).toBe(true);
    expect(await page.evaluate(watch, false)).toBe(false);
    expect(await page.evaluate(namesOf, 'core/pay')).toEqual(['pay', 'checkLocalReceipt', 'init', 'close']);
    expect(await page.evaluate(namesOf, 'device/battery')).toContain('onLevelChange');
    expect(errors).toEqual([]);
    await close();
});
