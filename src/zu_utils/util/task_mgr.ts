import { cc, log } from 'zu_sys/util/log';
import { now } from 'zu_sys/util/time';
import { reportFailure } from './failure';
import { getGlobal } from './frame_mgr';
import { type Task, TaskPool, TaskType } from './task_pool';
import { type AnyFunction, call } from './util';

const MODULE = 'zu_utils/util/task_mgr';
const START_DELAY_MS = 1;
/** Longer calls would be logged, but `logLevel` excludes debug messages. */
const SLOW_CALL_MS = 3;

type TimeRef = ReturnType<typeof setTimeout>;

/** A repeating call: the number of remaining calls (negative if endless), and the timeout to cancel. */
export interface Timer {
    ref?: TimeRef | 0;
    count: number;
}

const pool = new TaskPool();
const task: Task = { args: undefined, priority: 0, type: TaskType.SYNC };
let fallback: TimeRef | undefined;

/** Queues a task for the time between frames. Of tasks without priority and type, the newest runs first. */
export function set(func: AnyFunction | undefined, args?: unknown, priority?: number, type?: TaskType) {
    if (!func) return;
    pool.push(func, args, priority, type);
    if (pool.size() === 1) setTimeout(run, START_DELAY_MS);
}

export const clear = (priority: number) => pool.clear(priority);

export const getPrioritySize = (priority: number) => pool.getPrioritySize(priority);

/** Runs tasks until shortly before the next frame, or for 1 ms if that time has passed. */
function run() {
    const frame = getGlobal();
    let time = now();
    let deadline = frame.getNextTime() - TaskMgr.frameTimeout;
    if (deadline < time) deadline = time + 1;
    while (time < deadline && pool.pop(task)) time = callTime(task.func as AnyFunction, task.args, 'task', time);
    if (pool.size() === 0) return;
    if (fallback === undefined) frame.setAfter(runAfterFrame);
    else clearTimeout(fallback);
    fallback = setTimeout(run, frame.getInterval());
}

/**
 * Continues with the queued tasks soon after a frame. If no frames are drawn, as in the background, the fallback timer
 * does this instead.
 */
function runAfterFrame() {
    clearTimeout(fallback);
    fallback = undefined;
    setTimeout(run, START_DELAY_MS);
}

/** Calls the function, reports errors, and returns the time afterwards. `start` is the time when the work began. */
export function callTime(func: AnyFunction, args: unknown, name: string, start = now()): number {
    try {
        call(func, args);
    } catch (error) {
        reportFailure(`${MODULE}, ${name} ${func.name}`, error);
    }
    const end = now();
    if (end - start > SLOW_CALL_MS && cc.debug()) log(name, ' slow, cost: ', end - start, func, args);
    return end;
}

/** Calls the function repeatedly, with its timer as the last argument. */
export function setTimer(
    func: AnyFunction,
    args: unknown,
    interval: number,
    count?: number,
    firstDelay?: number,
): Timer {
    const timer: Timer = { count: count || -1 };
    const given = Array.isArray(args) ? args : args ? [args] : [];
    const callArgs = [...given, timer];
    const step = () => {
        timer.count--;
        callTime(func, callArgs, 'timer');
        if (timer.ref === undefined) return;
        timer.ref = timer.count === 0 ? 0 : setTimeout(step, interval);
    };
    timer.ref = setTimeout(step, firstDelay || interval);
    return timer;
}

export function clearTimer(timer: Timer) {
    if (timer.ref) clearTimeout(timer.ref);
    timer.ref = undefined;
}

export const TaskMgr = {
    /** Time before the next frame at which tasks stop, in milliseconds. */
    frameTimeout: 4,
    set,
    clear,
    getPrioritySize,
    callTime,
    setTimer,
    clearTimer,
};
