/** Creates a function that returns the lowest `size` bytes of an unsigned integer. */
const toBytes =
    (size: number) =>
    (big: bigint, isLittle = true): Uint8Array => {
        const bytes = Uint8Array.from({ length: size }, (_, i) => Number(BigInt.asUintN(8, big >> BigInt(8 * i))));
        return isLittle ? bytes : bytes.reverse();
    };

const fromBytes =
    (size: number) =>
    (bytes: Uint8Array, isLittle = true): bigint => {
        const digits = [...bytes.subarray(0, size)];
        return (isLittle ? digits.reverse() : digits).reduce((big, byte) => big * 256n + BigInt(byte), 0n);
    };

export const u64ToBuffer = toBytes(8);
export const u128ToBuffer = toBytes(16);
export const bufferToU64 = fromBytes(8);
export const bufferToU128 = fromBytes(16);

/** Creates a function that converts an integer for bon: to bytes if it exceeds `MAX_SAFE_INTEGER`, else to a number. */
const unwrap = (toBuffer: typeof u64ToBuffer) => (big: bigint) =>
    big <= Number.MAX_SAFE_INTEGER ? Number(big) : toBuffer(big);
const merge = (fromBuffer: typeof bufferToU64) => (value: number | Uint8Array) =>
    typeof value === 'number' ? BigInt(value) : fromBuffer(value);

export const u64Unwrap = unwrap(u64ToBuffer);
export const u128Unwrap = unwrap(u128ToBuffer);
export const u64Merge = merge(bufferToU64);
export const u128Merge = merge(bufferToU128);

export class BigU64 {
    readonly big: bigint;

    constructor(value: number | Uint8Array) {
        this.big = u64Merge(value);
    }
}

export class BigU128 {
    readonly big: bigint;

    constructor(value: number | Uint8Array) {
        this.big = u128Merge(value);
    }
}
