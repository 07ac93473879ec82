/*
 * Pins hashes, checksums and Base64 encoders to fixed reference values, and checks with random
 * input the rules that link them, such as equal results for an integer and its four bytes.
 * Expected hashes of composite values are rebuilt from smaller ones, mostly nextHash and
 * murmurhash3_32s. The fixed numbers catch a change that such comparisons can't, because there
 * both sides would change together.
 */
import fc from 'fast-check';
import { expect, test, vi } from 'vitest';
import { base64utf8encode, bytesToBase64 } from './base64';
import {
    adler32,
    anyHash,
    calcHashCount,
    calcHashTime,
    charHashIgnoreCaseIgnoreWhiteSpace,
    deepCopyHash,
    getCrc32,
    iterHashCode,
    murmurhash3_32,
    murmurhash3_32i,
    murmurhash3_32s,
    nextHash,
    weak16,
    weak32,
} from './hash';

const ascii = (text: string) => new TextEncoder().encode(text);

test.each([
    ['abc', 339830091],
    ['abcd', 652386019],
    ['中文', 2020322345],
    ['app_a/struct/db_role.CmdsList', 3690175982],
])('the name hash of %s is %d', (text, hash) => {
    // Seed 0 is replaced by the default seed 31, so both calls must agree.
    expect(murmurhash3_32s(text, 0)).toBe(hash);
    expect(murmurhash3_32s(text, 31)).toBe(hash);
});

test('the last characters of a name count by their low bytes only', () => {
    // The first character is U+4E2D, and its low byte 0x2D is the code of "-".
    expect(murmurhash3_32s('中')).toBe(murmurhash3_32s('-'));
    // Four characters fill whole blocks, which take all 16 bits of each character, so here the
    // upper byte counts.
    expect(murmurhash3_32s('中abc')).not.toBe(murmurhash3_32s('-abc'));
});

test('bytes and integers hash as the published function does', () => {
    // Reference values of MurmurHash3_x86_32.
    expect(murmurhash3_32(ascii('hello'), 1)).toBe(0xbb4abcad);
    expect(murmurhash3_32(ascii('The quick brown fox jumps over the lazy dog'), 0x9747b28c)).toBe(0x2fa826cd);
    fc.assert(
        fc.property(fc.integer(), fc.nat(), (value, seed) => {
            // Int32Array uses the host's byte order and murmurhash3_32 reads little-endian blocks,
            // so this comparison needs a little-endian host.
            const bytes = new Uint8Array(new Int32Array([value]).buffer);
            expect(murmurhash3_32i(value, seed)).toBe(murmurhash3_32(bytes, seed));
        }),
    );
    // Values are cut to 32 bits, so 2 ** 32 + 5 counts as 5.
    expect(nextHash(9, 2 ** 32 + 5)).toBe(nextHash(9, 5));
    expect(charHashIgnoreCaseIgnoreWhiteSpace(9, 'A')).toBe(nextHash(9, 97));
    expect(iterHashCode('a b', 9, charHashIgnoreCaseIgnoreWhiteSpace)).toBe(nextHash(nextHash(9, 97), 98));
});

test('any change of a text changes its hash', () => {
    // The second characters, U+5F00 and U+4E00, share the low byte 0, so murmurhash3_32s alone
    // can't tell these texts apart.
    expect(anyHash('打开')).not.toBe(anyHash('打一'));
    expect(anyHash('open')).toBe(murmurhash3_32s('open', nextHash(0, 8)));
    // The range ends just below the surrogates, so each unit is a character of its own.
    const unit = fc.integer({ min: 0x20, max: 0xd7ff });
    fc.assert(
        fc.property(fc.array(unit, { minLength: 1, maxLength: 9 }), unit, fc.nat(), (units, other, at) => {
            const changed = units.map((old, i) => (i === at % units.length ? other : old));
            // Discards runs in which the replacement equals the old character.
            fc.pre(changed.some((one, i) => one !== units[i]));
            expect(anyHash(String.fromCharCode(...units))).not.toBe(anyHash(String.fromCharCode(...changed)));
        }),
    );
});

