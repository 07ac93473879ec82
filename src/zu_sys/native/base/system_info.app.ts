import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';
import { BenchLevel, canRun, readUserAgent, type SystemInfo } from '../util/system';

export { AppName, BenchLevel, readUserAgent, type SystemInfo } from '../util/system';

type Same = Omit<SystemInfo, 'safeArea' | 'app' | 'platform' | 'device' | 'benchLevel' | 'colorDepth'>;

/** Device information from the app, with sizes in physical pixels. */
type DeviceInfo = Same & Record<`safearea_${'left' | 'right' | 'top' | 'bottom'}`, number>;

/** Returns the speed of known iPhones. Newer ones are measured like all other devices. */
const speedOfPhone = (model: string) => {
    const kind = Number(/^iPhone(\d+),\d+$/.exec(model)?.[1] ?? Number.NaN);
    if (kind < 10) return BenchLevel.Low;
    if (kind === 10) return BenchLevel.Middle;
    return kind <= 13 ? BenchLevel.High : BenchLevel.Unkown;
};

const speedOf = (platform: string | undefined, model: string) => {
    if (!canRun()) return BenchLevel.CantRun;
    return platform === 'ios' ? speedOfPhone(model) : BenchLevel.Unkown;
};

const readInfo = (answer: unknown): SystemInfo => {
    const { safearea_left, safearea_right, safearea_top, safearea_bottom, ...info } = answer as DeviceInfo;
    const ratio = info.pixelRatio;
    const [left, top] = [safearea_left, safearea_top].map((edge) => Math.ceil(edge / ratio));
    const [right, bottom] = [safearea_right, safearea_bottom].map((edge) => Math.floor(edge / ratio));
    const host = readUserAgent(navigator.userAgent);
    return {
        ...info,
        safeArea: { left, right, top, bottom, width: right - left, height: bottom - top },
        screenWidth: Math.ceil(info.screenWidth / ratio),
        screenHeight: Math.ceil(info.screenHeight / ratio),
        statusBarHeight: Math.ceil(info.statusBarHeight / ratio),
        colorDepth: 24,
        ...host,
        benchLevel: speedOf(host.platform, info.model),
    };
};

export const getSystemInfo = methodWithReply(Native.App, 'getInfo', readInfo);
export const getVersionName = methodWithReply(Native.App, 'getVersionName', String);
export const getDeviceID = methodWithReply(Native.App, 'getDeviceID', String);
