import { beforeEach, describe, expect, test, vi } from 'vitest';

type Listener = (...values: unknown[]) => void;
type Options = Record<string, unknown> & { success?: Listener; fail?: Listener };

/** Stands for the host: calls answer as told, "on" keeps the listener and "off" forgets it. */
class FakeHost {
    readonly calls: unknown[][] = [];
    readonly answers: Record<string, unknown> = {};
    readonly failures: Record<string, unknown> = {};
    readonly listeners = new Map<string, Listener[]>();

    constructor() {
        vi.stubGlobal('_$platform_app_name', 'wx_minigame');
        const member = (_: object, name: string) => (value?: Options | Listener) => this.take(name, value);
        vi.stubGlobal('wx', new Proxy({}, { get: member }));
    }

    emit(name: string, ...values: unknown[]) {
        for (const listener of this.listeners.get(name) ?? []) listener(...values);
    }

    private take(name: string, value?: Options | Listener) {
        const event = name.replace(/^off/, 'on');
        const listeners = this.listeners.get(event) ?? [];
        if (name.startsWith('on')) return this.listeners.set(event, [...listeners, value as Listener]);
        if (name.startsWith('off')) {
            return this.listeners.set(
                event,
                listeners.filter((listener) => listener !== value),
            );
        }
        const { success, fail, ...options } = (value ?? {}) as Options;
        this.calls.push([name, options]);
        if (name in this.failures) fail?.(this.failures[name]);
        else success?.(this.answers[name]);
        return this.answers[name];
    }
}

let host: FakeHost;
const load = (name: string) => import(`${import.meta.dirname}/${name}.minigame.ts`);

beforeEach(() => {
    vi.resetModules();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    host = new FakeHost();
});

const battery = { level: 0.5, isCharging: true };

// biome-ignore lint/suspicious/noExplicitAny: each row calls another module
type Case = [module: string, run: (module: any) => unknown, call: unknown[], answer?: unknown, result?: unknown];

const cases: Case[] = [
    ['device/vibrate', (m) => m.vibrateLong(), ['vibrateLong', {}]],
    ['device/battery', (m) => m.isCharging(), ['getBatteryInfo', {}], battery, true],
    ['device/network', (m) => m.getType(), ['getNetworkType', {}], { networkType: '4g' }, '4g'],
    ['device/screen', (m) => m.getBrightness(), ['getScreenBrightness', {}], { value: 0.5 }, { value: 0.5 }],
    ['device/screen', (m) => m.setKeepOn(true), ['setKeepScreenOn', { keepScreenOn: true }]],
    [
        'device/location',
        (m) => m.get('gps', true),
        ['getLocation', { type: 'gps', altitude: true }],
        { x: 1 },
        { x: 1 },
    ],
    ['ui/dialog', (m) => m.showLoading('Wait'), ['showLoading', { title: 'Wait', mask: false }]],
    ['../wx/wxInfo', (m) => m.vibrate('short'), ['vibrateShort', {}]],
    [
        '../wx/wxInfo',
        (m) => m.shareAppMessage({ from: 1, room: 'a' }, 'Come', 'a.png', 'b.png'),
        ['shareAppMessage', { query: 'from=1&room=a', title: 'Come', imageUrl: 'b.png' }],
    ],
];

test.each(cases)('%s asks the host: %s', async (name, run, call, answer, result) => {
    host.answers[call[0] as string] = answer;
    expect(await run(await load(name))).toEqual(result);
    expect(host.calls).toEqual([call]);
});

test('what the host refuses fails with its reason', async () => {
    const { showToast } = await load('ui/dialog');
    host.failures.showToast = { errMsg: 'denied' };
    await expect(showToast('Saved')).rejects.toEqual({ errMsg: 'denied' });
});

test("one maker's hosts count otherwise", async () => {
    vi.stubGlobal('_$platform_app_name', 'vv_minigame');
    const [screen, { getLevel }] = await Promise.all([load('device/screen'), load('device/battery')]);
    host.answers.getScreenBrightness = { value: 50 };
    host.answers.getBatteryInfo = battery;
    expect(await screen.getBrightness()).toEqual({ value: 0.5 });
    await screen.setBrightness(0.5);
    expect(host.calls.at(-1)).toEqual(['setScreenBrightness', { value: 50 }]);
    expect((await getLevel()).level).toBe(50);
});

test('listeners share one of the host, hear each event once, and leave alone', async () => {
    const life = await load('base/app');
    const [a, b] = [vi.fn(), vi.fn()];
    for (const listener of [a, a, b]) life.registerAppLifeListener(listener);
    host.emit('onHide');
    life.unregisterAppLifeListener(a);
    host.emit('onShow');
    expect([a, b].map(({ mock }) => mock.calls.flat())).toEqual([['onPause'], ['onPause', 'onResume']]);
});

