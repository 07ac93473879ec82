import { beforeEach, expect, test, vi } from 'vitest';
import { create, type Frame } from './frame_mgr';

const clock = vi.hoisted(() => ({ time: 0 }));
vi.mock('zu_sys/util/time', () => ({ now: () => clock.time }));

let frame: Frame;
let trace: string[];
const step = (name: string) => () => trace.push(name);
const at = (time: number) => {
    clock.time = time;
    trace = [];
    frame();
    return trace.join(' ');
};

beforeEach(() => {
    frame = create();
    trace = [];
});

test('a frame runs its steps in the requested order', () => {
    const [a, b, c, d, e] = ['a', 'b', 'c', 'd', 'e'].map(step);
    frame.setPermanent(a);
    frame.setPermanent(b);
    frame.setPermanentBefore(c);
    frame.setPermanent(d, undefined, a);
    frame.setPermanentBefore(e, undefined, b);
    for (const name of ['1', '2']) {
        frame.setBefore(step(`before${name}`));
        frame.setAfter(step(`after${name}`));
        frame.setNext(step(`next${name}`));
    }
    expect(at(1000)).toBe('next2 next1 before2 before1 c a d e b after1 after2');
    expect(frame.clearPermanent(d)).toBe(true);
    expect(frame.clearPermanent(d)).toBe(false);
    expect(at(2000)).toBe('c a e b');
});

test('runs one frame per interval, but the steps of setNext at every call', () => {
    frame.setInterval(33);
    frame.setPermanent(step('frame'));
    at(100);
    const calls = [110, 117, 133, 134, 150, 167, 184].map((time) => {
        frame.setNext(step('next'));
        return at(time);
    });
    expect(calls).toEqual(['next frame', 'next', 'next', 'next frame', 'next', 'next frame', 'next']);
    at(300);
    expect(frame.getNextTime()).toBe(301);
});

test('changes during a frame take effect in the next one', () => {
    const late = step('late');
    const self = () => {
        trace.push('self');
        frame.clearPermanent(self);
        frame.setPermanent(late);
        frame.setNext(step('next'));
    };
    frame.setPermanent(self);
    frame.setPermanent(step('other'));
    expect([at(100), at(200), at(300)]).toEqual(['self other', 'next other late', 'other late']);
});

test('a step that throws is reported, and stops no other', () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    frame.setPermanent(function broken() {
        throw new Error('oh');
    });
    frame.setPermanent(step('next one'));
    expect(at(100)).toBe('next one');
    expect(error.mock.calls[0][0]).toContain('broken');
});

test('the statistics name the slowest frame and step', () => {
    const slow = (ms: number) => {
        clock.time += ms;
    };
    const periods: number[] = [];
    frame.setStat((last) => periods.push(last.frame.count), 1000);
    frame.setPermanent(slow, 2);
    at(100);
    frame.setBefore(slow, 7);
    at(200);
    at(1100);
    const last = frame.getLastStat();
    expect(last).toEqual({
        time: 1000,
        frame: { count: 2, cost: 11, slowIndex: 2, slowCost: 9 },
        call: { count: 2, cost: 11, slowIndex: 2, slowCost: 9, slowFuncIndex: 2, slowFuncCost: 7, slowFunc: slow },
    });
    expect(periods).toEqual([0, 2]);
    expect(frame.getCost()).toBe(2);
});
