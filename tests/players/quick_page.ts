import type { Page } from 'playwright-core';

/** Replaces WebGL by a stand-in that draws nothing, to save CPU time. Layout, taps and picking still work. */
const drawNothing = () => {
    const { prototype } = WebGLRenderingContext;
    const nothing = () => undefined;
    const results: Partial<Record<string, (what: never) => unknown>> = {
        getContextAttributes: () => ({}),
        getError: () => prototype.NO_ERROR,
        getAttribLocation: () => -1,
        getShaderParameter: () => true,
        getProgramParameter: (_: unknown, what = 0) => what === prototype.LINK_STATUS || 0,
        getShaderPrecisionFormat: () => ({ precision: 23, rangeMin: 127, rangeMax: 127 }),
        getSupportedExtensions: () => ['ANGLE_instanced_arrays', 'OES_vertex_array_object'],
        getExtension: (name: string) => extensions[name] ?? null,
        getParameter: (what: number) => {
            if (what === prototype.VERSION) return 'WebGL 1.0';
            if (what === prototype.VIEWPORT || what === prototype.SCISSOR_BOX) return [0, 0, 0, 0];
            return what === prototype.MAX_TEXTURE_SIZE ? 4096 : 16;
        },
        checkFramebufferStatus: () => prototype.FRAMEBUFFER_COMPLETE,
    };
    const answer = (name: string) => results[name] ?? (/^create/.test(name) ? () => ({}) : nothing);
    const mute = (names: string[]) => Object.fromEntries(names.map((name) => [name, { value: answer(name) }]));
    const methods = Object.entries(Object.getOwnPropertyDescriptors(prototype)).flatMap(([name, { value }]) =>
        typeof value === 'function' ? name : [],
    );
    const extensions: Record<string, object> = {
        ANGLE_instanced_arrays: {
            drawArraysInstancedANGLE: nothing,
            drawElementsInstancedANGLE: nothing,
            vertexAttribDivisorANGLE: nothing,
        },
        OES_vertex_array_object: {
            createVertexArrayOES: () => ({}),
            bindVertexArrayOES: nothing,
            deleteVertexArrayOES: nothing,
        },
    };
    const sizes = (canvas: HTMLCanvasElement) => ({
        canvas: { value: canvas },
        drawingBufferWidth: { get: () => canvas.width },
        drawingBufferHeight: { get: () => canvas.height },
    });
    // Skips drawing to 2D canvases too. Text can still be measured.
    for (const name of ['fillText', 'strokeText', 'fillRect', 'drawImage']) {
        Object.defineProperty(CanvasRenderingContext2D.prototype, name, { value: nothing });
    }
    const contexts = new WeakMap<HTMLCanvasElement, object>();
    const { getContext } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string, settings?: unknown) {
        if (!kind.includes('webgl')) return getContext.call(this, kind, settings);
        if (kind !== 'webgl') return null;
        const context = contexts.get(this) ?? Object.create(prototype, { ...mute(methods), ...sizes(this) });
        contexts.set(this, context);
        return context;
    } as typeof getContext;
};

/**
 * Skips what is drawn to the canvas while `isBlind` is set. Everything else reaches the GPU, also textures that are
 * only drawn when they change, so the next frame can be drawn whole.
 */
const drawOnDemand = () => {
    const { prototype } = WebGLRenderingContext;
    const { bindFramebuffer } = prototype;
    let isCanvas = true;
    prototype.bindFramebuffer = function (this: WebGLRenderingContext, target, frame) {
        isCanvas = !frame;
        bindFramebuffer.call(this, target, frame);
    };
    const wrap = (owner: object, names: string[]) => {
        for (const name of names) {
            const draw = (owner as Record<string, (...args: unknown[]) => void>)[name];
            Object.defineProperty(owner, name, {
                value(this: unknown, ...args: unknown[]) {
                    if (!(globalThis.isBlind && isCanvas)) draw.apply(this, args);
                },
            });
        }
    };
    wrap(prototype, ['clear', 'drawArrays', 'drawElements']);
    // The type of this object has no name in the global scope.
    const instances = document.createElement('canvas').getContext('webgl')?.getExtension('ANGLE_instanced_arrays');
    if (instances) wrap(Object.getPrototypeOf(instances), ['drawArraysInstancedANGLE', 'drawElementsInstancedANGLE']);
};

