/**
 * Stand-in for a mini-game host, in a worker. Before the game runs, it removes the browser functions that such hosts
 * don't have.
 */
import type { Answer, HostTouchEvent, HostUpdates, MiniGameHost } from 'zu_sys/host/minigame';
import { type Memory, makeDevice, settle, USER } from 'zu_sys/wx/device.fixture';
import { makeOld } from '../make_old';
import { bare, imageOf, makeCanvas } from './pictures';
import { makeSounds } from './sounds';

interface Device extends Memory {
    canvas: OffscreenCanvas;
    ratio: number;
    /** Address below which the game's package lies. */
    package: string;
    /** Value of `location.hash`; empty on a phone. */
    hash: string;
    /** Name of the host's global object: "wx", or "tt" on another host. */
    maker: string;
    /** How many more times a sub-package or a call of the host fails, by its name. */
    broken: Record<string, number>;
}

type Listener = (event: never) => void;

const scope = self as unknown as Record<string, unknown>;
const { fetch, FontFace, WebSocket, XMLHttpRequest, crypto, postMessage } = self;
const { WebAssembly, TextDecoder, URL, AbortController, Function } = globalThis;
const fonts = (self as unknown as { fonts: FontFaceSet }).fonts;
const listeners = new Map<string, Set<Listener>>();

let device: Device;
let memory: ReturnType<typeof makeDevice>;

const emit = (name: string, event: unknown = {}) => {
    for (const listener of [...(listeners.get(name) ?? [])]) listener(event as never);
};

const sounds = makeSounds({ readFile: (path) => memory.read(path), emit, report: (message) => postMessage(message) });

const isBroken = (name: string) => {
    if (!device.broken[name]) return false;
    device.broken[name]--;
    return true;
};

const packageFile = (path: string): Uint8Array<ArrayBuffer> => {
    const request = new XMLHttpRequest();
    request.open('GET', `${device.package}/${path.replace(/^\.?\//, '')}`, false);
    request.responseType = 'arraybuffer';
    request.send();
    if (request.status !== 200) throw new Error(`no such file in the package: ${path}`);
    return new Uint8Array(request.response);
};

// ---- images, fonts

const makeImage = () =>
    imageOf(async (path) => (/^https?:/.test(path) ? (await fetch(path)).arrayBuffer() : memory.read(path).slice()));

/** Returns the family name in a font file. */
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
    const bytes = memory.read(path).slice();
    const family = familyOf(bytes);
    if (family) {
        const face = new FontFace(family, bytes);
        fonts.add(face);
        face.load();
    }
    return family;
};

// ---- network

/** Functions that abort open requests and connections. Hosts do so before they suspend a game. */
const open = new Set<() => void>();

const request: MiniGameHost['request'] = (options) => {
    const control = new AbortController();
    const abort = () => control.abort();
    const { url, method, header, data, responseType } = options;
    open.add(abort);
    settle(options, async () => {
        try {
            const body = data as BodyInit | undefined;
            const answer = await fetch(url, { method, headers: header, body, signal: control.signal });
            const content = responseType === 'arraybuffer' ? await answer.arrayBuffer() : await answer.text();
            return { data: content, statusCode: answer.status, header: Object.fromEntries(answer.headers) };
        } finally {
            open.delete(abort);
        }
    });
    return { abort };
};

const downloadFile: MiniGameHost['downloadFile'] = (options) => {
    const control = new AbortController();
    const abort = () => control.abort();
    open.add(abort);
    settle(options, async () => {
        try {
            const answer = await fetch(options.url, { signal: control.signal });
            const { filePath } = options;
            if (!answer.ok) return { statusCode: answer.status };
            const data = await answer.arrayBuffer();
            if (!filePath) return { statusCode: answer.status, tempFilePath: memory.lend(data) };
            await memory.write(filePath, data);
            return { statusCode: answer.status, filePath };
        } finally {
            open.delete(abort);
        }
    });
    return { abort };
};

/** Address to which all sockets connect instead of the server: a dead one, or one that never answers. */
let detour: string | undefined;

const connectSocket: MiniGameHost['connectSocket'] = ({ url, protocols }) => {
    const socket = new WebSocket(detour ?? url, protocols);
    const close = () => socket.close();
    open.add(close);
    socket.addEventListener('close', () => open.delete(close));
    socket.binaryType = 'arraybuffer';
    return {
        send: ({ data }) => socket.send(data),
        close,
        onOpen: (listener) => socket.addEventListener('open', () => listener({})),
        onClose: (listener) => socket.addEventListener('close', ({ code, reason }) => listener({ code, reason })),
        onError: (listener) => socket.addEventListener('error', () => listener({ errMsg: 'the connection failed' })),
        onMessage: (listener) => socket.addEventListener('message', ({ data }) => listener({ data })),
    };
};

