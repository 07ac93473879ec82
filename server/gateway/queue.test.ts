import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Queue } from './queue';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('lets guests in as places fall free, in the order in which they came', () => {
    const told: [string, number][] = [];
    const queue = new Queue<string>(
        1,
        (guest, place) => told.push([guest, place]),
        () => 'home',
        vi.fn(),
    );
    expect(['a', 'b', 'c', 'd'].map((guest) => queue.enter(guest))).toEqual([true, false, false, false]);
    // The answer that there is a line comes first.
    expect(told).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(told.splice(0)).toEqual([
        ['b', 1],
        ['c', 2],
        ['d', 3],
    ]);
    queue.leave('c');
    queue.leave('a');
    expect(told.splice(0)).toEqual([['b', 0]]);
    vi.runAllTimers();
    expect(told).toEqual([['d', 1]]);
    expect([queue.enter('b'), queue.enter('d')]).toEqual([true, false]);
});

it('tells everybody once what many who leave together change', () => {
    const tell = vi.fn();
    const queue = new Queue<number>(1000, tell, () => 'home', vi.fn());
    for (let guest = 0; guest < 5000; guest++) queue.enter(guest);
    vi.runAllTimers();
    tell.mockClear();
    for (let guest = 0; guest < 3000; guest++) queue.leave(guest);
    vi.runAllTimers();
    expect(tell.mock.calls.filter(([, place]) => place > 0)).toHaveLength(1000);
    expect(tell.mock.calls.length).toBeLessThan(5000);
});

it('gives newcomers the places of an address that has more than a tenth, up to a tenth for each address', () => {
    const dismiss = vi.fn();
    const queue = new Queue<string>(100, vi.fn(), (guest) => guest.split(' ')[0], dismiss);
    const enter = (address: string, count: number) =>
        Array.from({ length: count }, (_, i) => queue.enter(`${address} ${i}`)).filter(Boolean).length;
    expect([enter('friend', 5), enter('greedy', 200), enter('new', 20), enter('friend', 10)]).toEqual([5, 95, 10, 10]);
    expect(new Set(dismiss.mock.calls.map(([guest]) => guest.split(' ')[0]))).toEqual(new Set(['greedy']));
    queue.leave('new 0');
    expect(queue.enter('greedy 95')).toBe(true);
});
