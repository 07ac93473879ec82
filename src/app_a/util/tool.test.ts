/*
 * Pins down the helpers of `./tool` by examples, and compares sums, differences and products of
 * random amounts with those of `Decimal`. Many examples sit at an edge, such as the seconds around
 * midnight, a callback that stops a walk, or a word inside a longer one. The tests share no state:
 * lists, records and the word tree are built where they are used.
 */
import { Decimal } from 'decimal.js';
import fc from 'fast-check';
import { describe, expect, test } from 'vitest';
import * as tool from './tool';

const { floatOperation } = tool;

describe('arithmetic', () => {
    // Columns: a, b, operation, digits, result. Plain 0.57 * 100 gives 56.99999999999999; here the
    // factors become integers first, and 57 * 100 / 10 ** 2 is 57. With 0 digits nothing is
    // rounded, so 10 / 4 stays 2.5. An unknown operation gives 0.
    test.each([
        [0.1, 0.2, 'add', undefined, 0.3],
        [0.3, 0.1, 'sub', undefined, 0.2],
        [1.1, 3, 'mul', undefined, 3.3],
        [0.57, 100, 'mul', undefined, 57],
        [0.7, 0.1, 'div', undefined, 7],
        [0.69, 10, 'div', undefined, 0.069],
        [1, 3, 'div', 2, 0.33],
        [10, 3, 'div', 1, 3.3],
        [10, 4, 'div', 0, 2.5],
        [0.125, 0, 'add', 2, 0.13],
        [-0.125, 0, 'add', 2, -0.13],
        // Rounding depends on the stored value: that of 1.005 is slightly less than 1.005.
        [1.005, 0, 'add', 2, 1],
        [2.675, 0, 'add', 2, 2.67],
        [1.15, 0, 'sub', 1, 1.1],
        [3000, 0.96, 'add', 1, 3001],
        [5, 0, 'div', undefined, undefined],
        [5, null, 'add', undefined, undefined],
        ['5', '0.2', 'add', undefined, 5.2],
        [5, 1, 'mod', undefined, 0],
    ] as [number, number, tool.FloatOperator, number | undefined, number][])(
        '%d and %d, %s, to %s digits: %d',
        (a, b, operation, digits, result) => {
            expect(floatOperation(a, b, operation, digits)).toBe(result);
        },
    );

    test('amounts with one decimal are calculated exactly', () => {
        // At most 1e7 tenths, so the product of two whole numbers stays within 1e14, below 2 **
        // 53, and is exact.
        const amount = fc.integer({ min: -1e7, max: 1e7 }).map((tenths) => tenths / 10);
        const onPaper = {
            add: (a: number, b: number) => new Decimal(a).plus(b),
            sub: (a: number, b: number) => new Decimal(a).minus(b),
            mul: (a: number, b: number) => new Decimal(a).times(b),
        };
        // `toBe` tells -0 from 0, and 0 * -5 gives -0, hence the added 0 on both sides.
        fc.assert(
            fc.property(amount, amount, fc.constantFrom('add', 'sub', 'mul'), (a, b, operation) => {
                // Adding 0 makes -0 an ordinary 0.
                expect(floatOperation(a, b, operation) + 0).toBe(onPaper[operation](a, b).toNumber() + 0);
            }),
            { numRuns: 5000 },
        );
    });
});

