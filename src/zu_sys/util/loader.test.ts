/*
 * Tests the loader's registry, its waiting requests, cycles, error reports, scheduling and the
 * loading of WebAssembly modules. Before each test a new loader is imported. `define` then
 * registers modules in it, and `settle` waits until the flush that the loader has queued is over.
 * Console output that a test provokes is mocked, often to check its text.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Exports, Factory, Loader } from './loader';

let zu: Loader;

const define = (name: string, dependencies: string[], factory: Factory) =>
    zu.define(name, ['require', 'exports', 'module', ...dependencies], factory);

/**
 * Microtasks run in order, so this one comes after the flush that an earlier `define` has queued.
 * It wouldn't cover the delayed flush of debug mode.
 */
const settle = () => new Promise<void>((done) => queueMicrotask(done));

beforeEach(async () => {
    vi.resetModules();
    // The loader installs itself with `??=`, so resetting the modules isn't enough: the old global
    // would stay, with the modules and requests of the previous test.
    Reflect.deleteProperty(globalThis, '_$zu');
    await import('./loader');
    zu = _$zu;
});

afterEach(() => vi.useRealTimers());

describe('modules', () => {
    it('runs a request when its last dependency has been registered', async () => {
        const received: Exports[] = [];
        zu.require(['a/one', 'a/two'], (...exports) => received.push(...exports));
        define('a/one', ['./deep/three'], (_require, exports, _module, three) => {
            exports.text = `one ${three.text}`;
        });
        define('a/two', [], (_require, exports) => {
            exports.text = 'two';
        });
        // Both requested modules are registered by now, but `a/one` needs `./deep/three`, which
        // resolves to `a/deep/three`. The request therefore keeps waiting.
        await settle();
        expect(received).toEqual([]);
        define('a/deep/three', ['../two'], (_require, exports, _module, two) => {
            exports.text = `three ${two.text}`;
        });
        await settle();
        expect(received.map(({ text }) => text)).toEqual(['one three two', 'two']);
    });

    it('continues with later requests if the callback of one throws', async () => {
        const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
        const received: string[] = [];
        zu.require('a', () => {
            throw new Error('receiver');
        });
        zu.require('b', () => received.push('b'));
        define('a', [], () => {});
        await settle();
        // This also shows that the flush with the error has cleared its set of new names. Names
        // left there would keep `announce` from queueing another flush, and `b` would go on
        // waiting.
        define('b', [], () => {});
        await settle();
        expect(received).toEqual(['b']);
        expect(logged.mock.calls.join()).toContain('receiver');
        logged.mockRestore();
    });

    it('passes the partial exports of a module to another one that depends on it in a cycle', () => {
        define('a', ['b'], (_require, exports, _module, b) => {
            exports.seen = b.seen;
        });
        define('b', ['a'], (_require, exports, _module, a) => {
            exports.seen = { ...a };
            exports.later = () => a.seen;
        });
        // Building `a` first builds `b`, which finds `a` on the current path and copies its
        // exports while they are empty. `later` reads the same object after `a` has finished, and
        // gets the `seen` that `a` took from `b`.
        expect(zu.require('a').seen).toEqual({});
        expect(zu.require('b').later()).toEqual({});
    });

    it('reports an error in a module, and uses the exports that it has already set', () => {
        const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
        define('bad', [], (_require, exports) => {
            exports.first = 1;
            throw new Error('oh');
        });
        define('good', ['bad'], (_require, exports, _module, bad) => {
            exports.sum = bad.first + 1;
        });
        expect(zu.require('good').sum).toBe(2);
        expect(logged.mock.calls[0][0]).toBe('execModule fail, oh, mod: bad');
        logged.mockRestore();
    });

    it('runs record modules without a request', async () => {
        const run = vi.fn();
        // The name ends in `.struct`, so `define` itself requests the module, which then still
        // waits for `a/base`.
        define('a/role.struct', ['a/base'], run);
        await settle();
        expect(run).not.toBeCalled();
        define('a/base', [], () => {});
        await settle();
        expect(run).toBeCalledTimes(1);
    });

    it('throws on a second registration, and on a synchronous request for a missing module', () => {
        define('a', ['b'], () => {});
        expect(() => define('a', [], () => {})).toThrow('Module a is already defined');
        expect(() => zu.require('a')).toThrow('exec mod failed, waits = b');
    });

    it('passes the execution to a scheduler', async () => {
        const waiting: (() => void)[] = [];
        zu.exec = (func) => void waiting.push(func);
        define('a', [], () => {});
        const received = vi.fn();
        zu.require('a', received);
        // Two steps pass through the scheduler: the first looks for missing modules, the second
        // builds `a` and calls the receiver.
        while (waiting.length) {
            expect(received).not.toBeCalled();
            waiting.shift()!();
        }
        expect(received).toBeCalledTimes(1);
    });

    it('loads a WebAssembly module that was requested before the system layer was ready', async () => {
        vi.spyOn(console, 'info').mockImplementation(() => {});
        define('lib/engine.wasm', [], (_require, _exports, module) => module.postRun!());
        // The failed start leaves the module as it was, so the request at the end can begin the
        // load anew.
        expect(() => zu.require('lib/engine.wasm', () => {})).toThrow('waits = zu_sys/util/depend');
        define('zu_sys/util/depend', [], (_require, exports) =>
            Object.assign(exports, { Depend: { getFile: () => 1 } }));
        // The loader passes these bytes to `WebAssembly.compile`, so they must form a valid
        // module.
        const code = new Uint8Array([0, 0x61, 0x73, 0x6d, 1, 0, 0, 0]);
        define('zu_sys/load/res_load', [], (_require, exports) =>
            Object.assign(exports, { loadRes: async () => code }));
        await new Promise<void>((resolve) => zu.require('lib/engine.wasm', () => resolve()));
        expect(zu._modules.get('lib/engine.wasm')?.isWasmOK).toBe(true);
        vi.restoreAllMocks();
    });

    it('passes the path of a WebAssembly module to hosts that open it themselves', async () => {
        vi.stubGlobal('WXWebAssembly', { instantiate() {} });
        const logged = vi.spyOn(console, 'info').mockImplementation(() => {});
        define('lib/wasm/engine.wasm', [], (_require, exports, module) => {
            // Must be read before `postRun`, which clears `wasmModule`.
            exports.path = new TextDecoder().decode(module.wasmModule as unknown as Uint8Array);
            module.postRun!();
        });
        const engine = await new Promise<Exports>((resolve) =>
            zu.require('lib/wasm/engine.wasm', (own) => resolve(own)),
        );
        expect(engine.path).toBe('lib/wasm/engine.wasm');
        expect(logged).toBeCalledWith('WASM load ok, path = lib/wasm/engine.wasm');
        logged.mockRestore();
        vi.unstubAllGlobals();
    });

    it('logs requests that still wait after fifteen seconds', () => {
        vi.useFakeTimers();
        const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
        zu.require(['comes', 'never'], () => {});
        define('comes', [], () => {});
        // No microtask runs within this synchronous test, so the request still lists `comes` as
        // missing. The report checks again and leaves only `never` in `waits`.
        vi.advanceTimersByTime(15000);
        expect(logged).toBeCalledWith('require module fail, module: {"names":["comes","never"],"waits":["never"]}');
        logged.mockRestore();
    });
});
