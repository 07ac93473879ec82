import { expect, test } from 'vitest';
import { bigIntStrUnitConvert, numberConvert, numberFloor, Override, RootWidget, unitConvert } from './utils';

test('amounts are shortened', () => {
    expect([999, 1000, 1234, 1999999, 1e9].map(unitConvert)).toEqual(['999', '1.0k', '1.2k', '1.9m', '1.0b']);
    expect([999, 1000.9, 1050, 1500, 12345, 1234567, 1e15].map(bigIntStrUnitConvert)).toEqual([
        '999',
        '1K',
        '1.05K',
        '1.50K',
        '12.34K',
        '1.23M',
        '1aa',
    ]);
    expect([999, 12345, 234567, 1234567].map(numberFloor)).toEqual([999, 12000, 234000, 1000000]);
    expect([999, 1000, 5000, 25000000].map(numberConvert)).toEqual(['999', '1贯', '5贯', '2万贯']);
});

test('an overriding method runs after the overridden one', () => {
    const calls: string[] = [];
    class Base {
        start() {
            calls.push('base');
        }
    }
    class Own extends Base {
        @Override
        override start() {
            calls.push('own');
        }
    }
    new Own().start();
    expect(calls).toEqual(['base', 'own']);
    expect(new RootWidget().getNodeById('any')).toBeUndefined();
});
