/*
 * Reads facts about the browser and device, and changes the page around the canvas: cookies, style
 * sheets and a few measurements. The fingerprint and user agent functions read `navigator` and
 * `screen` anew on each call, while `supported` and `durations` keep their first result for the
 * life of the page. `loadCssNode` and `checkWebpFeature` answer later, through a callback. Several
 * functions need a page that is already there: `document.head` for adding sheets, `document.body`
 * for looking up style properties.
 */
import { murmurhash3_32s } from 'zu_utils/util/hash';

// Functions for web pages. The GUI itself draws on a canvas.

export const ConnectionType = ['unknown', 'ethernet', 'wifi', '2g', '3g', '4g', 'none', 'other'];
/**
 * Index of 'other' in `ConnectionType`; 'none' is 6.
 */
const NO_CONNECTION = 7;

type Connected = Record<'connection' | 'mozConnection' | 'webkitConnection', { type?: unknown } | undefined>;

/**
 * Passes on the browser's `type` unchanged. In the Network Information API that is a string such
 * as 'wifi', so callers must be ready for both a string and an index. The result is undefined if
 * the connection object has no `type`.
 */
export function getConnectionType(): unknown {
    const { connection, mozConnection, webkitConnection } = navigator as unknown as Connected;
    const found = connection ?? mozConnection ?? webkitConnection;
    return found ? found.type : NO_CONNECTION;
}

type Point = { x: number; y: number };

/**
 * Adds the element's offset from `ancestor` to `point`. Returns undefined if `ancestor` isn't one of the element's
 * offset parents.
 */
export function offsetPos(element: HTMLElement, ancestor: Element, point: Point): Point | undefined {
    // Each `offsetLeft` and `offsetTop` counts from the next offset parent, so the sums add up
    // step by step: 10 inside a box that is at 20 inside `ancestor` gives 30. `point` is changed
    // in place, even when the result is undefined. Passing the element itself as `ancestor` finds
    // nothing, because only its parents are compared.
    for (let at: HTMLElement | null = element; at; at = at.offsetParent as HTMLElement | null) {
        point.x += at.offsetLeft;
        point.y += at.offsetTop;
        if (at.offsetParent === ancestor) return point;
    }
    return undefined;
}

/**
 * The computed style is live and read-only. Only the fallback, the inline style, could be written
 * to, so callers should just read from the result.
 */
export const getStyle = (element: HTMLElement): CSSStyleDeclaration =>
    globalThis.getComputedStyle?.(element) ?? element.style;

// ---- cookies

const TEN_YEARS = 315360000;
const EXPIRED = 'Thu, 01 Jan 1970 00:00:00 GMT';

export function setCookie(
    name: string,
    value: string,
    seconds?: number,
    path = '/',
    domain?: string,
    isSecure?: boolean,
) {
    if (!navigator.cookieEnabled) throw new Error("sorry! cookie can't use!");
    // Encoding keeps ';' and '=' in a name or value from ending the part early. `path` and
    // `domain` are inserted as given.
    const parts = [`${encodeURIComponent(name)}=${encodeURIComponent(value)}`];
    // Without `seconds` the cookie gets no expiry and lasts for the browser session. 0 is falsy
    // and therefore means ten years: 315360000 s is 3650 days of 86400 s.
    if (seconds !== undefined) {
        parts.push(`expires=${new Date(Date.now() + (seconds || TEN_YEARS) * 1000).toUTCString()}`);
    }
    parts.push(`path=${path}`);
    if (domain) parts.push(`domain=${domain}`);
    if (isSecure) parts.push('secure');
    // biome-ignore lint/suspicious/noDocumentCookie: many phones lack the Cookie Store API
    document.cookie = parts.join(';');
}

export function getCookie(name: string): string | undefined {
    const { cookie } = document;
    const start = cookie.indexOf(`${encodeURIComponent(name)}=`);
    if (start < 0) return undefined;
    // The value runs from the '=' to the next ';'. For 'a=1; b=x%20y' and the name b, `start` is
    // 5, the '=' is at 6, and 'x%20y' is decoded to 'x y'. A malformed percent sequence, which
    // other code may have written, makes `decodeURIComponent` throw.
    return decodeURIComponent(cookie.slice(cookie.indexOf('=', start) + 1).split(';')[0]);
}

