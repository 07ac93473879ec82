import { expect, test } from 'vitest';
import { Trail } from './trail';

const placeAt = (trail: Trail, time: number) => {
    const place = { x: 0, z: 0 };
    return [trail.find(time, place), place.x, place.z];
};

test('a trail interpolates between its steps, and drops the oldest', () => {
    const trail = new Trail(0, 0, 0);
    for (let step = 1; step <= 100; step++) trail.add(step * 16, step, -step);
    expect(placeAt(trail, 99 * 16 + 4)).toEqual([true, 99.25, -99.25]);
    expect(placeAt(trail, 5000)).toEqual([false, 100, -100]);
    expect(placeAt(trail, 0)).toEqual([true, 37, -37]);
});

test('a character that has stood for long starts at the current time', () => {
    const trail = new Trail(0, 3, 3);
    trail.stay(10_000);
    trail.add(10_016, 4, 3);
    expect(placeAt(trail, 9000)).toEqual([true, 3, 3]);
    expect(placeAt(trail, 10_008)).toEqual([true, 3.5, 3]);
});
