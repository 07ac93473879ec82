const POOL = 4096;

let pool = new Uint8Array();
let used = 0;

/** The host gives true chance only after a while: so some is always there ahead of use. */
const refill = () =>
    wx.getRandomValues?.({
        length: POOL,
        success({ randomValues }) {
            pool = new Uint8Array(randomValues);
            used = 0;
        },
    });

/** Fills `array` with chance: true one where the host has any, else as good as the language's own. */
const draw = <T extends ArrayBufferView>(array: T): T => {
    const bytes = new Uint8Array(array.buffer, array.byteOffset, array.byteLength);
    const hasPool = used + bytes.length <= pool.length;
    if (hasPool) bytes.set(pool.subarray(used, used + bytes.length));
    else for (let i = 0; i < bytes.length; i++) bytes[i] = Math.floor(Math.random() * 256);
    used += bytes.length;
    if (used > POOL / 2) refill();
    return array;
};

const own = globalThis.crypto;
if (!own) refill();

/** Only chance: keys that can't be read out can't be kept in this host's storage either. */
export const crypto = { getRandomValues: own ? own.getRandomValues.bind(own) : draw };
