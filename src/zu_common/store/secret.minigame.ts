import { callHost } from 'zu_sys/wx/call_host.minigame';
import type { Handle } from './secret';

/** The host encrypts the value with a key of its own. */
const encrypt = true;

export const writeSecret = (_store: Handle, key: string, data: string) =>
    callHost<unknown>((answer) => wx.setStorage({ key, data, encrypt, ...answer }));

const readValue = async (options: { key: string; encrypt?: boolean }) =>
    (await callHost<{ data: unknown }>((answer) => wx.getStorage({ ...options, ...answer }))).data;

/**
 * Returns the decrypted value, or one that was stored unencrypted: by an older version of the game in the format of
 * `store`, or by an older host, which ignores `encrypt`, as plain text.
 */
export const readSecret = (store: Handle, key: string): Promise<unknown> =>
    readValue({ key, encrypt }).catch(async () => (await store.read(key)) ?? readValue({ key }));
