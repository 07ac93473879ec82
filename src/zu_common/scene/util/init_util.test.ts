import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { FrameTime, PauseSingle, Timeout, Timer } from 'zu_common/scene/single/global';
import { Calc } from 'zu_common/util/calc';
import type { World } from 'zu_utils/util/ecs';
import { appendSystems, calcRun, foreStart, frameRun, getRun, init, timerRun } from './init_util';

// Fake clock. Its time only changes when a test sets it.
const clock = vi.hoisted(() => ({ time: 1_000_000 }));
vi.mock('zu_utils/lang/time', () => ({ now: () => clock.time }));

function makeWorld(count = 0) {
    const world = init();
    const frame = world.single(FrameTime);
    frame.count = count;
    return { world, frame, pause: world.single(PauseSingle) };
}

describe('catching up with the clock', () => {
    it('runs the frames that are due, no more', () => {
        const { world, frame } = makeWorld(1000);
        const run = getRun(world, undefined, true);
        const start = clock.time;
        expect([40, 50, 55].map((ms) => run(start + ms))).toEqual([2, 1, 0]);
        expect(frame.count).toBe(1003);
    });

    it('runs 625 frames in ten seconds, none during a pause, and `speedRate` times as many', () => {
        const { world, frame, pause } = makeWorld();
        const run = getRun(world, undefined, true);
        const start = clock.time;
        run(start + 10_000);
        expect(frame.count).toBe(625);
        pause.pause(start + 10_000);
        expect(run(start + 14_000)).toBeUndefined();
        pause.unpause(start + 15_000);
        expect(run(start + 15_000)).toBe(0);
        pause.speedRate = 60;
        run(start + 25_000);
        expect(frame.count).toBe(625 + 60 * 625);
    });

    it('stays in time at 60 times the speed', () => {
        const { world, frame, pause } = makeWorld(1000);
        const run = getRun(world, undefined, true);
        const start = clock.time;
        run(start + 1600);
        expect(frame.count).toBe(1100);
        pause.speedRate = 60;
        expect([run(start + 1616), run(start + 1632)]).toEqual([60, 60]);
    });

    it('drops the frames that were due at another speed, or after a pause', () => {
        const { world, frame, pause } = makeWorld();
        const run = getRun(world, undefined, true);
        const start = clock.time;
        const during = (count: number, act: () => void) => {
            world.registerSystem(`at ${count}`, { run: () => void (frame.count === count && act()) });
            appendSystems(world, '', `at ${count}`);
        };
        during(100, () => {
            pause.speedRate = 1;
        });
        during(110, () => pause.pause(start + 4000));
        pause.speedRate = 68;
        // The speed changes in frame 100. One more frame runs, which can be rendered.
        expect([run(start + 3000), frame.count, frame.isRendered]).toEqual([101, 101, true]);
        expect(run(start + 3016)).toBe(1);
        expect([run(start + 4000), frame.count, frame.isRendered]).toEqual([9, 111, true]);
        pause.unpause(start + 5000);
        expect(run(start + 5016)).toBe(1);
    });

    it('treats the time in which the page slept as a pause', () => {
        const { world, frame } = makeWorld();
        const run = getRun(world, undefined, true);
        const start = clock.time;
        run(start + 1600);
        expect(run(start + 3_600_000)).toBe(0);
        expect(run(start + 3_600_016)).toBe(1);
        expect(frame.count).toBe(101);
    });

    it('runs no frames for a pause that began earlier', () => {
        const { world, pause } = makeWorld();
        const start = clock.time;
        pause.pause(start - 5000);
        const run = getRun(world, undefined, true);
        pause.unpause(start + 3000);
        expect(run(start + 3160)).toBe(10);
    });

    it('returns -1 at the last frame', () => {
        const { world, frame } = makeWorld();
        frame.maxCount = 5;
        expect(getRun(world, undefined, true)(clock.time + 1000)).toBe(-1);
        expect(frame.count).toBe(5);
    });
});

