import { readFileSync, writeFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { addScreens, openScreens, showScreen } from '../tools/widgets/screens_page';
import { closeBrowser, type Game, openGame } from './game';
import { takeIn, tapAt } from './open_school';

let game: Game;

beforeAll(async () => {
    game = await openScreens(openGame, { width: 512, height: 960 });
    expect(await addScreens(game.page, 'tests/screens')).toEqual([]);
});

afterAll(async () => {
    expect(game.errors).toEqual([]);
    await game.close();
    await closeBrowser();
});

const countScreens = () => game.page.evaluate(() => _$zu.require('zu_gui/main').getRoot().children.length);

/** Returns the share of colour values that clearly differ. */
const differ = (pictures: string[]) =>
    game.page.evaluate(async (sources) => {
        const [a, b] = await Promise.all(
            sources.map(async (source) => {
                const image = new Image();
                image.src = source;
                await image.decode();
                const canvas = Object.assign(document.createElement('canvas'), {
                    width: image.width,
                    height: image.height,
                });
                const context = canvas.getContext('2d')!;
                context.drawImage(image, 0, 0);
                return context.getImageData(0, 0, image.width, image.height).data;
            }),
        );
        let far = a.length === b.length ? 0 : a.length;
        for (let i = 0; i < a.length; i++) if (Math.abs(a[i] - b[i]) > 40) far++;
        return far / a.length;
    }, pictures);

const people = [
    { name: '周小勺', photo: 'staff_72001', stars: 1, about: '番茄炒蛋是拿手菜', wage: 14, price: 180 },
    { name: '林甜甜', photo: 'staff_72002', stars: 3, about: '甜点做得比蛋糕店还香', wage: 26, price: 420 },
];
const talk = ['校长先生，食堂还没有厨师，同学们都饿着肚子呢！快去', '雇佣一位厨师', '，让大家吃上热腾腾的午饭吧。'];

// NEW_PICTURES=1 replaces the reference images. Look at them before you commit them.
it.each([
    ['popups', { money: 1012, name: '王老师' }],
    ['market', { time: '05:12:40', people, talk }],
])('draws "%s" as before', async (name, props) => {
    await showScreen(game.page, `tests-screens-${name}`, props);
    await game.page.waitForLoadState('networkidle');
    const file = `tests/screens/${name}.png`;
    if (process.env.NEW_PICTURES) {
        await game.page.waitForTimeout(2000);
        writeFileSync(file, await game.page.screenshot());
    }
    const encode = (bytes: Buffer) => `data:image/png;base64,${bytes.toString('base64')}`;
    const wanted = encode(readFileSync(file));
    // On a busy machine, the pictures on the screen appear later.
    const look = async () => differ([encode(await game.page.screenshot()), wanted]);
    await expect.poll(look, { timeout: 20_000 }).toBeLessThan(0.01);
    await game.page.evaluate(() => _$zu.require('zu_gui/main').getRoot().closeBack());
});

it('a tap through a tip closes the pop-up below, and the tip closes by itself', async () => {
    const answered = game.page.evaluate(
        () =>
            new Promise((done) => {
                const { getRoot, popNew } = _$zu.require('zu_gui/main');
                const names = () => getRoot().children.map(({ name }: { name: string }) => name);
                popNew('tests-screens-popups', { money: 5, name: '' }, () => done(names()));
                popNew('app_a-widget-tips-tips', { text: '一个很长的提示'.repeat(3) });
            }),
    );
    await expect.poll(countScreens).toBe(2);
    await takeIn(game.page);
    await tapAt(game.page, 256, 540);
    expect(await answered).toEqual(['app_a-widget-tips-tips']);
    await expect.poll(countScreens).toBe(0);
});

it('keeps the loading screen until all files have loaded, and shows why it stays', async () => {
    const text = () =>
        game.page.evaluate(() => {
            const { forelet } = _$zu.require('app_a/widget/loading/client/loading');
            return forelet.widgets[0]?.props.failure ?? '';
        });
    const models = /batch.*res_3d/;
    await game.page.route(models, (route) => route.abort());
    await game.page.evaluate(() => {
        const { closeLoading, DownloadManager } = _$zu.require('app_a/widget/loading/client/loading');
        DownloadManager.download(['res_3d/models/light_school01/'], () =>
            closeLoading(() => Object.assign(window, { isOpen: true })),
        );
    });
    await expect.poll(text, { timeout: 20000 }).toContain('请检查网络');
    await game.page.unroute(models);
    expect(game.errors.splice(0).join()).toContain('Download failed');
    await game.page.waitForFunction(() => 'isOpen' in window);
    expect(await countScreens()).toBe(0);
});
