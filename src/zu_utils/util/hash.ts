/*
 * Computes non-cryptographic hashes of names, bytes and arbitrary values, as well as CRC-32,
 * Adler-32 and rolling checksums. The hashes rest on MurmurHash3, and nextHash makes a chain of it
 * in which each result seeds the next step. anyHash picks a function by typeof and walks arrays
 * and objects recursively, adding a type code before the content. Nested calls share the set of
 * objects being hashed, which ends the recursion on cycles. Because each step depends on the
 * running hash, the order of items and members affects the result.
 */
import { now } from 'zu_utils/lang/time';
import { imul } from 'zu_utils/math/math';
import { copyView } from './util';

const DEFAULT_SEED = 31;
/**
 * Reduces a seed to an unsigned 32-bit number. Undefined and 0 become 31, so a chain started with
 * 0 equals one started with 31.
 */
const seedOf = (seed: number | undefined) => (seed as number) >>> 0 || DEFAULT_SEED;

function scramble(block: number): number {
    const k = imul(block, 0xcc9e2d51);
    return imul((k << 15) | (k >>> 17), 0x1b873593);
}

function mix(hash: number, block: number): number {
    const h = hash ^ scramble(block);
    // The sum can leave the 32-bit range, and `| 0` wraps it back.
    return (imul((h << 13) | (h >>> 19), 5) + 0xe6546b64) | 0;
}

/**
 * Adding the length keeps [1] and [1, 0] apart, whose tails are both 1. The final `>>> 0` makes
 * the result unsigned.
 */
function finish(hash: number, length: number): number {
    let h = hash ^ length;
    h = imul(h ^ (h >>> 16), 0x85ebca6b);
    h = imul(h ^ (h >>> 13), 0xc2b2ae35);
    return (h ^ (h >>> 16)) >>> 0;
}

/**
 * Hash of names: record types, atoms and class names. It must never change, since messages between client and server
 * contain the hashes of record types. Four characters make two blocks, and of the remaining one to three only the low
 * bytes count.
 */
export function murmurhash3_32s(text: string, seed?: number): number {
    let hash = seedOf(seed);
    const length = text.length;
    const whole = length - (length % 4);
    for (let i = 0; i < whole; i += 2) {
        hash = mix(hash, text.charCodeAt(i) | (text.charCodeAt(i + 1) << 16));
    }
    // Reading backwards puts the first leftover character into the lowest byte: "ab" gives 0x6261.
    let tail = 0;
    for (let i = length - 1; i >= whole; i--) tail = (tail << 8) | (text.charCodeAt(i) & 0xff);
    return finish(whole < length ? hash ^ scramble(tail) : hash, length);
}

export const strHashCode = murmurhash3_32s;

/**
 * Reads little-endian blocks of four. The values aren't masked, so each must lie between 0 and
 * 255, or it would spill into the bits of its neighbours.
 */
export function murmurhash3_32(bytes: ArrayLike<number>, seed?: number): number {
    let hash = seedOf(seed);
    const length = bytes.length;
    const whole = length - (length % 4);
    for (let i = 0; i < whole; i += 4) {
        hash = mix(hash, bytes[i] | (bytes[i + 1] << 8) | (bytes[i + 2] << 16) | (bytes[i + 3] << 24));
    }
    let tail = 0;
    for (let i = length - 1; i >= whole; i--) tail = (tail << 8) | bytes[i];
    return finish(whole < length ? hash ^ scramble(tail) : hash, length);
}

/**
 * Gives the same result as murmurhash3_32 for the value's four little-endian bytes, without
 * building an array.
 */
export function murmurhash3_32i(value: number, seed?: number): number {
    return finish(mix(seedOf(seed), value | 0), 4);
}

/** One step of a hash chain. */
export function nextHash(hash: number, value: number): number {
    return murmurhash3_32i(value, hash);
}

const lower = (unit: number) => (unit >= 65 && unit <= 90 ? unit + 32 : unit);

