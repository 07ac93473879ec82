import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { closeBrowser, type Game } from '../game';
import type { tools as Tools } from './drawing_page';
import { openPage } from './open';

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

// NEW_PICTURES=1 draws the references again; look at them before they are committed.
it.each(['text', 'boxes', 'pictures', 'clips', 'turned', 'fine', 'main'] as const)(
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
        expect(await game.page.evaluate((address) => tools.differ(address), `/${file}`)).toBeLessThan(0.005);
        expect(game.errors).toEqual([]);
    },
);
