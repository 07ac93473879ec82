import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import type { Page } from 'playwright-core';
import { closeBrowser, openGame, serveGame } from '../game';
import { type Sight, seeFinger } from './finger';
import { enterQuickly, follow, guides } from './principal';
import { makeVisible, pass } from './quick_page';

// Plays the guides and saves a picture of each step in each window size, and contact sheets of them:
// npx tsx tests/players/pictures.ts --sizes 390x844,768x1024 --until exam

const { values } = parseArgs({
    options: {
        sizes: { type: 'string', default: '390x844,360x640,768x1024' },
        /** Name of the last guide to play. */
        until: { type: 'string', default: guides.at(-1)![0] },
    },
});

const FOLDER = '.cache/seen/guides';
/** Milliseconds until a line is written and the camera has arrived. */
const SETTLE = 2500;
/** Real milliseconds for images that are still being downloaded. */
const DOWNLOAD = 300;
/** Milliseconds of a frame while pictures are taken. */
const SLOW_FRAME = 16;
const SHEET = { columns: 8, rows: 2, width: 240 };

/** What distinguishes a step from the one before: numbers also change by themselves. */
const identify = ({ guide, screens, words, asks }: Sight) =>
    JSON.stringify([guide, screens, !asks, words.map(({ text }) => text).filter((text) => !/\d/.test(text))]);

/** Stops drawing until the next picture, also what is drawn into textures first. */
const closeEyes = () => {
    const { Backdrop } = _$zu.require('app_b/scene/optimize/backdrop');
    const { Painter } = _$zu.require('engine/gui/gl/painter');
    const { covers } = Backdrop.prototype;
    const { draw } = Painter.prototype;
    Backdrop.prototype.covers = function (camera: unknown) {
        return this.isDrawn && (globalThis.isBlind || covers.call(this, camera));
    };
    Painter.prototype.draw = function (surface: unknown, view: { frame: unknown }) {
        if (view.frame || !globalThis.isBlind) draw.call(this, surface, view);
    };
    globalThis.isBlind = true;
};

const takePicture = async (page: Page, path: string) => {
    await page.waitForTimeout(DOWNLOAD);
    await page.evaluate(async (frame) => {
        const pace = { ...quick };
        Object.assign(quick, { rate: 1, frame });
        globalThis.isBlind = false;
        for (let i = 0; i < 3; i++) await new Promise((done) => requestAnimationFrame(done));
        Object.assign(quick, pace);
        // The canvas keeps this frame.
        globalThis.isBlind = true;
    }, SLOW_FRAME);
    await page.screenshot({ path });
};

const play = async (size: string) => {
    const [width, height] = size.split('x').map(Number);
    const { page, errors, close } = await openGame({ width, height, before: makeVisible });
    const folder = join(FOLDER, size);
    rmSync(folder, { recursive: true, force: true });
    mkdirSync(folder, { recursive: true });
    let count = 0;
    let last = '';
    const look = async (name: string) => {
        const { asks, isTalking } = await seeFinger(page);
        if (!asks && !isTalking) return;
        await pass(page, SETTLE);
        const sight = await seeFinger(page);
        const step = identify(sight);
        if (step === last) return;
        last = step;
        const { guide } = sight;
        const number = String(++count).padStart(3, '0');
        const steps = [guide.step, guide.middleEaxmStep, guide.libraryStep].join('-');
        await takePicture(page, join(folder, `${number} ${name} ${steps}.png`));
    };
    try {
        await enterQuickly(page);
        await page.evaluate(closeEyes);
        for (const [name] of guides.slice(0, guides.findIndex(([guide]) => guide === values.until) + 1)) {
            await look(name);
            await follow(page, name, () => look(name));
            console.log(`${size}: ${name} is over, ${count} pictures`);
        }
    } finally {
        await page.screenshot({ path: join(folder, 'end.png') });
        for (const error of errors) console.log(`${size}, in the console: ${error.slice(0, 600)}`);
        await close();
    }
};

/** Puts the pictures of one size side by side, with their file names. */
const makeSheets = async (size: string) => {
    const folder = join(FOLDER, size);
    const names = readdirSync(folder).sort();
    const { columns, rows, width } = SHEET;
    const { page, close } = await openGame({ address: 'about:blank', path: '', width: columns * width, height: 100 });
    for (let from = 0; from < names.length; from += columns * rows) {
        const figures = names.slice(from, from + columns * rows).map((name) => {
            const source = `data:image/png;base64,${readFileSync(join(folder, name), 'base64')}`;
            return `<figure>${name.slice(0, -4)}<img src="${source}"></figure>`;
        });
        const style = `body { margin: 0; display: grid; grid-template-columns: repeat(${columns}, 1fr) }
            figure { margin: 2px; font: 12px sans-serif } img { width: 100% }`;
        await page.setContent(`<style>${style}</style>${figures.join('')}`);
        const number = String(1 + from / (columns * rows)).padStart(2, '0');
        writeFileSync(join(FOLDER, `${size} ${number}.png`), await page.screenshot({ fullPage: true }));
    }
    await close();
};

const { stop } = await serveGame();
const sizes = values.sizes.split(',');
const results = await Promise.allSettled(sizes.map(play));
for (const result of results) {
    if (result.status === 'rejected') console.error(result.reason);
}
for (const size of sizes) await makeSheets(size);
console.log(`The pictures are in ${FOLDER}`);
await closeBrowser();
await stop();
if (results.some(({ status }) => status === 'rejected')) process.exitCode = 1;
