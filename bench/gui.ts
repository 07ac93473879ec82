import { openPage } from '../tests/gui/open';
import type { tools as Tools } from '../tests/gui/speed_page';
import { measureBy } from '../tools/bench/measure';

declare const tools: typeof Tools;

const page = 'tests/gui/speed_page.ts';
const round = (value: number) => Number(value.toPrecision(2));

measureBy('GUI: the main screen opens for the first time', async () => {
    const times: number[] = [];
    let calls = 0;
    for (let i = 0; i < 5; i++) {
        const game = await openPage(page);
        const { ms, draws } = await game.page.evaluate(() => tools.opening());
        times.push(ms);
        calls = draws;
        await game.close();
    }
    return { ms: round(Math.min(...times)), 'draw calls': calls };
});

measureBy('GUI: script of a frame, in ms', async () => {
    const game = await openPage(page);
    const figures = await game.page.evaluate(() => tools.running());
    await game.close();
    return Object.fromEntries(Object.entries(figures).map(([label, value]) => [`(${label})`, round(value)]));
});
