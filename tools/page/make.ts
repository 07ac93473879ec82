import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { transform } from 'esbuild';
import subsetFont from 'subset-font';
import { scene } from '../../content/page/scene';
import type { Job } from '../build/maker';
import { filesBelow } from '../build/sources';

const read = (file: string) => readFileSync(join('content/page', file), 'utf8');

const fill = (text: string, values: Record<string, string>) =>
    text.replace(/\{\{(\w+)\}\}/g, (mark, name) => values[name] ?? mark);

/** Returns the Chinese characters and the digits that the page can show before the game's fonts have loaded. */
const charactersOfPage = (page: string) => {
    const readBelow = (folder: string) => filesBelow(folder).map((file) => readFileSync(file, 'utf8'));
    const notices = ['src/zu_sys', 'src/zu_gui', 'src/app_a', 'src/app_b/scene']
        .flatMap(readBelow)
        .filter((source) => source.includes('showNotice'));
    const characters = [page, scene, ...readBelow('src/boot'), ...notices]
        .join('')
        .match(/[\u2026\u3000-\u9fff\uff00-\uffef]/g);
    return [...new Set([...characters!, ...'0123456789'])].sort().join('');
};

/** Writes the start page. It contains its picture, styles and font, so that everything appears together. */
export const make = async (job: Job) => {
    const page = read('index.html');
    const characters = charactersOfPage(page);
    const font = await job.cached(characters, () =>
        subsetFont(readFileSync('content/fonts/title.woff2'), characters, { targetFormat: 'woff2' }),
    );
    const css = await transform(read('style.css'), { loader: 'css', target: ['chrome80', 'ios14.5'] });
    const style = fill(css.code, { font: font.toString('base64') });
    await job.write('index.html', fill(page, { style, scene, icon: encodeURIComponent(read('icon.svg').trim()) }));
};
