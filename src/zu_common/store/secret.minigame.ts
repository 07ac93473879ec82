import { callHost } from 'zu_sys/wx/call_host.minigame';
import type { Handle } from './secret';

/** The host encrypts the value with a key of its own. */
const encrypt = true;

export const writeSecret = (_store: Handle, key: string, data: string) =>
    callHost<unknown>((answer) => wx.setStorage({ key, data, encrypt, ...answer }));

const readValue = async (options: { key: string; encrypt?: boolean }) =>
    (await callHost<{ data: unknown }>((answer) => wx.getStorage({ ...options, ...answer }))).data;

/**
 * Returns the decrypted value, or an unencrypted one from an older version of the game or of the host. Older hosts
 * ignore `encrypt` and store the plain text. If this is JSON, `store.read` returns undefined, so it is read directly.
 */
export const readSecret = (store: Handle, key: string): Promise<unknown> =>
    readValue({ key, encrypt }).catch(async () => (await store.read(key)) ?? readValue({ key }));
