/*
 * Keeps a registry of modules by name and runs their factories on demand. `define` stores a
 * factory and announces the name. A synchronous `require` walks the dependencies and builds at
 * once or throws, while one with a callback waits as a `RequireData` until nothing is missing.
 * Announced names gather in `newModules`, and `flush` offers them to the waiting requests. A
 * WebAssembly module differs: a walk that meets it starts loading its code, and it counts as
 * available when its factory calls `postRun`.
 */
import './fills';
import { fullName } from './names';
import { utf8Encode } from './utf8';

// biome-ignore lint/suspicious/noExplicitAny: modules are found by name, and callers know what they export
export type Exports = Record<string, any>;
type Names = string | string[];
type Callback = (...exports: Exports[]) => void;

export interface Require {
    (names: Names, callback: Callback): void;
    (name: string): Exports;
    (names: string[]): Exports[];
}

export type Factory = (require: Require, exports: Exports, module: Module, ...children: Exports[]) => void;

/**
 * The state follows from the fields: `exports` exists from `define` on, and an ordinary module
 * with `isDef` but no `buildFunc` has been built. For a WebAssembly module a missing `buildFunc`
 * can also mean that its code is still loading; there `postRun` marks the load as started and
 * `isWasmOK` as finished.
 */
export interface Module {
    name: string;
    isDef: boolean;
    exports?: Exports;
    buildFunc?: Factory;
    childrenNames?: string[];
    children?: (Exports | undefined)[];
    isWasmModule: boolean;
    wasmBinary?: Uint8Array;
    wasmModule?: WebAssembly.Module;
    postRun?: () => void;
    isWasmOK: boolean;
}

/** An asynchronous request for modules. It runs when these and their dependencies are available. */
class RequireData {
    nonDefinedSet = new Set<string>();
    nonDefinedModuleCount = 0;
    /**
     * Grows over all walks of this request, so that a later walk doesn't follow children that an
     * earlier one has visited.
     */
    private dependSet = new Set<string>();

    constructor(
        readonly names: string[],
        readonly reqFunc: Callback,
    ) {}

    /** Looks for modules that are still missing, starting from `names`. Returns true if there are none. */
    walk(names: Iterable<string>) {
        this.nonDefinedSet = new Set();
        walk(names, this.dependSet, this.nonDefinedSet);
        this.nonDefinedModuleCount = this.nonDefinedSet.size;
        return this.nonDefinedModuleCount === 0;
    }

    /** Called when a module has become available. Returns true if no module is missing any more. */
    defineMod(name: string) {
        if (this.nonDefinedModuleCount === 0) return true;
        // The last missing module may bring dependencies of its own, so reaching 0 leads to a new
        // walk and not straight to success. If `a` needs `b`, `b` needs `c`, and they arrive one
        // per flush, a request for `a` first misses `a`, then `b`, then `c`.
        if (!this.nonDefinedSet.has(name) || --this.nonDefinedModuleCount > 0) return false;
        return this.walk(this.nonDefinedSet);
    }
}

const WATCHDOG_TIMEOUTS_MS = { debug: 20000, normal: 15000 };
const DEBUG_FLUSH_DELAY_MS = 60;

const modules = new Map<string, Module>();
const requests: RequireData[] = [];
const immediateSuffixes = ['struct'];
const newModules = new Set<string>();
let flushTimer: ReturnType<typeof setTimeout> | undefined;
let watchdog: ReturnType<typeof setTimeout> | undefined;
let debugFlag: boolean | undefined;
let wasmUsable: boolean | undefined;

/** Global names that distinguish the hosts, or that some hosts lack. */
const host = globalThis as {
    navigator?: { userAgent?: string };
    document?: unknown;
    qq?: unknown;
    qg?: unknown;
    WXWebAssembly?: Partial<typeof WebAssembly>;
    WebAssembly?: Partial<typeof WebAssembly>;
    reportError?(error: unknown): void;
};

// The game reads the kind of device from `navigator`, which some hosts lack.
host.navigator ??= { userAgent: '' };

const moduleOf = (name: string): Module => {
    let module = modules.get(name);
    if (!module) {
        module = { name, isDef: false, isWasmModule: false, isWasmOK: false };
        modules.set(name, module);
    }
    return module;
};

const isDebug = () => {
    debugFlag ??= modules.get('zu_sys/util/env')?.exports?.Env?.get('debug');
    return debugFlag === true;
};

const isBuilt = (module: Module) => (module.isWasmModule ? module.isWasmOK : module.isDef && !module.buildFunc);

const isDefined = (module: Module) => {
    if (!module.isWasmModule) return module.isDef;
    // Asking is enough to start the load. `startWasm` sets `postRun`, which keeps later walks from
    // starting it twice.
    if (module.isDef && !module.isWasmOK && !module.postRun) startWasm(module);
    return module.isWasmOK;
};

