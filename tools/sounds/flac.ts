// Lossless sound files. Browsers decode them to the exact sample, so loops close without a gap.

const BLOCK = 4096;
const SAMPLE_BITS = 16;
const LONGEST_PREDICTION = 10;
const PRECISION = 13;
/** How each frame names its samples per second: players of some browsers read it nowhere else. */
const RATE_CODES: Record<number, number> = { 22050: 0b0110, 24000: 0b0111, 44100: 0b1001, 48000: 0b1010 };

/** Bytes, written bit by bit, the highest bit first. */
class Bits {
    private bytes = new Uint8Array(1 << 16);
    private length = 0;
    private current = 0;
    private free = 8;

    write(value: number, count: number) {
        for (let left = count; left > 0; ) {
            const taken = Math.min(left, this.free);
            left -= taken;
            this.free -= taken;
            this.current |= (Math.floor(value / 2 ** left) & ((1 << taken) - 1)) << this.free;
            if (this.free === 0) this.flush();
        }
    }

    private flush() {
        if (this.length === this.bytes.length) {
            const larger = new Uint8Array(2 * this.length);
            larger.set(this.bytes);
            this.bytes = larger;
        }
        this.bytes[this.length++] = this.current;
        this.current = 0;
        this.free = 8;
    }

    /** Fills the last byte with zeros. */
    align() {
        if (this.free < 8) this.flush();
    }

    written = () => this.bytes.subarray(0, this.length);
}

function checksum(bytes: Uint8Array, polynomial: number, width: number): number {
    const top = 1 << (width - 1);
    let rest = 0;
    for (const byte of bytes) {
        rest ^= byte << (width - 8);
        for (let bit = 0; bit < 8; bit++) rest = rest & top ? (rest << 1) ^ polynomial : rest << 1;
        rest &= 2 * top - 1;
    }
    return rest;
}

interface Prediction {
    weights: number[];
    shift: number;
}

/** How each sample follows best from those before it (Levinson and Durbin). */
function findPrediction(samples: Int32Array): Prediction | undefined {
    const { length } = samples;
    const window = Float64Array.from(samples, (value, i) => value * Math.sin((Math.PI * (i + 0.5)) / length));
    const similar = Array.from({ length: LONGEST_PREDICTION + 1 }, (_, lag) => {
        let sum = 0;
        for (let i = lag; i < length; i++) sum += window[i] * window[i - lag];
        return sum;
    });
    if (similar[0] === 0) return undefined;
    let error = similar[0] * (1 + 1e-9);
    let weights: number[] = [];
    for (let order = 0; order < LONGEST_PREDICTION; order++) {
        const missed = weights.reduce((sum, weight, i) => sum - weight * similar[order - i], similar[order + 1]);
        const next = missed / error;
        weights = [...weights.map((weight, i) => weight - next * weights[order - 1 - i]), next];
        error *= 1 - next * next;
    }
    const largest = Math.max(...weights.map(Math.abs));
    const shift = Math.min(14, Math.max(0, PRECISION - 2 - Math.floor(Math.log2(largest || 1))));
    const limit = 2 ** (PRECISION - 1) - 1;
    const whole = weights.map((weight) => Math.max(-limit, Math.min(limit, Math.round(weight * 2 ** shift))));
    return { weights: whole, shift };
}

function missesOf(samples: Int32Array, { weights, shift }: Prediction): Int32Array {
    const misses = new Int32Array(samples.length - weights.length);
    for (let i = 0; i < misses.length; i++) {
        let sum = 0;
        for (let j = 0; j < weights.length; j++) sum += weights[j] * samples[i + weights.length - 1 - j];
        misses[i] = samples[i + weights.length] - Math.floor(sum / 2 ** shift);
    }
    return misses;
}