test('times, amounts and names are formatted for the player', () => {
    expect([3725, 360000, 59.9].map(tool.formatTime)).toEqual(['01:02:05', '100:00:00', '00:00:59']);
    // Rounds down: 1999999 holds 19 whole steps of 100000, which makes 1.9m, not 2.0m.
    expect([999, 1000, 4321, 1999999, 2e9].map(tool.unitConvert)).toEqual(['999', '1.0k', '4.3k', '1.9m', '2.0b']);
    expect([999, 4500, 35000000].map(tool.numberConvert)).toEqual(['999', '4贯', '3万贯']);
    expect([98765, 987654, 7].map(tool.numberFloor)).toEqual([98000, 987000, 7]);
    expect([0, 999, 9876543].map(tool.toThousands)).toEqual(['0', '999', '9,876,543']);
    expect([tool.formatTitle('一二三四五六', 4), tool.formatTitle('一二三四五六', 6)]).toEqual([
        '一二三四...',
        '一二三四五六',
    ]);
    // Three full-width characters of 18, a digit of 12, and nothing for the line break.
    expect(tool.calcTextWidth('第9名。\n', 18)).toBe(66);
    expect(tool.padding('4 0 2')).toEqual({ paddingTop: 4, paddingBottom: 2 });
    const form = 'x时x分x秒';
    expect([tool.dateForm(125, form), tool.dateForm(125, form, true)]).toEqual(['2分5秒', '0时2分5秒']);
    // The last unit takes all that is left, so hours can exceed 24.
    expect([tool.dateForm(90000, form), tool.dateForm(0, form)]).toEqual(['25时0分0秒', '']);
});

test('days change at midnight of UTC+8, weeks on Monday', () => {
    // 57600 seconds after midnight UTC is 16:00, which is midnight in UTC+8.
    expect([tool.isSameDay(57599, 57601), tool.isSameDay(57599000, 57601000, 1000)]).toEqual([false, false]);
    expect(tool.isSameDay(57600, 57600 + 86399)).toBe(true);
    // Months count from 0, so 11 is December. 16:00 UTC on this Sunday is the start of Monday in
    // UTC+8.
    const monday = Date.UTC(2026, 11, 27, 16) / 1000;
    expect([tool.isSameWeek(monday - 1, monday), tool.isSameWeek(monday, monday + 604799)]).toEqual([false, true]);
    expect(tool.tomorrowZero(Date.UTC(2026, 11, 26, 3))).toBe(Date.UTC(2026, 11, 26, 16));
});

test('lists and records', () => {
    const list = ['A', 'B', 'C'];
    // The walk starts at "C", where a plain false would stop it before "B"; undefined lets it go
    // on.
    tool.traversal(list, (item) => item === 'B' || undefined);
    expect(list).toEqual(['A', 'C']);
    // Stops at "C", so "A" is never tested and stays.
    tool.traversal(list, (item) => item !== 'C');
    expect(list).toEqual(['A', 'C']);

    expect([tool.compareObject({}, { x: 1 }), tool.compareObject({ x: [1, 2] }, { x: [1, 3] })]).toEqual([true, false]);
    expect(tool.assignment({ a: null, b: 1 } as Record<string, number | null>, { a: 2, b: 3, c: 4 })).toEqual({
        a: 2,
        b: 1,
    });
    const place = { at: { x: 1 }, level: 3 };
    expect(
        tool.condsCheck(place, [
            [['at', 'x'], 1],
            ['or', ['level', '>', 5], ['level', '=<', 3]],
        ]),
    ).toBe(true);
    // An "or" without comparisons has nothing that could hold.
    expect(tool.condsCheck(place, [['or']])).toBe(false);

    // Arguments are joined with a separator; otherwise 1, 23 and 12, 3 would share the key "123".
    const sum = tool.cached((a: number, b: number) => ({ sum: a + b }));
    expect([sum(1, 23), sum(12, 3)]).toEqual([{ sum: 24 }, { sum: 15 }]);
    expect(sum(1, 23)).not.toBe(sum(1, 23));

    class Desk {
        parts = new Map([['leg', [4]]]);
    }
    expect(tool.clone({ desk: new Desk() })).toEqual({ desk: { parts: new Map([['leg', [4]]]) } });
    // `copy` keeps the prototype, but both desks share one `parts` map.
    expect(tool.copy({ desk: new Desk() }).desk).toBeInstanceOf(Desk);
});

test('sensitive words are found by their longest form only', () => {
    const tree = tool.makeSensitiveMap(['ab', 'abc', 'z']);
    expect(tool.filterSensitiveWord('x a*b-c x', tree)).toEqual({ flag: true, sensitiveWord: 'abc' });
    // "z" is too short to count, and "ab" lost its end mark to "abc".
    expect(tool.filterSensitiveWord('zab', tree).flag).toBe(false);
});
