import { beforeEach, describe, expect, test, vi } from 'vitest';
import { FakeApp } from '../native_impl/app.fixture';

let app: FakeApp;

/** Loads the variant of a module for apps. */
const load = (name: string) => import(`${import.meta.dirname}/${name}.app.ts`);

const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
    vi.resetModules();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    for (const method of ['warn', 'error', 'log'] as const) vi.spyOn(console, method).mockImplementation(() => {});
    app = new FakeApp();
});

// biome-ignore lint/suspicious/noExplicitAny: each row calls another module
type Case = [module: string, run: (module: any) => unknown, sent: unknown[], answer?: unknown[], result?: unknown];

const pairs = (nameValuePairs: object) => ({ nameValuePairs });
const qq = pairs(pairs(pairs({ openid: 'a' })));

const cases: Case[] = [
    ['device/vibrate', (m) => m.vibrateShort(), ['Vibrate.play', 15]],
    ['device/battery', (m) => m.getLevel(), ['Battery.getLevel'], [80, 'more'], 80],
    ['device/network', (m) => m.getType(), ['Network.getType'], [3], '4g'],
    ['device/screen', (m) => m.setBrightness(0.5), ['Screen.setBrightness', 0.5]],
    ['device/screen', (m) => m.getBrightness(), ['Screen.getBrightness'], [0.5], { value: 0.5 }],
    ['device/location', (m) => m.get('gps', '', true, 5), ['Location.get', 'gps', '', true, 5], [{ x: 1 }], { x: 1 }],
    ['device/clipboard', (m) => m.set('text'), ['Clipboard.set', 'text'], [true], true],
    ['base/app', (m) => m.getVersionCode(), ['App.getVersionCode'], ['12'], 12],
    ['base/log', (m) => m.notifySendLog(3, 'text'), ['Log.notifySendLog', 3, 'text'], [], null],
    ['platform/auto_test', (m) => m.getAttr('a', 'b', 1), ['AutoTest.getAttr', 'a', 'b', 1]],
    ['ui/dialog', (m) => m.showToast('Saved'), ['Dialog.showToast', 'Saved', 'success', '', 0, false]],
    [
        'ui/dialog',
        (m) => m.showModel('Leave?', 'Really?', false),
        ['Dialog.showModel', 'Leave?', 'Really?', false, '取消', '#000000', '确定', '#576B95'],
        [false],
        { confirm: false, cancel: true },
    ],
    ['media/image', (m) => m.previewImage(['a', 'b'], 'b'), ['Image.preview', 1, '["a","b"]']],
    ['media/image', (m) => m.previewImage(['a', 'b'], 'c'), ['Image.preview', 0, '["a","b"]']],
    ['media/image', (m) => m.chooseImage(), ['Image.choose', 9, true, false], [['a.jpg']], ['a.jpg']],
    ['media/camera', (m) => new m.Camera().takePhoto('high'), ['Camera.openPhoto', false], ['b.jpg'], 'b.jpg'],
    ['platform/login', (m) => m.Login.qq(), ['Login.login', 'qq'], [qq], qq],
    ['platform/login', (m) => m.Login.my_out(), ['Login.logout', 'my'], [1], 1],
    ['platform/pay', (m) => m.Pay.zfb({ id: 7 }), ['Pay.pay', 'zfb', '{"id":7}'], ['done'], 'done'],
    ['platform/share', (m) => m.Share.qq_text('a', 'b'), ['Share.shareText', 'qq', '{"text":"a","url":"b"}'], [1], 1],
    ['platform/push', (m) => m.Push.aliyun(), ['Push.onPush', 'aliyunpush'], ['news'], 'news'],
    [
        'platform/specialcall',
        (m) => m.SpecialCall.aliyun_bindTag(1, ['a']),
        ['SpecialCall.call', 'aliyunpush', 'bindTag', '[1,["a"],""]'],
        ['ok'],
        'ok',
    ],
    [
        'platform/upload',
        (m) => m.Upload.tapdb_user('42'),
        ['UpLoad.upload', 'tapdb', '{"upload_type":"user","user":"42"}'],
        [1],
        1,
    ],
    [
        'platform/upload',
        (m) => m.Upload.talkingData_on_use('pen', 2),
        ['UpLoad.upload', 'talkingdata', '{"upload_type":"on_use","item":"pen","item_number":2}'],
        [1],
        1,
    ],
    [
        'platform/upload',
        (m) => m.Upload.talkingData_on_charge_request({ a: 1 }),
        ['UpLoad.upload', 'talkingdata', '{"upload_type":"on_charge_request","a":1}'],
        [1],
        1,
    ],
    ['platform/upload', (m) => m.Upload.myUpload({ a: 1 }), ['UpLoad.upload', 'my', '{"a":1}'], [1], 1],
];

