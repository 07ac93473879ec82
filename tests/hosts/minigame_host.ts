/**
 * A mini-game host made of what a worker has. A worker knows no page at all, and what it has beyond a mini-game host is
 * taken away before the game runs: so whatever the game does here it does with the canvas and the host object alone.
 */
import type { Answer, HostTouchEvent, MiniGameHost } from 'zu_sys/host/minigame';
import { bare, imageOf, makeCanvas } from './pictures';

export interface Device {
    canvas: OffscreenCanvas;
    ratio: number;
    /** Address below which the game's package lies. */
    package: string;
    /** What earlier starts have left on the device. */
    files: Map<string, Uint8Array>;
    storage: Map<string, string>;
    /** Bytes that the device has room for. */
    room: number;
    /** Names of sub-packages that fail, and how often. */
    broken: Record<string, number>;
}

type Listener = (event: never) => void;

const scope = self as unknown as Record<string, unknown>;
const { fetch, FontFace, WebSocket, XMLHttpRequest, crypto, postMessage } = self;
const { WebAssembly, TextDecoder, TextEncoder, URL, AbortController } = globalThis;
const fonts = (self as unknown as { fonts: FontFaceSet }).fonts;
const listeners = new Map<string, Set<Listener>>();
const user = 'wxfile://usr';
const temporary = 'wxfile://tmp';

let device: Device;
let downloads = 0;

const tellAll = (all: Iterable<Listener>, event: unknown = {}) => {
    for (const listener of [...all]) listener(event as never);
};

const tell = (name: string, event: unknown) => tellAll(listeners.get(name) ?? [], event);

const settle = <T>(options: Answer<T> | undefined, work: () => T | Promise<T>) => {
    Promise.resolve()
        .then(work)
        .then(
            (value) => options?.success?.(value),
            (error) => options?.fail?.({ errMsg: String(error?.message ?? error) }),
        )
        .then(() => options?.complete?.());
};

const packageFile = (path: string): Uint8Array<ArrayBuffer> => {
    const request = new XMLHttpRequest();
    request.open('GET', `${device.package}/${path.replace(/^\.?\//, '')}`, false);
    request.responseType = 'arraybuffer';
    request.send();
    if (request.status !== 200) throw new Error(`no such file in the package: ${path}`);
    return new Uint8Array(request.response);
};

// ---- files

const folders = new Set([user, temporary]);
const parentOf = (path: string) => path.slice(0, path.lastIndexOf('/'));
const clean = (path: string) => path.replace(/\/$/, '');
const usedRoom = () => [...device.files.values()].reduce((sum, { length }) => sum + length, 0);

const read = (path: string) => {
    const bytes = path.includes('://') ? device.files.get(path) : packageFile(path);
    if (!bytes) throw new Error(`no such file or directory, open ${path}`);
    return bytes;
};

const write = (path: string, data: ArrayBuffer | string) => {
    if (!folders.has(parentOf(path))) throw new Error(`no such file or directory, open ${path}`);
    const bytes = typeof data === 'string' ? new TextEncoder().encode(data) : new Uint8Array(data.slice(0));
    if (usedRoom() - (device.files.get(path)?.length ?? 0) + bytes.length > device.room) {
        throw new Error('the maximum size of the file storage limit is exceeded');
    }
    device.files.set(path, bytes);
};

const isThere = (path: string) => device.files.has(path) || folders.has(clean(path));
const below = (path: string, names: Iterable<string>) => [...names].filter((name) => name.startsWith(`${path}/`));

const makeFolder = (path: string, isDeep?: boolean) => {
    if (isDeep && parentOf(path).length > user.length) makeFolder(parentOf(path), true);
    if (!folders.has(parentOf(path))) throw new Error(`no such file or directory, mkdir ${path}`);
    folders.add(path);
};

const remove = (path: string) => {
    if (!device.files.delete(path)) throw new Error(`no such file or directory, unlink ${path}`);
};

const removeFolder = (path: string) => {
    if (!folders.has(clean(path))) throw new Error(`no such file or directory, rmdir ${path}`);
    for (const name of below(clean(path), device.files.keys())) device.files.delete(name);
    for (const name of [clean(path), ...below(clean(path), folders)]) if (name !== user) folders.delete(name);
};

const list = (path: string) => {
    const inside = [...below(clean(path), device.files.keys()), ...below(clean(path), folders)];
    return [...new Set(inside.map((name) => name.slice(clean(path).length + 1).split('/')[0]))];
};

const statOf = (path: string) => {
    if (!isThere(path)) throw new Error(`no such file or directory, stat ${path}`);
    const bytes = device.files.get(path);
    return { size: bytes?.length ?? 0, isFile: () => !!bytes, isDirectory: () => !bytes };
};

const decode = (bytes: Uint8Array, encoding?: string) =>
    encoding ? new TextDecoder().decode(bytes) : (bytes.slice().buffer as ArrayBuffer);

