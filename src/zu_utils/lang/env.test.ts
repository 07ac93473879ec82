/*
 * Checks how `Env` stores values by name and resolves arrays on reading, with `console.warn`
 * silenced by a spy.
 */
import { expect, test, vi } from 'vitest';
import { Env } from './env';

test('returns the result of the function for a pair, and any other value unchanged', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const env = new Env();
    env.set('pair', [3, (x: number) => x * 2]);
    env.set('single', [3]);
    env.set('text', 'x');
    env.set('object', { a: 1 });
    // The name is already taken, so this replaces 'x' and causes the expected warning.
    env.set('text', 'y');
    expect(['pair', 'single', 'text', 'object', 'none'].map((key) => env.get(key))).toEqual([
        6,
        3,
        'y',
        { a: 1 },
        undefined,
    ]);
    expect(warn).toHaveBeenCalledWith('NativeObject is exist! name:text');
});