/** Follows the dependencies of `names`. Adds the modules to `seen`, and those not available yet also to `missing`. */
const walk = (names: Iterable<string>, seen: Set<string>, missing: Set<string>) => {
    const list = [...names];
    let from = 0;
    // `list` doubles as the queue: positions `from` up to `to` are one round, and children found
    // in it are appended for the next. Cycles end because visited names are filtered out. Built
    // modules aren't followed, as ordinary ones have lost their `childrenNames`.
    while (from < list.length) {
        const to = list.length;
        for (let i = to - 1; i >= from; i--) {
            const module = moduleOf(list[i]);
            seen.add(module.name);
            if (!isDefined(module)) missing.add(module.name);
            else if (!isBuilt(module)) list.push(...module.childrenNames!.filter((name) => !seen.has(name)));
        }
        from = to;
    }
};

const reportError = (text: string, error: unknown) => {
    console.error(text, error);
    host.reportError?.(error);
};

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/**
 * Builds the dependencies depth first, then runs the factory. `path` holds the modules on the
 * current chain: in the cycle a, b, a the inner `a` is found there, so `b` receives the still
 * incomplete exports of `a` and the recursion ends.
 */
const build = (name: string, path = new Set<string>()) => {
    const module = moduleOf(name);
    if (!module.exports) throw new Error(`Module ${name} isn't defined`);
    if (isBuilt(module)) return;
    path.add(name);
    const children = module.children!;
    module.childrenNames!.forEach((childName, i) => {
        if (children[i]) return;
        const child = moduleOf(childName);
        if (!path.has(childName)) {
            build(childName, path);
            if (!isBuilt(child)) throw new Error(`build module ${childName} failed`);
        }
        children[i] = child.exports;
    });
    path.delete(name);
    const factory = module.buildFunc;
    if (!factory) return;
    // Cleared before the call, so that a synchronous `require` of this module from within its own
    // factory returns the partial exports and doesn't run it again. An ordinary module whose
    // factory throws also counts as built, and its dependents get what it has exported so far.
    module.buildFunc = undefined;
    try {
        factory(requireFrom(name), module.exports, module, ...(children as Exports[]));
    } catch (error) {
        reportError(`execModule fail, ${messageOf(error)}, mod: ${name}`, error);
    }
    // The factory may return before `postRun` is called. Until then a further `build` of this
    // module still reads both lists.
    if (module.isWasmModule) return;
    module.children = undefined;
    module.childrenNames = undefined;
};

const run = (request: RequireData) =>
    loader.exec(() => {
        for (const name of request.names) build(name);
        request.reqFunc(...request.names.map((name) => moduleOf(name).exports as Exports));
    });

const reportWaiting = () => {
    for (const { names, nonDefinedSet } of requests) {
        const waits = [...nonDefinedSet].filter((name) => !isDefined(moduleOf(name)));
        console.error(`require module fail, module: ${JSON.stringify({ names, waits })}`);
    }
};

const request = (names: Names, callback: Callback, base: string) => {
    // Each new request restarts the timer, so the report comes after a quiet period since the
    // latest one.
    clearTimeout(watchdog);
    watchdog = setTimeout(reportWaiting, isDebug() ? WATCHDOG_TIMEOUTS_MS.debug : WATCHDOG_TIMEOUTS_MS.normal);
    watchdog.unref?.();
    const list = (Array.isArray(names) ? names : [names]).map((name) => fullName(name, base));
    const data = new RequireData(list, callback);
    if (data.walk(list)) run(data);
    else requests.push(data);
};

const requireNow = (names: Names, base: string): Exports => {
    const list = (Array.isArray(names) ? names : [names]).map((name) => fullName(name, base));
    const missing = new Set<string>();
    walk(list, new Set(), missing);
    if (missing.size) throw new Error(`exec mod failed, waits = ${[...missing].join(',')}`);
    for (const name of list) build(name);
    const exports = list.map((name) => moduleOf(name).exports as Exports);
    return Array.isArray(names) ? exports : exports[0];
};

const requireFrom = (base: string) =>
    ((names: Names, callback?: Callback) =>
        callback ? request(names, callback, base) : requireNow(names, base)) as Require;

/** Runs the waiting requests whose last missing module has become available since the last flush. */
const flush = () => {
    // Names announced by work within this loop join the set and are visited by the same iteration.
    // That matters because, outside debug mode, `announce` queues no flush while the set isn't
    // empty.
    for (const name of newModules) {
        for (let i = 0; i < requests.length; ) {
            const waiting = requests[i];
            if (!waiting.defineMod(name)) {
                i++;
                continue;
            }
            // The request leaves the list before it runs, as its callback may add new requests.
            // The last one fills the gap and `i` stays, so that one is checked next: of [r0, r1,
            // r2] with r0 ready, r2 moves to index 0.
            const last = requests.pop()!;
            if (last !== waiting) requests[i] = last;
            try {
                run(waiting);
            } catch (error) {
                // The other requests must still be notified of the new modules.
                reportError(`require fail, ${messageOf(error)}, module: ${waiting.names}`, error);
            }
        }
    }
    newModules.clear();
};

/**
 * Modules defined in one go share a flush: the first name queues a microtask, the others just join
 * the set. In debug mode each announcement restarts a 60 ms timer instead.
 */
