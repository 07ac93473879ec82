/**
 * Stand-in for the runtime on Windows, in a worker. Like the runtime, it has files, tables, a canvas and input, but no
 * page.
 */
import type { WindowsHost } from 'zu_sys/host/windows';
import { makeRuntime } from 'zu_sys/store/runtime.fixture';
import { makeOld } from '../make_old';
import { bare, imageOf, makeCanvas } from './pictures';

/**
 * What `start` needs to imitate one device. `canvas` is the screen in physical pixels, and
 * `package` is the base address that relative paths are appended to.
 */
interface Device {
    /** Platform that the runtime reports: "mobile" has touches, "pc" a mouse. */
    maker: string;
    canvas: OffscreenCanvas;
    ratio: number;
    package: string;
    files: Map<string, Uint8Array<ArrayBuffer>>;
}

type Listener = (event: never) => void;

const scope = self as unknown as Record<string, unknown>;
const { fetch, FontFace } = self;
/**
 * Taken before `start` hides `fonts` in the global scope, because `RuntimeFont` still has to add
 * fonts to this set later.
 */
const { fonts } = self as unknown as { fonts: FontFaceSet };
const events = new Map<string, Set<Listener>>();

/**
 * `start` replaces this with the device's own map and passes the same map to `makeRuntime`, and
 * `keep` posts it back.
 */
let files = new Map<string, Uint8Array<ArrayBuffer>>();

/** Accepts all sounds, but neither decodes nor plays them. */
class SilentAudio {
    currentTime = 0;
    state = 'running';
    destination = {};
    decodeAudioData = async () => ({ duration: 1 });
    createGain = () => ({ gain: {}, connect: (to: unknown) => to, disconnect() {} });
    createBufferSource = () => ({ connect: (to: unknown) => to, start() {}, stop() {} });
    async resume() {}
    async suspend() {}
}

/** A font that registers itself when it is loaded, as in the runtime. */
class RuntimeFont extends FontFace {
    override async load() {
        fonts.add(this);
        return super.load();
    }
}

const REMOVED = [
    ...['indexedDB', 'caches', 'importScripts', 'Worker', 'location', 'navigator', 'fonts', 'queueMicrotask'],
];
const listening = ['onTouchStart', 'onTouchMove', 'onTouchEnd', 'onTouchCancel', 'onMouseWheel', 'onMouseUp'];
const keys = ['onMouseMove', 'onMouseDown', 'onKeyboardInput', 'onKeyDown'];

/**
 * Shadows a global with an own property, which also covers names that `self` only inherits. It
 * stays writable so that a later `Object.assign` can give the name a new value.
 */
const hide = (name: string) =>
    Object.defineProperty(self, name, { value: undefined, configurable: true, writable: true });

/**
 * Turns the worker into the runtime and runs the game's script in it. The script is fetched first,
 * then old and browser-only features are taken away, and only then are the runtime's globals
 * assigned, so that names it defines itself survive the removal.
 */
const start = async (device: Device) => {
    files = device.files;
    // A path with a colon already has a scheme and stays as it is; "a/b.png" gets the package's
    // address in front.
    const address = (path: string) => (path.includes(':') ? path : `${device.package}/${path}`);
    for (const name of [...listening, ...keys]) {
        const set = new Set<Listener>();
        // The key lacks the "on": `onTouchStart` and `offTouchStart` both work on the set
        // "TouchStart", which is also the name that `touch` expects.
        events.set(name.slice(2), set);
        scope[name] = (listener: Listener) => set.add(listener);
        scope[name.replace('on', 'off')] = (listener: Listener) => set.delete(listener);
    }
    let hasScreen = false;
    const runtime: Partial<WindowsHost> = {
        platform: device.maker as WindowsHost['platform'],
        ...makeRuntime(files),
        Canvas: function Canvas() {
            // The first canvas that the script creates is the screen, and later ones are separate.
            // This is a plain function because arrow functions can't be called with `new`; the
            // returned object takes the place of `this`.
            if (hasScreen) return makeCanvas();
            hasScreen = true;
            return bare(device.canvas);
        } as unknown as WindowsHost['Canvas'],
    };
    // Sizes are in logical pixels: a canvas 780 wide with a ratio of 2 gives an `innerWidth` of
    // 390.
    const page = {
        innerWidth: device.canvas.width / device.ratio,
        innerHeight: device.canvas.height / device.ratio,
        devicePixelRatio: device.ratio,
        Image: function Image() {
            return imageOf(async (path) => (await fetch(address(path))).arrayBuffer());
        },
        FontFace: RuntimeFont,
        AudioContext: SilentAudio,
    };
    const script = await (await fetch(`${device.package}/start.js`)).text();
    makeOld();
    REMOVED.forEach(hide);
    for (const name of ['addEventListener', 'removeEventListener', 'constructor']) hide(name);
    const winit = { env: { domains: [new URL(device.package).origin], new_school: false }, benchmark: '' };
    Object.assign(scope, runtime, page, { winit });
    new Function(`${script}\n//# sourceURL=start.js`)();
};

const orders: Record<string, (value: never) => void> = {
    start,
    touch({ name, event }: { name: string; event: object }) {
        for (const listener of events.get(name) ?? []) listener(event as never);
    },
    keep: () => postMessage({ files, storage: new Map() }),
};

// A message is an object whose keys name orders and whose values are their arguments. They run in
// the order of the keys, without waiting for `start` to finish, and unknown names are ignored.
self.addEventListener('message', ({ data }) => {
    for (const [name, value] of Object.entries(data)) orders[name]?.(value as never);
});
