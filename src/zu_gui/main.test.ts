import { expect, test, vi } from 'vitest';
import { init, initSize, resetSize, type ScreenFit } from './main';

const screenOf = (more: Partial<ScreenFit> = {}): ScreenFit => ({
    layoutSize: { width: 1024, height: 1920 },
    styleSize: { width: 750, height: 1334 },
    renderSize: { width: 1500, height: 2668 },
    isRotate: false,
    ...{ styleLeft: 0, styleTop: 0, styleRight: 0, styleBottom: 0 },
    ...more,
});

const canvasOf = (gl: unknown) => ({ style: {}, getContext: () => gl }) as unknown as HTMLCanvasElement;

test('the canvas has the size of the screen with its margins', () => {
    const canvas = canvasOf(null);
    const size = (given: ScreenFit) => [initSize(canvas, given), canvas.width, canvas.height, canvas.style.width];
    expect(size(screenOf())).toEqual([2, 1500, 2668, '750px']);
    expect(size(screenOf({ styleLeft: 10, styleRight: 10 }))).toEqual([2, 1540, 2668, '770px']);
    expect(size(screenOf({ styleTop: 10, isRotate: true }))).toEqual([2, 2688, 1500, '1344px']);
});

test('rejects on a device without WebGL, and can be called again', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    expect(resetSize(screenOf())).toBeUndefined();
    for (const _attempt of [1, 2]) {
        await expect(init(canvasOf(null), 0, screenOf())).rejects.toThrow('this device has no WebGL');
    }
});