describe('a frame', () => {
    function addSystems(world: World, systems: Record<string, () => void>) {
        for (const [name, run] of Object.entries(systems)) {
            world.registerSystem(name, { run });
            appendSystems(world, '', name);
        }
    }

    it('continues after a system has thrown, and reports the error', () => {
        const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
        const { world, frame } = makeWorld();
        frame.maxCount = 20;
        const marks: boolean[] = [];
        addSystems(world, {
            broken() {
                throw new Error('no table');
            },
            sound: () => marks.push(frame.running),
        });
        calcRun(world);
        expect(marks).toEqual(new Array(20).fill(true));
        expect(frame.running).toBe(false);
        expect(errors.mock.calls[0][0]).toContain('broken');
        expect(errors.mock.calls.length).toBeLessThan(6);
        errors.mockRestore();
    });

    it('runs the tasks of `atEnd` once, after all systems', () => {
        const { world, frame } = makeWorld();
        const order: string[] = [];
        addSystems(world, {
            first: () => {
                order.push(`first ${frame.count}`);
                if (frame.count === 1) frame.atEnd(() => order.push(`end ${frame.count} ${frame.running}`));
            },
            second: () => order.push(`second ${frame.count}`),
        });
        frame.maxCount = 2;
        calcRun(world);
        expect(order).toEqual(['first 1', 'second 1', 'end 1 true', 'first 2', 'second 2']);
    });

    it('knows whether it can be rendered', () => {
        const { world, frame } = makeWorld();
        const seen: number[] = [];
        addSystems(world, { look: () => frame.isRendered && seen.push(frame.count) });
        const run = getRun(world, undefined, true);
        const start = clock.time;
        run(start + 16);
        run(start + 160);
        expect(seen).toEqual([1, 10]);
    });

    it('calls timers in their frame, and those without delay in the same one', () => {
        const { world, frame } = makeWorld(50);
        const timeout = world.single(Timeout);
        const called: string[] = [];
        const call = (name: string) => called.push(`${name} ${frame.count}`);
        timeout.value = new Timer(100, call, 'late');
        timeout.value = new Timer(16, () => (timeout.value = new Timer(0, call, 'at once')), undefined);
        frame.maxCount = 60;
        calcRun(world);
        expect(called).toEqual(['at once 51', 'late 56']);
    });

    it('calls every timer that is due, and stops one that sets itself in an endless loop', () => {
        const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
        const { world, frame } = makeWorld();
        const timeout = world.single(Timeout);
        let calls = 0;
        const setAgain = () => (timeout.value = new Timer(0, setAgain, undefined));
        setAgain();
        for (const delay of [undefined, Number.NaN, ...new Array(20_000).fill(0)]) {
            timeout.value = new Timer(delay, () => calls++, undefined);
        }
        frame.maxCount = 1;
        calcRun(world);
        expect(calls).toBe(20_002);
        expect(errors.mock.calls.map(String)).toEqual([expect.stringContaining('sets itself again without end')]);
        errors.mockRestore();
    });
});

describe('a cloned world', () => {
    it('has its own clock, timers and random numbers', () => {
        const { world, frame } = makeWorld(50);
        const called: string[] = [];
        const note = (bag: string[], own: World) => {
            bag.push(`${own.single(FrameTime).count}`);
            called.push(bag.join(' '));
        };
        world.single(Timeout).value = new Timer(100, note, []);
        const copy = world.clone();
        frame.maxCount = 60;
        calcRun(world);
        const clock = copy.single(FrameTime);
        expect(clock.count).toBe(50);
        clock.count = 53;
        clock.maxCount = 70;
        calcRun(copy);
        expect(called).toEqual(['56', '56']);
        const draw = (from: World) => [1, 2, 3].map(() => from.single(Calc).rand.next());
        expect(draw(copy)).toEqual(draw(world));
    });
});

describe('loops', () => {
    beforeEach(() => {
        vi.useFakeTimers();
    });
    afterEach(() => {
        vi.useRealTimers();
    });

    function pass(ms: number) {
        for (let i = 0; i < ms; i++) {
            clock.time++;
            vi.advanceTimersByTime(1);
        }
    }

    it('the timer runs frames while no animation frame does, and stops during a pause', () => {
        const { world, frame, pause } = makeWorld();
        const handle = timerRun(world, getRun(world, undefined, true));
        pass(399);
        expect(frame.count).toBe(12);
        pass(1);
        expect(frame.count).toBe(25);
        pause.pause(clock.time);
        pass(500);
        expect(handle.ref).toBe(0);
    });

    it('`frameRun` runs one frame at a time', () => {
        const { world, frame } = makeWorld();
        frame.maxCount = 30;
        const handle = frameRun(world);
        pass(160);
        expect(frame.count).toBeGreaterThanOrEqual(10);
        expect(frame.count).toBeLessThanOrEqual(12);
        pass(1000);
        expect([frame.count, handle.ref]).toEqual([30, 0]);
    });

    it('animation frames drive the world if the host has them', () => {
        const { world, frame } = makeWorld();
        const animationFrames: (() => void)[] = [];
        vi.stubGlobal('requestAnimationFrame', (draw: () => void) => animationFrames.push(draw));
        const handle = foreStart(world);
        clock.time += 48;
        animationFrames[0]();
        expect([frame.count, animationFrames.length, handle.raf]).toEqual([3, 2, 2]);
        clearTimeout(handle.ref);
        vi.unstubAllGlobals();
    });
});
