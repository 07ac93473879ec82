import { expect, it } from 'vitest';
import { Queue } from './queue';

it('lets guests in as places fall free, in the order in which they came', () => {
    const told: [string, number][] = [];
    const queue = new Queue<string>(1, (guest, place) => told.push([guest, place]));
    expect(['a', 'b', 'c', 'd'].map((guest) => queue.enter(guest))).toEqual([true, false, false, false]);
    expect(told.splice(0)).toEqual([
        ['b', 1],
        ['c', 2],
        ['d', 3],
    ]);
    queue.leave('c');
    expect(told.splice(0)).toEqual([
        ['b', 1],
        ['d', 2],
    ]);
    queue.leave('a');
    expect(told.splice(0)).toEqual([
        ['b', 0],
        ['d', 1],
    ]);
    expect([queue.enter('b'), queue.enter('d')]).toEqual([true, false]);
});
