import { costOf, DIAGONAL, STEPS, type StepGraph } from './step_graph';

const COSTS = STEPS.map((_, step) => costOf(step));
/** No two waiting points differ by more than the dearest step, so this many buckets hold them all in turn. */
const BUCKETS = DIAGONAL + 1;
const buckets: number[][] = Array.from({ length: BUCKETS }, () => []);
let costs = new Int32Array(0);

/** For one goal: from every point, all steps that lie on a shortest way there, one bit each. */
export class PathField {
    private readonly steps: Uint8Array;

    constructor(
        private readonly ways: StepGraph,
        private readonly goal: number,
    ) {
        this.steps = findBestSteps(ways, goal);
    }

    /** Writes the ids from the start to the goal and answers their number, 0 when `max` is too few or no way exists. */
    trace(start: number, out: Uint32Array, max: number): number {
        const { ids, next } = this.ways;
        // Of equally short ways each start takes its own, or a crowd would walk in single file.
        const taste = ids[start] % 8;
        let step = 0;
        let point = start;
        let length = 0;
        while (length < max) {
            out[length++] = ids[point];
            if (point === this.goal) return length;
            const best = this.steps[point];
            if (best === 0) return 0;
            if (length === 1 || !(best & (1 << step))) step = pick(best, taste);
            point = next[point * 8 + step];
        }
        return 0;
    }
}

function pick(best: number, taste: number): number {
    let step = taste;
    while (!(best & (1 << step))) step = (step + 1) % 8;
    return step;
}

function findBestSteps(ways: StepGraph, goal: number): Uint8Array {
    const { next, size } = ways;
    const steps = new Uint8Array(size);
    if (costs.length < size) costs = new Int32Array(size);
    costs.fill(0x7fffffff, 0, size);
    costs[goal] = 0;
    buckets[0].push(goal);
    let waiting = 1;
    for (let cost = 0; waiting > 0; cost++) {
        const bucket = buckets[cost % BUCKETS];
        waiting -= bucket.length;
        for (let i = 0; i < bucket.length; i++) {
            const point = bucket[i];
            // A point that was reached more cheaply meanwhile has been dealt with.
            if (costs[point] !== cost) continue;
            for (let step = 0; step < 8; step++) {
                const from = next[point * 8 + step];
                if (from < 0) continue;
                const total = cost + COSTS[step];
                if (total > costs[from]) continue;
                const back = 1 << ((step + 4) % 8);
                if (total === costs[from]) {
                    steps[from] |= back;
                    continue;
                }
                costs[from] = total;
                steps[from] = back;
                buckets[total % BUCKETS].push(from);
                waiting++;
            }
        }
        bucket.length = 0;
    }
    return steps;
}