/**
 * The name is written as given, without encoding, so it has to be in the form that
 * `document.cookie` holds. `clearCookie` passes names in that form.
 */
export function delCookie(name: string) {
    // biome-ignore lint/suspicious/noDocumentCookie: many phones lack the Cookie Store API
    document.cookie = `${name}=0;expires=${EXPIRED}`;
}

export function clearCookie() {
    // The lookahead leaves the '=' out of the match: 'a=1; b=2' gives a and b. HttpOnly cookies
    // don't show up in `document.cookie`, so they aren't among the names.
    const names = document.cookie.match(/[^ =;]+(?==)/g) ?? [];
    for (const name of names.reverse()) delCookie(name);
}

// ---- browser and device

type OldWindow = { openDatabase?: unknown } & Record<'sessionStorage' | 'localStorage' | 'indexedDB', unknown>;
type OldNavigator = { cpuClass?: string; doNotTrack?: string | null };

/** Whether the browser has this feature. Some browsers throw if it exists but is blocked. */
function has(name: keyof OldWindow): boolean {
    try {
        return Boolean((globalThis as unknown as OldWindow)[name]);
    } catch {
        return true;
    }
}

/**
 * The longer side comes first, so turning a phone doesn't change the result: 390 x 844 and 844 x
 * 390 both give [844, 390].
 */
const screenSides = () => [screen.width, screen.height].sort((a, b) => b - a);

/**
 * The order and number of the parts belong to the result: adding, removing or moving one changes
 * the hash of every device. The time zone offset is that of today, so the hash also changes with
 * daylight saving time.
 */
export function fingerPrint(): number {
    const { userAgent: agent, language, platform } = navigator;
    const { cpuClass, doNotTrack } = navigator as OldNavigator;
    const parts = [
        ...[agent, language, screen.colorDepth, screenSides().join('x'), new Date().getTimezoneOffset()],
        ...[has('sessionStorage'), has('localStorage'), has('indexedDB')],
        ...[typeof (globalThis as unknown as OldWindow).openDatabase, cpuClass, platform, doNotTrack],
    ];
    // `join` writes undefined and null as empty text, so a missing `cpuClass` still keeps its
    // place between two separators.
    return murmurhash3_32s(parts.join('###'), 0);
}

/**
 * The exact text is part of the fingerprint. Any edit gives every device a new image.
 */
const SAMPLE = '0123456789_abcdefghijklmnopqrstuvwxwz';
const PNG = 'data:image/png;base64,';

/** Returns an image that each kind of device draws slightly differently. */
export function canvasFingerPrint(): string {
    const canvas = document.createElement('canvas');
    const context = canvas.getContext('2d')!;
    context.textBaseline = 'top';
    context.font = "14px 'Arial'";
    context.fillStyle = '#f60';
    context.fillRect(1, 1, 100, 20);
    // The rectangle reaches down to y = 21 and the stroked text starts at y = 17 with 70% opacity,
    // so the two overlap and their colours blend.
    context.fillStyle = '#069';
    context.fillText(SAMPLE, 2, 2);
    context.strokeStyle = 'rgba(102, 204, 0, 0.7)';
    context.strokeText(SAMPLE, 2, 17);
    return canvas.toDataURL().replace(PNG, '');
}

type Named = { name: string; version: string; [more: string]: string };
export interface AgentInfo {
    browser?: Named;
    engine?: Named;
    os?: Named;
    screen?: { colorDepth: number; height: number; width: number };
    timezone_offset?: number;
    language?: string;
    device?: { type: 'mobile' | 'pc'; platform: string };
    mobile?: boolean;
}

const unknown = (): Named => ({ name: 'unknown', version: '0.0' });
/**
 * `key` becomes part of a regular expression, so it may hold a pattern such as `[/ ]`. The text
 * must already be in lower case. 'iphone os 16_5' with the key 'iphone os ' gives '16.5', and no
 * match gives '0.0'.
 */
