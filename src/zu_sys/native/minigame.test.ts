import { existsSync } from 'node:fs';
import { beforeEach, describe, expect, test, vi } from 'vitest';

type Listener = (...values: unknown[]) => void;
type Options = Record<string, unknown> & { success?: Listener; fail?: Listener };

/** Fake host: calls return the given answers, "on..." adds a listener and "off..." removes it. */
class FakeHost {
    readonly calls: unknown[][] = [];
    readonly answers: Record<string, unknown> = {};
    readonly failures: Record<string, unknown> = {};
    readonly listeners = new Map<string, Listener[]>();

    constructor() {
        vi.stubGlobal('_$platform_app_name', 'wx_minigame');
        const member = (_: object, name: string) => (value?: Options | Listener | string) => this.take(name, value);
        vi.stubGlobal('wx', new Proxy({}, { get: member }));
    }

    emit(name: string, ...values: unknown[]) {
        for (const listener of this.listeners.get(name) ?? []) listener(...values);
    }

    private take(name: string, value?: Options | Listener | string) {
        const event = name.replace(/^off/, 'on');
        const listeners = this.listeners.get(event) ?? [];
        if (name.startsWith('on')) return this.listeners.set(event, [...listeners, value as Listener]);
        if (name.startsWith('off')) {
            return this.listeners.set(
                event,
                listeners.filter((listener) => listener !== value),
            );
        }
        const { success, fail, ...options } = (typeof value === 'object' ? value : {}) as Options;
        this.calls.push([name, typeof value === 'string' ? value : options]);
        if (name in this.failures) fail?.(this.failures[name]);
        else success?.(this.answers[name]);
        return this.answers[name];
    }
}

let host: FakeHost;
/** Loads the module for mini-games, or that for browsers if there is none. */
const load = (name: string) => {
    const file = `${import.meta.dirname}/${name}`;
    return import(existsSync(`${file}.minigame.ts`) ? `${file}.minigame.ts` : `${file}.ts`);
};

beforeEach(() => {
    vi.resetModules();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    host = new FakeHost();
});

const battery = { level: 0.5, isCharging: true };

// biome-ignore lint/suspicious/noExplicitAny: each row calls another module
type Case = [module: string, run: (module: any) => unknown, call: unknown[], answer?: unknown, result?: unknown];

const style = { left: 10 };

