import { beforeEach, expect, test, vi } from 'vitest';
import { PointerHook } from './pointerhook';

let time = 1_000_000;
vi.mock('zu_utils/lang/time', () => ({ now: () => time }));

beforeEach(() => {
    PointerHook.clearCodes();
    PointerHook.hookMap.clear();
});

/** Taps the centres of these cells. */
function tap(cells: string, pause = 100) {
    for (const cell of cells) {
        time += pause;
        const place = Number(cell) - 1;
        PointerHook.downFire(0.165 + 0.33 * (place % 3), 0.125 + 0.25 * Math.floor(place / 3));
    }
}

test('ten taps in the right cells switch a tool on, and the quit code switches all off', () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const broken = { hcode: '5555555555', hactive: vi.fn(() => fail()), hquit: vi.fn(() => fail()) };
    const other = { hcode: '1234567891', hactive: vi.fn(), hquit: vi.fn() };
    for (const hook of [broken, other]) PointerHook.addHook(hook);
    tap('555555555');
    tap('5', 10_000);
    expect(broken.hactive).not.toHaveBeenCalled();
    tap('555555555');
    expect(broken.hactive).toHaveBeenCalledOnce();
    tap('1234567891');
    expect(other.hactive).toHaveBeenCalledOnce();
    tap(PointerHook.QUIT_CODE);
    expect([broken, other].map(({ hquit }) => hquit.mock.calls.length)).toEqual([1, 1]);
    expect(PointerHook.recordCodes).toEqual([]);
});

function fail() {
    throw new Error('broken');
}
