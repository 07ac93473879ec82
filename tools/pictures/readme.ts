import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { closeBrowser, openGame, serveGame } from '../../tests/game';
import { enterSchool } from '../../tests/open_school';

const LESSON = 'docs/lesson.webp';
const LUNCH = 'docs/lunch.webp';

/** Milliseconds of the page's clock between two frames, however long the machine needs to draw one. */
const FRAME_MS = 100;
const FRAMES = 100;

const drawFrame = (page: Page) => page.clock.fastForward(FRAME_MS);

/** Runs the school at `speed` times its usual pace until a second of the day. */
const runUntil = async (page: Page, second: number, speed = 1) => {
    await page.evaluate((rate) => visit.speed(rate), speed);
    while ((await page.evaluate(() => visit.see().time.sec)) < second) await drawFrame(page);
};

/** Renews the pictures of the README: a lesson, and an animation of ten seconds at lunch. Returns their files. */
export const photographReadme = async () => {
    const { stop } = await serveGame();
    const { page } = await openGame({
        path: '/#debug-prepared',
        width: 390,
        height: 780,
        pixelRatio: 2,
        before: (tab) => tab.clock.install(),
    });
    await enterSchool(page);
    await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000));

    // The last seconds before each picture run at the usual pace, so that messages from the fast part have disappeared.
    await runUntil(page, 225, 30);
    await page.evaluate(() => visit.look(27.6, 13.5, 17));
    await runUntil(page, 246);
    await sharp(await page.screenshot())
        .webp({ quality: 85 })
        .toFile(LESSON);

    await runUntil(page, 346, 30);
    await page.evaluate(() => visit.look(2, 6.5, 14));
    await runUntil(page, 370);
    const frames: Buffer[] = [];
    while (frames.length < FRAMES) {
        await drawFrame(page);
        frames.push(
            await sharp(await page.screenshot())
                .resize(480)
                .png()
                .toBuffer(),
        );
    }
    await sharp(frames, { join: { animated: true } })
        .webp({ quality: 55, delay: frames.map(() => FRAME_MS) })
        .toFile(LUNCH);

    await closeBrowser();
    await stop();
    return [LESSON, LUNCH];
};
