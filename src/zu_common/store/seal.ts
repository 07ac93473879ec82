/** What the store has to keep for it: values, and the key that seals them. */
interface Keeper {
    read(key: string): Promise<unknown>;
    write(key: string, value: unknown): Promise<unknown>;
}

const KEY_NAME = '$seal';
const CIPHER = 'AES-GCM';
const IV_LENGTH = 12;

/**
 * Seals a text with a key that the host keeps and never gives out, so that a copy of the stored bytes alone is
 * worth nothing. A host without such keys (a page without a secure address) gives the text back as it is.
 */
export const seal = async (keeper: Keeper, text: string): Promise<string | Uint8Array> => {
    if (!globalThis.crypto?.subtle) return text;
    const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH));
    const key = (await keyOf(keeper)) ?? (await newKey(keeper));
    const sealed = await crypto.subtle.encrypt({ name: CIPHER, iv }, key, new TextEncoder().encode(text));
    const bytes = new Uint8Array(IV_LENGTH + sealed.byteLength);
    bytes.set(iv);
    bytes.set(new Uint8Array(sealed), IV_LENGTH);
    return bytes;
};

export const unseal = async (keeper: Keeper, bytes: Uint8Array): Promise<string> => {
    const key = await keyOf(keeper);
    if (!key) throw new Error('the key of the sealed value is gone');
    const iv = bytes.slice(0, IV_LENGTH);
    const text = await crypto.subtle.decrypt({ name: CIPHER, iv }, key, bytes.slice(IV_LENGTH));
    return new TextDecoder().decode(text);
};

const keyOf = async (keeper: Keeper): Promise<CryptoKey | undefined> =>
    (await keeper.read(KEY_NAME)) as CryptoKey | undefined;

const newKey = async (keeper: Keeper): Promise<CryptoKey> => {
    const key = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt']);
    await keeper.write(KEY_NAME, key);
    return key;
};
