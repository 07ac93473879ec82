import { mkdirSync, readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { closeBrowser, openGame, serveGame } from '../game';
import { type Sight, seeFinger } from './finger';
import { enterQuickly, follow, guides } from './principal';
import { makeVisible, pass } from './quick_page';

// Plays the guides and saves a picture of each step in each window size, and contact sheets in the folder "sheets":
// npx tsx tests/players/pictures.ts --sizes 390x844,768x1024 --until exam

const { values } = parseArgs({
    options: {
        sizes: { type: 'string', default: '390x844,360x640,768x1024' },
        /** Name of the last guide to play. */
        until: { type: 'string', default: guides.at(-1)![0] },
    },
});

const FOLDER = '.cache/seen/guides';
/** Time for a line to be written and for the camera to arrive, by the page's clock. */
const SETTLE_MS = 2500;
/** Time for images that are still being downloaded. */
const DOWNLOAD_MS = 300;
/** Length of a frame while pictures are taken. */
const SLOW_FRAME_MS = 16;
const SHEET = { columns: 6, rows: 2, width: 240, title: 20 };

/** Returns what distinguishes a step from the one before. Ignores texts with digits: they change by themselves. */
const identify = ({ guide, screens, words, asks }: Sight) =>
    JSON.stringify([guide, screens, !asks, words.map(({ text }) => text).filter((text) => !/\d/.test(text))]);

/** Stops drawing the school and the screens until `openEyes` is called. */
const closeEyes = () => {
    const { Backdrops } = _$zu.require('app_b/scene/optimize/backdrops');
    const { Painter } = _$zu.require('engine/gui/gl/painter');
    const { choose } = Backdrops.prototype;
    const { draw } = Painter.prototype;
    const skipped = new Map<unknown, () => void>();
    Backdrops.prototype.choose = function (camera: unknown, still: unknown) {
        return globalThis.isBlind && this.wide.isDrawn ? this.wide.place(camera) : choose.call(this, camera, still);
    };
    Painter.prototype.draw = function (surface: unknown, view: unknown) {
        if (globalThis.isBlind) skipped.set(surface, () => draw.call(this, surface, view));
        else draw.call(this, surface, view);
    };
    globalThis.isBlind = true;
    globalThis.openEyes = () => {
        globalThis.isBlind = false;
        for (const drawNow of skipped.values()) drawNow();
        skipped.clear();
    };
};

declare global {
    /** Clears `isBlind`, and draws the screens that were skipped. */
    var openEyes: () => void;
}

const takePicture = async (page: Page, path: string) => {
    await page.waitForTimeout(DOWNLOAD_MS);
    await page.evaluate(async (frame) => {
        const pace = { ...quick };
        Object.assign(quick, { rate: 1, frame });
        openEyes();
        for (let i = 0; i < 2; i++) await new Promise((done) => requestAnimationFrame(done));
        Object.assign(quick, pace);
        // The canvas keeps this frame.
        globalThis.isBlind = true;
    }, SLOW_FRAME_MS);
    await page.screenshot({ path });
};

/** Creates the contact sheet that contains the picture with the number `count`, with file names. */
const makeSheet = async (size: string, count: number) => {
    const folder = join(FOLDER, size);
    const { columns, rows, width, title } = SHEET;
    const sheet = Math.ceil(count / (columns * rows));
    const names = readdirSync(folder)
        .filter((name) => name.endsWith('.png'))
        .sort()
        .slice((sheet - 1) * columns * rows, count);
    const [wide, high] = size.split('x').map(Number);
    const height = Math.round((width * high) / wide) + title;
    const parts = names.map(async (name, i) => {
        const text = `<svg width="${width}" height="${title}"><text y="14" font-size="14">${name.slice(0, -4)}</text></svg>`;
        const [left, top] = [(i % columns) * width, Math.floor(i / columns) * height];
        const input = await sharp(join(folder, name))
            .resize(width - 4)
            .toBuffer();
        return [
            { input: Buffer.from(text), left, top },
            { input, left, top: top + title },
        ];
    });
    const background = { width: columns * width, height: rows * height, channels: 3, background: 'white' } as const;
    mkdirSync(join(folder, 'sheets'), { recursive: true });
    await sharp({ create: background })
        .composite((await Promise.all(parts)).flat())
        .toFile(join(folder, 'sheets', `${String(sheet).padStart(2, '0')}.png`));
};

const play = async (size: string) => {
    const [width, height] = size.split('x').map(Number);
    const { page, errors, close } = await openGame({
        width,
        height,
        async before(page) {
            // The game draws fewer pixels if the machine is busy when it starts.
            await page.addInitScript('window.winit = { env: { gpu_performance: 1 } };');
            await makeVisible(page);
        },
    });
    const folder = join(FOLDER, size);
    rmSync(folder, { recursive: true, force: true });
    mkdirSync(folder, { recursive: true });
    let count = 0;
    let last = '';
    const look = async (name: string) => {
        const { asks, isTalking } = await seeFinger(page);
        if (!asks && !isTalking) return;
        await pass(page, SETTLE_MS);
        const sight = await seeFinger(page);
        const step = identify(sight);
        if (step === last) return;
        last = step;
        const { guide } = sight;
        const number = String(++count).padStart(3, '0');
        const steps = [guide.step, guide.middleEaxmStep, guide.libraryStep].join('-');
        await takePicture(page, join(folder, `${number} ${name} ${steps}.png`));
        if (count % (SHEET.columns * SHEET.rows) === 0) await makeSheet(size, count);
    };
    try {
        await enterQuickly(page);
        await page.evaluate(closeEyes);
        // The clock only runs fast while the player waits: otherwise the player would miss lines of the dialogue.
        await page.evaluate(() => void Object.assign(quick, { rate: 1 }));
        for (const [name] of guides.slice(0, guides.findIndex(([guide]) => guide === values.until) + 1)) {
            await follow(page, name, undefined, () => look(name));
            console.log(`${size}: ${name} is over, ${count} pictures`);
        }
    } finally {
        await takePicture(page, join(folder, 'end.png'));
        await makeSheet(size, count + 1);
        for (const error of errors) console.log(`${size}, in the console: ${error.slice(0, 600)}`);
        await close();
    }
};

const { stop } = await serveGame();
const sizes = values.sizes.split(',');
const results = await Promise.allSettled(sizes.map(play));
for (const result of results) {
    if (result.status === 'rejected') console.error(result.reason);
}
console.log(`The pictures are in ${FOLDER}`);
await closeBrowser();
await stop();
if (results.some(({ status }) => status === 'rejected')) process.exitCode = 1;
