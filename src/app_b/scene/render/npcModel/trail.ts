const CAPACITY = 64;
const FIELDS = 3;

/** Latest simulated positions of a character, with their times. */
export class Trail {
    private readonly steps = new Float64Array(CAPACITY * FIELDS);
    private count = 0;

    constructor(time: number, x: number, z: number) {
        this.add(time, x, z);
    }

    private at(step: number): number {
        return ((step + CAPACITY) % CAPACITY) * FIELDS;
    }

    add(time: number, x: number, z: number): void {
        const i = this.at(this.count++);
        this.steps[i] = time;
        this.steps[i + 1] = x;
        this.steps[i + 2] = z;
    }

    /** Adds the last position again, because the character has stood there until this time. */
    stay(time: number): void {
        const i = this.at(this.count - 1);
        if (this.steps[i] < time) this.add(time, this.steps[i + 1], this.steps[i + 2]);
    }

    /** Clears the trail, and starts a new one at another position. */
    leap(time: number, x: number, z: number): void {
        this.count = 0;
        this.add(time, x, z);
    }

    /** Returns the distance of a point from the last position. */
    distance(x: number, z: number): number {
        const i = this.at(this.count - 1);
        return Math.hypot(this.steps[i + 1] - x, this.steps[i + 2] - z);
    }

    /** Writes the position at a time to `out`. Returns whether the trail continues after that position. */
    find(time: number, out: { x: number; z: number }): boolean {
        const { steps } = this;
        const oldest = Math.max(0, this.count - CAPACITY);
        let step = this.count - 1;
        while (step > oldest && steps[this.at(step)] > time) step--;
        const a = this.at(step);
        const isLast = step === this.count - 1;
        const b = isLast ? a : this.at(step + 1);
        const span = steps[b] - steps[a];
        const share = span > 0 ? Math.min(1, Math.max(0, (time - steps[a]) / span)) : 0;
        out.x = steps[a + 1] + (steps[b + 1] - steps[a + 1]) * share;
        out.z = steps[a + 2] + (steps[b + 2] - steps[a + 2]) * share;
        return !isLast;
    }
}
