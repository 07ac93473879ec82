import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CombineImageMgr } from 'zu_gui/combine_image/combine';
import { ZUSYS } from 'zu_sys/index';
import { RES_FILE, RES_IMAGE } from 'zu_utils/res/kinds';
import { register } from 'zu_utils/res/res_mgr';
import { getAtomnumber } from 'zu_utils/wasm/atom';
import { configureTextures, createGUIResNew, TEXTURE_RES_TYPE } from './res_mgr';

/** A KTX 1 file with one level of four bytes. */
function ktx() {
    const words = new Uint32Array([0x04030201, 0, 1, 0, 0x93b0, 0, 4, 4, 0, 0, 1, 1, 0, 4, 7]);
    const name = [0xab, 0x4b, 0x54, 0x58, 0x20, 0x31, 0x31, 0xbb, 0x0d, 0x0a, 0x1a, 0x0a];
    return new Uint8Array([...name, ...new Uint8Array(words.buffer)]);
}

const image = { width: 10, height: 20, src: '' } as HTMLImageElement;
const load = async <T>(name: string, value: T) => {
    if (name.includes('lost')) throw new Error('lost');
    return value;
};

beforeEach(() => {
    register(
        RES_IMAGE,
        (_tab, _kind, name) => load(name, image),
        undefined,
        () => 1,
        true,
    );
    register(
        RES_FILE,
        (_tab, _kind, name) => load(name, ktx()),
        undefined,
        () => 1,
        true,
    );
});
afterEach(() => {
    vi.restoreAllMocks();
});

const request = (path: string) =>
    new Promise((done) =>
        createGUIResNew(
            getAtomnumber(path),
            (...texture) => done(texture),
            () => done('failed'),
        ),
    );

it.each<[path: string, answer: unknown]>([
    ['a.png', [1, -1, 0, getAtomnumber('a.png'), 10, 20, image, 800]],
    ['a.jpg', [0, -1, 0, getAtomnumber('a.jpg'), 10, 20, image, 600]],
    ['a.ktx', [1, 0x93b0, 0, getAtomnumber('a.ktx'), 4, 4, new Uint8Array([7, 0, 0, 0]), 4]],
    ['lost.png', 'failed'],
])('answers a request for %s', async (path, answer) => {
    expect(await request(path)).toEqual(answer);
});

it('takes the limits of textures from the environment', () => {
    const settings: Record<string, unknown> = { res_cache_size: { TEXTURE_RES: 1024 } };
    vi.spyOn(ZUSYS.Env, 'get').mockImplementation((key) => settings[key as string] as never);
    configureTextures();
    expect(TEXTURE_RES_TYPE.getCfgs()).toEqual([{ min_capacity: 1024, max_capacity: 52428800, timeout: 300 }]);
});

it('returns the positions of the images in an atlas layout', () => {
    CombineImageMgr.register('ui/icons.png.imgcfg', [
        [512, 1024],
        [['ui/coin.png', 10, 20, 30, 40, 2]],
        [['ui/wide.jpg', 1, 2048, 64, 2000, 60]],
    ]);
    expect(CombineImageMgr.getImageDecs('ui/coin.png')).toEqual({
        left: 10,
        top: 20,
        srcWidth: 30,
        srcHeight: 40,
        isPng: true,
        url: 'ui/icons.2.combine.png',
        width: 1024,
        height: 1024,
    });
    const lone = CombineImageMgr.getImageDecs('ui/wide.jpg')!;
    expect(lone).toMatchObject({ isPng: false, url: 'ui/icons.1.combine_fail.png', width: 2048 });
    lone.width = 1;
    expect(CombineImageMgr.getImageDecs('ui/wide.jpg')!.width).toBe(2048);
});
