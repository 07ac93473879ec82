import { beforeEach, expect, test, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import type { GL } from 'zu_utils/render/gl_state';
import { RES_FILE, RES_IMAGE } from './kinds';
import { register } from './res_mgr';
import { ZuTexture } from './texture';

let calls: [string, ...unknown[]][];
const uploads = () => calls.filter(([name]) => /[tT]exImage2D|generateMipmap/.test(name));

/** A fake context that records calls. Its constants are their own names, except for the maxima, which are 1. */
const gl = new Proxy(
    {},
    {
        has: () => true,
        get: (_, name: string) =>
            /^[A-Z]/.test(name)
                ? name.startsWith('MAX')
                    ? 1
                    : name
                : (...args: unknown[]) => calls.push([name, ...args]),
    },
) as unknown as GL;

const load = (src: string, ...args: unknown[]) =>
    new Promise<ZuTexture>((resolve, reject) => {
        const texture = new ZuTexture();
        Object.assign(texture, { args, onloaded: resolve, onerror: reject, src });
    });

/** Two levels, 8 x 4 and 4 x 2, of 8 bytes each. */
function ktxFile(type = 0) {
    const fields = [0x04030201, type, 1, 0, 0x93b0, 0, 8, 4, 0, 0, 1, 2, 0];
    const levels = [8, 1, 1, 8, 2, 2];
    const identifier = [0xab, 0x4b, 0x54, 0x58, 0x20, 0x31, 0x31, 0xbb, 0x0d, 0x0a, 0x1a, 0x0a];
    return new Uint8Array([...identifier, ...new Uint8Array(new Uint32Array([...fields, ...levels]).buffer)]);
}

beforeEach(() => {
    calls = [];
    ZuTexture.gl = gl;
    const image = (name: string) => ({ width: 300, height: 256, src: name }) as HTMLImageElement;
    register(
        RES_IMAGE,
        async (_tab, _kind, name) => image(name),
        undefined,
        () => 1,
        true,
    );
    register(
        RES_FILE,
        async (_tab, _kind, name) => ktxFile(name.includes('bad') ? 5 : 0),
        undefined,
        () => 1,
        true,
    );
    vi.spyOn(console, 'error').mockImplementation(() => {});
});

test('a picture is uploaded with or without its alpha', async () => {
    expect((await load('a.jpg')).size).toBe(300 * 256 * 3);
    expect((await load('a.png')).size).toBe(300 * 256 * 4);
    expect(uploads().map(([, , , format]) => format)).toEqual(['RGB', 'RGBA']);
});

test('a picture that can have no mipmaps is replaced by a conspicuous colour', async () => {
    await load('a.png', { mipMap: true, useForPowerOfTwo: true });
    expect(uploads()[0].at(-1)).toEqual(new Uint8Array([207, 0, 112, 255]));
    expect(uploads()[1][0]).toBe('generateMipmap');
    expect(console.error).toHaveBeenCalledWith('图片尺寸需要为 2 的幂 - a.png - a.png');
});

test('finds the compressed variant of a picture, with all its mipmap levels', async () => {
    ZUSYS.Depend.Init([['ui/a.astc.ktx', 1, '', null]]);
    const texture = await load('ui/a.png');
    expect([texture.width, texture.height]).toEqual([8, 4]);
    expect(uploads().map((call) => call.slice(2))).toEqual([
        [0, 0x93b0, 8, 4, 0, new Uint8Array([1, 0, 0, 0, 1, 0, 0, 0])],
        [1, 0x93b0, 4, 2, 0, new Uint8Array([2, 0, 0, 0, 2, 0, 0, 0])],
    ]);
    await expect(load('bad.ktx')).rejects.toThrow('not compressed');
});

test('a picture that the cache cannot load is loaded from its URL', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const lost = async () => {
        throw new Error('not in the table');
    };
    register(RES_IMAGE, lost, undefined, () => 1, true);
    const addresses: string[] = [];
    vi.spyOn(ZUSYS, 'createImage').mockImplementation(() => {
        const image = { width: 8, height: 8, onload: () => {}, onerror: () => {} };
        const address = {
            set(src: string) {
                addresses.push(src);
                queueMicrotask(src.includes('bad') ? image.onerror : image.onload);
            },
        };
        return Object.defineProperty(image, 'src', address) as unknown as HTMLImageElement;
    });
    expect((await load('far.png')).size).toBe(8 * 8 * 4);
    await expect(load('bad.png')).rejects.toThrow('no image at bad.png');
    expect([addresses, warn.mock.calls.length]).toEqual([['far.png', 'bad.png'], 2]);
    warn.mockRestore();
});

test('a texture that was destroyed before its picture was loaded is never uploaded', async () => {
    const texture = new ZuTexture();
    const callback = vi.fn();
    Object.assign(texture, { onloaded: callback, onerror: callback });
    texture.src = 'a.png';
    texture.destroy();
    await new Promise((resolve) => setTimeout(resolve));
    expect([uploads(), callback.mock.calls]).toEqual([[], []]);
});
