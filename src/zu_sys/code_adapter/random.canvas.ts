const own = globalThis.crypto as Crypto | undefined;

export const hasCrypto = !!own;

/** Fills an array with random bytes. They are as predictable as `Math.random`. */
export const fillWithMathRandom = <T extends ArrayBufferView>(array: T): T => {
    const bytes = new Uint8Array(array.buffer, array.byteOffset, array.byteLength);
    for (let i = 0; i < bytes.length; i++) bytes[i] = Math.floor(Math.random() * 256);
    return array;
};

/** Returns a `crypto` object without `subtle`, because hosts without a page can't store its `CryptoKey` objects. */
export const makeCrypto = (draw: typeof fillWithMathRandom) => ({
    getRandomValues: own ? own.getRandomValues.bind(own) : draw,
});