const cases: Case[] = [
    ['device/vibrate', (m) => m.vibrateShort(), ['vibrateShort', {}]],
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
    ['base/app', (m) => m.triggerGC(), ['triggerGC', {}]],
    [
        'ui/dialog',
        (m) => m.showToast('Saved'),
        ['showToast', { title: 'Saved', icon: 'success', duration: 1500, mask: false }],
    ],
    ['ui/dialog', (m) => m.hideToast(), ['hideToast', {}]],
    ['ui/dialog', (m) => m.showLoading('Wait'), ['showLoading', { title: 'Wait', mask: false }]],
    ['ui/dialog', (m) => m.hideLoading(), ['hideLoading', {}]],
    ['device/keyboard', (m) => m.update({ value: 'a' }), ['updateKeyboard', { value: 'a' }]],
    ['device/keyboard', (m) => m.hide(), ['hideKeyboard', {}]],
    ['../wx/wxInfo', (m) => m.getLaunchOption(), ['getLaunchOptionsSync', {}], { scene: 1 }, { scene: 1 }],
    ['../wx/wxInfo', (m) => m.exitMiniGame(), ['exitMiniProgram', {}]],
    ['../wx/wxInfo', () => globalThis.close(), ['exitMiniProgram', {}]],
    ['../wx/wxInfo', (m) => m.stopAccelerometer(), ['stopAccelerometer', {}]],
    ['../wx/wxInfo', (m) => m.vibrate('short'), ['vibrateShort', {}]],
    ['../wx/wxInfo', (m) => m.vibrate('long'), ['vibrateLong', {}]],
    [
        '../wx/wxInfo',
        (m) => m.userInfoAuthBtn('image', 'a.png', style),
        ['createUserInfoButton', { type: 'image', style, image: 'a.png' }],
        'button',
        'button',
    ],
    [
        '../wx/wxInfo',
        (m) => m.createFeedbackBtn('text', 'Tell us', style),
        ['createFeedbackButton', { type: 'text', style, text: 'Tell us' }],
        'button',
        'button',
    ],
    ['../wx/wxInfo', (m) => m.createBannerAd('a', style), ['createBannerAd', { adUnitId: 'a', style }], 'ad', 'ad'],
    ['../wx/wxInfo', (m) => m.createVideoAd('b'), ['createRewardedVideoAd', { adUnitId: 'b' }], 'ad', 'ad'],
    ['../wx/wxInfo', (m) => m.loadFont('a.ttf'), ['loadFont', 'a.ttf'], 'Family', 'Family'],
    ['../wx/wxInfo', (m) => m.triggerGC(), ['triggerGC', {}]],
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

test('a call that the host refuses rejects with its reason', async () => {
    const { showToast } = await load('ui/dialog');
    host.failures.showToast = { errMsg: 'denied' };
    await expect(showToast('Saved')).rejects.toEqual({ errMsg: 'denied' });
});

test("converts the units of one phone maker's hosts", async () => {
    vi.stubGlobal('_$platform_app_name', 'vv_minigame');
    const [screen, { getLevel }] = await Promise.all([load('device/screen'), load('device/battery')]);
    host.answers.getScreenBrightness = { value: 50 };
    host.answers.getBatteryInfo = battery;
    expect(await screen.getBrightness()).toEqual({ value: 0.5 });
    await screen.setBrightness(0.5);
    expect(host.calls.at(-1)).toEqual(['setScreenBrightness', { value: 50 }]);
    expect((await getLevel()).level).toBe(50);
});

test('listeners share one registration, receive each event once, and are removed one by one', async () => {
    const life = await load('base/app');
    const [a, b] = [vi.fn(), vi.fn()];
    for (const listener of [a, a, b]) life.registerAppLifeListener(listener);
    host.emit('onHide');
    life.unregisterAppLifeListener(a);
    host.emit('onShow');
    expect([a, b].map(({ mock }) => mock.calls.flat())).toEqual([['onPause'], ['onPause', 'onResume']]);
});

test.each<[module: string, event: string, sent: unknown[], received: unknown[], names?: [on: string, off: string]]>([
    ['device/accelerometer', 'onAccelerometerChange', [{ x: 1, y: 2, z: 3 }], [{ x: 1, y: 2, z: 3 }]],
    ['device/motion', 'onDeviceMotionChange', [{ alpha: 1 }], [{ alpha: 1 }]],
    ['device/orientation', 'onDeviceOrientationChange', [{ value: 'portrait' }], ['portrait']],
    ['device/memorywarning', 'onMemoryWarning', [{ level: 10 }], [10]],
    ['device/memorywarning', 'onMemoryWarning', [], [undefined]],
    [
        'device/network',
        'onNetworkStatusChange',
        [{ isConnected: true, networkType: 'wifi' }],
        [true, 'wifi'],
        ['onStatusChange', 'offStatusChange'],
    ],
])('%s passes on %s', async (name, event, sent, received, [on, off] = ['register', 'unregister']) => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const module = await load(name);
    const fails = vi.fn(() => {
        throw new Error('a fault of the listener');
    });
    const listener = vi.fn();
    for (const one of [fails, listener, listener]) module[on](one);
    host.emit(event, ...sent);
    module[off]?.(fails);
    host.emit(event, ...sent);
    expect(listener.mock.calls).toEqual([received, received]);
    expect(fails).toBeCalledTimes(off in module ? 1 : 2);
});

test.each([
    ['accelerometer', 'startAccelerometer'],
    ['motion', 'startDeviceMotionListening'],
])('%s reports at the requested rate', async (name, start) => {
    const { register } = await load(`device/${name}`);
    register(vi.fn());
    register(vi.fn(), '');
    register(vi.fn(), 'game');
    expect(host.calls).toEqual([
        [start, { interval: 'normal' }],
        [start, { interval: 'game' }],
    ]);
});

