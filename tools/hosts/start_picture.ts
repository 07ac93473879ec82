import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { makers } from '../build/makers';
import { startMakers } from '../build/run';
import { findChromium } from '../install.mjs';

export const startPicture = 'content/page/start.jpg';

/** Renders the start page as an image, for hosts that can't show web pages. */
export const photographStart = async () => {
    const [{ made }] = startMakers(makers.filter(({ name }) => name === 'page'));
    const { folder, error } = await made;
    if (error) throw new Error(error);
    const page = await readFile(join(folder!, 'index.html'), 'utf8');
    const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] });
    const view = await browser.newPage({ viewport: { width: 1024, height: 1920 } });
    await view.setContent(page.replace(/<script[\s\S]*?<\/script>/g, ''));
    await view.evaluate(() => document.fonts.ready);
    await view.screenshot({ path: startPicture, type: 'jpeg', quality: 85, animations: 'disabled' });
    await browser.close();
};