export function charHash(hash: number, char: string): number {
    return nextHash(hash, char.charCodeAt(0));
}

export function charHashIgnoreCase(hash: number, char: string): number {
    return nextHash(hash, lower(char.charCodeAt(0)));
}

/**
 * Codes up to 32 count as white space, including tabs and line breaks. Returning the hash
 * unchanged makes "a b" equal to "ab".
 */
export function charHashIgnoreWhiteSpace(hash: number, char: string): number {
    return char.charCodeAt(0) <= 32 ? hash : charHash(hash, char);
}

export function charHashIgnoreCaseIgnoreWhiteSpace(hash: number, char: string): number {
    return char.charCodeAt(0) <= 32 ? hash : charHashIgnoreCase(hash, char);
}

/**
 * Null, undefined and empty input return the seed itself, not a hash of it.
 */
export function iterHashCode<T>(
    items: Iterable<T> | null | undefined,
    seed = 0,
    step: (hash: number, item: T) => number = (hash, item) => anyHash(item, hash),
): number {
    let hash = seed;
    for (const item of items ?? []) hash = step(hash, item);
    return hash;
}

export function arrHashCode(items: readonly unknown[] | null | undefined, seed?: number): number {
    return iterHashCode(items, seed);
}

/**
 * Returns a hash of an object's members, including inherited ones. Ignores the framework's own members, which begin
 * with "_$".
 */
export function objHashCode(obj: object, seed = 0): number {
    let hash = seed;
    for (const key in obj) {
        if (key.startsWith('_$')) continue;
        // The key enters the chain before its value, so renaming a member changes the hash, and a
        // member that is undefined still counts.
        hash = anyHash((obj as Record<string, unknown>)[key], murmurhash3_32s(key, hash));
    }
    return hash;
}

/**
 * Type codes that enter the chain before the content and so keep false, 0, "" and [] apart. Views
 * add their element size to BYTES, so the codes just above 20 are taken as well.
 */
const ABSENT = 1;
const NULL = 2;
const FALSE = 3;
const TRUE = 4;
const WHOLE = 5;
const FRACTION = 6;
const TEXT = 8;
const ARRAY = 10;
const OBJECT = 11;
const FUNCTION = 12;
const BYTES = 20;

/** Objects that are being hashed. A reference back to one of them adds nothing. */
const hashing = new Set<unknown>();

/**
 * Marks the object while its members are hashed. Without the finally clause, a getter that throws
 * would leave the mark behind, and later hashes of that object would return just their seed. An
 * object reached twice without a cycle is hashed both times.
 */
function guarded(value: object, hash: (value: never, seed: number) => number, seed: number): number {
    hashing.add(value);
    try {
        return hash(value as never, seed);
    } finally {
        hashing.delete(value);
    }
}

const hashByType: Record<string, (value: never, seed: number) => number> = {
    undefined: (_value, seed) => nextHash(seed, ABSENT),
    boolean: (value: boolean, seed) => nextHash(seed, value ? TRUE : FALSE),
    number: hashNumber,
    string: (value: string, seed) => hashText(value, nextHash(seed, TEXT)),
    // Functions count by name, so two different ones with the same name hash alike.
    function: (value: { name: string }, seed) => nextHash(nextHash(seed, FUNCTION), murmurhash3_32s(value.name, seed)),
    object: hashObject,
};

/**
 * Returns a hash of a text that includes the upper bytes of its last characters. `murmurhash3_32s` ignores them, but in
 * a Chinese text they can be the only difference.
 */
function hashText(text: string, seed: number): number {
    const hash = murmurhash3_32s(text, seed);
    let upper = 0;
    // Starts where the tail of murmurhash3_32s starts. U+6253 U+5F00 gives 0x625F and U+6253
    // U+4E00 gives 0x624E, though their low bytes are equal.
    for (let i = text.length & ~3; i < text.length; i++) upper = (upper << 8) | (text.charCodeAt(i) >> 8);
    return upper === 0 ? hash : nextHash(hash, upper);
}

