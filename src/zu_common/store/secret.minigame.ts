import { callHost } from 'zu_sys/wx/call_host.minigame';
import type { Handle } from './secret';

/** The host encrypts the value with a key of its own. */
const encrypt = true;

export const writeSecret = (_store: Handle, key: string, data: string) =>
    callHost<unknown>((answer) => wx.setStorage({ key, data, encrypt, ...answer }));

/** Returns the decrypted value. One that an older version or another host stored unencrypted is returned as it is. */
export const readSecret = (store: Handle, key: string): Promise<unknown> =>
    callHost<{ data: unknown }>((answer) => wx.getStorage({ key, encrypt, ...answer })).then(
        ({ data }) => data,
        () => store.read(key),
    );
