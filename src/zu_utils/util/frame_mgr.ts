import { now } from 'zu_sys/util/time';
import { reportFailure } from './failure';
import { type AnyFunction, arrDelete, arrInsert, call } from './util';

const MODULE = 'zu_utils/util/frame_mgr';

interface Step {
    func: AnyFunction;
    args: unknown;
}

interface Totals {
    count: number;
    cost: number;
    /** Value of `callCount` at the slowest frame or call. */
    slowIndex: number;
    slowCost: number;
}

interface CallTotals extends Totals {
    slowFuncIndex: number;
    slowFuncCost: number;
    slowFunc?: AnyFunction;
}

export interface FrameStat {
    /** Start of the current period, or duration of a finished one. */
    time: number;
    frame: Totals;
    call: CallTotals;
}

/** Steps that run once. Alternates between two lists, so that steps added during a run wait for the next one. */
class OnceQueue {
    private collecting: unknown[] = [];
    private spare: unknown[] = [];

    add(func: AnyFunction, args: unknown) {
        this.collecting.push(func, args);
    }

    runNewestFirst(run: (func: AnyFunction, args: unknown) => void) {
        const list = this.swap();
        for (let i = list.length - 2; i >= 0; i -= 2) run(list[i] as AnyFunction, list[i + 1]);
        list.length = 0;
    }

    runOldestFirst(run: (func: AnyFunction, args: unknown) => void) {
        const list = this.swap();
        for (let i = 0; i < list.length; i += 2) run(list[i] as AnyFunction, list[i + 1]);
        list.length = 0;
    }

    private swap() {
        const list = this.collecting;
        this.collecting = this.spare;
        this.spare = list;
        return list;
    }
}

class FrameLoop {
    private next = new OnceQueue();
    private before = new OnceQueue();
    private after = new OnceQueue();
    /**
     * Steps of every frame, run from last to first. Changes create a new list, so that a running frame keeps the old
     * one.
     */
    private permanents: Step[] = [];

    private interval = 16;
    private dueTime = 0;
    private callCount = 0;
    private callTime = 0;
    private cost = 0;
    private clock = 0;

    private period = 1000;
    private periodEnd = 0;
    private onStat?: (last: FrameStat) => void;
    private current = emptyStat();
    private last = emptyStat();

    /** Runs the steps of `setNext` and, if a frame is due, the whole frame. */
    pass() {
        const start = now();
        if (start >= this.periodEnd) this.startPeriod(start);
        this.callCount++;
        this.callTime = start;
        this.clock = start;
        this.next.runNewestFirst(this.run);
        if (start >= this.dueTime) this.execute(start);
        this.add(this.current.call, this.clock - start);
        if (this.current.frame.count === 1) this.onStat?.(this.last);
    }

    getCost() {
        return this.cost;
    }

    getTime() {
        return this.callTime;
    }

    getCount() {
        return this.callCount;
    }

    getNextTime() {
        return this.dueTime;
    }

    getInterval() {
        return this.interval;
    }

    setInterval(ms: number) {
        this.interval = ms;
    }

    getCurStat() {
        return this.current;
    }

    getLastStat() {
        return this.last;
    }

    setStat(onStat: ((last: FrameStat) => void) | undefined, period: number) {
        this.onStat = onStat;
        this.period = period;
    }

    /** Adds a step to every frame: right after `anchor`, or after all existing steps. */
    setPermanent(func: AnyFunction | undefined, args?: unknown, anchor?: AnyFunction) {
        if (func) this.permanents = arrInsert(this.permanents, { func, args }, Math.max(this.indexOf(anchor), 0));
    }

    /** Adds a step to every frame: right before `anchor`, or before all existing steps. */
    setPermanentBefore(func: AnyFunction | undefined, args?: unknown, anchor?: AnyFunction) {
        if (!func) return;
        const at = this.indexOf(anchor);
        this.permanents = arrInsert(this.permanents, { func, args }, at < 0 ? undefined : at + 1);
    }

    isPermanent(func: AnyFunction) {
        return this.indexOf(func) >= 0;
    }

    clearPermanent(func: AnyFunction): boolean {
        const at = this.indexOf(func);
        this.permanents = arrDelete(this.permanents, at);
        return at >= 0;
    }

    /** Adds a step that runs once, before the next frame. The newest runs first. */
    setBefore(func: AnyFunction | undefined, args: unknown = []) {
        if (func) this.before.add(func, args);
    }

    /** Adds a step that runs once, at the end of the running frame or of the next one. The oldest runs first. */
    setAfter(func: AnyFunction | undefined, args?: unknown) {
        if (func) this.after.add(func, args);
    }

    /** Adds a step that runs once, at the next call of this loop, even if no frame is due. The newest runs first. */
    setNext(func: AnyFunction | undefined, args?: unknown) {
        if (func) this.next.add(func, args);
    }

