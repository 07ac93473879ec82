import { measureBy } from '../tools/bench/measure';
import { openFullSchool } from './sim/full_school';

const DAY = 45_000;
const SCHOOLS = 5;
/** Of the four days of a term the first is for warming up. */
const DAYS = 3;

const middle = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1];

const timeOf = (work: () => void) => {
    const start = performance.now();
    work();
    return performance.now() - start;
};

/** The same days again and again: whatever else the machine does hits another frame each time. */
measureBy('48 pupils and their staff live a school day', async () => {
    const days: number[] = [];
    const frames: number[][] = [];
    for (let i = 0; i < SCHOOLS; i++) {
        const { run } = await openFullSchool(1);
        run(DAY);
        for (let day = 0; day < DAYS - 1; day++) days.push(timeOf(() => run(DAY)));
        for (let frame = 0; frame < DAY / 2; frame++) {
            frames[frame] ??= [];
            frames[frame].push(timeOf(() => run(1)));
        }
    }
    const typical = frames.map(middle);
    return {
        'ms a day': Math.round(middle(days)),
        'ms on the fastest day': Math.round(Math.min(...days)),
        'ms for the slowest frame': Math.max(...typical).toFixed(2),
        'µs a frame': ((typical.reduce((sum, time) => sum + time, 0) / typical.length) * 1000).toFixed(1),
    };
});
