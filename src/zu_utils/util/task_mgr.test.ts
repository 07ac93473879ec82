/*
 * Runs the task queue, the repeating timers and the task pool against simulated time. The host
 * keeps a list of pending callbacks, and `runUntil` calls them in order of their time while the
 * work itself moves the clock. This makes the costs of tasks and frames exact, so whole schedules
 * can be compared. The pool is also tested directly, by draining it and joining the names of its
 * tasks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clearGlobal, getGlobal } from './frame_mgr';
import { callTime, clearTimer, set, setTimer, type Timer } from './task_mgr';
import { type Task, TaskPool, TaskType } from './task_pool';

/** A fake host whose time only advances through timers and work. */
const host = vi.hoisted(() => ({
    time: 0,
    timers: [] as { at: number; func: () => void }[],
}));
vi.mock('zu_sys/util/time', () => ({ now: () => host.time }));

const VSYNC = 1000 / 60;
/**
 * Returns the new length of the list, which serves as an id.
 */
const wait = (func: () => void, at: number) => host.timers.push({ at, func });

function runUntil(end: number) {
    for (;;) {
        host.timers.sort((a, b) => a.at - b.at);
        // The negated comparison is also true if the list is empty, as undefined gives false.
        if (!(host.timers[0]?.at <= end)) return;
        const { at, func } = host.timers.shift() as { at: number; func: () => void };
        // Earlier work can have passed the planned time. The callback then runs late, and the
        // clock must not go back.
        host.time = Math.max(host.time, at);
        func();
    }
}

beforeEach(() => {
    host.time = 1000 * VSYNC;
    host.timers = [];
    const timers: Record<number, { func: () => void }> = {};
    vi.stubGlobal('setTimeout', (func: () => void, delay: number) => {
        const id = wait(func, host.time + delay);
        timers[id] = host.timers[host.timers.length - 1];
        // The entry itself is the handle, so `clearTimeout` can find it by identity.
        return timers[id];
    });
    vi.stubGlobal('clearTimeout', (timer: (typeof host.timers)[0]) => {
        host.timers = host.timers.filter((other) => other !== timer);
    });
    vi.stubGlobal('requestAnimationFrame', (func: () => void) =>
        wait(func, (Math.floor(host.time / VSYNC + 1e-6) + 1) * VSYNC),
    );
    vi.stubGlobal('cancelAnimationFrame', () => {});
    clearGlobal();
});
afterEach(() => vi.unstubAllGlobals());

function framesWhile(work: () => void): number[] {
    const frames: number[] = [];
    const frame = getGlobal();
    frame.setInterval(33);
    // Each frame notes when it began and costs 8 ms. The callback reads `start`, which is declared
    // below, so it must not run before `runUntil`.
    frame.setPermanent(() => {
        frames.push(Math.round(host.time - start));
        host.time += 8;
    });
    const start = host.time;
    work();
    runUntil(start + 3000);
    return frames;
}

test('a call returns the time when it has ended, also if it throws', () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const start = host.time;
    const work = (time: number) => {
        host.time += time;
        if (time > 3) throw new Error('slow');
    };
    // The second call starts at 3 and takes 4 ms, so it ends at 7 although it throws.
    expect([callTime(work, 3, 'quick'), callTime(work, 4, 'slow')]).toEqual([start + 3, start + 7]);
});

test('five hundred tasks are done without delaying a frame', () => {
    let done = 0;
    const idle = framesWhile(() => {});
    // Both runs must begin at the same time with no leftover callbacks, or their frames could not
    // be compared.
    clearGlobal();
    host.timers = [];
    host.time = 1000 * VSYNC;
    const busy = framesWhile(() => {
        for (let i = 0; i < 500; i++) {
            set(() => {
                // Costs 1 to 3 ms, about 1000 ms in total. This is less than the 4 ms kept free
                // before a frame, so a task that starts just in time still ends before it.
                host.time += 1 + (i % 5) / 2;
                done++;
            });
        }
    });
    expect(done).toBe(500);
    expect(busy).toEqual(idle);
    expect(busy.length).toBeGreaterThan(80);
});

