import { expect, test, vi } from 'vitest';
import { makeDevice } from 'zu_sys/wx/device.fixture';
import type { Handle } from './secret';
import { readSecret, writeSecret } from './secret.minigame';

test('the host encrypts the certificate; an unencrypted one from an older version can be read', async () => {
    const { calls } = makeDevice({ storage: new Map(), files: new Map(), room: 1e6 }, () => new Uint8Array());
    vi.stubGlobal('wx', calls);
    const store = { read: async () => 'older' } as unknown as Handle;
    expect(await readSecret(store, 'ssoClient')).toBe('older');
    await writeSecret(store, 'ssoClient', 'certificate');
    expect(await readSecret(store, 'ssoClient')).toBe('certificate');
    expect(wx.getStorageSync('ssoClient')).toBe('');
});
