import { readFileSync } from 'node:fs';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { deflateSync, inflateSync } from 'node:zlib';
import { Resvg } from '@resvg/resvg-js';
import type { Picture } from 'content/pictures/picture';
import sharp from 'sharp';
import subsetFont from 'subset-font';
import type { Job } from '../build/maker';

/** Straight colours, four bytes a pixel. */
export interface Pixels {
    width: number;
    height: number;
    data: Buffer;
}

const charactersIn = (svg: string) => [...svg.matchAll(/<text[^>]*>([^<]*)</g)].map(([, text]) => text).join('');

/** Draws pictures. What was drawn before is kept. */
export class Drawer {
    private constructor(
        private job: Job,
        private folder: string,
        private font: string,
    ) {}

    static async open(job: Job, pictures: Iterable<Picture>): Promise<Drawer> {
        const texts = [...pictures].map(({ svg }) => charactersIn(svg)).join('');
        const characters = [...new Set(texts)].sort().join('');
        const title = readFileSync('content/fonts/title.woff2');
        const folder = await mkdtemp(join(tmpdir(), 'pictures-'));
        const font = join(folder, 'title.ttf');
        await writeFile(font, await subsetFont(title, characters || ' ', { targetFormat: 'sfnt' }));
        return new Drawer(job, folder, font);
    }

    close() {
        return rm(this.folder, { recursive: true, force: true });
    }

    async draw({ width, height, svg }: Picture): Promise<Pixels> {
        const whole = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${svg}</svg>`;
        const kept = await this.job.cached(whole, async () => {
            const font = { loadSystemFonts: false, fontFiles: [this.font], defaultFontFamily: 'Title' };
            const png = new Resvg(whole, { font }).render().asPng();
            return deflateSync(await sharp(png).ensureAlpha().raw().toBuffer(), { level: 1 });
        });
        return { width, height, data: spread({ width, height, data: inflateSync(kept) }) };
    }
}

const STEPS = 2;

/** Clear pixels beside the picture take its colour, or its edge would turn dark when it is scaled. */
function spread({ width, height, data }: Pixels): Buffer {
    const colored = new Uint8Array(width * height);
    for (let i = 0; i < colored.length; i++) colored[i] = data[i * 4 + 3] ? 1 : 0;
    const ways = [-1, 1, -width, width];
    for (let step = 0; step < STEPS; step++) {
        const found: [to: number, from: number][] = [];
        for (let i = 0; i < colored.length; i++) {
            if (colored[i]) continue;
            const way = ways.find((one) => colored[i + one]);
            if (way) found.push([i, i + way]);
        }
        for (const [to, from] of found) {
            data.copy(data, to * 4, from * 4, from * 4 + 3);
            colored[to] = 1;
        }
    }
    return data;
}
