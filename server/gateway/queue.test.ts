import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Queue } from './queue';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('admits clients as places become free, in the order in which they came', () => {
    const notices: [string, number][] = [];
    const queue = new Queue<string>(
        1,
        (client, place) => notices.push([client, place]),
        () => 'home',
        vi.fn(),
    );
    expect(['a', 'b', 'c', 'd'].map((client) => queue.enter(client))).toEqual([true, false, false, false]);
    // Places are sent after the reply to the client's call.
    expect(notices).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(notices.splice(0)).toEqual([
        ['b', 1],
        ['c', 2],
        ['d', 3],
    ]);
    queue.leave('c');
    queue.leave('a');
    expect(notices.splice(0)).toEqual([['b', 0]]);
    vi.runAllTimers();
    expect(notices).toEqual([['d', 1]]);
    expect([queue.enter('b'), queue.enter('d')]).toEqual([true, false]);
});

it('sends each waiting client its new place once when many leave together', () => {
    const notify = vi.fn();
    const queue = new Queue<number>(1000, notify, () => 'home', vi.fn());
    for (let client = 0; client < 5000; client++) queue.enter(client);
    vi.runAllTimers();
    notify.mockClear();
    for (let client = 0; client < 3000; client++) queue.leave(client);
    vi.runAllTimers();
    expect(notify.mock.calls.filter(([, place]) => place > 0)).toHaveLength(1000);
    expect(notify.mock.calls.length).toBeLessThan(5000);
});

it('gives newcomers the places of an address that has more than a tenth, up to a tenth for each address', () => {
    const dismiss = vi.fn();
    const queue = new Queue<string>(100, vi.fn(), (client) => client.split(' ')[0], dismiss);
    const enter = (address: string, count: number) =>
        Array.from({ length: count }, (_, i) => queue.enter(`${address} ${i}`)).filter(Boolean).length;
    expect([enter('friend', 5), enter('greedy', 200), enter('new', 20), enter('friend', 10)]).toEqual([5, 95, 10, 10]);
    expect(new Set(dismiss.mock.calls.map(([client]) => client.split(' ')[0]))).toEqual(new Set(['greedy']));
    queue.leave('new 0');
    expect(queue.enter('greedy 95')).toBe(true);
});