const announce = (name: string) => {
    const first = newModules.size === 0;
    newModules.add(name);
    if (isDebug()) {
        clearTimeout(flushTimer);
        flushTimer = setTimeout(flush, DEBUG_FLUSH_DELAY_MS);
    } else if (first) queueMicrotask(flush);
};

type Code = Pick<Module, 'wasmBinary' | 'wasmModule'>;

/**
 * Returns the module's path in the package instead of its code: hosts with their own WebAssembly open the file
 * themselves.
 */
const codeOfPackage = async (name: string): Promise<Code> => {
    const path = utf8Encode(name);
    return { wasmBinary: path, wasmModule: path as unknown as WebAssembly.Module };
};

const codeOfServer = () => {
    const { Depend } = requireNow('zu_sys/util/depend', '');
    const { loadRes } = requireNow('zu_sys/load/res_load', '');
    if (!Depend || !loadRes) throw new Error('must get module after sys init');
    return async (name: string): Promise<Code> => {
        const file = Depend.getFile(name);
        if (!file) throw new Error('no such file');
        const data = await loadRes(file);
        if (data instanceof WebAssembly.Module) return { wasmModule: data };
        return { wasmBinary: data, wasmModule: await WebAssembly.compile(data) };
    };
};

const startWasm = (module: Module) => {
    // `codeOfServer` throws until the system layer is loaded. The next request then tries again.
    const fetchCode = host.WXWebAssembly?.instantiate ? codeOfPackage : codeOfServer();
    const factory = module.buildFunc;
    // Withheld until the code has arrived, since a build in the meantime would run the factory
    // without it.
    module.buildFunc = undefined;
    // The factory has to arrange this call, as its return alone doesn't make the module available.
    // The call also drops the code, so `wasmModule` and `wasmBinary` must be read before it.
    module.postRun = () => {
        module.isWasmOK = true;
        console.info(`WASM load ok, path = ${module.name}`);
        module.wasmModule = undefined;
        module.wasmBinary = undefined;
        announce(module.name);
    };
    const ready = async () => {
        Object.assign(module, await fetchCode(module.name));
        module.buildFunc = factory;
        build(module.name);
    };
    ready().catch((error) => console.error(`WASM load fail, path = ${module.name}`, error));
};

const hostMarks = [
    ['zu_webview', 'webview'],
    ['zu_android', 'android'],
    ['zu_ios', 'ios'],
    ['zu_windows', 'windows'],
    ['wechatdevtools', 'wx_minigame'],
    ['qqdevtools', 'qq_minigame'],
];

const hostKind = () => {
    const agent = String(host.navigator!.userAgent ?? '').toLowerCase();
    if (!agent) return host.qq ? 'qq_minigame' : 'wx_minigame';
    // The first matching mark wins, so an agent with both `zu_webview` and `zu_android` gives
    // `webview`.
    return hostMarks.find(([mark]) => agent.includes(mark))?.[1] ?? 'web';
};

const loader = {
    _modules: modules,
    _requireArray: requests,
    _immLoadSuffixs: immediateSuffixes,

    /** Registers a module. The first three entries of `depends` are always "require", "exports" and "module". */
    define(name: string, depends: string[], factory: Factory) {
        // Requested before `isDef` is set, so the request is queued and doesn't run inside
        // `define`; a flush runs it once the dependencies are there too.
        if (immediateSuffixes.some((suffix) => name.endsWith(`.${suffix}`))) request(name, () => {}, '');
        const module = moduleOf(name);
        if (module.isDef) throw new Error(`Module ${name} is already defined`);
        module.isDef = true;
        module.exports = {};
        module.buildFunc = factory;
        module.childrenNames = depends.slice(3).map((child) => fullName(child, name));
        module.children = module.childrenNames.map(() => undefined);
        module.childrenNames.forEach(moduleOf);
        module.isWasmModule = name.endsWith('.wasm');
        // A WebAssembly module is announced by `postRun` instead, as its definition alone doesn't
        // make it usable.
        if (!module.isWasmModule) announce(name);
    },

    require: ((names: Names, callback?: Callback) => {
        if (!callback) return requireNow(names, '');
        loader.exec(() => request(names, callback, ''));
    }) as Require,

    /**
     * Runs work that can wait, such as asynchronous requests. The game's start replaces this function to run such work
     * between frames.
     */
    exec(func: () => void) {
        func();
    },

    canUseWasm(): boolean {
        // Decided at the first call and then kept. A host with `qg` gets false even if it offers
        // WebAssembly.
        if (wasmUsable === undefined) {
            const hasWasm = [host.WXWebAssembly, host.WebAssembly].some((wasm) => wasm?.instantiate);
            wasmUsable = !host.qg && hasWasm;
            if (host.document) console.info(`host = ${hostKind()}, WebAssembly = ${wasmUsable}`);
        }
        return wasmUsable;
    },
};

export type Loader = typeof loader;

declare global {
    var _$zu: Loader;
}

// Keeps an existing loader, since all bundles must register their modules in the same one.
globalThis._$zu ??= loader;
