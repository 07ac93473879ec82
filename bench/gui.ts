import type { CDPSession } from 'playwright-core';
import type { Game } from '../tests/game';
import { openPage } from '../tests/gui/open';
import type { tools as Tools } from '../tests/gui/speed_page';
import { measureBy } from '../tools/bench/measure';

declare const tools: typeof Tools;

const FRAMES = 200;
const ROUNDS = 9;
const round = (value: number) => Number(value.toPrecision(2));

/** Returns the CPU time of the page's main thread in milliseconds, which doesn't include other programs. */
async function cpuTimeOf(session: CDPSession): Promise<number> {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
}

async function withPage<T>(
    run: (page: Game['page'], cost: (work: () => Promise<unknown>) => Promise<number>) => Promise<T>,
) {
    const game = await openPage('tests/gui/speed_page.ts');
    const session = await game.page.context().newCDPSession(game.page);
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    const cost = async (work: () => Promise<unknown>) => {
        const before = await cpuTimeOf(session);
        await work();
        return (await cpuTimeOf(session)) - before;
    };
    const result = await run(game.page, cost);
    await game.close();
    return result;
}

const median = (times: number[]) => round(times.sort((a, b) => a - b)[times.length >> 1]);

measureBy('GUI: the main screen opens for the first time, after the loading screen', async () => {
    const times: number[] = [];
    let draws = 0;
    for (let i = 0; i < 5; i++) {
        await withPage(async (page, cost) => {
            await page.evaluate(() => tools.begin());
            const open = async () => {
                draws = await page.evaluate(() => tools.openMain());
            };
            times.push(await cost(open));
        });
    }
    return { ms: median(times), 'draw calls': draws };
});

measureBy('GUI: script of a frame, in ms', () =>
    withPage(async (page, cost) => {
        const { nodes, cases } = await page.evaluate(() => tools.beginGame());
        const figures: Record<string, number> = { '(nodes)': nodes };
        for (const name of cases) {
            const play = (frames: number) =>
                page.evaluate(([one, count]) => tools.play(one, count), [name, frames] as const);
            await play(FRAMES * 3); // warms up the JavaScript compiler
            const times: number[] = [];
            for (let i = 0; i < ROUNDS; i++) times.push((await cost(() => play(FRAMES))) / FRAMES);
            figures[`(${name})`] = median(times);
        }
        return figures;
    }),
);
