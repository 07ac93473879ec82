import { expect, test, vi } from 'vitest';
import { Store } from 'zu_sys/store/store.minigame';
import { makeDevice } from 'zu_sys/wx/device.fixture';
import type { Handle } from './secret';
import { readSecret, writeSecret } from './secret.minigame';

test('the host encrypts the certificate; an unencrypted one from an older version can be read', async () => {
    const { calls } = makeDevice({ storage: new Map(), files: new Map(), room: 1e6 }, () => new Uint8Array());
    vi.stubGlobal('wx', calls);
    const read = async () => readSecret((await Store.createStore('localStore', 'game')) as unknown as Handle, 'sso');
    const store = (await Store.createStore('localStore', 'game')) as unknown as Handle;
    const certificate = '{"user":"7","privateKey":"a1"}';
    await expect(read()).rejects.toMatchObject({ errMsg: expect.stringContaining('not found') });
    await store.write('sso', certificate);
    expect(await read()).toBe(certificate);
    // As stored by a host that ignores `encrypt`.
    wx.setStorageSync('sso', certificate);
    expect(await read()).toBe(certificate);
    wx.removeStorageSync('sso');
    await writeSecret(store, 'sso', certificate);
    expect(await read()).toBe(certificate);
    expect(wx.getStorageSync('sso')).toBe('');
});