const files: ReturnType<MiniGameHost['getFileSystemManager']> = {
    accessSync: (path) => void statOf(path),
    mkdirSync: makeFolder,
    readdir: (options) => settle(options, () => ({ files: list(options!.dirPath) })),
    readdirSync: list,
    readFile: (options) => settle(options, () => ({ data: decode(read(options!.filePath), options!.encoding) })),
    readFileSync: (path, encoding) => decode(read(path), encoding),
    rmdir: (options) => settle(options, () => removeFolder(options!.dirPath)),
    rmdirSync: removeFolder,
    stat: (options) => settle(options, () => ({ stats: statOf(options!.path) })),
    statSync: statOf,
    unlink: (options) => settle(options, () => remove(options!.filePath)),
    unlinkSync: remove,
    writeFile: (options) => settle(options, () => write(options!.filePath, options!.data)),
    writeFileSync: write,
};

// ---- pictures, letters, sounds

const makeImage = () =>
    imageOf(async (path) => (/^https?:/.test(path) ? (await fetch(path)).arrayBuffer() : read(path).slice()));

/** The name that a font gives to its family. */
const familyOf = (font: Uint8Array) => {
    const view = new DataView(font.buffer, font.byteOffset, font.byteLength);
    const tables = Array.from({ length: view.getUint16(4) }, (_, i) => 12 + 16 * i);
    const names = tables.find((at) => view.getUint32(at) === 0x6e616d65);
    if (!names) return null;
    const start = view.getUint32(names + 8);
    for (let i = 0; i < view.getUint16(start + 2); i++) {
        const at = start + 6 + 12 * i;
        if (view.getUint16(at) !== 3 || view.getUint16(at + 6) !== 1) continue;
        const from = start + view.getUint16(start + 4) + view.getUint16(at + 10);
        return new TextDecoder('utf-16be').decode(font.subarray(from, from + view.getUint16(at + 8)));
    }
    return null;
};

const loadFont = (path: string) => {
    const bytes = read(path).slice();
    const family = familyOf(bytes);
    if (family) {
        const face = new FontFace(family, bytes);
        fonts.add(face);
        face.load();
    }
    return family;
};

const makeAudio = () => {
    const ends: Listener[] = [];
    return {
        src: '',
        loop: false,
        volume: 1,
        startTime: 0,
        currentTime: 0,
        duration: 1,
        play() {
            postMessage({ played: this.src });
            if (!this.loop) setTimeout(() => tellAll(ends), 100);
        },
        pause() {},
        stop() {},
        destroy() {},
        onEnded: (listener: Listener) => ends.push(listener),
        onError() {},
    };
};

// ---- the net

const request: MiniGameHost['request'] = (options) => {
    const control = new AbortController();
    const { url, method, header, data, responseType } = options;
    settle(options, async () => {
        const body = data as BodyInit | undefined;
        const answer = await fetch(url, { method, headers: header, body, signal: control.signal });
        const content = responseType === 'arraybuffer' ? await answer.arrayBuffer() : await answer.text();
        return { data: content, statusCode: answer.status, header: Object.fromEntries(answer.headers) };
    });
    return { abort: () => control.abort() };
};

const downloadFile: MiniGameHost['downloadFile'] = (options) => {
    settle(options, async () => {
        const answer = await fetch(options.url);
        const path = options.filePath ?? `${temporary}/${downloads++}`;
        if (answer.ok) write(path, await answer.arrayBuffer());
        return { statusCode: answer.status, [options.filePath ? 'filePath' : 'tempFilePath']: path };
    });
    return { abort() {} };
};

const connectSocket: MiniGameHost['connectSocket'] = ({ url, protocols }) => {
    const socket = new WebSocket(url, protocols);
    socket.binaryType = 'arraybuffer';
    return {
        send: ({ data }) => socket.send(data),
        close: () => socket.close(),
        onOpen: (listener) => socket.addEventListener('open', () => listener({})),
        onClose: (listener) => socket.addEventListener('close', ({ code, reason }) => listener({ code, reason })),
        onError: (listener) => socket.addEventListener('error', () => listener({ errMsg: 'the line is dead' })),
        onMessage: (listener) => socket.addEventListener('message', ({ data }) => listener({ data })),
    };
};

// ---- packages

const modules = new Map<string, { exports: unknown }>();

const join = (folder: string, path: string) => new URL(path, `http://package/${folder}`).pathname.slice(1);

const runFile = (path: string): unknown => {
    const known = modules.get(path);
    if (known) return known.exports;
    const module = { exports: {} };
    modules.set(path, module);
    const text = new TextDecoder().decode(packageFile(path));
    const require = (name: string) => runFile(join(path, name));
    new Function('require', 'module', 'exports', `${text}\n//# sourceURL=${path}`)(require, module, module.exports);
    return module.exports;
};

const loadSubpackage: MiniGameHost['loadSubpackage'] = (options) => {
    settle(options, () => {
        const left = device.broken[options.name] ?? 0;
        device.broken[options.name] = left - 1;
        if (left > 0) throw new Error('the package has got lost');
        const { subpackages } = JSON.parse(new TextDecoder().decode(packageFile('game.json')));
        const found = subpackages.find(({ name }: { name: string }) => name === options.name);
        runFile(`${found.root}game.js`);
    });
    return { abort() {} };
};

// ---- the rest