const versionAfter = (text: string, key: string) =>
    new RegExp(`${key}([\\d._]+)`).exec(text)?.[1].replaceAll('_', '.') ?? '0.0';

/** A user agent can contain several of these keys: the last one in this list counts. */
const browsers: [key: string, name: string][] = [
    ['chrome', 'chrome'],
    ['msie', 'ie'],
    ['firefox', 'firefox'],
    ['opr', 'opera'],
    ['micromessenger', 'micromessenger'],
    ['mqqbrowser', 'mqqbrowser'],
    ['ucbrowser', 'ucbrowser'],
];

/**
 * Safari is only the first guess, because Chrome and many others name it too. An agent with
 * 'chrome/120.0', 'safari/537.36' and 'micromessenger/8.0' is set to safari, then chrome, and ends
 * as micromessenger 8.0.
 */
function browserOf(text: string): Named {
    const found = unknown();
    if (text.includes('safari')) {
        Object.assign(found, {
            name: 'safari',
            version: versionAfter(text, text.includes('mobile') ? 'version/' : 'safari/'),
        });
    }
    for (const [key, name] of browsers) {
        if (text.includes(key)) Object.assign(found, { name, version: versionAfter(text, `${key}[/ ]`) });
    }
    // Also stores the version under the browser's name, as in { name: 'chrome', version: '120.0',
    // chrome: '120.0' }, so a caller can test `browser.chrome` directly.
    found[found.name] = found.version;
    return found;
}

/**
 * The order matters: WebKit agents contain 'like gecko', and so does Internet Explorer 11, which
 * also names trident. Gecko can therefore only be tested last.
 */
function engineOf(text: string): Named {
    if (text.includes('trident')) return { name: 'trident', version: versionAfter(text, 'trident/') };
    if (text.includes('webkit')) return { name: 'webkit', version: versionAfter(text, 'applewebkit/') };
    return text.includes('gecko') ? { name: 'gecko', version: versionAfter(text, 'gecko/') } : unknown();
}

/**
 * Maps Windows NT versions to product names. Versions not listed keep their NT number, so '10.0'
 * stays '10.0'.
 */
const windowsVersions: Record<string, string> = { '6.1': '7', '6.2': '8' };

function systemOf(text: string): Named {
    if (text.includes('windows')) {
        const version = versionAfter(text, 'windows nt ');
        return { name: 'windows', version: windowsVersions[version] ?? version };
    }
    if (text.includes('iphone os')) return { name: 'ios', version: versionAfter(text, 'iphone os ') };
    return text.includes('android') ? { name: 'android', version: versionAfter(text, 'android ') } : unknown();
}

export function userAgent(info: AgentInfo = {}): AgentInfo {
    const text = navigator.userAgent.toLowerCase();
    // The longer side becomes `height` whatever the orientation: a 1920 x 1080 monitor gives
    // height 1920 and width 1080.
    const [height, width] = screenSides();
    const type = text.includes('mobile') ? 'mobile' : 'pc';
    info.browser = browserOf(text);
    info.engine = engineOf(text);
    // `os` and `mobile` keep a value that the caller has already set in `info`. The other fields
    // are overwritten.
    info.os ??= systemOf(text);
    info.screen = { colorDepth: screen.colorDepth, height, width };
    info.timezone_offset = new Date().getTimezoneOffset();
    info.language = navigator.language;
    info.device = { type, platform: navigator.platform };
    info.mobile ??= type === 'mobile';
    return info;
}

// ---- style sheets

export function addCssNode(text: string): HTMLStyleElement {
    const node = document.createElement('style');
    node.textContent = text;
    document.head.append(node);
    return node;
}

export function loadCssNode(url: string, callback: (link: HTMLLinkElement) => void): HTMLLinkElement {
    const link = document.createElement('link');
    // Clearing both handlers first makes sure that the callback runs once.
    const end = () => {
        link.onload = null;
        link.onerror = null;
        callback(link);
    };
    Object.assign(link, { charset: 'utf8', rel: 'stylesheet', type: 'text/css', href: url });
    link.onload = end;
    // The link is taken out before the callback runs, so the callback can tell a failure by
    // `link.isConnected` being false.
    link.onerror = () => {
        link.remove();
        end();
    };
    document.head.append(link);
    return link;
}

