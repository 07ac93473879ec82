import { expect, test } from 'vitest';
import { Shelves } from './shelves';

const LARGE = 200;
const SMALL = 100;

test('small labels find room again after a crowd of large ones, and leave it as they found it', () => {
    const shelves = new Shelves(2048);
    const takeAll = (size: number) => Array.from({ length: 100 }, () => shelves.take(size, size)!);
    const crowd = takeAll(LARGE);
    expect(shelves.take(SMALL, SMALL)).toBeUndefined();
    for (const rect of crowd) shelves.giveBack(rect);
    const labels = takeAll(SMALL);
    expect(new Set(labels.map(({ x, y, w, h }) => [x, y, w, h].join())).size).toBe(100);
    for (const rect of labels) shelves.giveBack(rect);
    expect(takeAll(LARGE).every((rect) => rect?.w === LARGE)).toBe(true);
});