/** Suspends the game, timers included, by a synchronous request. The test answers it when the player returns. */
const suspend = () => {
    for (const end of [...open]) end();
    sounds.pauseAll();
    const waiting = new XMLHttpRequest();
    waiting.open('GET', `${device.package}/suspended`, false);
    waiting.send();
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
        if (isBroken(options.name)) throw new Error('the package cannot be loaded');
        const { subpackages } = JSON.parse(new TextDecoder().decode(packageFile('game.json')));
        const found = subpackages.find(({ name }: { name: string }) => name === options.name);
        runFile(`${found.root}game.js`);
    });
    return { abort() {} };
};

// ---- the rest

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
    env: { USER_DATA_PATH: USER },
    getFileSystemManager: () => memory.manager,
    getSystemInfo: (options) => settle(options, systemInfo),
    triggerGC() {},
    exitMiniProgram: () => postMessage({ exit: true }),
    getRandomValues: (options) =>
        settle(options, () => ({ randomValues: crypto.getRandomValues(new Uint8Array(options!.length)).buffer })),
    createCanvas: () => makeCanvas(),
    createImage: makeImage,
    ...sounds.calls,
    getUpdateManager: () => updates,
    loadFont,
    request,
    downloadFile,
    connectSocket,
    loadSubpackage,
    showModal(options) {
        postMessage({ notice: `${options!.title}: ${options!.content}` });
        listeners.set('confirm', new Set([() => settle(options, () => ({ confirm: true }))]));
    },
};

/** Returns a default host call: `on...` adds a listener, `off...` removes it, others succeed without a result. */
const defaultCall = (name: string) => {
    const event = /^(on|off)([A-Z]\w+)/.exec(name);
    if (!event) return (options?: Answer) => settle(options, () => ({}));
    const set = listeners.get(event[2]) ?? new Set();
    listeners.set(event[2], set);
    return (listener: Listener) => (event[1] === 'on' ? set.add(listener) : set.delete(listener));
};

const updates = {
    onCheckForUpdate: defaultCall('onCheckForUpdate'),
    onUpdateReady: defaultCall('onUpdateReady'),
    onUpdateFailed: defaultCall('onUpdateFailed'),
    applyUpdate: () => postMessage({ updated: true }),
} as HostUpdates;

const refuse = (options?: Answer) =>
    settle(options, () => {
        throw new Error('the system is busy');
    });

const wx = new Proxy(calls as Record<string, unknown>, {
    get: (target, name: string) => (isBroken(name) ? refuse : (target[name] ?? defaultCall(name))),
    has: (target, name) => name in target,
});

const REMOVED = [
    ...['XMLHttpRequest', 'fetch', 'Request', 'Response', 'Headers', 'WebSocket', 'EventSource', 'indexedDB', 'caches'],
    ...['navigator', 'location', 'crypto', 'importScripts', 'Worker', 'BroadcastChannel', 'postMessage', 'fonts'],
    ...['FontFace', 'OffscreenCanvas', 'createImageBitmap', 'ImageBitmap', 'URL', 'TextDecoder', 'TextEncoder', 'atob'],
    ...['queueMicrotask', 'AbortController', 'AbortSignal', 'Blob', 'MessageChannel'],
    ...['btoa', 'WebAssembly', 'addEventListener', 'removeEventListener', 'constructor', 'onmessage'],
];

const hide = (name: string) =>
    Object.defineProperty(self, name, { value: undefined, configurable: true, writable: true });

const start = (given: Device) => {
    device = given;
    memory = makeDevice(device, packageFile);
    Object.assign(calls, memory.calls);
    let hasScreen = false;
    calls.getSystemInfoSync = systemInfo;
    calls.createCanvas = () => {
        const canvas = hasScreen ? makeCanvas() : bare(device.canvas);
        hasScreen = true;
        return canvas as unknown as HTMLCanvasElement;
    };
    scope[device.maker] = wx;
    scope.WXWebAssembly = {
        ...WebAssembly,
        Memory: WebAssembly.Memory,
        Table: WebAssembly.Table,
        Instance: WebAssembly.Instance,
        instantiate: (path: string, imports: WebAssembly.Imports) =>
            WebAssembly.instantiate(packageFile(path), imports),
    };
    makeOld();
    REMOVED.forEach(hide);
    scope.Function = new Proxy(Function, {
        construct() {
            throw new Error('this host cannot compile code from strings');
        },
    });
    if (device.hash) scope.location = { hash: device.hash };
    runFile('game.js');
};

const orders: Record<string, (value: never) => void> = {
    start,
    touch: ({ name, event }: { name: string; event: HostTouchEvent }) => emit(name, event),
    emit: (name: string) => emit(name),
    suspend,
    interrupt: sounds.interrupt,
    closeVideo: sounds.closeVideo,
    mend: (name: string) => void delete device.broken[name],
    detour(address?: string) {
        detour = address;
    },
    keep: () => postMessage({ files: device.files, storage: device.storage }),
};

self.addEventListener('message', ({ data }) => {
    for (const [name, value] of Object.entries(data)) orders[name]?.(value as never);
});
