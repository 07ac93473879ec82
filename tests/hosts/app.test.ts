import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { closeBrowser, openGame, runToEnd, serveSite } from '../game';
import { enterSchool } from '../open_school';

vi.setConfig({ testTimeout: 240_000, hookTimeout: 240_000 });

const site = mkdtempSync(join(tmpdir(), 'school-app-'));
let served: Awaited<ReturnType<typeof serveSite>>;

beforeAll(async () => {
    await runToEnd('tools/hosts/main.ts', ['--host', 'app', '--site', site]);
    served = await serveSite(site);
});

afterAll(async () => {
    await closeBrowser();
    await served?.stop();
});

type Answer = (callback: number, code: number, values: string) => void;

declare const handle_native_message: Answer;
declare const life: { isFollowed(): boolean; emit(event: string): void };
/** Audio nodes that are connected to an output. The game disconnects music that it stops. */
declare const audible: Set<AudioNode | undefined>;

/** Runs in the page: stand-in for the app's services, and for its events when the player leaves and returns. */
const wrapPage = () => {
    const screen = { pixelRatio: 1, screenWidth: innerWidth, screenHeight: innerHeight, statusBarHeight: 0 };
    const safeArea = { safearea_left: 0, safearea_top: 0, safearea_right: innerWidth, safearea_bottom: innerHeight };
    const answers: Record<string, unknown> = {
        getVersionName: '1.0',
        getInfo: {
            brand: '',
            model: '',
            language: 'zh',
            system: 'Android 14',
            platform: 'android',
            ...screen,
            ...safeArea,
        },
    };
    const callbacks = new Map<string, number>();
    let services = 0;
    const postMessage = (service: string, method: string, _object: number, callback: number) => {
        callbacks.set(`${service}.${method}`, callback);
        if (/^(register|on)/.test(method)) return;
        const value = method === 'init' ? ++services : answers[method];
        const isKnown = value !== undefined;
        const answer = isKnown ? JSON.stringify([value]) : 'not available';
        setTimeout(() => handle_native_message(callback, isKnown ? 0 : 1, answer));
    };
    const lifeCallback = () => callbacks.get('App.registerAppLifeListener');
    Object.defineProperty(navigator, 'userAgent', { value: 'Mozilla/5.0 (Mobile) ZU_ANDROID ZU_WEBVIEW' });
    Object.assign(globalThis, {
        JSBridge: { postMessage },
        life: {
            isFollowed: () => lifeCallback() !== undefined,
            emit: (event: string) => handle_native_message(lifeCallback()!, 0, JSON.stringify([event])),
        },
    });
};

/** Runs in the page: records in `audible` which nodes are connected to an output. */
const recordConnections = () => {
    const nodes = new Set<AudioNode>();
    const { connect, disconnect } = AudioNode.prototype;
    AudioNode.prototype.connect = function (this: AudioNode, ...to: unknown[]) {
        if (to[0] instanceof AudioDestinationNode) nodes.add(this);
        return Reflect.apply(connect, this, to);
    } as typeof connect;
    AudioNode.prototype.disconnect = function (this: AudioNode, ...from: unknown[]) {
        nodes.delete(this);
        Reflect.apply(disconnect, this, from);
    };
    Object.assign(globalThis, { audible: nodes });
};

/** Runs in the page: returns the school's frame count, the connected music and the state of the audio output. */
const look = () => {
    const { ZuAudio } = _$zu.require('zu_sys/media/audio');
    const { BGMusic } = _$zu.require('zu_utils/res/sound');
    const tracks = [...BGMusic.audioMap].filter(([, { arr }]) => audible.has(arr[0]?.volume)).map(([path]) => path);
    return { frame: visit.see().frame, tracks, sound: ZuAudio.contextBGM?.state };
};

it('is paused and silent after loading in the background, and starts when the player returns', async () => {
    const { page, errors, close } = await openGame({
        address: served.address,
        path: '/#debug-prepared',
        before: async (page) => {
            await page.addInitScript(wrapPage);
            await page.addInitScript(recordConnections);
        },
    });
    await page.waitForFunction(() => life.isFollowed());
    await page.mouse.click(5, 5);
    await page.evaluate(() => life.emit('onPause'));
    await enterSchool(page);
    const { frame } = await page.evaluate(look);
    await page.waitForTimeout(2000);
    expect(await page.evaluate(look)).toMatchObject({ frame, sound: 'suspended' });
    await page.evaluate(() => life.emit('onResume'));
    await expect
        .poll(() => page.evaluate(look))
        .toMatchObject({ tracks: [expect.stringContaining('goschool')], sound: 'running' });
    await expect.poll(async () => (await page.evaluate(look)).frame).toBeGreaterThan(frame);
    expect(errors).toEqual([]);
    await close();
});
