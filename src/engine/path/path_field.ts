import { costOf, DIAGONAL, STEPS, type StepGraph } from './step_graph';

const COSTS = STEPS.map((_, step) => costOf(step));
/**
 * Number of buckets in the queue. A bucket holds a single cost at a time, because queued costs differ by at most one
 * diagonal step.
 */
const BUCKETS = DIAGONAL + 1;
const buckets: number[][] = Array.from({ length: BUCKETS }, () => []);
let costs = new Int32Array(0);

/** For each point, the steps that begin a shortest path to one goal: one bit each. */
export class PathField {
    private readonly steps: Uint8Array;

    constructor(
        private readonly graph: StepGraph,
        private readonly goal: number,
    ) {
        this.steps = findBestSteps(graph, goal);
    }

    /** Writes the ids from start to goal. Returns their number, or 0 if there is no path or it exceeds `max` ids. */
    trace(start: number, out: Uint32Array, max: number): number {
        const { ids, next } = this.graph;
        // Choose among equally short paths by the start: otherwise a crowd would walk in one line.
        const preferred = ids[start] % 8;
        let step = 0;
        let point = start;
        let length = 0;
        while (length < max) {
            out[length++] = ids[point];
            if (point === this.goal) return length;
            const best = this.steps[point];
            if (best === 0) return 0;
            if (length === 1 || !(best & (1 << step))) step = pick(best, preferred);
            point = next[point * 8 + step];
        }
        return 0;
    }
}

function pick(best: number, preferred: number): number {
    let step = preferred;
    while (!(best & (1 << step))) step = (step + 1) % 8;
    return step;
}

function findBestSteps(graph: StepGraph, goal: number): Uint8Array {
    const { next, size } = graph;
    const steps = new Uint8Array(size);
    if (costs.length < size) costs = new Int32Array(size);
    costs.fill(0x7fffffff, 0, size);
    costs[goal] = 0;
    buckets[0].push(goal);
    let queued = 1;
    for (let cost = 0; queued > 0; cost++) {
        const bucket = buckets[cost % BUCKETS];
        queued -= bucket.length;
        for (let i = 0; i < bucket.length; i++) {
            const point = bucket[i];
            // Skip outdated entries: the point has already been processed at a lower cost.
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
                queued++;
            }
        }
        bucket.length = 0;
    }
    return steps;
}
