import type { Page } from 'playwright-core';
import { afterAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { NetworkProxy } from './network_proxy';
import { enterQuickly, follow, openNewGame } from './players/principal';
import { pass } from './players/quick_page';

afterAll(closeBrowser);

/** As long as a lift takes. */
const AWAY = 15_000;
/** Steps of the first guide that bring something new into the school: its first marker, and the canteen. */
const MOMENTS = [7, 14, 15];

/** What can be built next, with a sign that can be seen and a name. */
const findSigns = () => {
    const { SchoolScene } = _$zu.require('app_b/constant/scene_data');
    const { recycle, sceneStruct } = SchoolScene;
    const signs: { isThere: boolean; parentName: string }[] = [
        ...recycle.renderModelManage.modelsOf('eff_tips01').values(),
    ];
    const names = sceneStruct.impl.meshes.filter(({ name }: { name: string }) => name === 'building_name').length;
    return { signs: signs.flatMap(({ isThere, parentName }) => (isThere ? parentName : [])).sort(), names };
};

const loseConnection = async (line: NetworkProxy, page: Page) => {
    line.cut();
    await pass(page, AWAY);
    line.restore();
    line.ignored = undefined;
};

it('a new principal gets on though the line is away at times, and every sign is there afterwards', async () => {
    const line = await NetworkProxy.open();
    const { page, close } = await openNewGame({ address: line.address });
    await enterQuickly(page);
    // What a new school doesn't show yet is still to come.
    line.ignored = /batch/;
    const left = [...MOMENTS];
    const returns: Promise<void>[] = [];
    await follow(page, 'first', async ({ guide }) => {
        if (guide.step < left[0]) return;
        left.shift();
        returns.push(loseConnection(line, page));
    });
    await Promise.all(returns);
    await pass(page, 30_000);
    const signs = ['cla02', 'lib01', 'par01', 'sho01'].map((room) => `school01$${room}lock`);
    expect(await page.evaluate(findSigns)).toEqual({ signs, names: signs.length });
    await close();
    await line.close();
}, 240_000);
