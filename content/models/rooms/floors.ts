import { blend, type Colour, tone } from 'content/models/kit/colour';
import { slab } from 'content/models/kit/flat';
import { P } from 'content/models/kit/palette';
import { seeded } from 'content/models/kit/random';
import { Shape } from 'content/models/kit/shape';
import type { Box } from 'content/rooms/form';

/** Depth of the plate below a floor, which shows in the gaps. Floors lie at height 0. */
const DEEP = 0.014;

export interface FloorStyle {
    tones: Colour[];
    gap: Colour;
}

/**
 * The plate below a floor, which shows in the gaps. It has its own part number, because `dropUnseen` could otherwise
 * take it for hidden and remove it.
 */
const base = ([west, north, east, south]: Box, gap: Colour) =>
    slab(west, north, east, south, -DEEP, gap).shade(0).part(1);

export function planks([west, north, east, south]: Box, { tones, gap }: FloorStyle): Shape {
    const [width, length, seam] = [0.46, 2.4, 0.01];
    const random = seeded(9);
    const shape = base([west, north, east, south], gap);
    for (let row = 0, x = west; x < east - 0.01; row++, x += width) {
        for (let start = north - ((row % 3) * length) / 3; start < south; start += length) {
            const [from, to] = [Math.max(start, north), Math.min(start + length, south)];
            if (to - from < 0.05) continue;
            const colour = tone(tones[Math.floor(random() * tones.length)], 0.985 + random() * 0.03);
            const right = Math.min(x + width, east) - seam;
            const cells = Math.max(1, Math.round((to - from) / 1.2));
            shape.add(slab(x + seam, from + seam, right, to - seam, 0, colour, (to - from) / cells));
        }
    }
    return shape;
}

export function tiles([west, north, east, south]: Box, { tones, gap }: FloorStyle): Shape {
    const [columns, rows] = [Math.round((east - west) / 0.85), Math.round((south - north) / 0.85)];
    const [width, depth, seam] = [(east - west) / columns, (south - north) / rows, 0.011];
    const shape = base([west, north, east, south], gap);
    for (let i = 0; i < columns; i++) {
        for (let j = 0; j < rows; j++) {
            const [x, z] = [west + i * width, north + j * depth];
            shape.add(slab(x + seam, z + seam, x + width - seam, z + depth - seam, 0, tones[(i + j) % 2]));
        }
    }
    return shape;
}

/** Large slabs with narrow gaps. */
export function concrete([west, north, east, south]: Box, { tones, gap }: FloorStyle): Shape {
    const [columns, rows] = [Math.round((east - west) / 1.6), Math.round((south - north) / 1.6)];
    const [width, depth, seam] = [(east - west) / columns, (south - north) / rows, 0.012];
    const random = seeded(3);
    const shape = base([west, north, east, south], gap);
    for (let i = 0; i < columns; i++) {
        for (let j = 0; j < rows; j++) {
            const [x, z] = [west + i * width, north + j * depth];
            const colour = blend(tones[0], tones[1], random());
            shape.add(slab(x + seam, z + seam, x + width - seam, z + depth - seam, 0, colour, 0.8));
        }
    }
    return shape;
}

/** Paving in rows along the longer side; stones differ in length and colour. */
export function paving([west, north, east, south]: Box, height: number, seed: number): Shape {
    const random = seeded(seed);
    const alongX = east - west > south - north;
    const [length, width] = alongX ? [east - west, south - north] : [south - north, east - west];
    const rows = Math.max(1, Math.round(width / 0.72));
    const [row, seam] = [width / rows, 0.02];
    const shape = new Shape();
    for (let k = 0; k < rows; k++) {
        for (let at = 0, stone = 0; at < length - 0.01; at += stone) {
            stone = 0.8 + random() * 0.5;
            if (length - at - stone < 0.5) stone = length - at;
            const colour = blend(P.paving, random() > 0.5 ? P.pavingDark : P.pavingLight, random() * 0.75);
            const [a, b, c, d] = [at + seam, at + stone - seam, k * row + seam, (k + 1) * row - seam];
            shape.add(
                alongX
                    ? slab(west + a, north + c, west + b, north + d, height, colour)
                    : slab(west + c, north + a, west + d, north + b, height, colour),
            );
        }
    }
    return shape;
}
