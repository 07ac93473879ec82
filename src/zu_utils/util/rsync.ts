import type { BonBuffer } from 'zu_utils/serialization/bon';
import { type WeakSum, weak16, weak32 } from './hash';
import { md5 } from './md5';

/** Checksums of one block of the data that the receiver already has. */
export interface BlockSum {
    weak: number;
    strong: string;
    index: number;
}

/** New bytes, the index of a block that the receiver has, or both: the bytes come before the block. */
export interface Diff {
    data?: Uint8Array;
    index?: number;
}

const DEFAULT_SIZE = 64;

const join = (parts: Uint8Array[]) => {
    const joined = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
    let end = 0;
    for (const part of parts) {
        joined.set(part, end);
        end += part.length;
    }
    return joined;
};

/** Encodes changed data as the differences from a copy that the receiver already has. */
export class RSync {
    readonly size: number;

    constructor(size = 0) {
        this.size = size || DEFAULT_SIZE;
    }

    checksum(bytes: Uint8Array): BlockSum[] {
        return Array.from({ length: Math.ceil(bytes.length / this.size) }, (_, index) => {
            const block = this.block(bytes, index);
            return { weak: weak32(block).sum, strong: md5(block), index };
        });
    }

    /** Returns the differences between `bytes` and the data that `sums` describes. */
    diff(bytes: Uint8Array, sums: BlockSum[]): Diff[] {
        const buckets = new Map<number, BlockSum[]>();
        for (const sum of sums) {
            const bucket = buckets.get(weak16(sum.weak));
            if (bucket) bucket.push(sum);
            else buckets.set(weak16(sum.weak), [sum]);
        }
        const diffs: Diff[] = [];
        let sent = 0;
        let start = 0;
        let end = Math.min(this.size, bytes.length);
        let weak: WeakSum | undefined;
        while (end <= bytes.length) {
            weak = weak32(bytes, weak, start, end);
            const match = findBlock(buckets.get(weak16(weak.sum)), weak.sum, bytes, start, end);
            if (match) {
                diffs.push({ index: match.index, ...(start > sent && { data: bytes.slice(sent, start) }) });
                sent = end;
                start = end;
                end += this.size;
                weak = undefined;
            } else {
                start++;
                end++;
            }
        }
        if (sent < bytes.length) diffs.push({ data: bytes.slice(sent) });
        return diffs;
    }

    sync(old: Uint8Array | null | undefined, diffs: Diff[]): Uint8Array {
        if (!old) throw new Error('must do checksum() first');
        return join(
            diffs.flatMap(({ data, index }) => [
                ...(data ? [data] : []),
                ...(index === undefined ? [] : [this.block(old, index)]),
            ]),
        );
    }

    encodeDiffs(diffs: Diff[], buffer: BonBuffer) {
        for (const { data, index } of diffs) {
            if (data) buffer.writeBin(data);
            if (index !== undefined) buffer.writeInt(index);
        }
    }

    decodeDiffs(buffer: BonBuffer): Diff[] {
        const diffs: Diff[] = [];
        while (buffer.head < buffer.tail) {
            const value = buffer.read();
            if (typeof value === 'number') diffs.push({ index: value });
            else if (value instanceof Uint8Array) diffs.push({ data: value });
            else throw new Error('a diff holds neither bytes nor a block');
        }
        return diffs;
    }

    private block(bytes: Uint8Array, index: number) {
        return bytes.subarray(index * this.size, (index + 1) * this.size);
    }
}

/** Finds the block with the same content. Computes the slow strong checksum only if the weak one matches. */
function findBlock(bucket: BlockSum[] | undefined, weak: number, bytes: Uint8Array, start: number, end: number) {
    const likely = bucket?.filter((sum) => sum.weak === weak);
    if (!likely?.length) return undefined;
    const strong = md5(bytes.subarray(start, end));
    return likely.find((sum) => sum.strong === strong);
}
