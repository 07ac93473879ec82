import { expect, it, vi } from 'vitest';

const size = vi.hoisted(() => ({ width: 0, height: 780 }));
const resetSize = vi.hoisted(() => vi.fn(async () => undefined));
vi.mock('zu_sys/render/frame', () => ({ screenSize: () => size }));
vi.mock('zu_sys/index', () => ({ ZUSYS: { resetSize } }));

it('waits until the window has a size, and ignores windows without one', async () => {
    vi.useFakeTimers();
    vi.stubGlobal('window', new EventTarget());
    vi.stubGlobal('document', {});
    const { followWindow, whenVisible } = await import('./resize');
    const change = async (width: number) => {
        size.width = width;
        window.dispatchEvent(new Event('resize'));
        await vi.advanceTimersByTimeAsync(1000);
    };
    const onVisible = vi.fn();
    whenVisible().then(onVisible);
    await change(0);
    expect(onVisible).not.toBeCalled();
    await change(390);
    expect(onVisible).toBeCalled();
    followWindow();
    await change(0);
    expect(resetSize).not.toBeCalled();
    await change(780);
    expect(resetSize).toBeCalledTimes(1);
    // The window can change before the game follows it.
    followWindow();
    await vi.advanceTimersByTimeAsync(1000);
    expect(resetSize).toBeCalledTimes(2);
    vi.useRealTimers();
    vi.unstubAllGlobals();
});
