import { type Game, openGame } from '../tests/game';
import { NetworkProxy } from '../tests/network_proxy';
import { seeText } from '../tests/open_school';
import { measureGame } from '../tools/bench/measure';

/** Until the secretary speaks. */
const wait = async ({ page }: Game, line: NetworkProxy, begin: () => Promise<unknown>) => {
    const [start, bytes] = [Date.now(), line.bytes];
    await begin();
    await seeText(page, '秘书小乐');
    return [(Date.now() - start) / 1000, (line.bytes - bytes) / 1e6].map((value) => Number(value.toPrecision(3)));
};

for (const [kilobits, latency] of [
    [1600, 150],
    [400, 400],
]) {
    measureGame(`First word of a new school at ${kilobits} kbit/s and ${latency} ms`, async ({ page }) => {
        // The page that others play in would only take time.
        await page.goto('about:blank');
        const line = await NetworkProxy.open();
        Object.assign(line, { rate: (kilobits * 1000) / 8, latency });
        const game = await openGame({ address: 'about:', path: 'blank' });
        const [seconds, megabytes] = await wait(game, line, () => game.page.goto(line.address));
        // What follows is kept before the player comes back.
        line.rate = Number.POSITIVE_INFINITY;
        await game.page.waitForTimeout(20_000);
        line.rate = (kilobits * 1000) / 8;
        const [again] = await wait(game, line, () => game.page.reload());
        await game.close();
        await line.close();
        return { s: seconds, MB: megabytes, 's the next time': again };
    });
}