const supported = new Map<string, string>();
const prefixes = ['khtml', 'o', 'ms', 'moz', 'webkit'];

/** Returns the name of a style property in this browser, or an empty string. */
export function getSupportedProperty(name: string): string {
    let found = supported.get(name);
    // An empty string is a stored answer too, meaning not supported. Testing for falsy values
    // would search again on each call.
    if (found === undefined) {
        const camel = name.replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase());
        const { style } = document.body;
        found = [camel, ...prefixes.map((prefix) => prefix + camel)].find((one) => one in style) ?? '';
        supported.set(name, found);
    }
    return found;
}

/**
 * Filled by the first call of `getAniDuration` and never refreshed, so sheets added after that
 * call aren't taken into account.
 */
let durations: Map<string, number> | undefined;

function readDurations(): Map<string, number> {
    const found = new Map<string, number>();
    for (const sheet of [...document.styleSheets].reverse()) {
        for (const rule of [...rulesOf(sheet)].reverse()) {
            const [, number, unit] = /-duration :\s*(\d+)(s|ms)/.exec(rule.cssText) ?? [];
            const names = number ? (rule as CSSStyleRule).selectorText?.match(/\.[\w-]+/g) : undefined;
            for (const name of names ?? []) found.set(name.slice(1), Number(number) * (unit === 's' ? 1000 : 1));
        }
    }
    return found;
}

/** Returns the rules of a sheet. Sheets from other sites can't be read, so the list is empty for them. */
function rulesOf(sheet: CSSStyleSheet): ArrayLike<CSSRule> & Iterable<CSSRule> {
    try {
        return sheet.cssRules;
    } catch {
        return [];
    }
}

/** Returns the duration of an animation in milliseconds. If several of the classes have one, the last class counts. */
export function getAniDuration(classNames: string): number | undefined {
    durations ??= readDurations();
    const known = classNames.split(' ').filter((name) => durations!.has(name));
    // If no class is known the index is -1, and looking up undefined in the map gives undefined.
    return durations.get(known[known.length - 1]);
}

// ---- images

/** A tiny image of each kind of WebP, in Base64. */
const webp: Record<string, string> = {
    lossy: 'UklGRiIAAABXRUJQVlA4IBYAAAAwAQCdASoBAAEADsD+JaQAA3AAAAAA',
    lossless: 'UklGRhoAAABXRUJQVlA4TA0AAAAvAAAAEAcQERGIiP4HAA==',
    alpha: 'UklGRkoAAABXRUJQVlA4WAoAAAAQAAAAAAAAAAAAQUxQSAwAAAARBxAR/Q9ERP8DAABWUDggGAAAABQBAJ0BKgEAAQAAAP4AAA3AAP7mtQAAAA==',
    animation:
        'UklGRlIAAABXRUJQVlA4WAoAAAASAAAAAAAAAAAAQU5JTQYAAAD/////AABBTk1GJgAAAAAAAAAAAAAAAAAAAGQAAABWUDhMDQAAAC8AAAAQBxAREYiI/gcA',
};

export function checkWebpFeature(callback: (isKnown: Record<string, boolean>) => void) {
    const isKnown: Record<string, boolean> = {};
    for (const [kind, data] of Object.entries(webp)) {
        const image = new Image();
        const end = () => {
            // A browser that can't decode the image reports an error and leaves its size at 0, so
            // one handler serves both outcomes.
            isKnown[kind] = image.width > 0 && image.height > 0;
            // The images finish in any order. Each adds its own key, so only the fourth one finds
            // all four keys present and calls back.
            if (Object.keys(isKnown).length === Object.keys(webp).length) callback(isKnown);
        };
        image.onload = end;
        image.onerror = end;
        image.src = `data:image/webp;base64,${data}`;
    }
}