    private execute(start: number) {
        this.before.runNewestFirst(this.run);
        const { permanents } = this;
        for (let i = permanents.length - 1; i >= 0; i--) this.run(permanents[i].func, permanents[i].args);
        this.after.runOldestFirst(this.run);
        const isOnTime = start < this.dueTime + this.interval;
        this.dueTime = isOnTime ? this.dueTime + this.interval : start + 1;
        this.cost = this.clock - start;
        this.add(this.current.frame, this.cost);
    }

    private run = (func: AnyFunction, args: unknown) => {
        const { call: calls } = this.current;
        try {
            call(func, args);
        } catch (error) {
            reportFailure(`${MODULE}, step ${func.name}`, error);
        }
        const end = now();
        if (end - this.clock > calls.slowFuncCost) {
            calls.slowFuncCost = end - this.clock;
            calls.slowFuncIndex = this.callCount;
            calls.slowFunc = func;
        }
        this.clock = end;
    };

    private indexOf(func: AnyFunction | undefined) {
        return this.permanents.findIndex((step) => step.func === func);
    }

    private add(totals: Totals, cost: number) {
        totals.count++;
        totals.cost += cost;
        if (cost <= totals.slowCost) return;
        totals.slowCost = cost;
        totals.slowIndex = this.callCount;
    }

    private startPeriod(start: number) {
        const ended = this.current;
        ended.time = start - ended.time;
        this.current = emptyStat(start);
        this.last = ended;
        this.periodEnd = start + this.period;
    }
}

function emptyStat(time = 0): FrameStat {
    const totals = { count: 0, cost: 0, slowIndex: 0, slowCost: 0 };
    return { time, frame: { ...totals }, call: { ...totals, slowFuncIndex: 0, slowFuncCost: 0 } };
}

const OPERATIONS = [
    'getCost',
    'getTime',
    'getCount',
    'getNextTime',
    'getInterval',
    'setInterval',
    'getCurStat',
    'getLastStat',
    'setStat',
    'setPermanent',
    'setPermanentBefore',
    'isPermanent',
    'clearPermanent',
    'setBefore',
    'setAfter',
    'setNext',
] as const;

/**
 * A function that must be called repeatedly. It runs the steps of `setNext` and, whenever a frame is due, the whole
 * frame.
 */
export interface Frame extends Pick<FrameLoop, (typeof OPERATIONS)[number]>, Looped {
    (): void;
}

/** Properties that `setInterval` sets on the function that it calls. */
interface Looped {
    timeRef?: number;
    /** Duration of the last call in milliseconds, up to the next timer event. */
    realCostTime?: number;
}

export function create(): Frame {
    const loop = new FrameLoop();
    const operations = OPERATIONS.map((name) => [name, loop[name].bind(loop)]);
    return Object.assign(() => loop.pass(), Object.fromEntries(operations));
}

const FALLBACK_DELAY_MS = 17;
const hasAnimationFrames = () => typeof requestAnimationFrame === 'function';

export function requestFrame(func: () => void): number {
    if (hasAnimationFrames()) return requestAnimationFrame(func);
    const timer = setTimeout(func, FALLBACK_DELAY_MS);
    // The loop must not keep a Node.js process alive.
    (timer as { unref?: () => void }).unref?.();
    return Number(timer);
}

export function cancelFrame(id: number) {
    if (hasAnimationFrames()) cancelAnimationFrame(id);
    else clearTimeout(id);
}

/** Calls a function on every animation frame. */
export function setInterval(func: (() => void) & Looped): number | undefined {
    if (!func) return undefined;
    let start = 0;
    const measure = () => {
        func.realCostTime = now() - start;
    };
    const step = () => {
        start = now();
        func();
        func.timeRef = requestFrame(step);
        setTimeout(measure, 0);
    };
    func.timeRef = requestFrame(step);
    return func.timeRef;
}

export const clearInterval = cancelFrame;

let globalFrame: Frame | undefined;
let renderFrame: Frame | undefined;

/** Returns the frame loop in which the game is drawn. */
export function getGlobal(): Frame {
    if (!globalFrame) {
        globalFrame = create();
        setInterval(globalFrame);
    }
    return globalFrame;
}

/**
 * Returns a second frame loop with its own steps. The global loop runs it in each frame, after the steps that existed
 * when it was created.
 */
export function getRenderFrame(): Frame {
    if (!renderFrame) {
        renderFrame = create();
        getGlobal().setPermanent(renderFrame);
    }
    return renderFrame;
}

export function clearGlobal() {
    if (globalFrame?.timeRef !== undefined) cancelFrame(globalFrame.timeRef);
    globalFrame = undefined;
}
