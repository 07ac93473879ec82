import { expect, it, vi } from 'vitest';
import { AppName, BenchLevel, readUserAgent } from '../native/base/system_info';
import { gpuFactor, levelOfCount, readImageOptions } from './main';

it.each([
    [-1, AppName.Browser, BenchLevel.Unkown],
    [1999, AppName.Browser, BenchLevel.Low],
    [2000, AppName.Browser, BenchLevel.Middle],
    [3500, AppName.Browser, BenchLevel.High],
    [3500, AppName.Native, BenchLevel.Middle],
    [4200, AppName.Native, BenchLevel.High],
])('%d passes in a %s are %s', (count, app, level) => expect(levelOfCount(count, app)).toBe(level));

it('draws fewer pixels on weak devices only', () => {
    const factors = [0.7, 0, 1];
    const levels = [BenchLevel.Low, BenchLevel.Middle, BenchLevel.High, BenchLevel.Unkown];
    expect(levels.map((level) => gpuFactor(factors, level))).toEqual([0.7, 1, 1, 1]);
    expect(gpuFactor(0.5, BenchLevel.Unkown)).toBe(0.5);
});

it('reads zooms and formats from the names of the image lists', () => {
    expect(readImageOptions(['img', 'img.60', 'img.60.astc', 'thumb'])).toEqual({
        zooms: [1, 0.6, 0.6],
        formats: ['astc'],
    });
});

it('detects devices by their user agent', () => {
    expect(readUserAgent('X ZU_ANDROID Windows NT')).toEqual({ app: 'browser', platform: 'android', device: 'mobile' });
    expect(readUserAgent('Mozilla (Windows NT 10.0)')).toEqual({ app: 'browser', platform: 'windows', device: 'pc' });
    expect(readUserAgent('zu_webview Mobile iPhone OS 17')).toMatchObject({ app: 'webview', platform: 'ios' });
});

it('reports a repeated error less and less often, and none without a stack', async () => {
    const requested: string[] = [];
    vi.stubGlobal(
        'Image',
        class {
            set src(address: string) {
                requested.push(address);
            }
        },
    );
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { report } = await import('./report');
    const error = new Error('again');
    for (let i = 0; i < 5; i++) report(error);
    report('just a text');
    expect(requested.map((address) => new URLSearchParams(address.split('?')[1]).get('c'))).toEqual(['1', '2', '4']);

    // Safari leaves the message out of the stack.
    report(Object.assign(new Error('why'), { stack: 'open@game.js:1' }));
    expect(decodeURIComponent(requested.at(-1)!)).toContain('Error: why\\nopen@game.js:1');
});
