import { beforeEach, describe, expect, test, vi } from 'vitest';
import { FakeApp } from '../app.fixture';

const page = globalThis as unknown as {
    handle_native_throw_error(id: number, className: string, method: string, message: string): void;
};

/** Loads the bridge and its services, as after a reload of the page. */
const openPage = async () => {
    vi.resetModules();
    const [{ NativeHook }, { Native }] = await Promise.all([import('./nativehook.app'), import('./index.app')]);
    return { NativeHook, ...Native };
};

beforeEach(() => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    // Node.js 26 has one, which would remember the pages of other tests.
    vi.stubGlobal('sessionStorage', undefined);
    for (const method of ['warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});

describe('a message to the app', () => {
    test.each(['ZU_ANDROID', 'ZU_IOS'] as const)('%s: names object, callback and arguments', async (mark) => {
        const app = new FakeApp(mark);
        const { NativeHook } = await openPage();
        NativeHook.call('Ad', 'load', 7, {}, ['reward']);
        NativeHook.call('Ad', 'destroy', 7);
        NativeHook.call('Battery', 'getLevel', 8, {});
        expect(app.sent).toEqual([
            { call: 'Ad.load', objectId: 7, callbackId: 2, args: ['reward'] },
            { call: 'Ad.destroy', objectId: 7, callbackId: -1, args: [] },
            { call: 'Battery.getLevel', objectId: 8, callbackId: 3, args: [] },
        ]);
    });

    test('throws on a page that the app does not show', async () => {
        vi.stubGlobal('navigator', { userAgent: 'Mozilla' });
        const { NativeHook, Ad } = await openPage();
        expect(() => NativeHook.call('Ad', 'load', 1)).toThrow('not shown by the wrapper app');
        await expect(Ad.init()).rejects.toThrow('not shown by the wrapper app');
        vi.stubGlobal('handle_native_message', undefined);
        expect(() => NativeHook.call('Ad', 'load', 1)).toThrow('winit');
    });

    test('is not sent with arguments of the wrong type', async () => {
        const app = new FakeApp();
        const { Screen } = await openPage();
        await Screen.init();
        (Screen.setBrightness as (value: unknown) => void)('0.5');
        (Screen.setBrightness as () => void)();
        expect(app.calls).toEqual([]);
        expect(console.error).toBeCalledWith('Native Call Param Error');
    });
});

describe('an answer', () => {
    test('reaches the call once, an event every time', async () => {
        const app = new FakeApp();
        const { NativeHook } = await openPage();
        const [once, always, fail] = [vi.fn(), vi.fn(), vi.fn()];
        NativeHook.call('Battery', 'getLevel', 1, { success: once });
        NativeHook.call('Battery', 'registerBatteryLevel', 1, { success: always });
        NativeHook.call('Battery', 'isCharging', 1, { success: once, fail });
        for (let i = 0; i < 3; i++) for (const id of [2, 3]) app.answer(id, 0, '[1]');
        app.answer(4, -1, 'denied');
        app.answer(4, 0, '[1]');
        app.answer(-1, 0, '[1]');
        expect([once, always, fail].map(({ mock }) => mock.calls.length)).toEqual([1, 3, 1]);
        expect(fail).toBeCalledWith('denied');
    });

    test('to a previous page does not match a call of the current one', async () => {
        const stored = new Map<string, string>();
        const getItem = (key: string) => stored.get(key) ?? null;
        vi.stubGlobal('sessionStorage', { getItem, setItem: (key: string, value: string) => stored.set(key, value) });
        const app = new FakeApp();
        const before = await openPage();
        before.NativeHook.call('Pay', 'pay', 1, {});
        const late = app.last('Pay.pay').callbackId;
        const after = await openPage();
        const success = vi.fn();
        after.NativeHook.call('Login', 'login', 1, { success });
        app.answer(late, 0, '["paid"]');
        expect(success).not.toBeCalled();
        app.emit('Login.login', 'player');
        expect(success).toBeCalledWith('["player"]');
    });

    test('that cannot be read rejects the call, and throws to the app', async () => {
        const app = new FakeApp();
        const { Clipboard } = await openPage();
        await Clipboard.init();
        const [success, fail] = [vi.fn(), vi.fn()];
        for (const payload of ['{', '{}']) {
            Clipboard.get(success, fail);
            expect(() => app.answer(app.last('Clipboard.get').callbackId, 0, payload)).toThrow();
        }
        expect([success, fail].map(({ mock }) => mock.calls.length)).toEqual([0, 2]);
    });

    test('can be an error of the app, which rejects the call and is thrown', async () => {
        const app = new FakeApp();
        const { NativeHook } = await openPage();
        const fail = vi.fn();
        NativeHook.call('Ad', 'show', 1, { fail });
        const text = 'handle_native_throw_error, Ad.show failed: no page';
        const { callbackId } = app.last('Ad.show');
        for (const id of [callbackId, callbackId, 999]) {
            expect(() => page.handle_native_throw_error(id, 'Ad', 'show', 'no page')).toThrow(text);
        }
        expect(fail.mock.calls).toEqual([[text]]);
    });
});

describe('a service', () => {
    test('opens only once, but again after a failure', async () => {
        const app = new FakeApp();
        const { Battery } = await openPage();
        app.failures['Battery.init'] = 'not now';
        await expect(Battery.init()).rejects.toBe('not now');
        delete app.failures['Battery.init'];
        await Promise.all([Battery.init(), Battery.init()]);
        expect(app.sent.map(({ call }) => call)).toEqual(['Battery.init', 'Battery.init']);
    });

    test('does not call the app before it is open or after it was closed', async () => {
        const app = new FakeApp();
        const { App, Network } = await openPage();
        Network.getType();
        await Network.init();
        Network.close();
        await Network.init();
        Network.getType();
        expect(app.sent.map(({ call, objectId }) => [call, objectId])).toEqual([
            ['Network.init', 0],
            ['Network.close', 1],
        ]);
        expect(console.warn).toBeCalledTimes(2);
        expect(console.warn).toBeCalledWith('Network 未初始化');
        App.unRegisterAppLifeListener();
        expect(console.warn).toBeCalledWith('APP 未初始化');
    });
});
