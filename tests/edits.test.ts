import { afterAll, beforeAll, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { find, openWorkshop } from './workshop';

let workshop: Awaited<ReturnType<typeof openWorkshop>>;

beforeAll(async () => {
    workshop = await openWorkshop();
    await workshop.page.evaluate('globalThis.isOldPage = true');
}, 240_000);

afterAll(async () => {
    await workshop?.close();
    await closeBrowser();
});

const isSamePage = () => workshop.page.evaluate('globalThis.isOldPage === true');

const hud = 'src/app_c/main/client/main.tpl';
const system = 'src/app_b/scene/system/school_ui_sys.ts';

it('shows edits in the open school, and the last of many', async () => {
    const { page, edit } = workshop;
    const names = ['设施', '学校', '设施与学校', '龘'];
    for (const [i, name] of names.slice(1).entries()) {
        edit(hud, `text="${names[i]}"`, `text="${name}"`);
        await page.waitForTimeout(60 * i);
    }
    await find(page, '^龘$');
    edit(system, 'const text = ', 'const text = "um " + ');
    await find(page, '^um \\d\\d:\\d\\d$');
    expect(await isSamePage()).toBe(true);
});

it('leaves the school alone when an edit waits for a tap', async () => {
    const { page, edit } = workshop;
    edit('src/app_c/level_des/level/level.ts', '{ pageIdx: 2 }', '{ pageIdx: 1 }');
    await page.waitForFunction(() =>
        /pageIdx: 1/.test(String(_$zu.require('app_c/level_des/level/level').LevelBtn.prototype.click.now)),
    );
    await page.waitForTimeout(2500);
    expect(await isSamePage()).toBe(true);
});

it('tells of mistakes, plays on, and takes the next edit', async () => {
    const { page, edit, told } = workshop;
    edit(system, 'const text = "um "', 'const text = = "um "');
    await expect.poll(told, { timeout: 20_000 }).toContain('school_ui_sys');
    edit(hud, '{{if it.isShowTask}}', '{{if it.isShowTask');
    await expect.poll(told, { timeout: 20_000 }).toContain('main.tpl:');
    expect(await isSamePage()).toBe(true);
    edit(hud, '{{if it.isShowTask', '{{if it.isShowTask}}');
    edit(system, 'const text = = "um "', 'const text = "gegen "');
    await find(page, '^gegen \\d\\d:\\d\\d$');
    expect(await isSamePage()).toBe(true);
});

it('begins anew where an edit concerns the start', async () => {
    const { page, edit } = workshop;
    edit(
        'src/app_b/scene/school_scene.ts',
        'const scene = createScene();',
        'const scene = createScene(); Math.max(1);',
    );
    await expect.poll(isSamePage, { timeout: 30_000 }).toBe(false);
    await find(page, '^gegen \\d\\d:\\d\\d$');
    expect(workshop.errors).toEqual([]);
}, 120_000);