/**
 * Gives the page a clock that advances by `quick.frame` in each frame, however long the machine needs to draw it. The
 * clock runs as fast as the machine can, but at most `quick.rate` times as fast as a real one. Short frames
 * can exceed this limit: a pause of up to a millisecond is skipped, because a timer would take longer.
 */
const keepTime = () => {
    interface Timer {
        due: number;
        run: () => void;
        every?: number;
    }
    const start = Date.now();
    const realNow = performance.now.bind(performance);
    const realTimeout = setTimeout.bind(globalThis);
    const timers = new Map<number, Timer>();
    let frames = new Map<number, (time: number) => void>();
    let time = 0;
    let last = 0;

    const add = (run: unknown, delay: unknown, args: unknown[], isRepeated: boolean) => {
        const pause = Math.max(Number(delay) || 0, 1);
        const call = () => (run as (...all: unknown[]) => void)(...args);
        timers.set(++last, { due: time + pause, run: call, every: isRepeated ? pause : undefined });
        return last;
    };
    const remove = (id: number) => void timers.delete(id);
    const guard = (run: () => void) => {
        try {
            run();
        } catch (error) {
            realTimeout(() => {
                throw error;
            });
        }
    };
    const findNext = (until: number) => {
        let next: [number, Timer] | undefined;
        for (const entry of timers) {
            const { due } = entry[1];
            if (due <= until && (!next || due < next[1].due)) next = entry;
        }
        return next;
    };
    const advance = () => {
        const until = time + quick.frame;
        for (let next = findNext(until); next; next = findNext(until)) {
            const [id, timer] = next;
            time = Math.max(time, timer.due);
            if (timer.every) timer.due = time + timer.every;
            else timers.delete(id);
            guard(timer.run);
        }
        time = until;
        const due = frames;
        frames = new Map();
        for (const run of due.values()) guard(() => run(time));
    };

    const channel = new MessageChannel();
    const runFrame = () => {
        const begun = realNow();
        advance();
        const rest = quick.frame / quick.rate - (realNow() - begun);
        if (rest > 1) realTimeout(runFrame, rest);
        else channel.port2.postMessage(0);
    };
    channel.port1.onmessage = runFrame;
    Object.assign(globalThis, {
        setTimeout: (run: unknown, delay?: unknown, ...args: unknown[]) => add(run, delay, args, false),
        setInterval: (run: unknown, delay?: unknown, ...args: unknown[]) => add(run, delay, args, true),
        clearTimeout: remove,
        clearInterval: remove,
        requestAnimationFrame(run: (time: number) => void) {
            frames.set(++last, run);
            return last;
        },
        cancelAnimationFrame: (id: number) => void frames.delete(id),
    });
    Date.now = () => Math.floor(start + time);
    performance.now = () => time;
    // Events use the page's clock too. With real timestamps, the game could treat taps as delayed.
    Object.defineProperty(Event.prototype, 'timeStamp', { get: () => time });
    globalThis.quick = { rate: 1, frame: 32 };
    runFrame();
};

declare global {
    /** Maximum speed of the page's clock, relative to a real one, and length of a frame in milliseconds. */
    var quick: { rate: number; frame: number };
    /** Whether frames aren't drawn, in pages of `makeVisible`. */
    var isBlind: boolean | undefined;
}

/** Prepares a page that draws nothing. Its clock runs in real time until `quick` changes. */
export const makeQuick = async (page: Page) => {
    await page.addInitScript(drawNothing);
    await page.addInitScript(keepTime);
};

/** Prepares a page that runs quickly, but can still be drawn for screenshots. */
export const makeVisible = async (page: Page) => {
    await page.addInitScript(drawOnDemand);
    await page.addInitScript(keepTime);
};

const LONG_MS = 10_000;

/** Speed limit of the page's clock while it runs fast, relative to a real one. */
export const FAST = 60;

/** Waits by the page's clock. During a long wait, frames are long and few. */
export const pass = (page: Page, milliseconds: number) =>
    page.evaluate(
        async ([time, isLong, rate]) => {
            const pace = { ...quick };
            Object.assign(quick, { rate }, isLong && { frame: 250 });
            await new Promise<void>((done) => void setTimeout(done, time));
            Object.assign(quick, pace);
        },
        [milliseconds, milliseconds > LONG_MS, FAST] as const,
    );