function hashNumber(value: number, seed: number): number {
    // The chain keeps 32 bits, so integers that differ by a multiple of 2 ** 32 hash alike.
    if (Number.isInteger(value)) return nextHash(nextHash(seed, WHOLE), value);
    const floor = Math.floor(value);
    // Scales the fraction to 32 bits. For NaN and the infinities both parts become 0, so these
    // three hash alike.
    return nextHash(nextHash(nextHash(seed, FRACTION), floor), Math.floor(4294967295 * (value - floor)));
}

function hashObject(value: object | null, seed: number): number {
    if (value === null) return nextHash(seed, NULL);
    // Buffers need a branch of their own, because for...in finds no bytes in them.
    if (value instanceof ArrayBuffer) return nextHash(nextHash(seed, BYTES), getCrc32(new Uint8Array(value)));
    if (ArrayBuffer.isView(value)) return hashView(value, seed);
    if (hashing.has(value)) return seed;
    return Array.isArray(value)
        ? guarded(value, arrHashCode, nextHash(seed, ARRAY))
        : guarded(value, objHashCode, nextHash(seed, OBJECT));
}

function hashView(view: ArrayBufferView, seed: number): number {
    // A DataView has no element size and counts like a Uint8Array.
    const size = (view as Uint8Array).BYTES_PER_ELEMENT ?? 1;
    const bytes = new Uint8Array(view.buffer, view.byteOffset, view.byteLength);
    return nextHash(nextHash(seed, BYTES + size), getCrc32(bytes));
}

/** Returns a hash to detect changes of a value. Maps and sets count as empty objects. */
export function anyHash(value: unknown, seed = 0): number {
    // Types without an entry, such as bigint and symbol, return the seed unchanged.
    return hashByType[typeof value]?.(value as never, seed) ?? seed;
}

export const allHash = anyHash;

/** Stores a deep copy of the value in `target` and returns a hash of it. Ignores functions. */
export function deepCopyHash(
    value: unknown,
    target: Record<string, unknown>,
    key: string,
    seed = 0,
): number | undefined {
    if (typeof value === 'object' && value !== null) {
        if (value instanceof ArrayBuffer) target[key] = value.slice(0);
        else if (ArrayBuffer.isView(value)) target[key] = copyView(value);
        else {
            // The JSON text serves for both the copy and the hash, so the result differs from
            // anyHash of the same object. Members that JSON drops, such as functions, don't count,
            // and a cycle makes stringify throw.
            const json = JSON.stringify(value);
            target[key] = JSON.parse(json);
            return murmurhash3_32s(json, nextHash(seed, Array.isArray(value) ? ARRAY : OBJECT));
        }
        return anyHash(target[key], seed);
    }
    // Null is the one value of type "object" that gets this far. Rejected types leave `target`
    // untouched.
    if (!['undefined', 'object', 'boolean', 'number', 'string'].includes(typeof value)) return undefined;
    target[key] = value;
    return anyHash(value, seed);
}

/**
 * Holds the result of eight shift steps for each byte value, so that crc32 needs one lookup per
 * byte. Entry 128 shifts seven times down to 1, and the eighth step makes it 0xedb88320.
 */
const CRC_TABLE = Int32Array.from({ length: 256 }, (_, byte) => {
    let entry = byte;
    for (let i = 0; i < 8; i++) entry = entry & 1 ? (entry >>> 1) ^ 0xedb88320 : entry >>> 1;
    return entry;
});

/**
 * Works on the raw register without inverting it, so a run can be continued by passing the result
 * back in.
 */
export function crc32(bytes: ArrayLike<number>, start: number, end: number, register: number): number {
    let crc = register;
    for (let i = start; i < end; i++) crc = CRC_TABLE[(crc ^ bytes[i]) & 0xff] ^ (crc >>> 8);
    return crc | 0;
}

/**
 * The result is signed; apply `>>> 0` to compare it with unsigned values. An end of 0 means the
 * end of the array.
 */
