import { expect, test, vi } from 'vitest';
import { FakeApp } from '../native_impl/app.fixture';
import { Env } from '../util/env';
import { Asset } from './asset.app';

test('the lists and files that came with the app are read from it', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const files: Record<string, string> = {
        'game/all.depend': '[["a.png", 3, "sign"]]',
        'game/img.60.depend': '{}',
        'game/a.png': 'abc',
    };
    const app = new FakeApp();
    app.answers['Asset.getBase64FromAsset'] = (path) => [btoa(files[path as string] ?? '')];
    expect(await Asset.read('a.png')).toBe(null);
    expect(app.sent).toEqual([]);

    Env.set('mobile_asset_path', 'game');
    Env.set('version', {
        depend: 'all.depend?1',
        imageDepend: { 'img.60': 'img.60.depend', img: 'lost.depend' },
        n: 1,
    });
    expect(await Asset.get()).toEqual([['a.png', 3, 'sign']]);
    expect(await Asset.read('a.png')).toEqual(new TextEncoder().encode('abc'));
    app.failures['Asset.getBase64FromAsset'] = 'no such file';
    expect(await Asset.read('b.png')).toBe(null);
    vi.unstubAllGlobals();
});