test('a sensor reports as often as was asked for', async () => {
    const { register } = await load('device/accelerometer');
    const listener = vi.fn();
    register(listener, '');
    register(listener, 'game');
    host.emit('onAccelerometerChange', { x: 1, y: 2, z: 3 });
    expect(host.calls).toEqual([['startAccelerometer', { interval: 'game' }]]);
    expect(listener.mock.calls).toEqual([[{ x: 1, y: 2, z: 3 }]]);
});

describe('the keyboard', () => {
    const open = async () => {
        const keyboard = await load('device/keyboard');
        const [typed, done] = [vi.fn(), vi.fn()];
        const show = (defaultValue: string) => {
            keyboard.show({ defaultValue, maxLength: 8, attribute: { type: 'password' } });
            keyboard.onInput(typed);
            keyboard.onComplete(done);
        };
        return { keyboard, typed, done, show };
    };

    test('writes for one field until the host is done, and no word into the log', async () => {
        const log = vi.spyOn(console, 'log');
        const { keyboard, typed, done, show } = await open();
        show('secret');
        keyboard.show({ defaultValue: 'another' });
        host.emit('onKeyboardInput', { value: 'secrets' });
        host.emit('onKeyboardConfirm', { value: 'secrets' });
        host.emit('onKeyboardComplete', { value: 'secrets' });
        host.emit('onKeyboardInput', { value: 'nobody hears' });
        const options = { defaultValue: 'secret', maxLength: 8, multiple: false, confirmHold: false };
        expect(host.calls).toEqual([['showKeyboard', options]]);
        expect([typed, done].map(({ mock }) => mock.calls)).toEqual([
            [[{ value: 'secrets' }]],
            [[{ value: 'secrets' }]],
        ]);
        expect(log).not.toBeCalled();
        show('again');
        expect(host.calls.length).toBe(2);
    });

    test('that the host refuses leaves the next field free', async () => {
        const { done, show } = await open();
        host.failures.showKeyboard = { errMsg: 'denied' };
        show('text');
        delete host.failures.showKeyboard;
        show('text');
        host.emit('onKeyboardComplete', { value: 'text' });
        expect(host.calls.length).toBe(2);
        expect(done).toBeCalledWith({ value: 'text' });
    });
});

describe('the device', () => {
    const info = {
        ...{ brand: 'a', model: 'b', pixelRatio: 3, screenWidth: 360, screenHeight: 780, statusBarHeight: 20 },
        ...{ language: 'zh_CN', system: 'c', platform: 'android' },
    };

    test('has its whole screen free unless the host says otherwise', async () => {
        const { getSystemInfo, getSystemInfoSys } = await load('base/system_info');
        host.answers.getSystemInfo = { ...info, safeArea: { top: 40, right: 0, bottom: 780, height: 740 } };
        host.answers.getSystemInfoSync = info;
        const whole = { left: 0, right: 360, top: 0, bottom: 780, width: 360, height: 780 };
        expect((await getSystemInfo()).safeArea).toEqual({ ...whole, top: 40, height: 740 });
        expect(getSystemInfoSys()).toMatchObject({ ...info, safeArea: whole, app: 'wx_minigame', device: 'mobile' });
    });

    test.each([
        ['b', undefined, 'Unkown'],
        ['b', -2, 'CantRun'],
        ['b', -1, 'Unkown'],
        ['b', 0, 'CantRun'],
        ['b', 18, 'Low'],
        ['b', 22, 'Middle'],
        ['b', 23, 'High'],
        ['iPhone 12<iPhone13,2>', 0, 'High'],
        ['iPhone 8 Plus', 0, 'Middle'],
        ['iPhone 6s', 50, 'Low'],
        ['iPhone SE (2nd generation)', 50, 'Low'],
        ['iPhone X', 50, 'Middle'],
        ['iPhone XS Max', 0, 'High'],
    ])('%s with the mark %s is %s', async (model, benchmarkLevel, level) => {
        const { getSystemInfoSys } = await load('base/system_info');
        host.answers.getSystemInfoSync = { ...info, model, benchmarkLevel };
        expect(getSystemInfoSys().benchLevel).toBe(level);
        vi.stubGlobal('WebAssembly', undefined);
        expect(getSystemInfoSys().benchLevel).toBe('CantRun');
    });

    test.each([
        ['iPhone X', 44, 40],
        ['iPhone 8', 20, 20],
        ['b', 32, 32],
        ['b', 24, 0],
    ])('%s with a bar of %s has a notch of %s', async (model, statusBarHeight, notchHeight) => {
        const { getNotchInfo } = await load('../wx/wxInfo');
        host.answers.getSystemInfoSync = { ...info, model, statusBarHeight };
        expect(getNotchInfo()).toEqual({ width: 360, height: 780, notchHeight });
    });
});

test('a login without a code is none', async () => {
    const { login } = await load('../wx/wxInfo');
    const [success, fail] = [vi.fn(), vi.fn()];
    for (const answer of [{}, { code: 'c' }]) {
        host.answers.login = answer;
        login(success, fail);
    }
    expect([success, fail].map(({ mock }) => mock.calls)).toEqual([[['c']], [[{}]]]);
});
