const own = globalThis.crypto as Crypto | undefined;

export const hasCrypto = !!own;

/** As good as the language's own. */
export const fillWithMathRandom = <T extends ArrayBufferView>(array: T): T => {
    const bytes = new Uint8Array(array.buffer, array.byteOffset, array.byteLength);
    for (let i = 0; i < bytes.length; i++) bytes[i] = Math.floor(Math.random() * 256);
    return array;
};

/** Only chance: keys that can't be read out can't be kept by hosts whose storage takes nothing but plain values. */
export const makeCrypto = (draw: typeof fillWithMathRandom) => ({
    getRandomValues: own ? own.getRandomValues.bind(own) : draw,
});