test('tasks continue while no frames are drawn', () => {
    // The callback is dropped, so tasks left after a run depend on the fallback timer.
    vi.stubGlobal('requestAnimationFrame', () => 0);
    let done = 0;
    for (let i = 0; i < 5; i++) {
        set(() => {
            done++;
            host.time += 2;
        });
    }
    runUntil(host.time + 300);
    expect(done).toBe(5);
});

test('a task that throws is followed by the next', () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const trace: string[] = [];
    set(() => trace.push('second'), undefined, 0, TaskType.SYNC);
    // Without a type the task goes to the front, so it runs before the one queued above.
    set(() => {
        throw new Error('first');
    });
    runUntil(host.time + 50);
    expect(trace).toEqual(['second']);
});

test('a timer calls as often as asked, and can end itself', () => {
    const start = host.time;
    const calls: unknown[] = [];
    // Drops the last argument, which is the timer itself.
    const note = (...args: unknown[]) => calls.push([Math.round(host.time - start), ...args.slice(0, -1)]);
    setTimer(note, ['a'], 100, 3);
    // A count of 0 means endless. The first call comes after 10 ms, the others follow every 100
    // ms.
    setTimer(note, null, 100, 0, 10);
    setTimer((timer: Timer) => clearTimer(timer), undefined, 100, 0, 250);
    runUntil(start + 320);
    expect(calls).toEqual([[10], [100, 'a'], [110], [200, 'a'], [210], [300, 'a'], [310]]);
});

function drain(pool: TaskPool) {
    const out: Task = { args: undefined, priority: 0, type: TaskType.SYNC };
    const names: unknown[] = [];
    while (pool.pop(out)) names.push(out.args);
    return names.join('');
}

test.each([
    [undefined, 'CBA'],
    [TaskType.SYNC, 'ABC'],
    [TaskType.ASYNC, 'ABC'],
])('equal tasks of type %s run in the order %s', (type, order) => {
    const pool = new TaskPool();
    for (const name of 'ABC') pool.push(() => {}, name, 0, type);
    expect(drain(pool)).toBe(order);
});

test('tasks with a priority run first, chosen at random in proportion to it', () => {
    const pool = new TaskPool();
    pool.push(() => {}, 'X', 5, TaskType.SYNC);
    pool.push(() => {}, 'Y', 5, TaskType.SYNC);
    pool.push(() => {}, 'Z', 5);
    pool.push(() => {}, '0');
    // Z has the default type and goes before X and Y. The task without priority waits until no
    // others are left.
    expect(drain(pool)).toBe('ZXY0');

    let heavyFirst = 0;
    for (let i = 0; i < 2000; i++) {
        pool.push(() => {}, 'light', 1, TaskType.ASYNC);
        pool.push(() => {}, 'heavy', 3, i % 2 ? TaskType.SYNC : TaskType.ASYNC);
        if (drain(pool).startsWith('heavy')) heavyFirst++;
    }
    // Heavy has 3 of the 4 shares, whether it is drawn from the same list as light or another. The
    // tolerance of 0.05 is about five standard deviations for 2000 rounds.
    expect(heavyFirst / 2000).toBeCloseTo(0.75, 1);
});

test('a priority can be cleared; its asynchronous tasks stay', () => {
    const pool = new TaskPool();
    for (const type of [TaskType.SYNC, TaskType.IMMEDIATELY, TaskType.ASYNC]) pool.push(() => {}, type, 9, type);
    // The order of the calls matters: the size is read before clearing, and the second clearing
    // finds nothing.
    expect([pool.getPrioritySize(9), pool.clear(9), pool.clear(9), pool.size()]).toEqual([2, 2, 0, 1]);
    expect(drain(pool)).toBe('0');
});
