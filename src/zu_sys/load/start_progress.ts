import { hasCachedFiles } from './sign';

/** Steps of a start, with their share of its time in percent: without and with cached files. */
const steps = {
    load: [10, 15],
    next_load: [15, 25],
    fonts: [17, 10],
    school: [43, 5],
    opening: [15, 45],
};

export type Step = keyof typeof steps;

/** Receives the total progress, from 0 to 1. */
type ProgressListener = (share: number) => void;

const order = Object.keys(steps) as Step[];

/**
 * Total progress of the start, for all progress bars. It never decreases, and stays below 1: `opening` is never
 * reported as done.
 */
export class StartProgress {
    share = 0;
    private readonly done: Partial<Record<Step, number>> = {};
    private readonly listeners = new Set<ProgressListener>();
    private isCached?: boolean;

    /**
     * Sets how much of a step is done, from 0 to 1. A second attempt begins at 0: until it has caught up with the first
     * one, `share` doesn't change, but listeners are called, since files are arriving.
     */
    report(step: Step, part: number) {
        if (part > (this.done[step] ?? 0)) {
            this.isCached ??= hasCachedFiles();
            this.done[step] = Math.min(part, 1);
            const shareOf = (one: Step) => (steps[one][this.isCached ? 1 : 0] * (this.done[one] ?? 0)) / 100;
            this.share = order.reduce((sum, one) => sum + shareOf(one), 0);
        }
        for (const listener of this.listeners) listener(this.share);
    }

    /** Returns a function that removes the listener. */
    subscribe(listener: ProgressListener) {
        this.listeners.add(listener);
        listener(this.share);
        return () => void this.listeners.delete(listener);
    }
}

export const startProgress = new StartProgress();
