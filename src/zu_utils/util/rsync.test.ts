/*
 * Checks that a copy can be turned into changed data through block checksums and differences.
 * Fixed cases show which blocks are recognised, and random ones run the whole path, with and
 * without encoding.
 */
import { createHash } from 'node:crypto';
import fc from 'fast-check';
import { expect, test } from 'vitest';
import { BonBuffer } from 'zu_utils/serialization/bon';
import { md5 } from './md5';
import { RSync } from './rsync';

const count = (length: number) => Uint8Array.from({ length }, (_, i) => i);

test('returns standard MD5 hashes', () => {
    // MD5 padding needs at least 9 bytes of a 64-byte block, so 55 still fits in one block and 56
    // does not.
    for (const length of [0, 1, 55, 56, 63, 64, 65, 1000]) {
        expect(md5(count(length))).toBe(createHash('md5').update(count(length)).digest('hex'));
    }
});

test('existing blocks are not sent again', () => {
    const sync = new RSync(8);
    const old = count(28);
    const sums = sync.checksum(old);
    expect(sums.map(({ index }) => index)).toEqual([0, 1, 2, 3]);
    // The search compares full windows of 8 bytes, so the last block of 4 bytes is sent as data.
    expect(sync.diff(old, sums)).toEqual([{ index: 0 }, { index: 1 }, { index: 2 }, { data: old.slice(24) }]);
    const changed = Uint8Array.of(99, ...old.subarray(8, 16), 98, 97, ...old.subarray(0, 8));
    expect(sync.diff(changed, sums)).toEqual([
        { data: Uint8Array.of(99), index: 1 },
        { data: Uint8Array.of(98, 97), index: 0 },
    ]);
    expect(new RSync().checksum(count(65)).length).toBe(2);
});

test('any data is restored from its differences, also from encoded ones', () => {
    // Few distinct byte values make equal blocks frequent, so matches occur as well as new bytes.
    const few = fc.uint8Array({ max: 2, maxLength: 60 });
    fc.assert(
        fc.property(few, few, fc.integer({ min: 1, max: 9 }), (old, changed, size) => {
            const sync = new RSync(size);
            const diffs = sync.diff(changed, sync.checksum(old));
            const buffer = new BonBuffer();
            sync.encodeDiffs(diffs, buffer);
            expect(sync.sync(old, diffs)).toEqual(changed);
            // Decoding splits a difference with both parts in two, so the restored bytes are
            // compared, not the lists.
            expect(sync.sync(old, sync.decodeDiffs(buffer))).toEqual(changed);
        }),
    );
});

test('damaged differences are rejected', () => {
    const buffer = new BonBuffer();
    buffer.writeUtf8('text');
    expect(() => new RSync().decodeDiffs(buffer)).toThrow('neither bytes nor a block');
    expect(() => new RSync().sync(null, [])).toThrow('must do checksum() first');
});