export function getCrc32(bytes: ArrayLike<number>, start = 0, end = 0): number {
    return ~crc32(bytes, start, end || bytes.length, -1);
}

const ADLER_PRIME = 65521;
/** Maximum number of bytes that can be added before a sum could overflow 32 bits. */
const ADLER_MAX_RUN = 5552;

/** Adler-32 checksum. `previous` is 1 for a new one. */
export function adler32(bytes: ArrayLike<number>, start: number, end: number, previous: number): number {
    // The lower half holds the sum of the bytes, the upper half the sum of those sums.
    let a = previous & 0xffff;
    let b = (previous >> 16) & 0xffff;
    for (let from = start; from < end; from += ADLER_MAX_RUN) {
        const to = Math.min(from + ADLER_MAX_RUN, end);
        for (let i = from; i < to; i++) {
            a += bytes[i];
            b += a;
        }
        a %= ADLER_PRIME;
        b %= ADLER_PRIME;
    }
    return (b << 16) | a;
}

export interface WeakSum {
    a: number;
    b: number;
    sum: number;
}

/**
 * Multiplies instead of shifting, because `b << 16` would be negative from b = 32768 on.
 */
const weakSum = (a: number, b: number): WeakSum => ({ a, b, sum: a + 65536 * b });

/** Rolling checksum of a window of bytes. `previous` is the sum of the window one byte to the left, if known. */
export function weak32(
    bytes: ArrayLike<number>,
    previous?: { a: number; b: number } | null,
    start = -1,
    end = -1,
): WeakSum {
    // Needs a start of at least 1 and an unchanged window length. For the bytes 1, 2, 3 and a
    // window of two, a = 3 and b = 4 become a = 3 - 1 + 3 = 5 and b = 4 - 2 * 1 + 5 = 7, the same
    // as a fresh sum of 2 and 3.
    if (previous) {
        const a = (previous.a - bytes[start - 1] + bytes[end - 1]) & 0xffff;
        return weakSum(a, (previous.b - (end - start) * bytes[start - 1] + a) & 0xffff);
    }
    const [from, to] = start >= 0 && end >= 0 ? [start, end] : [0, bytes.length];
    let a = 0;
    let b = 0;
    for (let i = from; i < to; i++) {
        a = (a + bytes[i]) & 0xffff;
        b = (b + a) & 0xffff;
    }
    return weakSum(a, b);
}

export function weak16(sum: number): number {
    return ((sum >>> 16) ^ (1009 * (sum & 0xffff))) & 0xffff;
}

/**
 * Hashes the decimal text of the previous hash each time. A count of 0 returns the text itself.
 */
export function calcHashCount(text: string, count: number): string {
    let result = text;
    for (let i = 0; i < count; i++) result = String(murmurhash3_32s(result, DEFAULT_SEED));
    return result;
}

const HASHES_PER_BATCH = 10000;

export function calcHashTime(text: string, ms: number): { r: string; count: number; time: number } {
    const start = now();
    let r = text;
    let count = 0;
    let time = 0;
    // The clock is read once per batch, so the run goes on past `ms` until its batch ends. Each
    // batch continues from `r`, which therefore equals calcHashCount(text, count).
    while (time < ms) {
        r = calcHashCount(r, HASHES_PER_BATCH);
        count += HASHES_PER_BATCH;
        time = now() - start;
    }
    return { r, count, time };
}

export const Hash = {
    murmurhash3_32s,
    strHashCode,
    murmurhash3_32,
    murmurhash3_32i,
    nextHash,
    charHash,
    charHashIgnoreCase,
    charHashIgnoreWhiteSpace,
    charHashIgnoreCaseIgnoreWhiteSpace,
    iterHashCode,
    arrHashCode,
    objHashCode,
    anyHash,
    allHash,
    deepCopyHash,
    getCrc32,
    crc32,
    adler32,
    weak32,
    weak16,
    calcHashCount,
    calcHashTime,
};
