import { afterAll, beforeAll, expect, it } from 'vitest';
import { addScreens, openScreens, showScreen } from '../tools/widgets/screens_page';
import { closeBrowser, type Game, openGame } from './game';
import { tapAt } from './open_school';

let game: Game;

beforeAll(async () => {
    game = await openScreens(openGame, { width: 512, height: 960 });
    expect(await addScreens(game.page, 'tests/widgets')).toEqual([]);
    const rows = { arr: Array.from({ length: 60 }, (_, i) => `${i}`), widget: 'zu_gui-ui-list_item' };
    const text = '请 <b style="color:#a13420" on-tap="ok">点这里</b> 继续';
    await showScreen(game.page, 'tests-widgets-form', { rows, text });
    await game.page.waitForLoadState('networkidle');
    await game.page.waitForTimeout(500);
});

afterAll(async () => {
    expect(game.errors).toEqual([]);
    await game.close();
    await closeBrowser();
});

type Field = { tag: string; screenY: number; value: unknown; firstChild: { nodeValue: string }; isFocus: boolean };

/** Returns value, visible text and focus of the form's inputs, from top to bottom. */
const fields = () =>
    game.page.evaluate(() => {
        const { elementMap } = (globalThis as unknown as { vdocument: { elementMap: (Field | undefined)[] } })
            .vdocument;
        const inputs = elementMap.filter((one) => one?.tag === 'input' || one?.tag === 'textarea') as Field[];
        inputs.sort((a, b) => a.screenY - b.screenY);
        return inputs.map(({ value, firstChild, isFocus }) => [value, firstChild.nodeValue, isFocus]);
    });

it('writes into text fields, also with an input method', async () => {
    const { page } = game;
    await tapAt(page, 300, 55);
    await page.keyboard.type('Li ');
    const session = await page.context().newCDPSession(page);
    await session.send('Input.imeSetComposition', { text: 'min', selectionStart: 3, selectionEnd: 3 });
    expect((await fields())[0]).toEqual(['Li min', 'Li min', true]);
    await session.send('Input.insertText', { text: '小明' });
    await tapAt(page, 300, 112);
    await page.keyboard.type('abc');
    await tapAt(page, 300, 230);
    await page.keyboard.type('one\ntwo');
    await tapAt(page, 300, 940);
    expect(await fields()).toEqual([
        ['Li 小明', 'Li 小明', false],
        ['abc', '•••', false],
        ['one\ntwo', 'one\ntwo', false],
    ]);
});

const drag = async (from: number, to: number) => {
    const { mouse } = game.page;
    await mouse.move(256, from);
    await mouse.down();
    await mouse.move(256, to, { steps: 12 });
};

it('pulls a list too far, lets it spring back, and scrolls it', async () => {
    const { page } = game;
    const offset = () =>
        page.evaluate(() => {
            const { children } = _$zu.require('zu_gui/main').getRoot().children.at(-1);
            return children.find((one: { name: string }) => one.name === 'zu_gui-ui-rubber').props.offset;
        });
    await drag(300, 500);
    expect(await offset()).toBeGreaterThan(200);
    await page.mouse.up();
    await expect.poll(offset).toBe(0);
    await drag(500, 300);
    expect(await offset()).toBe(0);
    await page.mouse.up();
});

it('draws a trail behind the finger, over all else, until it has faded', async () => {
    const { page } = game;
    const faces = () =>
        page.evaluate(() => _$zu.require('zu_gui/ui/scratch').mouseTrial.mesh.dataBufferCfg.face.length);
    await page.evaluate(() => {
        const scratch = _$zu.require('zu_gui/ui/scratch');
        scratch.activate();
        scratch.useColor(0, 0, 1);
        scratch.useWeight(60);
    });
    await drag(700, 900);
    // A finger that rests has no trail after a few frames, so it moves until one is seen.
    let y = 900;
    const facesOnTheWay = async () => {
        y = 1600 - y;
        await page.mouse.move(256, y, { steps: 12 });
        return faces();
    };
    await expect.poll(facesOnTheWay).toBe(198);
    await page.mouse.up();
    await expect.poll(faces).toBe(0);
    await page.evaluate(() => _$zu.require('zu_gui/ui/scratch').destroy());
});

it('reads cookies and features of the browser', async () => {
    const found = await game.page.evaluate(async () => {
        const html = _$zu.require('zu_gui/widget/html');
        html.setCookie('a b', 'c;d', 60);
        const cookie = html.getCookie('a b');
        html.clearCookie();
        const webp = await new Promise((done) => html.checkWebpFeature(done));
        const [color, none] = ['background-color', 'no-such-thing'].map(html.getSupportedProperty);
        return { cookie, left: html.getCookie('a b'), webp, color, none, browser: html.userAgent().browser.name };
    });
    expect(found).toEqual({
        cookie: 'c;d',
        left: undefined,
        webp: { lossy: true, lossless: true, alpha: true, animation: true },
        color: 'backgroundColor',
        none: '',
        browser: 'chrome',
    });
});