test.each(cases)('%s asks the app: %s', async (name, run, sent, answer, result) => {
    const call = sent[0] as string;
    if (answer) app.answers[call] = answer;
    expect(await run(await load(name))).toEqual(result);
    expect(app.calls).toEqual([sent]);
});

test('outside its web view the app has neither a log nor tests of its own', async () => {
    app = new FakeApp('ZU_ANDROID', 'ZU_NATIVE');
    const [log, tests] = [await load('base/log'), await load('platform/auto_test')];
    expect([await log.notifySendLog(3, 'text'), await tests.isEnable()]).toEqual([undefined, false]);
    expect(app.sent).toEqual([]);
});

describe('a call that the app refuses', () => {
    test('rejects with the reason of the app, and can succeed the next time', async () => {
        const { getLevel } = await load('device/battery');
        app.failures['Battery.init'] = 'no battery';
        await expect(getLevel()).rejects.toBe('no battery');
        delete app.failures['Battery.init'];
        app.failures['Battery.getLevel'] = 'denied';
        await expect(getLevel()).rejects.toBe('denied');
        delete app.failures['Battery.getLevel'];
        app.answers['Battery.getLevel'] = [50];
        expect(await getLevel()).toBe(50);
    });

    test('voice chat needs a login, and only one', async () => {
        const chat = await load('device/voipchat');
        const onMembers = vi.fn();
        chat.registerMembersChanged(onMembers);
        await expect(chat.exit()).rejects.toBe('未登录');
        expect(app.calls).toEqual([]);
        app.answers['VoIPChat.login'] = ['in'];
        expect(await chat.login(1, 'room', 'me')).toBe('in');
        await expect(chat.login(1, 'room', 'me')).rejects.toBe('已登陆');
        app.emit('VoIPChat.registerMembersChanged', ['me']);
        expect(onMembers).toBeCalledWith(['me']);
    });

    test('a closed camera stays closed', async () => {
        const { Camera } = await load('media/camera');
        const camera = new Camera();
        await camera.destroy();
        expect(app.last('Camera.close').objectId).toBe(1);
        await expect(camera.takePhoto()).rejects.toBe('Has Closed.');
    });
});

