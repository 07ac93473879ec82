/*
 * Checks that both integer records survive encoding and decoding, and how many bytes they take on
 * either side of the switch from numbers to bytes.
 */
import { expect, test } from 'vitest';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { U64, U128 } from './big_struct.struct';
import { bufferToU64, u64ToBuffer } from './util';

/**
 * One above `MAX_SAFE_INTEGER`, so the smallest value that is encoded as bytes.
 */
const safe = 2n ** 53n;

test.each([
    [U64, 0n, 1],
    [U64, 300n, 3],
    [U64, safe - 1n, 9],
    [U64, safe, 9],
    [U64, 2n ** 64n - 1n, 9],
    [U128, safe - 1n, 9],
    [U128, 2n ** 64n, 17],
    [U128, 2n ** 96n + 2n ** 64n + 1n, 17],
])('encodes %o of %s in %i bytes', (Type, value, size) => {
    const own = new Type(value).bonEncode(new BonBuffer());
    expect(own.getBuffer().length).toBe(size);
    expect(Type.bonDecode(own).value).toBe(value);
    // `write` takes the record itself, so `read` has to find the class again, unlike the direct
    // `bonDecode` above.
    const framed = new BonBuffer().write(new Type(value)) as BonBuffer;
    expect(framed.read()).toEqual(new Type(value));
});

test('converts the lowest bytes of an integer, in both byte orders', () => {
    expect(u64ToBuffer(0n)).toEqual(new Uint8Array(8));
    // The bit above 64 is dropped, and 258 is 1 * 256 + 2, lowest byte first.
    expect(u64ToBuffer(2n ** 64n + 258n)).toEqual(new Uint8Array([2, 1, 0, 0, 0, 0, 0, 0]));
    for (const isLittle of [true, false])
        expect(bufferToU64(u64ToBuffer(safe + 5n, isLittle), isLittle)).toBe(safe + 5n);
});
