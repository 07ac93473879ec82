/**
 * Numeric helpers without dependencies: 64-bit arithmetic on pairs of 32-bit words, rounding,
 * random numbers, interpolation, angles and powers of two. `mul64` and `add64` write their result
 * into an array of the caller, while `shuffleBy` and `cryptoRandomInts` change the array they get.
 * The module's own state is the table of factorials, which `bernstein` uses through `factorial`.
 */
export const UINT32_MAX = 4294967295;
export const UINT32_SIZE = 2 ** 32;
export const INT32_SIZE = 2 ** 31;
export const INT32_MAX = 2 ** 31 - 1;
/** The tolerance of `equal`. */
export const EPISION = 0.001;

export function strip(x: number, precision = 12): number {
    return Number.parseFloat(x.toPrecision(precision));
}

export const imul = Math.imul;

export interface Words {
    [index: number]: number;
}

/** Writes the low 64 bits of a product into `out`. Each 64-bit number is a pair of 32-bit words, the high one first. */
export function mul64(aHigh: number, aLow: number, bHigh: number, bLow: number, out: Words): void {
    // Halves of 16 bits keep each partial product below 2 ** 32, and thus exact; the full product
    // of two words could exceed 2 ** 53 and lose its low bits.
    const a0 = aLow & 0xffff;
    const a1 = aLow >>> 16;
    const b0 = bLow & 0xffff;
    const b1 = bLow >>> 16;
    const middle = a1 * b0 + ((a0 * b0) >>> 16);
    const cross = a0 * b1 + (middle & 0xffff);
    const carry = a1 * b1 + Math.floor(middle / 65536) + Math.floor(cross / 65536);
    out[0] = (carry + imul(aHigh, bLow) + imul(aLow, bHigh)) >>> 0;
    out[1] = imul(aLow, bLow) >>> 0;
}

export function add64(aHigh: number, aLow: number, bHigh: number, bLow: number, out: Words): void {
    const low = (aLow >>> 0) + (bLow >>> 0);
    // A low sum beyond 32 bits carries one: 0xffffffff + 1 is 2 ** 32, which leaves 0 in the low
    // word.
    out[0] = (aHigh + bHigh + (low > UINT32_MAX ? 1 : 0)) >>> 0;
    out[1] = low >>> 0;
}

export function round(x: number, digits: number): number {
    const scale = 10 ** digits;
    return Math.round(x * scale) / scale;
}

/**
 * `digits` counts places before the decimal point: 1250 with 2 becomes 12.5, then 13, then 1300.
 */
export function roundInt(x: number, digits: number): number {
    const scale = 10 ** digits;
    return Math.round(x / scale) * scale;
}

export function randomFloat(min: number, max: number): number {
    return min + Math.random() * (max - min);
}

export function randomInt(min: number, max: number): number {
    return min + Math.floor(Math.random() * (max - min + 1));
}

export function cryptoRandomInt(): number {
    return cryptoRandomInts(new Uint32Array(1))[0];
}

export function cryptoRandomInts(array: Uint32Array<ArrayBuffer>): Uint32Array<ArrayBuffer> {
    const source = globalThis.crypto as Crypto | undefined;
    if (source) return source.getRandomValues(array);
    for (let i = 0; i < array.length; i++) array[i] = Math.floor(UINT32_MAX * Math.random());
    return array;
}

export function shuffle<T>(array: T[]): T[] {
    return shuffleBy(array, Math.random);
}

/**
 * Shuffles in place. Calls `random` once for each element, even the first, so that an array of n always takes n draws.
 */
export function shuffleBy<T>(array: T[], random: () => number): T[] {
    for (let i = array.length - 1; i >= 0; i--) {
        // `random` may return exactly 1, as the one from `Rand` can, which would give i + 1; the
        // limit keeps the index inside the array.
        const j = Math.min(Math.floor(random() * (i + 1)), i);
        const item = array[i];
        array[i] = array[j];
        array[j] = item;
    }
    return array;
}

/** Cross product: positive if the second vector points to the left of the first, with the y axis pointing up. */
export function getDirection(x1: number, y1: number, x2: number, y2: number): number {
    return x1 * y2 - x2 * y1;
}

export function getAngle(x1: number, y1: number, x2: number, y2: number): number {
    const lengths = Math.hypot(x1, y1) * Math.hypot(x2, y2);
    if (lengths === 0) return 0;
    // Rounding can push the cosine slightly past 1, for which `acos` would return NaN.
    return radianToDegree(Math.acos(clamp((x1 * x2 + y1 * y2) / lengths, -1, 1)));
}

export function linear(t: number, a: number, b: number): number {
    return (b - a) * t + a;
}

const factorials = [1];

export function factorial(n: number): number {
    // Continues where the table ends, so a repeated or smaller n skips the loop; n must be a whole
    // number from 0.
    for (let i = factorials.length; i <= n; i++) factorials[i] = factorials[i - 1] * i;
    return factorials[n];
}

export function bernstein(k: number, n: number): number {
    return factorial(n) / factorial(k) / factorial(n - k);
}

/**
 * Runs from `p1` at t = 0 to `p2` at t = 1; the outer points just help to set the slopes at both
 * ends.
 */
export function catmullRom(t: number, p0: number, p1: number, p2: number, p3: number): number {
    const m = (p2 - p0) / 2;
    const w = (p3 - p1) / 2;
    return (2 * p1 - 2 * p2 + m + w) * t ** 3 + (-3 * p1 + 3 * p2 - 2 * m - w) * t ** 2 + m * t + p1;
}

export function clamp(x: number, low: number, high: number): number {
    return Math.max(low, Math.min(high, x));
}

export function smoothstep(x: number, a: number, b: number): number {
    if (x <= a) return 0;
    if (x >= b) return 1;
    const t = (x - a) / (b - a);
    return t * t * (3 - 2 * t);
}

export function smootherstep(x: number, a: number, b: number): number {
    if (x <= a) return 0;
    if (x >= b) return 1;
    const t = (x - a) / (b - a);
    return t * t * t * (t * (6 * t - 15) + 10);
}

export function degreeToRadian(degree: number): number {
    return (degree * Math.PI) / 180;
}

export function radianToDegree(radian: number): number {
    return (radian * 180) / Math.PI;
}

export function isPowerOfTwo(n: number): boolean {
    // n - 1 flips the lowest set bit and those below it, so 64 & 63 is 0; without the first test,
    // 0 would pass too.
    return n !== 0 && (n & (n - 1)) === 0;
}

export function nearestPowerOfTwo(n: number): number {
    return 2 ** Math.round(Math.log2(n));
}

export function nextPowerOfTwo(n: number): number {
    // Starting from n - 1 keeps exact powers: 64 gives 63, then 64. For 5, the bits of 4 are
    // filled up to 7, then 8.
    let filled = n - 1;
    for (const shift of [1, 2, 4, 8, 16]) filled |= filled >> shift;
    return filled + 1;
}

export function equal(a: number, b: number): boolean {
    return Math.abs(a - b) < EPISION;
}