describe('listeners', () => {
    test('share one registration, receive each event once, and are removed one by one', async () => {
        const battery = await load('device/battery');
        const [a, b, c] = [vi.fn(), vi.fn(), vi.fn()];
        b.mockImplementation(() => {
            throw new Error('broken listener');
        });
        battery.offLevelChange(a);
        for (const listener of [a, a, b, c]) battery.onLevelChange(listener);
        await settle();
        app.emit('Battery.registerBatteryLevel', 70);
        battery.offLevelChange(a);
        app.emit('Battery.registerBatteryLevel', 69);
        expect(app.calls).toEqual([['Battery.registerBatteryLevel']]);
        expect([a, b, c].map(({ mock }) => mock.calls.length)).toEqual([1, 2, 2]);
    });

    test('receive events once the service has opened, even if the app refused it at first', async () => {
        const life = await load('base/app');
        const listener = vi.fn();
        app.failures['App.init'] = 'not yet';
        life.registerAppLifeListener(listener);
        await settle();
        expect(console.warn).toBeCalledWith('registerAppLifeListener - Native.App.init() - fail - ', 'not yet');
        delete app.failures['App.init'];
        app.answers['App.getPackageName'] = ['school'];
        await life.getPackageName();
        app.emit('App.registerAppLifeListener', 'onPause');
        expect(listener).toBeCalledWith('onPause');
    });

    test('of the app are notified when it shows a page that it loaded in the background', async () => {
        const page = Object.assign(new EventTarget(), { hidden: true });
        vi.stubGlobal('document', page);
        const life = await load('base/app');
        const listener = vi.fn();
        life.registerAppLifeListener(listener);
        await settle();
        page.hidden = false;
        page.dispatchEvent(new Event('visibilitychange'));
        expect(listener.mock.calls).toEqual([['onResume']]);
        app.emit('App.registerAppLifeListener', 'onPause');
        page.dispatchEvent(new Event('visibilitychange'));
        expect(listener.mock.calls).toEqual([['onResume'], ['onPause']]);
    });

    test('of motion have one registration for each rate', async () => {
        const motion = await load('device/motion');
        const listener = vi.fn();
        motion.register(listener);
        motion.register(listener, 'game');
        await settle();
        expect(app.calls).toEqual([
            ['DeviceMotion.register', 'normal'],
            ['DeviceMotion.register', 'game'],
        ]);
        motion.unregister(listener);
        app.emit('DeviceMotion.register', {});
        expect(listener).not.toBeCalled();
    });

    test('of the network receive the name of its type', async () => {
        const network = await load('device/network');
        const listener = vi.fn();
        network.onStatusChange(listener);
        await settle();
        app.emit('Network.registerNetworkState', { isConnected: true, type: 0 });
        expect(listener).toBeCalledWith(true, 'wifi');
    });
});

describe('videos for a reward', () => {
    test('count as watched unless the app denies it, and only notify current listeners', async () => {
        const { Ad } = await load('platform/ad');
        const [first, second] = [vi.fn(), vi.fn()];
        Ad.onClose('reward', first);
        await settle();
        const yes = [true, 1, 'true', 'reward', { isEnded: true }, { amount: 1 }];
        const no = [false, 0, '', 'false', '0', { isEnded: false }, null];
        for (const result of [...yes, ...no]) app.emit('Ad.onClose', result);
        expect(first.mock.calls.map(([isWatched]) => isWatched)).toEqual([
            ...yes.map(() => true),
            ...no.map(() => false),
        ]);
        Ad.offClose('reward');
        Ad.onClose('reward', second);
        app.emit('Ad.onClose', true);
        expect(first).toBeCalledTimes(yes.length + no.length);
        expect(second).toBeCalledTimes(1);
        expect(app.calls).toEqual([['Ad.onClose', 'reward']]);
    });

    test('reject if they cannot be loaded', async () => {
        const { Ad } = await load('platform/ad');
        app.failures['Ad.load'] = 'no video';
        await expect(Ad.load('reward')).rejects.toBe('no video');
    });
});

