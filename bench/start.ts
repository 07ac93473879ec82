import { type Game, openGame } from '../tests/game';
import { NetworkProxy } from '../tests/network_proxy';
import { seeText } from '../tests/open_school';
import { measureGame } from '../tools/bench/measure';

/** Returns the seconds and megabytes until the secretary's first words. */
const wait = async ({ page }: Game, proxy: NetworkProxy, begin: () => Promise<unknown>) => {
    const [start, bytes] = [Date.now(), proxy.bytes];
    await begin();
    await seeText(page, '秘书小乐');
    return [(Date.now() - start) / 1000, (proxy.bytes - bytes) / 1e6].map((value) => Number(value.toPrecision(3)));
};

for (const [kilobits, latency] of [
    [1600, 150],
    [400, 400],
]) {
    measureGame(`First words in a new school at ${kilobits} kbit/s and ${latency} ms`, async ({ page }) => {
        // The game that is already open would only take CPU time.
        await page.goto('about:blank');
        const proxy = await NetworkProxy.open();
        Object.assign(proxy, { rate: (kilobits * 1000) / 8, latency });
        const game = await openGame({ address: 'about:', path: 'blank' });
        const [seconds, megabytes] = await wait(game, proxy, () => game.page.goto(proxy.address));
        // Lets the remaining files load into the cache.
        proxy.rate = Number.POSITIVE_INFINITY;
        await game.page.waitForTimeout(20_000);
        proxy.rate = (kilobits * 1000) / 8;
        const [again] = await wait(game, proxy, () => game.page.reload());
        await game.close();
        await proxy.close();
        return { s: seconds, MB: megabytes, 's the next time': again };
    });
}
