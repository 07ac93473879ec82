import { readFileSync } from 'node:fs';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { deflateSync, inflateSync } from 'node:zlib';
import { renderAsync } from '@resvg/resvg-js';
import type { Picture } from 'content/pictures/picture';
import sharp from 'sharp';
import subsetFont from 'subset-font';
import type { Job } from '../build/maker';

/** RGBA, not premultiplied. */
export interface Pixels {
    width: number;
    height: number;
    data: Buffer;
}

export const TITLE = 'content/fonts/title.woff2';
const FONT = 'title.ttf';

const charactersIn = (svg: string) => [...svg.matchAll(/<text[^>]*>([^<]*)</g)].map(([, text]) => text).join('');

/** Draws SVG pictures, several in parallel, and caches them. */
export class Drawer {
    /** Temporary folder with the font. Created when a picture needs it. */
    private folder?: Promise<string>;

    constructor(
        private readonly job: Job,
        private readonly pictures: Picture[],
        /** Hash of the font and of the code that draws pictures. */
        private readonly tools: string,
    ) {}

    async close() {
        if (this.folder) await rm(await this.folder, { recursive: true, force: true });
    }

    draw = async ({ width, height, svg }: Picture): Promise<Pixels> => {
        const whole = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${svg}</svg>`;
        const kept = await this.job.cached(this.tools + whole, async () => {
            const fontFiles = charactersIn(svg) ? [await this.font()] : [];
            const font = { loadSystemFonts: false, fontFiles, defaultFontFamily: 'Title' };
            const png = (await renderAsync(whole, { font })).asPng();
            const data = await sharp(png).ensureAlpha().raw().toBuffer();
            return deflateSync(spread({ width, height, data }), { level: 1 });
        });
        return { width, height, data: inflateSync(kept) };
    };

    private async font() {
        this.folder ??= this.cutFont();
        return join(await this.folder, FONT);
    }

    private async cutFont() {
        const characters = [...new Set(this.pictures.map(({ svg }) => charactersIn(svg)).join(''))].sort().join('');
        const title = readFileSync(TITLE);
        const cut = () => subsetFont(title, characters, { targetFormat: 'sfnt' });
        const folder = await mkdtemp(join(tmpdir(), 'pictures-'));
        await writeFile(join(folder, FONT), await this.job.cached(this.tools + characters, cut));
        return folder;
    }
}

const STEPS = 2;

/**
 * Gives transparent pixels at the edge the colour of their neighbours. Otherwise the edge would turn dark when the
 * picture is scaled.
 */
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
