import sharp from 'sharp';
import { getCrc32 } from 'zu_utils/util/hash';
import type { Pixels } from './render';

const HEADER = 8;
const RIM = [0xff, 0xfd, 0xf6];

/**
 * Gives transparent pixels the cream colour of the pictures' rims. In a PNG with a palette they are dark grey, which
 * would darken the edges.
 */
function tintClear(png: Buffer): Buffer {
    const chunks = new Map<string, { start: number; length: number }>();
    for (let at = HEADER; at < png.length; ) {
        const length = png.readUInt32BE(at);
        chunks.set(png.toString('latin1', at + 4, at + 8), { start: at + 8, length });
        at += length + 12;
    }
    const [colors, alphas] = [chunks.get('PLTE'), chunks.get('tRNS')];
    if (!colors || !alphas) return png;
    for (let i = 0; i < alphas.length; i++) {
        if (png[alphas.start + i] === 0) png.set(RIM, colors.start + i * 3);
    }
    const end = colors.start + colors.length;
    png.writeInt32BE(getCrc32(png, colors.start - 4, end) | 0, end);
    return png;
}

/** Encoding of an image: `full` is a PNG, `light` a smaller PNG with at most 256 colours, `opaque` a JPEG. */
export type Kind = 'full' | 'light' | 'opaque';

const imageOf = ({ width, height, data }: Pixels) => sharp(data, { raw: { width, height, channels: 4 } });

export async function encode(pixels: Pixels, kind: Kind): Promise<Buffer> {
    const image = imageOf(pixels);
    if (kind === 'opaque') return image.flatten().jpeg({ quality: 86, mozjpeg: true }).toBuffer();
    if (kind === 'full') return image.png({ compressionLevel: 9, adaptiveFiltering: true }).toBuffer();
    return tintClear(await image.png({ palette: true, colours: 256, effort: 10, dither: 1 }).toBuffer());
}

/** Encodes an image quickly, but to a larger file. */
export function encodeQuickly(pixels: Pixels, kind: Kind): Promise<Buffer> {
    const image = imageOf(pixels);
    return (kind === 'opaque' ? image.flatten().jpeg({ quality: 86 }) : image.png({ compressionLevel: 1 })).toBuffer();
}