const storageLimit = 10 * 1024 * 1024;

const setStorage = (key: string, data: unknown) => {
    const text = JSON.stringify(data);
    const others = [...device.storage].reduce((sum, [name, { length }]) => sum + (name === key ? 0 : length), 0);
    if (others + text.length > Math.min(storageLimit, device.room)) throw new Error('exceed storage max size 10Mb');
    device.storage.set(key, text);
};

const getStorage = (key: string) => {
    const text = device.storage.get(key);
    if (text === undefined) throw new Error('data not found');
    return { data: JSON.parse(text) };
};

const systemInfo = () => ({
    brand: 'Stand-in',
    model: 'A phone',
    pixelRatio: device.ratio,
    screenWidth: device.canvas.width / device.ratio,
    screenHeight: device.canvas.height / device.ratio,
    statusBarHeight: 20,
    language: 'zh_CN',
    system: 'Android 14',
    platform: 'android',
    benchmarkLevel: 30,
});

const calls: Partial<MiniGameHost> = {
    env: { USER_DATA_PATH: user },
    getFileSystemManager: () => files,
    getSystemInfo: (options) => settle(options, systemInfo),
    triggerGC() {},
    exitMiniProgram: () => postMessage({ exit: true }),
    getRandomValues: (options) =>
        settle(options, () => ({ randomValues: crypto.getRandomValues(new Uint8Array(options!.length)).buffer })),
    createCanvas: () => makeCanvas(),
    createImage: makeImage,
    createInnerAudioContext: makeAudio as unknown as MiniGameHost['createInnerAudioContext'],
    loadFont,
    request,
    downloadFile,
    connectSocket,
    loadSubpackage,
    getStorage: (options) => settle(options, () => getStorage(options!.key)),
    getStorageSync: (key) => (device.storage.has(key) ? getStorage(key).data : ''),
    setStorage: (options) => settle(options, () => setStorage(options!.key, options!.data)),
    setStorageSync: setStorage,
    removeStorage: (options) => settle(options, () => void device.storage.delete(options!.key)),
    removeStorageSync: (key) => void device.storage.delete(key),
    getStorageInfo: (options) => settle(options, () => ({ keys: [...device.storage.keys()] })),
    getStorageInfoSync: () => ({ keys: [...device.storage.keys()] }),
    showModal(options) {
        postMessage({ notice: `${options!.title}: ${options!.content}` });
        listeners.set('confirm', new Set([() => settle(options, () => ({ confirm: true }))]));
    },
};

/** Calls that only take listeners, "onShow" for one, and calls whose answer nobody needs. */
const others = (name: string) => {
    const event = /^(on|off)([A-Z]\w+)/.exec(name);
    if (!event) return (options?: Answer) => settle(options, () => ({}));
    const set = listeners.get(event[2]) ?? new Set();
    listeners.set(event[2], set);
    return (listener: Listener) => (event[1] === 'on' ? set.add(listener) : set.delete(listener));
};

const wx = new Proxy(calls as Record<string, unknown>, {
    get: (target, name: string) => target[name] ?? others(name),
    has: (target, name) => name in target,
});

const beyond = [
    ...['XMLHttpRequest', 'fetch', 'Request', 'Response', 'Headers', 'WebSocket', 'EventSource', 'indexedDB', 'caches'],
    ...['navigator', 'location', 'crypto', 'importScripts', 'Worker', 'BroadcastChannel', 'postMessage', 'fonts'],
    ...['FontFace', 'OffscreenCanvas', 'createImageBitmap', 'ImageBitmap', 'URL', 'TextDecoder', 'TextEncoder', 'atob'],
    ...['btoa', 'WebAssembly', 'addEventListener', 'removeEventListener', 'constructor', 'onmessage'],
];

const hide = (name: string) =>
    Object.defineProperty(self, name, { value: undefined, configurable: true, writable: true });

const start = (given: Device) => {
    device = given;
    for (const path of device.files.keys()) {
        for (let folder = parentOf(path); folder.length > user.length; folder = parentOf(folder)) folders.add(folder);
    }
    let hasScreen = false;
    calls.getSystemInfoSync = systemInfo;
    calls.createCanvas = () => {
        const canvas = hasScreen ? makeCanvas() : bare(device.canvas);
        hasScreen = true;
        return canvas as unknown as HTMLCanvasElement;
    };
    scope.wx = wx;
    scope.WXWebAssembly = {
        ...WebAssembly,
        Memory: WebAssembly.Memory,
        Table: WebAssembly.Table,
        Instance: WebAssembly.Instance,
        instantiate: (path: string, imports: WebAssembly.Imports) =>
            WebAssembly.instantiate(packageFile(path), imports),
    };
    beyond.forEach(hide);
    runFile('game.js');
};

const orders: Record<string, (value: never) => void> = {
    start,
    touch: ({ name, event }: { name: string; event: HostTouchEvent }) => tell(name, event),
    tell: (name: string) => tell(name, {}),
    keep: () => postMessage({ files: device.files, storage: device.storage }),
};

self.addEventListener('message', ({ data }) => {
    for (const [name, value] of Object.entries(data)) orders[name]?.(value as never);
});
