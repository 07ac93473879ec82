/*
 * Fixes the exact behaviour of the general helpers, mostly by their results for edge cases: calls
 * with packed arguments, access by path, comparison of maps and objects, array edits, conversions
 * and validation. Several cases are put into one array, so a failure shows them together.
 */
import { expect, test, vi } from 'vitest';
import * as util from './util';

const { call, getValue, mapDiff, objDiff, setValue } = util;

test('an array holds the arguments, anything else is the argument', () => {
    const args = (...given: unknown[]) => given;
    const nine = [1, 2, 3, 4, 5, 6, 7, 8, 9];
    // Without arguments the function still receives one, which is undefined.
    expect([call(args, [1, 2]), call(args, 5), call(args), call(args, nine)]).toEqual([[1, 2], [5], [undefined], nine]);
    expect(util.objCall({ base: 2, times: (x: number) => x * 2 }, 'times', [4])).toBe(8);
});

test('reads and writes values by path, and creates missing containers', () => {
    const made = (path: util.Path) => {
        const obj = {};
        expect(setValue(obj, path, 3)).toBeUndefined();
        expect(getValue(obj, path)).toBe(3);
        return obj;
    };
    expect(made('a.1.b')).toEqual({ a: [undefined, { b: 3 }] });
    // The text 0 creates an object, unlike the text 1 above and the number 0 below, which create
    // arrays.
    expect(made('a.0.b')).toEqual({ a: { 0: { b: 3 } } });
    expect(made(['a', 0, 'b'])).toEqual({ a: [{ b: 3 }] });
    // An empty part ends the splitting: the rest, with its leading dot, is a single key.
    expect(made('a..b.c')).toEqual({ a: { '.b.c': 3 } });
    expect(made('plain')).toEqual({ plain: 3 });
    // A null on the way is returned as null, while a missing container gives undefined.
    expect([getValue({ a: null }, 'a.b'), getValue({}, 'a.b'), getValue({ a: { b: 1 } }, 'a/b', '/')]).toEqual([
        null,
        undefined,
        1,
    ]);
});

test('reports differences in the order of the larger side, and counts common keys', () => {
    const callback = vi.fn();
    const [x, y] = [
        { x: 1, y: 2 },
        { y: 3, z: 4 },
    ];
    expect(mapDiff(new Map(Object.entries(x)), new Map(Object.entries(y)), callback, 'ctx')).toBe(1);
    expect(callback.mock.calls).toEqual([
        ['ctx', 'x', 1, undefined],
        ['ctx', 'y', 2, 3],
        ['ctx', 'z', undefined, 4],
    ]);
    callback.mockClear();
    // The key `_$a` is neither reported nor counted. The equal `a` is counted but not reported.
    expect(objDiff<unknown, null>({ _$a: 1, a: 1 }, 1, { a: 1, b: 2, c: 3 }, 3, callback, null)).toBe(1);
    expect(callback.mock.calls.map(([, key]) => key)).toEqual(['b', 'c']);
});

test('edits return a copy and leave the array unchanged', () => {
    // Writing to a frozen array throws in a module, so an edit in place would fail the test.
    const arr = Object.freeze([1, 2, 3]) as number[];
    // The new item goes after the given index, so -1 puts it first.
    expect([util.arrInsert(arr, 0), util.arrInsert(arr, 0, -1), util.arrInsert(arr, 0, 1)]).toEqual([
        [1, 2, 3, 0],
        [0, 1, 2, 3],
        [1, 0, 2, 3],
    ]);
    // `arrDelete` takes an index and `arrRemove` a value. `arrSet` takes the value before the
    // index.
    expect([util.arrDelete(arr, 1), util.arrRemove(arr, 3), util.arrSet(arr, 9, 0)]).toEqual([
        [1, 3],
        [1, 2],
        [9, 2, 3],
    ]);
    // If there is nothing to change, the same array is returned instead of a copy.
    for (const same of [util.arrDelete(arr, 3), util.arrRemove(arr, 9), util.arrSet(arr, 9, 3)]) expect(same).toBe(arr);
    const own = [1, 2, 3];
    // Unlike the others, this changes the array itself: the last item fills the gap, so the order
    // is lost. It returns the old index, or -1.
    expect([util.arrDrop(own, 1), util.arrDrop(own, 1), own]).toEqual([0, -1, [3, 2]]);
});

test('converts texts and bytes', () => {
    expect(util.utf8Encode('𠀀')).toEqual(new Uint8Array([0xf0, 0xa0, 0x80, 0x80]));
    expect([util.utf8Encode(''), util.utf8Decode(null), util.utf8Decode(new Uint8Array())]).toEqual([null, '', '']);
    // A leading byte order mark must survive, though `TextDecoder` removes it by default.
    expect(util.utf8Decode(util.utf8Encode('\ufeff学校'))).toBe('\ufeff学校');
    expect(util.hex2ab(util.ab2hex(new Uint8Array([0, 10, 255])))).toEqual(new Uint8Array([0, 10, 255]));
    expect([util.randomString(12), util.randomString(0)]).toEqual([expect.stringMatching(/^[A-Za-z0-9]{12}$/), '']);
    // A zero at the end does not split the number, so 120 stays whole.
    expect([1203, 10203, 120, 7].map(util.splitFirstZero)).toEqual([
        [12, 3],
        [1, 203],
        [0, 120],
        [0, 7],
    ]);
});

test('an unknown or wrongly typed member is rejected with its name', () => {
    const schema = { name: 'string', size: 'number' };
    util.validate({ name: 'x' }, schema);
    expect(() => util.validate({ nmae: 'x' }, schema)).toThrow(
        'Unknown property, nmae. Valid properties are: name size',
    );
    // The message contains the type that was found, then the name.
    expect(() => util.validate({ size: 'x' }, schema)).toThrow('string,size');
});