describe('accounts and payments', () => {
    test.each([
        ['qq', pairs({ openid: 'a' })],
        ['wx', pairs({})],
        ['wx', null],
        ['weibo', 'yes'],
    ])('a login with %s fails if the answer contains no account', async (platform, answer) => {
        const { Login } = await load('platform/login');
        app.answers['Login.login'] = [answer];
        await expect(Login[platform]()).rejects.toThrow('the app gave no');
    });

    test('a cancelled payment rejects, and one without an answer stays pending', async () => {
        const { Pay } = await load('platform/pay');
        const paid = vi.fn();
        Pay.wx({ id: 1 }).then(paid);
        await settle();
        const { callbackId } = app.last('Pay.pay');
        app.failures['Pay.pay'] = 'cancelled';
        await expect(Pay.wx({ id: 2 })).rejects.toBe('cancelled');
        expect(paid).not.toBeCalled();
        app.answer(callbackId, 0, '["late"]');
        await settle();
        expect(paid).toBeCalledWith('late');
    });

    test('a receipt can be removed from the list of the app', async () => {
        const { Pay } = await load('platform/pay');
        const { Native } = await import('../native_impl/core/index.app');
        app.answers['Pay.pay'] = [{ receipt: 'r' }];
        const answer = await Pay.apple('coins');
        answer.ApplePay.delete(answer.receipt);
        expect(app.calls).toEqual([
            ['Pay.pay', 'apple', 'coins'],
            ['Pay.payDelete', 'r'],
        ]);
        const answers: unknown[] = [];
        for (const platform of ['apple', 'wx']) Native.Pay.pay(platform, 'coins', (sold) => answers.push(sold));
        expect(answers).toEqual([{ receipt: 'r', ApplePay: { uniqueID: 1 } }, { receipt: 'r' }]);
        app.answers['Pay.checkLocalReceipt'] = [];
        await expect(Pay.checkLocalReceipt()).rejects.toBe('the app gave no receipt');
    });

    test('a call of another library in the app logs the step that failed', async () => {
        const { SpecialCall } = await load('platform/specialcall');
        const listener = vi.fn();
        app.failures['SpecialCall.init'] = 'not built in';
        SpecialCall.yc_setInitListener(listener);
        await settle();
        delete app.failures['SpecialCall.init'];
        app.failures['SpecialCall.call'] = 'denied';
        SpecialCall.yc_setInitListener(listener);
        await settle();
        delete app.failures['SpecialCall.call'];
        app.answers['SpecialCall.call'] = ['ready', 'more'];
        SpecialCall.my_setInitListener(listener);
        await settle();
        expect(vi.mocked(console.error).mock.calls).toEqual([
            ['SpecialCall yc init fail. ', 'not built in'],
            ['SpecialCall yc - setInitListener call fail. ', 'denied'],
        ]);
        expect(listener.mock.calls).toEqual([['ready']]);
    });
});

test('recording begins once the app is ready for it', async () => {
    const { RecorderManager } = await load('media/audio_recorder');
    await RecorderManager.start();
    expect(app.calls).toEqual([['AudioRecorder.initAudioRecorder', 60000, 8000, 2, 48000, 'aac', 'auto']]);
    app.emit('AudioRecorder.initAudioRecorder');
    expect(app.calls.at(-1)).toEqual(['AudioRecorder.start']);
});

describe('the device', () => {
    const info = {
        ...{ pixelRatio: 3, screenWidth: 1080, screenHeight: 2340, statusBarHeight: 100, model: 'iPhone10,3' },
        ...{ safearea_left: 1, safearea_right: 1079, safearea_top: 0, safearea_bottom: 2340 },
    };
    const describeDevice = async (model: string, mark?: 'ZU_IOS') => {
        app = new FakeApp(mark);
        app.answers['App.getInfo'] = [{ ...info, model }];
        return (await load('base/system_info')).getSystemInfo();
    };
    const stubCanvas = (context: unknown) =>
        vi.stubGlobal('document', { createElement: () => ({ getContext: () => context }) });

    test('is measured in whole CSS pixels, with the safe area rounded inwards', async () => {
        stubCanvas({ getExtension: () => null });
        expect(await describeDevice('phone')).toMatchObject({
            safeArea: { left: 1, right: 359, top: 0, bottom: 780, width: 358, height: 780 },
            ...{ screenWidth: 360, screenHeight: 780, statusBarHeight: 34, colorDepth: 24 },
            ...{ app: 'webview', platform: 'android', device: 'mobile', benchLevel: 'Unkown' },
        });
    });

    test.each([
        ['iPhone9,4', 'Low'],
        ['iPhone10,3', 'Middle'],
        ['iPhone13,4', 'High'],
        ['iPhone15,2', 'Unkown'],
        ['iPad8,1', 'Unkown'],
    ])('%s is known to be %s', async (model, level) => {
        stubCanvas({ getExtension: () => null });
        expect((await describeDevice(model, 'ZU_IOS')).benchLevel).toBe(level);
    });

    test('cannot run the game without WebGL', async () => {
        stubCanvas(null);
        expect((await describeDevice('iPhone13,4', 'ZU_IOS')).benchLevel).toBe('CantRun');
    });
});
