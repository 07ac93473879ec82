import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest';
import { closeBrowser } from './game';
import { enterSchool } from './open_school';
import { find, findMagenta, openWorkshop, stayInLesson } from './workshop';

let workshop: Awaited<ReturnType<typeof openWorkshop>>;

beforeAll(async () => {
    workshop = await openWorkshop();
}, 240_000);

afterAll(async () => {
    await workshop?.close();
    await closeBrowser();
});

const hud = 'src/app_c/main/client/main.tpl';
const system = 'src/app_b/scene/system/school_ui_sys.ts';

it('shows edits in the open school, and the last one of several', async () => {
    const { page, edit } = workshop;
    const names = ['员工', '学校', '员工与学校', '龘'];
    for (const [i, name] of names.slice(1).entries()) {
        edit(hud, `text: '${names[i]}'`, `text: '${name}'`);
        await page.waitForTimeout(60 * i);
    }
    await find(page, '^龘$');
    edit(system, 'const text = ', 'const text = "um " + ');
    await find(page, '^um \\d\\d:\\d\\d$');
    expect(workshop.restarts).toEqual([]);
});

it('loads a new module', async () => {
    const { page, edit, write } = workshop;
    write('src/app_b/scene/system/hour.ts', "export const HOUR = () => ' Uhr';\n");
    edit(system, 'import ', "import { HOUR } from './hour';\nimport ");
    edit(system, '"um " + getGameTime(sec)', '"um " + getGameTime(sec) + HOUR()');
    await find(page, '^um \\d\\d:\\d\\d Uhr$');
    edit(system, ' + HOUR()', '');
    expect(workshop.restarts).toEqual([]);
});

it('does not reload the page for an edit that only takes effect at a tap', async () => {
    const { page, edit } = workshop;
    edit('src/app_c/level_des/level/level.ts', '{ pageIdx: 2 }', '{ pageIdx: 1 }');
    await page.waitForFunction(() =>
        /pageIdx: 1/.test(String(_$zu.require('app_c/level_des/level/level').LevelBtn.prototype.click.now)),
    );
    // The main screen is always open. An edit of its handlers doesn't reload the page either.
    edit('src/app_c/main/client/main.ts', 'popNew(index === 0 ?', 'popNew(index !== 1 ?');
    await page.waitForFunction(() =>
        /index !== 1/.test(String(_$zu.require('app_c/main/client/main').Main.prototype.rightBtnClick.now)),
    );
    await page.waitForTimeout(4500);
    expect(workshop.restarts).toEqual([]);
});

it('shows an edit made during a start without reloading the page', async () => {
    const { page, edit } = workshop;
    await page.reload();
    await page.waitForFunction(() => _$zu._modules.get('zu_gui/main')?.isDef);
    edit(hud, "text: '龘'", "text: '学校'");
    edit(system, '"um "', '"ab "');
    await find(page, '^学校$');
    await find(page, '^ab \\d\\d:\\d\\d');
    edit(system, '"ab "', '"um "');
    await find(page, '^um \\d\\d:\\d\\d');
    expect(workshop.restarts).toEqual([]);
});

it('reports syntax errors while the school runs on, and shows the next edit', async () => {
    const { page, edit, output } = workshop;
    edit(system, 'const text = "um "', 'const text = = "um "');
    await expect.poll(output, { timeout: 20_000 }).toContain('school_ui_sys');
    edit(hud, '{{if it.isShowTask}}', '{{if it.isShowTask');
    await expect.poll(output, { timeout: 20_000 }).toContain('main.tpl:');
    expect(workshop.restarts).toEqual([]);
    edit(hud, '{{if it.isShowTask', '{{if it.isShowTask}}');
    edit(system, 'const text = = "um "', 'const text = "gegen "');
    await find(page, '^gegen \\d\\d:\\d\\d$');
    expect(workshop.restarts).toEqual([]);
});

/** Returns the page's errors, without those about files that the server refuses because they change during a reload. */
const failures = () => workshop.errors.filter((error) => !/\b409\b|the download has failed/.test(error));

it('reloads the page after an edit of the start', async () => {
    const { page, edit } = workshop;
    const loaded = page.waitForEvent('load');
    edit(
        'src/app_b/scene/school_scene.ts',
        'const scene = createScene();',
        'const scene = createScene(); Math.max(1);',
    );
    await loaded;
    expect(workshop.restarts.splice(0)).toHaveLength(1);
    await find(page, '^gegen \\d\\d:\\d\\d$');
    expect(failures()).toEqual([]);
}, 120_000);

const findPoses = (): Promise<string> =>
    workshop.page.evaluate(() => {
        const { impl } = _$zu.require('app_b/constant/scene_data').SchoolScene.sceneStruct;
        return _$zu.require('engine/crowd/crowd').Crowd.of(impl).table.texels.join();
    });

describe('with the clock stopped', () => {
    beforeAll(async () => {
        await enterSchool(workshop.page);
        await stayInLesson(workshop.page);
    });
    afterEach(() => expect(failures()).toEqual([]));

    it.each([
        [
            'a picture that needs more room on its page',
            'content/pictures/items.ts',
            'sticker(appoint, { rim: 8 })',
            "sticker(box(0, 0, 256, 256, '#F0F', 9), { size: 333 })",
        ],
        [
            'furniture of another shape',
            'content/models/furniture/classroom.ts',
            'box(1.16, 0.11, 0.74, 0.04, top)',
            "ball(0.6, 0.6, 0.6, 9, 9, '#FF00FF')",
        ],
        ['people', 'content/people/colours.ts', "black: '#42303F'", "black: '#FF00FF'"],
    ])('shows %s, and the old look when the edit is reverted', { timeout: 120_000 }, async (_what, file, from, to) => {
        const { page, edit } = workshop;
        await findMagenta(page, false);
        edit(file, from, to);
        await findMagenta(page);
        edit(file, to, from);
        await findMagenta(page, false);
        expect(workshop.restarts).toEqual([]);
    });

    it('shows new poses', async () => {
        const before = await findPoses();
        workshop.edit('content/people/sitting.ts', 'const CHAIR = 0.45', 'const CHAIR = 0.9');
        await expect.poll(async () => (await findPoses()) === before, { timeout: 45_000 }).toBe(false);
        expect(workshop.restarts).toEqual([]);
    });
});
