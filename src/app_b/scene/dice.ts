import type { FrameTime } from 'zu_common/scene/single/global';
import { type Generator, Pcg, type PcgState, Rand } from 'zu_utils/math/rand';
import { murmurhash3_32i } from 'zu_utils/util/hash';

/**
 * Random generator that is seeded again in each frame, from the seed and the frame's number. A replayed frame therefore
 * draws the same numbers.
 */
class FrameDice implements Generator<PcgState> {
    private readonly pcg = new Pcg(1);
    private frameCount = -1;

    constructor(
        private readonly seed: number,
        private readonly frame: FrameTime,
    ) {}

    next() {
        this.reseed();
        return this.pcg.next();
    }

    discard(n: number) {
        this.reseed();
        this.pcg.discard(n);
    }

    getState() {
        this.reseed();
        return this.pcg.getState();
    }

    setState(state: PcgState) {
        this.reseed();
        this.pcg.setState(state);
    }

    private reseed() {
        const { count } = this.frame;
        if (count === this.frameCount) return;
        this.frameCount = count;
        const high = murmurhash3_32i(count, this.seed);
        const [, , incrementHigh, incrementLow] = this.pcg.getState();
        this.pcg.setState([high, murmurhash3_32i(high, this.seed), incrementHigh, incrementLow]);
    }
}

export function makeDice(seed: number, frame: FrameTime): Rand {
    const dice = new Rand(1);
    dice.init(new FrameDice(seed, frame));
    return dice;
}

/**
 * Makes random choices for a new character by its number. They don't depend on who else is created in the same frame.
 */
export class NewcomerDice {
    constructor(
        private readonly seed: number,
        private readonly frame: FrameTime,
    ) {}

    pick<T>(choices: readonly T[], idx: number): T {
        return choices[murmurhash3_32i(idx, murmurhash3_32i(this.frame.count, this.seed)) % choices.length];
    }
}
