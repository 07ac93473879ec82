import sharp from 'sharp';
import type { ImgMapConfig } from 'zu_gui/ui/imgmap';
import type { Job } from '../build/maker';
import { encode, encodeQuickly } from './encode';

const PATH = 'psd/thumbs.png';
const REDUCTION = 16;
const COLUMNS = 6;
/** Side of the square in which a copy lies: the longest side of an atlas page, reduced. */
const CELL = 128;

/**
 * Writes a sheet with a reduced copy of each atlas page. The game shows these copies while the pages are loading.
 *
 * @param pages the image file of each atlas page, in the order of `config.groups`
 */
export async function makeThumbs(job: Job, config: ImgMapConfig, pages: Buffer[]) {
    const width = COLUMNS * CELL;
    const height = Math.ceil(pages.length / COLUMNS) * CELL;
    config.thumbGroups = [{ path: PATH, w: width, h: height }];
    config.thumbs = {};
    const copies = await Promise.all(
        pages.map(async (page, i) => {
            const [left, top] = [(i % COLUMNS) * CELL, Math.floor(i / COLUMNS) * CELL];
            const { w, h } = config.groups[i];
            const [thumbW, thumbH] = [w, h].map((side) => Math.ceil(side / REDUCTION));
            config.thumbs![i] = { groupI: 0, left, top, w: thumbW, h: thumbH };
            return { input: await sharp(page).resize(thumbW, thumbH, { fit: 'fill' }).png().toBuffer(), left, top };
        }),
    );
    const sheet = sharp({ create: { width, height, channels: 4, background: '#0000' } }).composite(copies);
    const pixels = { width, height, data: await sheet.raw().toBuffer() };
    await job.write(PATH, await (job.isSketch ? encodeQuickly : encode)(pixels, 'light'));
}
