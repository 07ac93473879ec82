/*
 * Produces repeatable random numbers from a seed. `Rand` holds one of three generators and draws
 * integers from it; its other methods turn those into fractions, numbers within a range and
 * shuffled arrays. Drawing moves the generator's state on, so a seed repeats its results if the
 * calls come in the same order. `getState` and `setState` save and resume a sequence, and
 * `discard` skips ahead in it.
 */
import { add64, imul, mul64, shuffleBy, UINT32_MAX } from './math';

/** A random number generator. The same state gives the same results on every device. */
export interface Generator<S = unknown> {
    next(): number;
    discard(n: number): void;
    getState(): S;
    setState(state: S): void;
}

export enum RandType {
    Pcg = 0,
    LC = 1,
    RC4 = 2,
}

const anySeed = () => Math.floor(UINT32_MAX * Math.random());

/** State and increment of a 64-bit generator, each as a high and a low word. */
export type PcgState = [number, number, number, number];

export class Pcg implements Generator<PcgState> {
    private state = [0, 0];
    private increment = [0, 0];

    constructor(stateHigh = 0, stateLow = 0, incrementHigh = 0, incrementLow = 0) {
        // With no low word, the high argument is used as the low one: `new Pcg(7)` starts from [0,
        // 7] with the default increment.
        this.setState([
            stateLow ? stateHigh : 0,
            stateLow || stateHigh || anySeed(),
            incrementLow ? incrementHigh : incrementHigh ? 0 : 335903614,
            incrementLow || incrementHigh || 4150755663,
        ]);
        // Without this step, small seeds would begin with 0: the state [0, 7] has no bits in the
        // part that `next` returns.
        this.advance();
    }

    next() {
        // Takes the words out first, because `advance` overwrites them in place and the result
        // comes from the old state.
        const [high, low] = this.state;
        this.advance();
        const mixedHigh = high ^ (high >>> 18);
        const mixedLow = low ^ ((high << 14) | (low >>> 18));
        const word = (mixedHigh << 5) | (mixedLow >>> 27);
        const turn = high >>> 27;
        return ((word >>> turn) | (word << (-turn & 31))) >>> 0;
    }

    discard(n: number) {
        for (let i = 0; i < n; i++) this.advance();
    }

    getState(): PcgState {
        return [...this.state, ...this.increment] as PcgState;
    }

    setState(state: PcgState) {
        const words = state.map((word) => word >>> 0);
        this.state = words.slice(0, 2);
        this.increment = words.slice(2, 4);
    }

    private advance() {
        const { state, increment } = this;
        mul64(state[0], state[1], 1481765933, 1284865837, state);
        add64(state[0], state[1], increment[0], increment[1], state);
    }
}

const TWISTER_SIZE = 624;
const TWISTER_STEP = 397;

export interface TwisterState {
    data: Uint32Array;
    index: number;
}

/** A Mersenne Twister. The name is wrong, but part of the interface. */
export class RC4 implements Generator<TwisterState> {
    private data: Uint32Array = new Uint32Array(TWISTER_SIZE);
    /**
     * A full index marks the block as used up, so the first draw regenerates it.
     */
    private index = TWISTER_SIZE;

    constructor(seed = 0) {
        const { data } = this;
        data[0] = seed || anySeed();
        for (let i = 1; i < TWISTER_SIZE; i++) {
            const last = data[i - 1];
            data[i] = imul(1812433253, last ^ (last >>> 30)) + i;
        }
    }

    next() {
        if (this.index >= TWISTER_SIZE) this.regenerate();
        let y = this.data[this.index++];
        y ^= y >>> 11;
        y ^= (y << 7) & 0x9d2c5680;
        y ^= (y << 15) & 0xefc60000;
        return (y ^ (y >>> 18)) >>> 0;
    }

    discard(n: number) {
        let left = n;
        while (left > 0) {
            if (this.index >= TWISTER_SIZE) this.regenerate();
            // Skips within a block without computing results: 1500 from a new generator takes
            // steps of 624, 624 and 252.
            const step = Math.min(left, TWISTER_SIZE - this.index);
            this.index += step;
            left -= step;
        }
    }

    getState() {
        // Hands out the live array, not a copy, and `setState` adopts its array likewise; clone a
        // state that has to outlast further draws.
        return { data: this.data, index: this.index };
    }

    setState(state: TwisterState) {
        this.data = state.data;
        this.index = state.index;
    }

    private regenerate() {
        const { data } = this;
        for (let i = 0; i < TWISTER_SIZE; i++) {
            const y = (data[i] & 0x80000000) | (data[(i + 1) % TWISTER_SIZE] & 0x7fffffff);
            // Works in place and in ascending order: from i = 227 on, the word 397 places ahead
            // wraps round to one already renewed in this pass.
            data[i] = data[(i + TWISTER_STEP) % TWISTER_SIZE] ^ (y >>> 1) ^ (y & 1 ? 0x9908b0df : 0);
        }
        this.index = 0;
    }
}

/** Minimal standard generator (Park-Miller). Each step first XORs the state with a constant. */
export class LC implements Generator<number> {
    private state: number;

    constructor(seed = 0) {
        this.state = (seed || anySeed()) >>> 0;
    }

    next() {
        const x = (this.state | 0) ^ 123459876;
        const k = Math.floor(x / 127773);
        // Equals 16807 * x modulo 2147483647, give or take one modulus: state 1 gives x =
        // 123459877, k = 966 and the result 520949737.
        const next = 16807 * x - k * 2147483647;
        this.state = next < 0 ? next + 2147483647 : next;
        return this.state;
    }

    discard(n: number) {
        for (let i = 0; i < n; i++) this.next();
    }

    getState() {
        return this.state;
    }

    setState(state: number) {
        this.state = state;
    }
}

const GENERATORS = { [RandType.Pcg]: Pcg, [RandType.LC]: LC, [RandType.RC4]: RC4 };

export class Rand {
    private data: Generator;

    /** A seed of 0 stands for a random seed. */
    constructor(seed = 0, type = RandType.Pcg) {
        this.data = new (GENERATORS[type] ?? RC4)(seed);
    }

    init(generator: Generator) {
        this.data = generator;
    }

    next() {
        return this.data.next();
    }

    discard(n: number) {
        this.data.discard(n);
    }

    getState() {
        return this.data.getState();
    }

    setState(state: unknown) {
        // The state must come from the same type of generator, as their formats differ.
        this.data.setState(state);
    }

    /** Returns a number from 0 (inclusive) to 1 (exclusive) with 53 random bits. */
    nextF64() {
        // Takes 26 bits of one draw and 27 of the next; the greatest result is (2 ** 53 - 1) / 2
        // ** 53.
        const high = this.next() & 0x3ffffff;
        const low = this.next() & 0x7ffffff;
        return (high * 2 ** 27 + low) / 2 ** 53;
    }

    nextFloat(min: number, max: number) {
        return min + this.share() * (max - min);
    }

    nextInt(min: number, max: number) {
        // A share of 1 would give max + 1: for 0 to 9, 10 is cut to 9.
        return Math.min(min + Math.floor(this.share() * (max - min + 1)), max);
    }

    shuffle<T>(array: T[]) {
        return shuffleBy(array, () => this.share());
    }

    /** Returns a number from 0 to 1, both inclusive. */
    private share() {
        return this.next() / UINT32_MAX;
    }
}
