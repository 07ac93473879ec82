import type { Page } from 'playwright-core';
import { afterAll, expect, it } from 'vitest';
import { closeBrowser, openGame } from './game';
import { enterSchool } from './open_school';

afterAll(closeBrowser);

interface Widget {
    name: string;
    children: Widget[];
    tree?: { realNode?: Element };
}

/** Where the guide stands, and the place on the screen that it asks for. */
const readGuide = () => {
    const { NewBieStepStorC } = _$zu.require('app_b/ecs/component/school_store_c');
    const { NpcStoreC } = _$zu.require('app_b/ecs/component/npc_store_c');
    const root = _$zu.require('zu_gui/main').getRoot();
    const { world } = _$zu.require('app_b/scene/world_init').SceneMap;
    const all = (widget: Widget): Widget[] => [widget, ...widget.children.flatMap(all)];
    const widgets = all(root);
    const middle = (element?: Element): [number, number] | undefined => {
        if (!element) return undefined;
        const { x, y, width, height } = element.getBoundingClientRect();
        return root.vdocument.toScreenPoint(x + width / 2, y + height / 2);
    };
    const { step, isNewbie } = world.fetchData(NewBieStepStorC).data;
    const arrows = widgets.filter(({ name }) => name === 'app_c-red_dot-arrowTips-arrowTips');
    const isOk = (element?: { nodeValue?: unknown }) => element?.nodeValue === '确定';
    return {
        step: step as number,
        isNewbie: isNewbie as boolean,
        staff: [...world.fetchData(NpcStoreC).data.getNpcMap().keys()] as string[],
        talks: widgets.some(({ name }) => name.endsWith('-newbie_story')),
        asks: middle(root.vdocument.elementMap.find(isOk)) ?? middle(arrows.at(-1)?.children[0]?.tree?.realNode),
    };
};

/** Does what the secretary asks for, as a new principal would. */
const followGuide = async (page: Page, until: number) => {
    for (let i = 0; i < 150; i++) {
        const guide = await page.evaluate(readGuide);
        if (guide.step >= until) return guide;
        if (guide.talks) await page.mouse.click(195, 400);
        else if (guide.asks) await page.mouse.click(...guide.asks);
        await page.waitForTimeout(400);
    }
    throw new Error(`the guide never came to step ${until}`);
};

it('a new principal is led to the first clerk and the first teacher, also after a reload', async () => {
    const game = await openGame();
    await enterSchool(game.page);
    expect(await game.page.evaluate(readGuide)).toMatchObject({ step: 0, isNewbie: true, staff: [] });
    const { staff } = await followGuide(game.page, 2);
    expect(staff).toHaveLength(1);
    await game.picture('first-clerk');

    await game.page.reload();
    await enterSchool(game.page);
    expect(await game.page.evaluate(readGuide)).toMatchObject({ isNewbie: true, staff });
    expect((await followGuide(game.page, 5)).staff).toHaveLength(2);
    await game.picture('first-teacher');
    expect(game.errors).toEqual([]);
    await game.close();
}, 240_000);
