/*
 * Serves random bytes synchronously from a pool that is refilled in the background. A request for
 * more bytes than are left goes to `fillWithMathRandom`.
 */
import { fillWithMathRandom, hasCrypto, makeCrypto } from './random.canvas';

const POOL_BYTES = 4096;

let pool = new Uint8Array();
let used = 0;

/** Fetches random bytes in advance, since the host only returns them asynchronously. */
const refill = () =>
    wx.getRandomValues?.({
        length: POOL_BYTES,
        success({ randomValues }) {
            pool = new Uint8Array(randomValues);
            used = 0;
        },
    });

if (!hasCrypto) refill();

const fillFromPool = <T extends ArrayBufferView>(array: T): T => {
    const end = used + array.byteLength;
    if (end > pool.length) return fillWithMathRandom(array);
    // Writes through a byte view, since the array may have wider elements or start inside its
    // buffer.
    new Uint8Array(array.buffer, array.byteOffset, array.byteLength).set(pool.subarray(used, end));
    used = end;
    // Starts after 2048 of the 4096 bytes, so the rest can serve requests meanwhile.
    if (used > POOL_BYTES / 2) refill();
    return array;
};

export const crypto = makeCrypto(fillFromPool);
