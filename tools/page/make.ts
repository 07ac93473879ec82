import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import subsetFont from 'subset-font';
import { scene } from '../../content/page/scene';
import type { Job } from '../build/maker';
import { signOf } from '../build/site';

const read = (file: string) => readFileSync(join('content/page', file), 'utf8');

const fill = (text: string, values: Record<string, string>) =>
    text.replace(/\{\{(\w+)\}\}/g, (_mark, name) => values[name]);

/** The page that opens first. It holds its picture and letters itself, so that nothing appears piece by piece. */
export const make = async (job: Job) => {
    const page = read('index.html');
    const code = job.made('code');
    const signed = (path: string) => `${path}?${signOf(readFileSync(join(code, path)))}`;
    const start = 'zu_sys/zu_sys.js';
    const texts = page + scene + readFileSync(join(code, start), 'utf8');
    const letters = [...new Set(texts.match(/[\u2026\u3000-\u9fff\uff00-\uffef]/g))].sort().join('');
    const title = readFileSync('content/fonts/title.woff2');
    const font = await job.cached(letters, () => subsetFont(title, letters, { targetFormat: 'woff2' }));
    await job.write(
        'index.html',
        fill(page, {
            style: fill(read('style.css'), { font: font.toString('base64') }),
            icon: encodeURIComponent(read('icon.svg').trim()),
            scene,
            start: signed(start),
            benchmark: signed('boot/benchmark.worker.js'),
        }),
    );
};
