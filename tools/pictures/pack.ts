import type { Picture } from 'content/pictures/picture';
import { MaxRectsPacker } from 'maxrects-packer/dist/maxrects-packer.mjs';
import type { Pixels } from './render';

export interface Placed {
    name: string;
    x: number;
    y: number;
    picture: Picture;
}

export interface Page {
    width: number;
    height: number;
    placed: Placed[];
}

const SIDE = 2048;
/**
 * Padding in pixels. Border pixels are repeated this far outwards to prevent texture bleeding. The gap between padded
 * pictures is equally wide.
 */
const EDGE = 2;

/** Packs pictures into atlas pages, the largest ones first. */
export function pack(pictures: Record<string, Picture>): Page[] {
    const packer = new MaxRectsPacker(SIDE, SIDE, EDGE, {
        smart: true,
        pot: false,
        square: false,
        allowRotation: false,
    });
    const bySize = Object.entries(pictures).sort(
        ([, a], [, b]) => Math.max(b.width, b.height) - Math.max(a.width, a.height),
    );
    for (const [name, picture] of bySize)
        packer.add(picture.width + 2 * EDGE, picture.height + 2 * EDGE, { name, picture });
    return packer.bins.map(({ width, height, rects }) => {
        const placed = rects.map(({ x, y, data }) => ({ ...data, x: x + EDGE, y: y + EDGE }) as Placed);
        return { width, height, placed };
    });
}

export async function drawPage({ width, height, placed }: Page, draw: (picture: Picture) => Promise<Pixels>) {
    const page: Pixels = { width, height, data: Buffer.alloc(width * height * 4) };
    await Promise.all(placed.map(async (one) => copy(one, await draw(one.picture), page)));
    return page;
}

const clamp = (value: number, max: number) => Math.max(0, Math.min(max, value));

function copy({ x, y }: Placed, { width, height, data }: Pixels, page: Pixels) {
    for (let row = -EDGE; row < height + EDGE; row++) {
        const from = clamp(row, height - 1) * width * 4;
        const to = ((y + row) * page.width + x) * 4;
        data.copy(page.data, to, from, from + width * 4);
        for (let i = 1; i <= EDGE; i++) {
            data.copy(page.data, to - i * 4, from, from + 4);
            data.copy(page.data, to + (width + i - 1) * 4, from + (width - 1) * 4, from + width * 4);
        }
    }
}
