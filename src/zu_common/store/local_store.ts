import { ZUSYS } from 'zu_sys/index';
import { type Handle, readSecret, writeSecret } from './secret';

const MODULE = 'zu_common/store/local_store';
/** Keys of values that give access to an account. These values are encrypted if the host supports it. */
const SECRETS = ['ssoClient'];

let store: Handle | undefined;

/** Opens the game's key-value store once. After a failure, nothing is read or written until another call succeeds. */
export const initLocalStore = async (dbName: string, storeName: string): Promise<void> => {
    if (store) return;
    try {
        store = await ZUSYS.Store.createStore(dbName, storeName);
    } catch (error) {
        if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log('initLocalStore fail', error);
    }
};

/** Returns a value (bytes as text), or undefined if it is missing or can't be read. */
export const get = async (key: string): Promise<unknown> => {
    if (!store) return undefined;
    try {
        return await readText(store, key);
    } catch {
        // Tries again: without the stored account, for example, the caller creates a new one.
        return readText(store, key).catch((error) => {
            if (ZUSYS.Log.cc.warn(MODULE)) ZUSYS.Log.log(`${key} cannot be read`, error);
        });
    }
};

const readText = async (handle: Handle, key: string): Promise<unknown> => {
    const value = await (SECRETS.includes(key) ? readSecret(handle, key) : handle.read(key));
    const bytes = bytesOf(value);
    return bytes ? ZUSYS.UTF8.utf8Decode(bytes.slice()) : value;
};

const bytesOf = (value: unknown): Uint8Array | undefined => {
    if (value instanceof ArrayBuffer) return new Uint8Array(value);
    return ArrayBuffer.isView(value) ? new Uint8Array(value.buffer, value.byteOffset, value.byteLength) : undefined;
};

/** Whether a value is stored, even if it can't be read. Returns true if the check fails. */
export const has = async (key: string): Promise<boolean> => (await store?.has(key).catch(() => true)) ?? false;

export const write = async (key: string, value: unknown): Promise<void> => {
    if (!store) return;
    if (SECRETS.includes(key)) await writeSecret(store, key, String(value));
    else await store.write(key, value);
};

export const deleteKey = async (key: string): Promise<void> => {
    await store?.delete(key);
};
