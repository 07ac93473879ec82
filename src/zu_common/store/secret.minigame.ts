import { callHost } from 'zu_sys/wx/call_host.minigame';
import type { Handle } from './secret';

/** The host encrypts the value with a key of its own. */
const encrypt = true;

export const writeSecret = (_store: Handle, key: string, data: string) =>
    callHost<unknown>((answer) => wx.setStorage({ key, data, encrypt, ...answer }));

/** Returns the decrypted value, or the unencrypted one that an older version of the game or the host has stored. */
export const readSecret = (store: Handle, key: string): Promise<unknown> =>
    callHost<{ data: unknown }>((answer) => wx.getStorage({ key, encrypt, ...answer })).then(
        ({ data }) => data,
        () => store.read(key),
    );
