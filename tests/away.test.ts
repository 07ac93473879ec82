import type { Page } from 'playwright-core';
import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { NetworkProxy } from './network_proxy';
import { enterQuickly, follow, openNewGame } from './players/principal';
import { pass } from './players/quick_page';

afterAll(closeBrowser);

/** Duration of each interruption on the page's clock. A ride in a lift takes about as long. */
const OFFLINE_MS = 15_000;
/** Steps of the first guide at which the test cuts the connection. */
const INTERRUPTED_STEPS = [7, 14, 15];

/** Returns the locked rooms whose signs have been loaded, and the number of name labels. */
const findSigns = () => {
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { recycle, sceneStruct } = SchoolScene;
    const signs: { isThere: boolean; parentName: string }[] = [
        ...recycle.renderModelManage.modelsOf('eff_tips01').values(),
    ];
    const names = sceneStruct.impl.meshes.filter(({ name }: { name: string }) => name === 'building_name').length;
    return { signs: signs.flatMap(({ isThere, parentName }) => (isThere ? parentName : [])).sort(), names };
};

const loseConnection = async (proxy: NetworkProxy, page: Page) => {
    proxy.cut();
    await pass(page, OFFLINE_MS);
    proxy.restore();
    proxy.ignored = undefined;
};

it('a new player can follow the guide despite lost connections, and no sign is missing afterwards', async () => {
    const proxy = await NetworkProxy.open();
    const { page, close } = await openNewGame({ address: proxy.address });
    await enterQuickly(page);
    // Blocks files until the first interruption ends, so that models that appear later aren't loaded in advance.
    proxy.ignored = /batch/;
    const left = [...INTERRUPTED_STEPS];
    const returns: Promise<void>[] = [];
    await follow(page, 'first', async ({ guide }) => {
        if (!left.length || guide.step < left[0]) return;
        left.shift();
        returns.push(loseConnection(proxy, page));
    });
    await Promise.all(returns);
    await pass(page, 30_000);
    const signs = ['cla02', 'lib01', 'par01', 'sho01'].map((room) => `school01$${room}lock`);
    expect(await page.evaluate(findSigns)).toEqual({ signs, names: signs.length });
    await close();
    await proxy.close();
}, 240_000);
