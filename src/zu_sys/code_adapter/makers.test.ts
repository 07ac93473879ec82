import { beforeEach, expect, it, vi } from 'vitest';

/** Simulates a host whose API has the global name `maker`, and loads its adapter. Returns the values to check. */
const open = async (maker: string, brand = '') => {
    vi.resetModules();
    const listeners = new Map<string, unknown>();
    const makeElement = (tag: string) => ({ tag, width: 300, height: 500 });
    const api = {
        getSystemInfoSync: () => ({ brand, platform: 'android', screenWidth: 300, screenHeight: 500, pixelRatio: 1 }),
        createCanvas: () => makeElement('host canvas'),
        createImage: () => makeElement('host image'),
        onNetworkStatusChange: (listener: unknown) => listeners.set('host network', listener),
        ...Object.fromEntries(
            ['Start', 'Move', 'End', 'Cancel'].map((kind) => [
                `onTouch${kind}`,
                (listener: unknown) => listeners.set(`host ${kind}`, listener),
            ]),
        ),
    };
    vi.stubGlobal(maker, api);
    vi.stubGlobal('document', {
        createElement: makeElement,
        addEventListener: (type: string, listener: unknown) => listeners.set(type, listener),
    });
    const required = vi.fn();
    vi.stubGlobal('_$zu', { require: required });
    await import('./index.minigame');
    const [[name]] = required.mock.calls;
    await import(`./${name.split('/').pop()}.minigame.ts`);
    const scope = globalThis as unknown as Record<string, never> & { canvas: { tag: string; width: number } };
    return { name, listeners, api, canvas: scope.canvas, kind: scope._$platform_app_name };
};

beforeEach(() => {
    for (const name of [
        'wx',
        'tt',
        'hbs',
        'qg',
        'qq',
        'canvas',
        '__isAdapterInjected',
        '_$platform_app_name',
        'window',
        'top',
        'parent',
    ]) {
        vi.stubGlobal(name, undefined);
    }
});

it.each([
    ['hbs', '', 'hw_minigame', 'app_hawei', 'canvas', 'touchstart', true],
    ['qg', 'OPPO', 'op_minigame', 'app_oppo', 'canvas', 'touchstart', false],
    ['qg', 'vivo', 'vv_minigame', 'app_vivo', 'canvas', 'host Start', true],
    ['qg', 'Vivo', 'unkown', 'app_other', 'host canvas', 'host Start', false],
])('a host with the global %s (%s) gets its adapter', async (maker, brand, kind, adapter, canvas, touch, isFixed) => {
    const host = await open(maker, brand);
    expect([host.kind, host.name]).toEqual([kind, `zu_sys/code_adapter/${adapter}`]);
    expect(host.canvas.tag).toBe(canvas);
    expect(host.listeners.has(touch)).toBe(true);
    host.canvas.width = 7;
    expect(host.canvas.width).toBe(isFixed ? 300 : 7);
    if (adapter === 'app_oppo') expect(host.api.createCanvas().tag).toBe('canvas');
});

it('retries at once when the host is online again', async () => {
    const { listeners } = await open('wx');
    const { retry } = await import('../net/retry');
    vi.useFakeTimers();
    const load = vi.fn(async () => Promise.reject('offline'));
    retry(load, () => true);
    await vi.advanceTimersByTimeAsync(8000);
    expect(load).toHaveBeenCalledTimes(4);
    const notifyNetwork = listeners.get('host network') as (state: { isConnected: boolean }) => void;
    for (const isConnected of [false, true]) {
        notifyNetwork({ isConnected });
        await vi.advanceTimersByTimeAsync(1);
        expect(load).toHaveBeenCalledTimes(isConnected ? 5 : 4);
    }
    vi.useRealTimers();
});
