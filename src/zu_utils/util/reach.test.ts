import 'zu_sys/util/loader';
import { expect, test, vi } from 'vitest';
import { announce, reach } from './reach';

test('a function above is called by name, from the loader or announced by hand', () => {
    _$zu.define('test/above', ['require', 'exports', 'module'], (_require, exports) => {
        exports.twice = (x: number) => x * 2;
    });
    announce('test/by_hand', { twice: (x: number) => x * 20 });
    expect([reach('test/above', 'twice')(4), reach('test/by_hand', 'twice')(4)]).toEqual([8, 80]);
});

test('what is not there yet does nothing, says so once, and is found later', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const open = reach('test/later', 'open');
    expect([open(1), open(2)]).toEqual([undefined, undefined]);
    expect(warn.mock.calls).toEqual([['not reached: test/later.open']]);
    announce('test/later', { open: (x: number) => x });
    expect(open(3)).toBe(3);
});
