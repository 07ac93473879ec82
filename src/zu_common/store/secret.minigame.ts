import { callHost } from 'zu_sys/wx/call_host.minigame';
import type { Handle } from './secret';

/** The host encrypts what it is asked to; the key is its own. */
const encrypt = true;

export const writeSecret = (_store: Handle, key: string, data: string) =>
    callHost<unknown>((answer) => wx.setStorage({ key, data, encrypt, ...answer }));

/** One that was written plainly, by an older version or host, is read as it is. */
export const readSecret = (store: Handle, key: string): Promise<unknown> =>
    callHost<{ data: unknown }>((answer) => wx.getStorage({ key, encrypt, ...answer })).then(
        ({ data }) => data,
        () => store.read(key),
    );
