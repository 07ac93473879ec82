/**
 * Finds out which host and device the page runs on. `readUserAgent` searches tables of marks in
 * order, and the first match wins. `describePage` joins its result with screen sizes from the
 * caller and fixed values for what it doesn't look up. `canRun` is a separate, cached test that,
 * unlike `describePage`, also tries WebGL.
 */
export enum AppName {
    QQMinigame = 'qq_minigame',
    WXMinigame = 'wx_minigame',
    TTMinigame = 'tt_minigame',
    HWMinigame = 'hw_minigame',
    OPMinigame = 'op_minigame',
    VVMinigame = 'vv_minigame',
    Browser = 'browser',
    Webview = 'webview',
    Native = 'native',
    Unkown = 'unkown',
}

/** Speed of the device. */
export enum BenchLevel {
    /**
     * `describePage` reports this if its `canStart` is false.
     */
    CantRun = 'CantRun',
    /** The speed hasn't been measured, or the measurement failed. */
    Unkown = 'Unkown',
    Low = 'Low',
    Middle = 'Middle',
    High = 'High',
}

/** Information about the device. Sizes are in CSS pixels. */
export interface SystemInfo {
    /**
     * Edges are positions, not insets: a page of 400 by 800 has `right` 400 and `bottom` 800.
     */
    safeArea: { left: number; right: number; top: number; bottom: number; width: number; height: number };
    brand: string;
    model: string;
    pixelRatio: number;
    screenWidth: number;
    screenHeight: number;
    statusBarHeight: number;
    language: string;
    /**
     * Platform and version with a space between, such as 'ios 17_2'.
     */
    system: string;
    /**
     * `describePage` sets this and the following flags to false without asking the browser, so
     * false doesn't prove a refusal.
     */
    cameraAuthorized: boolean;
    locationAuthorized: boolean;
    microphoneAuthorized: boolean;
    notificationAuthorized: boolean;
    bluetoothEnabled: boolean;
    locationEnabled: boolean;
    wifiEnabled: boolean;
    colorDepth: number;
    app: AppName;
    /**
     * Undefined if the user agent matches none of the marks.
     */
    platform?: string;
    device: 'mobile' | 'pc';
    benchLevel: BenchLevel;
}

const appMarks: [string, AppName][] = [
    ['zu_webview', AppName.Webview],
    ['zu_native', AppName.Native],
];
/**
 * These marks take precedence over `platformMarks` and also settle the device, whatever else the
 * user agent says.
 */
const wrapperMarks: [string, string, 'mobile' | 'pc'][] = [
    ['zu_android', 'android', 'mobile'],
    ['zu_ios', 'ios', 'mobile'],
    ['zu_windows', 'windows', 'pc'],
];
/**
 * Android must come before Linux, because user agents of Android browsers usually name both.
 */
const platformMarks = [
    ['windows nt', 'windows'],
    ['iphone os', 'ios'],
    ['android', 'android'],
    ['linux', 'linux'],
];

/** Returns the kind of host and device that a user agent describes. */
export const readUserAgent = (userAgent: string) => {
    // The marks are in lower case, so 'ZU_WEBVIEW' matches only after this.
    const agent = userAgent.toLowerCase();
    // Looks only at the first element, so it serves all three tables.
    const has = ([mark]: [string, ...unknown[]] | string[]) => agent.includes(mark);
    const app = appMarks.find(has)?.[1] ?? AppName.Browser;
    const wrapper = wrapperMarks.find(has);
    if (wrapper) return { app, platform: wrapper[1], device: wrapper[2] };
    const device: SystemInfo['device'] = agent.includes('mobile') ? 'mobile' : 'pc';
    return { app, platform: platformMarks.find(has)?.[1], device };
};

/** Whether the game runs in the web view of the wrapper app. */
export const inWebview = () => readUserAgent(navigator.userAgent).app === AppName.Webview;

/**
 * Works on the raw user agent, hence the `i` flag. 'Windows NT 10.0' gives '10.0', and 'iPhone OS
 * 17_2' gives '17_2' with its underscore.
 */
const versionOf = (userAgent: string) => /(?:windows nt|android|iphone os) ([\d._]+)/i.exec(userAgent)?.[1] ?? '';

export const hasWebAssembly = () => typeof globalThis.WebAssembly?.instantiate === 'function';

const canDraw = () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 2, height: 2 });
    const gl = canvas.getContext('webgl');
    // Gives the context back at once instead of leaving it to garbage collection. `gl` remains an
    // object afterwards, so the result still holds.
    gl?.getExtension('WEBGL_lose_context')?.loseContext();
    return Boolean(gl);
};

/**
 * Undefined means not yet checked. A result of false is kept too, since `??=` replaces only null
 * and undefined.
 */
let runnable: boolean | undefined;

/** Whether the page has WebAssembly and WebGL. Checked only once, since browsers limit the number of WebGL contexts. */
export const canRun = () => {
    // Without WebAssembly, no canvas is created.
    runnable ??= hasWebAssembly() && canDraw();
    return runnable;
};

interface PageScreen {
    width: number;
    height: number;
    pixelRatio: number;
    colorDepth: number;
}

/** Returns what a web page can find out about the device. */
export const describePage = (
    { width, height, pixelRatio, colorDepth }: PageScreen,
    canStart = hasWebAssembly(),
): SystemInfo => {
    const userAgent = navigator.userAgent ?? '';
    const host = readUserAgent(userAgent);
    return {
        safeArea: { left: 0, right: width, top: 0, bottom: height, width, height },
        brand: '',
        model: '',
        pixelRatio,
        screenWidth: width,
        screenHeight: height,
        statusBarHeight: 0,
        language: navigator.language,
        system: `${host.platform ?? ''} ${versionOf(userAgent)}`,
        cameraAuthorized: false,
        locationAuthorized: false,
        microphoneAuthorized: false,
        notificationAuthorized: false,
        bluetoothEnabled: false,
        locationEnabled: false,
        wifiEnabled: false,
        colorDepth,
        ...host,
        benchLevel: canStart ? BenchLevel.Unkown : BenchLevel.CantRun,
    };
};
