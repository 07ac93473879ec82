import { beforeEach, expect, test, vi } from 'vitest';
import { FakeApp } from '../native_impl/app.fixture';

/** Loads a new instance of the module with these settings. */
const open = async (settings: object) => {
    vi.resetModules();
    const { Env } = await import('../util/env');
    Env.Init(settings);
    return import('./asset.app');
};

beforeEach(() => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    vi.spyOn(console, 'warn').mockImplementation(() => {});
});

test('reads the lists and files that were installed with the app', async () => {
    const files: Record<string, string> = {
        'game/all.depend': '[["a.png", 3, "sign"]]',
        'game/img.60.depend': '{}',
        'game/a.png': 'abc',
    };
    const app = new FakeApp();
    app.answers['Asset.getBase64FromAsset'] = (path) => [btoa(files[path as string] ?? '')];
    const version = { depend: 'all.depend?1', imageDepend: { 'img.60': 'img.60.depend', img: 'lost.depend' }, n: 1 };
    const { Asset } = await open({ user_agent: 'ZU_ANDROID', mobile_asset_path: 'game', version });
    expect(await Asset.get()).toEqual([['a.png', 3, 'sign']]);
    expect(await Asset.read('a.png')).toEqual(new TextEncoder().encode('abc'));
    app.failures['Asset.getBase64FromAsset'] = 'no such file';
    expect(await Asset.read('b.png')).toBe(null);
});

test.each([
    ['a browser', {}, null, []],
    ['a phone without an asset folder', { user_agent: 'ZU_IOS' }, null, ["mobile, env can't find asset path"]],
    [
        'Windows without Node.js',
        { user_agent: 'ZU_WINDOWS', windows_asset_path: 'c' },
        null,
        ['window electron, no nodejs require in window'],
    ],
    ['Windows', { user_agent: 'any', exe: true, windows_asset_path: 'c' }, new Uint8Array([1]), []],
])('reads installed files in %s', async (where, settings, bytes, warnings) => {
    new FakeApp();
    const readFile = (path: string, done: (error: unknown, bytes?: unknown) => void) =>
        path === 'c/a.png' ? done(null, bytes) : done(new Error('no such file'));
    vi.stubGlobal('require', where === 'Windows' ? () => ({ readFile }) : undefined);
    const { Asset } = await open(settings);
    expect(await Asset.read('a.png')).toEqual(bytes);
    expect(vi.mocked(console.warn).mock.calls.flat()).toEqual(warnings);
    expect(await Asset.read('b.png')).toBe(null);
});
