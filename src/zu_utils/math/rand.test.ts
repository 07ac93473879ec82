/*
 * Pins the random sequences to fixed numbers and checks skipping, saved states, ranges and the
 * number of draws, along with edge cases of the math helpers. Real generators serve the first
 * tests; `loaded` swaps in one with chosen results, so that the greatest and smallest draws can be
 * tested on purpose.
 */
import { expect, test, vi } from 'vitest';
import {
    bernstein,
    cryptoRandomInts,
    factorial,
    getAngle,
    mul64,
    nextPowerOfTwo,
    round,
    roundInt,
    strip,
} from './math';
import { type Generator, Rand, RandType } from './rand';

const draws = (rand: Rand, n: number) => Array.from({ length: n }, () => rand.next());

// The first three rows expect the same results, because `Pcg` reduces its seed to 32 bits with
// `>>> 0`: 2 ** 32 + 1 and 1.9 both become 1.
test.each([
    ['a seed', RandType.Pcg, 1, [3114030964, 3308539156, 2446277621]],
    ['a seed beyond 32 bits', RandType.Pcg, 2 ** 32 + 1, [3114030964, 3308539156, 2446277621]],
    ['a fraction', RandType.Pcg, 1.9, [3114030964, 3308539156, 2446277621]],
    ['the twister', RandType.RC4, 5489, [3499211612, 581869302, 3890346734]],
    ['the old one', RandType.LC, 1, [520949737, 1831876918, 1346630739]],
])('the results never change for %s', (_name, type, seed, expected) => {
    expect(draws(new Rand(seed, type), 3)).toEqual(expected);
});

test.each([RandType.Pcg, RandType.LC, RandType.RC4])('generator %d can skip results and restore its state', (type) => {
    // The twister makes 624 results at a time, so these counts stop just before, at and beyond the
    // end of a block.
    for (const skipped of [0, 1, 623, 624, 1500]) {
        const [walked, jumped] = [new Rand(7, type), new Rand(7, type)];
        draws(walked, skipped);
        jumped.discard(skipped);
        const copy = new Rand(1, type);
        // The twister hands out its own array as state, so without a clone both generators would
        // go on changing the same data.
        copy.setState(structuredClone(jumped.getState()));
        const next = draws(walked, 3);
        expect(draws(jumped, 3)).toEqual(next);
        expect(draws(copy, 3)).toEqual(next);
    }
});

test('a seed of 0 stands for a random seed', () => {
    expect(draws(new Rand(0), 2)).not.toEqual(draws(new Rand(0), 2));
});

function loaded(...values: number[]) {
    const rand = new Rand(1);
    let count = 0;
    // Cycles through the values; the other methods are missing, so `discard` or `getState` would
    // fail on it.
    const generator = { next: () => values[count++ % values.length] } as Generator;
    rand.init(generator);
    return { rand, count: () => count };
}

test('results stay in their range and take a fixed number of draws', () => {
    const greatest = loaded(4294967295);
    expect(greatest.rand.nextInt(0, 9)).toBe(9);
    expect(greatest.rand.nextInt(5, 5)).toBe(5);
    expect(greatest.rand.nextFloat(1, 3)).toBe(3);
    expect(greatest.rand.nextF64()).toBeLessThan(1);
    // One draw for each `nextInt` and `nextFloat`, even where the range has a single number, and
    // two for `nextF64`.
    expect(greatest.count()).toBe(5);
    expect(loaded(2147483648).rand.nextInt(0, 9)).toBe(5);
    for (const size of [0, 1, 6]) {
        const { rand, count } = loaded(4294967295, 0);
        const items = Array.from({ length: size }, (_, i) => i);
        expect(rand.shuffle([...items]).sort()).toEqual(items);
        expect(count()).toBe(size);
    }
});

test('math helpers handle edge cases', () => {
    const out = [0, 0];
    mul64(0xffffffff, 0xfffffff1, 0xfedcba98, 0x76543210, out);
    expect((BigInt(out[0]) << 32n) | BigInt(out[1])).toBe(
        BigInt.asUintN(64, 0xfffffffffffffff1n * 0xfedcba9876543210n),
    );
    expect([round(2.5, 0), round(-2.5, 0), round(1.234, 2), roundInt(1250, 2)]).toEqual([3, -2, 1.23, 1300]);
    expect([0, 1, 5, 64].map(nextPowerOfTwo)).toEqual([0, 1, 8, 64]);
    expect([factorial(0), factorial(5), bernstein(0, 4), bernstein(2, 4)]).toEqual([1, 120, 1, 6]);
    expect([getAngle(0, 0, 1, 1), getAngle(1, 0, -2, 0), strip(0.1 + 0.2)]).toEqual([0, 180, 0.3]);
});

test('secure random numbers fill the given array, and plain ones do if the host has no crypto', () => {
    // The real source is read before the first stub, so the first pass uses it and the second has
    // none.
    for (const source of [globalThis.crypto, undefined]) {
        vi.stubGlobal('crypto', source);
        const array = new Uint32Array(8);
        expect(cryptoRandomInts(array)).toBe(array);
        expect(new Set(array).size).toBeGreaterThan(1);
    }
    vi.unstubAllGlobals();
});
