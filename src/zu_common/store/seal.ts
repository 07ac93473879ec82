const CIPHER = 'AES-GCM';
const IV_LENGTH = 12;

/** A text with the key that opens it: the host keeps the key for us and never gives its bytes out. */
interface Sealed {
    key: CryptoKey;
    iv: Uint8Array<ArrayBuffer>;
    bytes: ArrayBuffer;
}

/**
 * Seals a text, so that a copy of the stored bytes alone is worth nothing. Key and text are one value, which is written
 * whole or not at all. A host without such keys (a page without a secure address) gives the text back as it is.
 */
export const seal = async (text: string): Promise<string | Sealed> => {
    if (!globalThis.crypto?.subtle) return text;
    const iv = crypto.getRandomValues(new Uint8Array(IV_LENGTH));
    const key = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt']);
    const bytes = await crypto.subtle.encrypt({ name: CIPHER, iv }, key, new TextEncoder().encode(text));
    return { key, iv, bytes };
};

/** The text of a value that `seal` has made; nothing for any other. */
export const unseal = async (value: unknown): Promise<string | undefined> => {
    if (typeof value === 'string') return value;
    if (!isSealed(value)) return undefined;
    const { key, iv, bytes } = value;
    return new TextDecoder().decode(await crypto.subtle.decrypt({ name: CIPHER, iv }, key, bytes));
};

const isSealed = (value: unknown): value is Sealed => value instanceof Object && 'iv' in value;