test('the hash of a value depends on its type and content', () => {
    const self: Record<string, unknown> = { a: 1 };
    const empty = anyHash({});
    self.self = self;
    // The reference back to the object adds nothing, but its key still counts.
    expect(anyHash(self)).toBe(murmurhash3_32s('self', anyHash({ a: 1 })));
    expect(anyHash(self)).toBe(anyHash(self));
    expect(anyHash(new Map([[1, 2]]))).toBe(empty);
    expect(anyHash({ _$meta: 1 })).toBe(empty);
    expect(anyHash(Number.NaN)).toBe(anyHash(Number.NEGATIVE_INFINITY));
    // 6 is the code for fractions. The floor 1 follows, then floor(0.5 * 4294967295) = 2147483647.
    expect(anyHash(1.5)).toBe(nextHash(nextHash(nextHash(0, 6), 1), 2147483647));
    expect(anyHash(new Uint16Array([1, 2]))).toBe(nextHash(nextHash(0, 22), getCrc32([1, 0, 2, 0])));
    const kinds = [undefined, null, false, true, 0, '', [], {}, new ArrayBuffer(0), () => 0];
    expect(new Set(kinds.map((kind) => anyHash(kind))).size).toBe(kinds.length);
});

test('the stored copy is independent of its value', () => {
    const target: Record<string, unknown> = {};
    const value = { list: [1, 2] };
    const hash = deepCopyHash(value, target, 'value', 3);
    expect(hash).toBe(murmurhash3_32s('{"list":[1,2]}', nextHash(3, 11)));
    value.list.push(3);
    expect(target.value).toEqual({ list: [1, 2] });
    // This view covers 4 bytes of a 6-byte buffer, and the copy must not carry the other 2 along.
    const view = new Uint16Array([1, 2, 3]).subarray(1);
    expect(deepCopyHash(view, target, 'view')).toBe(anyHash(view));
    expect((target.view as Uint16Array).buffer.byteLength).toBe(4);
    expect(deepCopyHash(() => 0, target, 'function')).toBeUndefined();
    expect('function' in target).toBe(false);
});

test('checksums have their published values', () => {
    expect(getCrc32(ascii('123456789')) >>> 0).toBe(0xcbf43926);
    // An end of 0 means the end of the array, so this skips just the "x".
    expect(getCrc32(ascii('x123456789'), 1, 0) >>> 0).toBe(0xcbf43926);
    expect(adler32(ascii('Wikipedia'), 0, 9, 1)).toBe(0x11e60398);
    const long = new Uint8Array(20000).fill(255);
    // Both parts are longer than one run of 5552 bytes, so the sums are reduced within each part
    // and also carried from one to the next.
    expect(adler32(long, 7000, 20000, adler32(long, 0, 7000, 1))).toBe(adler32(long, 0, 20000, 1));
});

test('a rolling checksum equals a newly computed one', () => {
    const bytes = Uint8Array.from({ length: 3000 }, (_, i) => (i * 7919) % 256);
    // Each sum is derived from the one before, so an error in one step would carry into later
    // windows.
    let sum = weak32(bytes, null, 0, 1000);
    for (let start = 1; start <= 2000; start++) {
        sum = weak32(bytes, sum, start, start + 1000);
        expect(sum).toEqual(weak32(bytes, null, start, start + 1000));
    }
    expect(weak16(0x12345678)).toBe(0x1234 ^ ((1009 * 0x5678) & 0xffff));
});

test('the benchmark counts its hashes', () => {
    expect(calcHashCount('a', 2)).toBe(String(murmurhash3_32s(String(murmurhash3_32s('a')))));
    const { count, r } = calcHashTime('a', 0.1);
    expect(count % 10000).toBe(0);
    expect(r).toBe(calcHashCount('a', count));
});

test('encodes standard Base64, even if the host has no encoder', () => {
    vi.stubGlobal('btoa', undefined);
    fc.assert(
        fc.property(fc.uint8Array(), (bytes) => {
            expect(bytesToBase64(bytes)).toBe(Buffer.from(bytes).toString('base64'));
        }),
    );
    // The UTF-8 bytes E5 AD A6 split into the 6-bit values 57, 26, 54 and 38, which are "5a2m".
    expect(base64utf8encode('学')).toBe('5a2m');
    expect(base64utf8encode('')).toBe('');
    vi.unstubAllGlobals();
});
