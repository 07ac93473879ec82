import type { ZUSYS } from 'zu_sys/index';

export type Handle = Awaited<ReturnType<typeof ZUSYS.Store.createStore>>;

const CIPHER = 'AES-GCM';
const IV_LENGTH = 12;

/** An encrypted text with its key. The browser stores the key, but never reveals its bytes. */
interface Encrypted {
    key: CryptoKey;
    iv: Uint8Array<ArrayBuffer>;
    bytes: ArrayBuffer;
}

/**
 * Encrypts a text with a new key. Returns both as one value, so that they are stored together or not at all. Returns
 * the text itself if the host has no Web Crypto (a page without HTTPS).
 */
const encrypt = async (text: string): Promise<string | Encrypted> => {
    if (!globalThis.crypto?.subtle) return text;
    const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH));
    const key = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt']);
    const bytes = await crypto.subtle.encrypt({ name: CIPHER, iv }, key, new TextEncoder().encode(text));
    return { key, iv, bytes };
};

const decrypt = async ({ key, iv, bytes }: Encrypted) =>
    new TextDecoder().decode(await crypto.subtle.decrypt({ name: CIPHER, iv }, key, bytes));

const isEncrypted = (value: unknown): value is Encrypted => value instanceof Object && 'iv' in value;

export const writeSecret = async (store: Handle, key: string, text: string) => store.write(key, await encrypt(text));

/** Returns the decrypted value. One that was stored unencrypted is returned as it is. */
export const readSecret = async (store: Handle, key: string): Promise<unknown> => {
    const value = await store.read(key);
    return isEncrypted(value) ? decrypt(value) : value;
};
