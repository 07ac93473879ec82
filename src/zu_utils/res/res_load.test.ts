/*
 * Checks the loaders that `init` registers, including their fallbacks and cleanup. They run
 * through a real `ResTab` and the shared cache, while `loadImage`, `loadFile` and image elements
 * are replaced. References taken through `tab` stay held from one test to the next unless a test
 * deletes them.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { ZUSYS } from 'zu_sys/index';
import { ResCacheMap } from 'zu_sys/load/res_cache';
import { init, RES_AUDIO, RES_BLOB, RES_FILE, RES_IMAGE, RES_ZUTEXTURE, ZuTexture } from './res_load';
import { RES_MGR, ResTab } from './res_mgr';

const tab = new ResTab();
const loaders = ZUSYS.ResLoadTool;

/** A fake image that loads or fails as soon as `src` is set. */
class Image {
    width = 100;
    height = 60;
    onload?: () => void;
    onerror?: () => void;
    address = '';
    set src(address: string) {
        this.address = address;
        // The delay lets the code that sets `src` finish first, as with a real image.
        queueMicrotask(() => (address.includes('bad') ? this.onerror?.() : this.onload?.()));
    }
}

beforeAll(() => {
    // `a.bin` needs an entry because blobs, files and sounds have no size function, so their cost
    // comes from this table. `a.png` has none, which allows the fallback to its URL.
    ZUSYS.Depend.Init([['a.bin', 40, '', null]]);
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    vi.spyOn(ZUSYS, 'createImage').mockImplementation(() => new Image() as unknown as HTMLImageElement);
    vi.spyOn(loaders, 'loadImage').mockRejectedValue(new Error('not in the table'));
    vi.spyOn(loaders, 'loadFile').mockResolvedValue(new Uint8Array([1, 2]));
    init();
});

test('a picture that the loader does not find is loaded from its URL', async () => {
    const costs = vi.spyOn(RES_MGR.inner, 'create');
    const { link } = await tab.load(RES_IMAGE, 'a.png');
    expect((link as unknown as Image).address).toBe('a.png');
    // The third argument is the cost: 100 × 60 pixels × 4 bytes = 24000.
    expect(costs.mock.calls[0][2]).toBe(24000);
    await expect(tab.load(RES_IMAGE, 'bad.png')).rejects.toThrow('no image at bad.png');
});

test('a file gets a blob URL with its type, which is revoked with the last reference', async () => {
    // A rejected load leaves nothing in the cache, so the load with a type below starts afresh.
    await expect(new ResTab().load(RES_BLOB, 'a.bin')).rejects.toThrow('mime-type is null');
    const revoke = vi.spyOn(URL, 'revokeObjectURL');
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    const res = await tab.load(RES_BLOB, 'a.bin', ['text/plain']);
    const { link } = res;
    expect(link).toMatch(/^blob:/);
    tab.delete(res);
    RES_MGR.inner.collect(1);
    // The passes are 999 seconds apart, well beyond the default timeout of 60 seconds.
    RES_MGR.inner.collect(1000);
    expect(revoke).toHaveBeenCalledWith(link);
    expect(log).toHaveBeenCalledWith('destry res blob = ', link);
    expect((await tab.load(RES_FILE, 'a.bin')).link).toHaveLength(2);
});

test('a sound that cannot be decoded is loaded once, and stays silent', async () => {
    class Context {
        decodeAudioData = () => Promise.reject(new Error('unknown format'));
    }
    vi.stubGlobal('AudioContext', Context);
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    ResCacheMap.setResCache('bin', 1000, 1000);
    ResCacheMap.getCache('bin')!.add('a.bin', new Uint8Array(1));
    const { link } = await tab.load(RES_AUDIO, 'a.bin');
    link.onended = vi.fn();
    link.play();
    expect(link.onended).toHaveBeenCalled();
    // The silent sound is cached like a decoded one, so this load returns the same object and
    // reports no second error.
    expect((await tab.load(RES_AUDIO, 'a.bin')).link).toBe(link);
    expect(log).toHaveBeenCalledTimes(1);
});

test('a texture resolves when it is loaded, and rejects if its picture is broken', async () => {
    vi.spyOn(ZuTexture.prototype, 'load').mockImplementation(async function (this: ZuTexture) {
        if (this.src === 'bad.png') this.onerror?.(new Error('bad'));
        else this.onloaded?.(this);
    });
    const options = { mipMap: true };
    expect((await tab.load(RES_ZUTEXTURE, 'a.png', [options])).link.args).toEqual([options]);
    // `ResTab` adds the prefix to the message of the original error.
    await expect(tab.load(RES_ZUTEXTURE, 'bad.png')).rejects.toThrow('res_mgr load failed, bad');
});
