/*
 * Computes MD5 over a padded copy of the input. Each 64-byte block goes through 64 steps in four
 * rounds of 16, and its result is added to the state that the next block starts from.
 */
import { ab2hex } from './util';

const shifts = [
    [7, 12, 17, 22],
    [5, 9, 14, 20],
    [4, 11, 16, 23],
    [6, 10, 15, 21],
];
/**
 * Order in which each round reads the 16 words of a block; the caller reduces the result modulo
 * 16.
 */
const places = [(i: number) => i, (i: number) => 5 * i + 1, (i: number) => 3 * i + 5, (i: number) => 7 * i];
const mixes = [
    (b: number, c: number, d: number) => (b & c) | (~b & d),
    (b: number, c: number, d: number) => (d & b) | (~d & c),
    (b: number, c: number, d: number) => b ^ c ^ d,
    (b: number, c: number, d: number) => c ^ (b | ~d),
];
const sines = Int32Array.from({ length: 64 }, (_, i) => Math.floor(Math.abs(Math.sin(i + 1)) * 2 ** 32));

/** Pads the bytes to whole blocks, with an end marker and the length in bits. */
const pad = (bytes: Uint8Array) => {
    // The marker and the length need 9 bytes, so 55 bytes fit into one block and 56 need two.
    const padded = new Uint8Array(Math.ceil((bytes.length + 9) / 64) * 64);
    padded.set(bytes);
    padded[bytes.length] = 0x80;
    const view = new DataView(padded.buffer);
    view.setUint32(padded.length - 8, bytes.length << 3, true);
    // Holds the bits of the length that `<< 3` pushes out of the lower word.
    view.setUint32(padded.length - 4, Math.floor(bytes.length / 2 ** 29), true);
    return view;
};

/** Returns the MD5 hash in hexadecimal. Use it to compare data, never for security. */
export function md5(bytes: Uint8Array): string {
    const view = pad(bytes);
    const state = Int32Array.of(0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476);
    for (let block = 0; block < view.byteLength; block += 64) {
        let [a, b, c, d] = state;
        for (let i = 0; i < 64; i++) {
            const round = i >> 4;
            const word = view.getInt32(block + 4 * (places[round](i) & 15), true);
            const sum = (a + mixes[round](b, c, d) + sines[i] + word) | 0;
            const shift = shifts[round][i & 3];
            [a, d, c, b] = [d, c, b, (b + ((sum << shift) | (sum >>> (32 - shift)))) | 0];
        }
        [a, b, c, d].forEach((part, i) => {
            // Int32Array wraps the sum to 32 bits.
            state[i] += part;
        });
    }
    return ab2hex(state.buffer);
}
