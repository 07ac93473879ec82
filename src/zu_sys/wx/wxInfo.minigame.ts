/*
 * Wraps functions of the global `wx` object, so that game code can call them with plain arguments
 * and callbacks. The wrappers keep no state of their own, and results come back through the
 * callbacks or as the return value of the host. Some reshape data on the way, such as the share
 * query, the notch height or the login code. Loading the module also replaces `globalThis.close`.
 */
import type { Answer, HostError, HostSystemInfo } from 'zu_sys/host/minigame';
import { Env } from '../util/env';

type Fail = (error: HostError) => void;
type Motion = (x: number, y: number, z: number) => void;

/** Options of a button that the host draws, with an image or a text. */
const face = (type: string, content: string, style: object) => ({
    type,
    style,
    [type === 'image' ? 'image' : 'text']: content,
});

export const getLaunchOption = () => wx.getLaunchOptionsSync();
export const exitMiniGame = (success?: () => void, fail?: Fail, complete?: () => void) =>
    wx.exitMiniProgram({ success, fail, complete });

/**
 * These four pass the listener on unchanged, so the function given to `onShow` or `onHide` is the
 * one to give to `offShow` or `offHide`.
 */
export const onShow: typeof wx.onShow = (listener) => wx.onShow(listener);
export const onHide: typeof wx.onHide = (listener) => wx.onHide(listener);
export const offShow: typeof wx.offShow = (listener) => wx.offShow(listener);
export const offHide: typeof wx.offHide = (listener) => wx.offHide(listener);

export const startAccelerometer = (listener?: Motion, interval = 'normal') => {
    // Without a listener, the sensor isn't started either.
    if (!listener) return;
    // Subscribes before the start, so that the first reading has a receiver.
    wx.onAccelerometerChange(({ x, y, z }) => listener(x, y, z));
    wx.startAccelerometer({ interval });
};
export const stopAccelerometer = (success?: () => void, fail?: Fail) => wx.stopAccelerometer({ success, fail });

export const getSystemInfoSync = () => wx.getSystemInfoSync();
export const getBatteryInfo = (listener: (level: number, isCharging: boolean) => void, fail?: Fail) =>
    wx.getBatteryInfo({ success: ({ level, isCharging }) => listener(level, isCharging), fail });
export const memWarning = (listener?: Parameters<typeof wx.onMemoryWarning>[0]) =>
    listener && wx.onMemoryWarning(listener);
/**
 * Any value other than `long`, including none, gives the short vibration.
 */
export const vibrate = (kind?: string) => (kind === 'long' ? wx.vibrateLong() : wx.vibrateShort());

export const getUserInfo = (success: Answer['success'], fail?: Fail, withCredentials?: boolean) =>
    wx.getUserInfo({ withCredentials, success, fail });
export const userInfoAuthBtn = (type: string, content: string, style: object) =>
    wx.createUserInfoButton(face(type, content, style));
export const createFeedbackBtn = (type: string, content: string, style: object) =>
    wx.createFeedbackButton(face(type, content, style));
export const requestLocationAuth = (success: Answer['success'], fail?: Fail) =>
    wx.authorize({ scope: 'scope.userLocation', success, fail });

export const createBannerAd = (adUnitId: string, style: object) => wx.createBannerAd({ adUnitId, style });
export const createVideoAd = (adUnitId: string) => wx.createRewardedVideoAd({ adUnitId });

/** Buys coins of the host, ten per unit of `amount`. */
export const midasPay = (amount: number, success: Answer['success'], fail?: Fail) =>
    wx.requestMidasPayment({
        mode: 'game',
        env: 1,
        offerId: Env.get('midas_offer_id'),
        currencyType: 'CNY',
        platform: 'android',
        buyQuantity: amount * 10,
        zoneId: '1',
        success,
        fail,
    });

const queryOf = (info: unknown) => {
    if (typeof info !== 'object' || info === null) {
        console.error('shareAppMessage: info must be an object');
        return {};
    }
    // `{ id: 7, from: 'x' }` becomes `id=7&from=x`. Keys and values are inserted unencoded, so the
    // caller has to encode any that contain `&` or `=`.
    const query = Object.entries(info).map(([key, value]) => `${key}=${value}`);
    // An empty object gives no `query` property at all.
    return query.length ? { query: query.join('&') } : {};
};

export const shareAppMessage = (info: object, title?: string, imageUrl?: string, imageUrl2?: string) => {
    // The second image takes precedence. An empty string counts as not given.
    const image = imageUrl2 || imageUrl;
    // Spreading an empty string or `undefined` adds nothing, so the host sees no `title` or
    // `imageUrl` property instead of an empty one.
    wx.shareAppMessage({ ...queryOf(info), ...(title && { title }), ...(image && { imageUrl: image }) });
};

/**
 * On iPhones, a status bar of 44 gives 40, one of 20 gives 20, and a lower one gives 0. Elsewhere
 * the top of the safe area is used. If that is 0 or unknown, a status bar of 36 gives 36, but one
 * of 24 gives 0, since only heights above 30 count as a notch.
 */
const notchOf = ({ model, statusBarHeight, safeArea }: HostSystemInfo) => {
    if (/iphone/i.test(model)) return statusBarHeight > 20 ? 40 : statusBarHeight === 20 ? 20 : 0;
    return safeArea?.top || (statusBarHeight > 30 ? statusBarHeight : 0);
};

export const getNotchInfo = () => {
    const info = wx.getSystemInfoSync();
    return { width: info.screenWidth, height: info.screenHeight, notchHeight: notchOf(info) };
};

export const loadFont = (path: string) => wx.loadFont(path);

/** Succeeds only if the host returns a code. */
export const login = (success: (code: string) => void, fail?: (reason: unknown) => void) =>
    wx.login({ success: (result) => (result.code ? success(result.code) : fail?.(result)), fail });

export const triggerGC = () => wx.triggerGC();

// Runs when the module loads: from then on, a call of the global `close` exits the mini-game.
// Arguments of `close` are ignored.
globalThis.close = () => exitMiniGame();
