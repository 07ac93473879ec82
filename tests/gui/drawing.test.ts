/*
 * Checks what the GUI engine draws on a WebGL canvas in a browser. All tests share one page, and
 * each first has `tools` draw there afresh, then compares pixels with a reference image, known
 * colours, the browser's own text or an earlier drawing. The functions given to `evaluate` run in
 * the page, so values from here reach them only as arguments.
 */
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { closeBrowser, type Game } from '../game';
import type { tools as Tools } from './drawing_page';
import { openPage } from './open';

/**
 * Exists only in the page, where the bundled script puts it on `window`; here it gives just the
 * types.
 */
declare const tools: typeof Tools;

const folder = 'tests/gui/pictures';
let game: Game;

beforeAll(async () => {
    game = await openPage('tests/gui/drawing_page.ts', { width: 1024, height: 1920 });
});

afterAll(async () => {
    await game.close();
    await closeBrowser();
});

// NEW_PICTURES=1 replaces the reference images. Look at them before you commit them.
it.each(['text', 'boxes', 'pictures', 'clips', 'fades', 'turned', 'fine', 'main'] as const)(
    'draws "%s" as before',
    async (name) => {
        expect(await game.page.evaluate((scene) => tools.show(scene), name)).toBe(0);
        const file = `${folder}/${name}.png`;
        if (process.env.NEW_PICTURES) {
            mkdirSync(folder, { recursive: true });
            const [, bytes] = (await game.page.evaluate(() => tools.picture())).split(',');
            writeFileSync(file, Buffer.from(bytes, 'base64'));
        }
        expect(existsSync(file)).toBe(true);
        // `differ` returns a share of the pixels, and 1 when the sizes don't match. On a canvas of
        // 600 × 400, fewer than 1200 of the 240000 pixels may be clearly off.
        expect(await game.page.evaluate((address) => tools.differ(address), `/${file}`)).toBeLessThan(0.005);
        // The list collects errors since the page opened, so an error in one scene fails the later
        // ones as well.
        expect(game.errors).toEqual([]);
    },
);

it('draws exact colours: shadows, tones, opacity and clips', async () => {
    await game.page.evaluate(() => tools.show('exact'));
    const cases: [x: number, y: number, color: [number, number, number]][] = [
        [100, 100, [0, 0, 0]], // deep inside a shadow
        [100, 50, [122, 122, 122]], // on the edge of the shadow, half as dark
        [50, 50, [186, 186, 186]], // at the corner of the shadow, a quarter as dark
        [215, 65, [0, 255, 0]],
        [245, 65, [255, 255, 255]],
        [275, 65, [0, 0, 0]],
        [305, 65, [76, 76, 76]],
        [335, 65, [255, 0, 0]],
        [215, 115, [127, 255, 127]],
        [315, 115, [127, 191, 191]], // half-transparent green on blue, and both half-transparent on white
        [269, 119, [0, 0, 255]],
        [270, 119, [255, 255, 255]],
        [269, 120, [255, 255, 255]],
    ];
    const places = cases.map(([x, y]) => [x, y] as [number, number]);
    const colors = await game.page.evaluate((at) => tools.colorsAt(at), places);
    cases.forEach(([x, y, color], i) => {
        const far = Math.max(...color.map((part, k) => Math.abs(part - colors[i][k])));
        expect(far, `${x}, ${y} is ${colors[i]}`).toBeLessThan(6);
    });
});

it('draws text as sharp as the page does', async () => {
    await game.page.evaluate(() => tools.show('exact'));
    expect(await game.page.evaluate(() => tools.blur())).toBeLessThan(16);
});

it('draws texts again when their font arrives', async () => {
    // If the first drawing stayed, the share would be 0. The canvas of 200 × 100 has 80000 colour
    // values, of which more than 800 must change.
    expect(await game.page.evaluate(() => tools.lateFont())).toBeGreaterThan(0.01);
});
