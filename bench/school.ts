import { measureBy } from '../tools/bench/measure';
import { openFullSchool } from './sim/full_school';

const DAY = 45_000;
const SCHOOLS = 5;
/** One day less than a term has, since the first school also runs for one day to warm up. */
const DAYS = 3;

const median = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1];

const timeOf = (work: () => void) => {
    const start = performance.now();
    work();
    return performance.now() - start;
};

measureBy('a school day with 48 students and their staff', async () => {
    // Measures the first school of the process, since a page only opens one. Further schools run faster.
    const only = await openFullSchool(1);
    only.run(DAY);
    const days = Array.from({ length: DAYS }, () => timeOf(() => only.run(DAY)));

    // Takes the median of the same frames in several schools, which leaves out delays by other programs.
    const frames: number[][] = [];
    for (let i = 0; i < SCHOOLS; i++) {
        const { run } = await openFullSchool(1);
        run(DAY * DAYS);
        for (let frame = 0; frame < DAY / 2; frame++) {
            frames[frame] ??= [];
            frames[frame].push(timeOf(() => run(1)));
        }
    }
    const typical = frames.map(median);
    return {
        'ms a day': Math.round(median(days)),
        'ms on the fastest day': Math.round(Math.min(...days)),
        'ms for the slowest frame': Math.max(...typical).toFixed(2),
        'µs a frame': ((typical.reduce((sum, time) => sum + time, 0) / typical.length) * 1000).toFixed(1),
    };
});