test('services of installed apps resolve at once or never, and do not call the host', async () => {
    const names = ['login', 'pay', 'share', 'specialcall', 'upload', 'ad', 'push'];
    const platform = await Promise.all(names.map((name) => load(`platform/${name}`)));
    const [voipchat, qrcode] = await Promise.all([load('device/voipchat'), load('device/qrcode')]);
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const settled: string[] = [];
    const services: Record<
        string,
        Record<string, (...values: string[]) => Promise<unknown> | undefined>
    > = Object.assign({ voipchat, qrcode }, ...platform);
    for (const [service, operations] of Object.entries(services)) {
        for (const [name, run] of Object.entries(operations)) {
            run('a', 'b')?.then(() => settled.push(`${service}.${name}`));
        }
    }
    await new Promise((done) => setTimeout(done));
    expect(host.calls).toEqual([]);
    expect(settled.sort()).toEqual([
        ...['Ad.destroy', 'Ad.initAd', 'Ad.load', 'Ad.show', 'Login.my', 'Login.my_out', 'Login.yc', 'Login.yc_out'],
        ...['Pay.my', 'Pay.yc', 'Push.aliyun', 'Upload.yc'],
    ]);
    expect(vi.mocked(console.error).mock.calls.flat()).toEqual(Array(3).fill('未实现该方法 SpecialCall.listen'));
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

    test('serves one field until the host closes it, and logs no text', async () => {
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

    test('can be opened again after the host has refused it', async () => {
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

    test('uses its whole screen as safe area unless the host reports another', async () => {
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
    ])('%s with the benchmark level %s is %s', async (model, benchmarkLevel, level) => {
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

const order = { mode: 'game', env: 1, offerId: 'offer', currencyType: 'CNY', platform: 'android', zoneId: '1' };

// biome-ignore lint/suspicious/noExplicitAny: the module as the host's own code sees it
type Asked = [run: (m: any, ...callbacks: Listener[]) => void, call: unknown[], answer: unknown, results: unknown[]];

test.each<Asked>([
    [(m, ...callbacks) => m.getBatteryInfo(...callbacks), ['getBatteryInfo', {}], battery, [0.5, true]],
    [(m, ...callbacks) => m.getUserInfo(...callbacks, true), ['getUserInfo', { withCredentials: true }], 'me', ['me']],
    [
        (m, ...callbacks) => m.requestLocationAuth(...callbacks),
        ['authorize', { scope: 'scope.userLocation' }],
        'yes',
        ['yes'],
    ],
    [
        (m, ...callbacks) => m.midasPay(6, ...callbacks),
        ['requestMidasPayment', { ...order, buyQuantity: 60 }],
        'paid',
        ['paid'],
    ],
    [(m, ...callbacks) => m.login(...callbacks), ['login', {}], { code: 'c' }, ['c']],
])('passes the answer of the host to the callbacks (%#)', async (run, call, answer, results) => {
    const module = await load('../wx/wxInfo');
    const { Env } = await import('../util/env');
    Env.set('midas_offer_id', 'offer');
    const name = call[0] as string;
    const [success, fail] = [vi.fn(), vi.fn()];
    host.answers[name] = answer;
    run(module, success, fail);
    host.failures[name] = { errMsg: 'denied' };
    run(module, success, fail);
    expect(host.calls).toEqual([call, call]);
    expect(success.mock.calls).toEqual([results]);
    expect(fail.mock.calls).toEqual([[{ errMsg: 'denied' }]]);
});

test('adds and removes listeners of the host', async () => {
    const module = await load('../wx/wxInfo');
    const received: unknown[] = [];
    const onEvent = (...values: unknown[]) => received.push(values);
    module.onShow(onEvent);
    module.onHide(onEvent);
    module.memWarning(onEvent);
    module.memWarning();
    module.startAccelerometer(onEvent, 'game');
    module.startAccelerometer();
    host.emit('onShow', 'shown');
    host.emit('onHide', 'hidden');
    host.emit('onMemoryWarning', { level: 15 });
    host.emit('onAccelerometerChange', { x: 1, y: 2, z: 3 });
    module.offShow(onEvent);
    module.offHide(onEvent);
    host.emit('onShow', 'shown');
    host.emit('onHide', 'hidden');
    expect(received).toEqual([['shown'], ['hidden'], [{ level: 15 }], [1, 2, 3]]);
    expect(host.calls).toEqual([['startAccelerometer', { interval: 'game' }]]);
});

test('a login without a code fails', async () => {
    const { login } = await load('../wx/wxInfo');
    const [success, fail] = [vi.fn(), vi.fn()];
    for (const answer of [{}, { code: 'c' }]) {
        host.answers.login = answer;
        login(success, fail);
    }
    expect([success, fail].map(({ mock }) => mock.calls)).toEqual([[['c']], [[{}]]]);
});
