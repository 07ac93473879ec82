import { build } from 'esbuild';
import { calcRun } from 'zu_common/scene/util/init_util';
import { measureBy, measureGame } from '../tools/bench/measure';
import { BELL_INTERVAL, openSchool } from './sim/school';

const DAY = 45_000;
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1];

measureBy('sixty people walk through the school', () => {
    const { world, frame, ringBell } = openSchool();
    const bells: number[] = [];
    const runTo = (count: number) => {
        frame.maxCount = count;
        calcRun(world);
    };
    const runDay = () => {
        const start = performance.now();
        for (const end = frame.count + DAY; frame.count < end; runTo(frame.count + BELL_INTERVAL - 1)) {
            const bell = performance.now();
            ringBell();
            runTo(frame.count + 1);
            bells.push(performance.now() - bell);
        }
        return performance.now() - start;
    };
    for (let i = 0; i < 5; i++) runDay();
    bells.length = 0;
    const days = Array.from({ length: 20 }, runDay);
    return {
        // Other programs can only slow a day down.
        'frames a second on the fastest day': Math.round((DAY / Math.min(...days)) * 1000),
        'ms for the frame of a bell': median(bells).toFixed(2),
        'ms for the slowest of all': bells[bells.length - 1].toFixed(2),
    };
});

measureGame('a start that replays 58,000 frames', async ({ page }) => {
    const { outputFiles } = await build({
        entryPoints: ['bench/sim/replay.ts'],
        bundle: true,
        write: false,
        minifySyntax: true,
    });
    const times: number[] = [];
    for (let i = 0; i < 5; i++) {
        await page.goto('about:blank');
        await page.addScriptTag({ content: outputFiles[0].text });
        times.push(await page.evaluate(() => (globalThis as unknown as { replay(): number }).replay()));
    }
    return { 'ms in a fresh page': Math.round(median(times)) };
});
