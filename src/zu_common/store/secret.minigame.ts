import { callHost } from 'zu_sys/wx/call_host.minigame';
import type { Handle } from './secret';

/** The host encrypts the value with a key of its own. */
const encrypt = true;

export const writeSecret = (_store: Handle, key: string, data: string) =>
    callHost<unknown>((answer) => wx.setStorage({ key, data, encrypt, ...answer }));

const readValue = async (options: { key: string; encrypt?: boolean }) =>
    (await callHost<{ data: unknown }>((answer) => wx.getStorage({ ...options, ...answer }))).data;

/**
 * Returns the decrypted value, or the unencrypted one that an older version of the game or the host has stored. An
 * older host ignored `encrypt` and stored the text itself, for which `store.read` returns undefined if it is JSON.
 */
export const readSecret = (store: Handle, key: string): Promise<unknown> =>
    readValue({ key, encrypt }).catch(async () => (await store.read(key)) ?? readValue({ key }));