/** Small numbers in few bits: each group has the width that suits it. */
function writeMisses(bits: Bits, misses: Int32Array, order: number) {
    const splits = misses.length + order === BLOCK ? 4 : 0;
    const size = (misses.length + order) >> splits;
    bits.write(0, 2);
    bits.write(splits, 4);
    for (let group = 0; group < 1 << splits; group++) {
        const part = misses.subarray(Math.max(0, group * size - order), (group + 1) * size - order);
        const folded = Uint32Array.from(part, (miss) => (miss < 0 ? -2 * miss - 1 : 2 * miss));
        const mean = folded.reduce((sum, value) => sum + value, 0) / folded.length;
        const width = Math.min(14, Math.max(0, Math.floor(Math.log2(mean * Math.LN2 + 0.5) + 0.5)));
        bits.write(width, 4);
        for (const value of folded) {
            for (let zeros = value >>> width; zeros > 0; zeros -= 24) bits.write(0, Math.min(24, zeros));
            bits.write(1, 1);
            bits.write(value & ((1 << width) - 1), width);
        }
    }
}

function writeSamples(bits: Bits, samples: Int32Array, spare: number) {
    const used = SAMPLE_BITS - spare;
    const prediction = samples.length > 64 ? findPrediction(samples) : undefined;
    const order = prediction?.weights.length ?? 0;
    // Prediction with this many weights, or with none.
    bits.write(prediction ? 32 + order - 1 : 8, 7);
    bits.write(spare ? 1 : 0, 1);
    if (spare) bits.write(1, spare);
    const mask = 2 ** used;
    for (const sample of samples.subarray(0, order)) bits.write((sample + mask) % mask, used);
    if (prediction) {
        bits.write(PRECISION - 1, 4);
        bits.write(prediction.shift, 5);
        for (const weight of prediction.weights) bits.write((weight + 2 ** PRECISION) % 2 ** PRECISION, PRECISION);
    }
    writeMisses(bits, prediction ? missesOf(samples, prediction) : samples, order);
}

function encodeFrame(samples: Int32Array, number: number, rate: number, spare: number): Uint8Array {
    const bits = new Bits();
    bits.write(0b11111111111110, 14);
    bits.write(0, 2);
    const isFull = samples.length === BLOCK;
    bits.write(isFull ? 0b1100 : 0b0111, 4);
    bits.write(RATE_CODES[rate], 4);
    bits.write(0, 4);
    bits.write(0b100, 3);
    bits.write(0, 1);
    // The number of the frame, written as if it were a letter.
    for (const byte of new TextEncoder().encode(String.fromCodePoint(number))) bits.write(byte, 8);
    if (!isFull) bits.write(samples.length - 1, 16);
    bits.write(checksum(bits.written(), 0x07, 8), 8);
    writeSamples(bits, samples, spare);
    bits.align();
    bits.write(checksum(bits.written(), 0x8005, 16), 16);
    return bits.written();
}

/** One channel of samples from -1 to 1, kept with so many bits each. */
export function encodeFlac(wave: Float32Array, rate: number, depth = 12): Uint8Array {
    const loudest = 2 ** (depth - 1) - 1;
    const samples = Int32Array.from(wave, (value) => Math.round(Math.max(-1, Math.min(1, value)) * loudest));
    const head = new Bits();
    for (const letter of 'fLaC') head.write(letter.charCodeAt(0), 8);
    head.write(0x80, 8);
    head.write(34, 24);
    for (const [value, width] of [
        [BLOCK, 16],
        [BLOCK, 16],
        [0, 24],
        [0, 24],
        [rate, 20],
        [0, 3],
        [SAMPLE_BITS - 1, 5],
    ]) {
        head.write(value, width);
    }
    head.write(samples.length, 36);
    for (let i = 0; i < 4; i++) head.write(0, 32);
    const frames = Array.from({ length: Math.ceil(samples.length / BLOCK) }, (_, i) =>
        encodeFrame(samples.subarray(i * BLOCK, (i + 1) * BLOCK), i, rate, SAMPLE_BITS - depth),
    );
    return Buffer.concat([head.written(), ...frames]);
}
