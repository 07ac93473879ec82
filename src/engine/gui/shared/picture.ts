import type { Box } from './affine';
import { type Mesh, NUMBERS_PER_POINT } from './mesh';
import { fillBox } from './shapes';

/** A picture with its size. `handle` is its texture. */
export interface Picture {
    readonly handle: unknown;
    readonly width: number;
    readonly height: number;
}

export const FIT = { stretch: 0, fill: 1, contain: 2, cover: 3, scaleDown: 4 };

/** Fits the part `clip` (fractions of the picture) into a box. Returns the box to draw and the part shown in it. */
export function fitPicture(picture: Picture, clip: Box, fit: number, width: number, height: number): [Box, Box] {
    const all: Box = [0, 0, width, height];
    const w = picture.width * (clip[2] - clip[0]);
    const h = picture.height * (clip[3] - clip[1]);
    if (fit <= FIT.fill || w <= 0 || h <= 0 || width <= 0 || height <= 0) return [all, clip];
    if (fit === FIT.cover) {
        const scale = Math.max(width / w, height / h);
        const x = ((1 - width / (w * scale)) / 2) * (clip[2] - clip[0]);
        const y = ((1 - height / (h * scale)) / 2) * (clip[3] - clip[1]);
        return [all, [clip[0] + x, clip[1] + y, clip[2] - x, clip[3] - y]];
    }
    const maxScale = fit === FIT.scaleDown ? 1 : Number.POSITIVE_INFINITY;
    const scale = Math.min(width / w, height / h, maxScale);
    const x = (width - w * scale) / 2;
    const y = (height - h * scale) / 2;
    return [[x, y, width - x, height - y], clip];
}

export function drawPicture(mesh: Mesh, box: Box, uv: Box, radius: number, scale: number) {
    if (!radius) {
        mesh.quad(...box, ...uv);
        return;
    }
    const first = mesh.size;
    fillBox(mesh, box, radius, scale, 0.5 / scale);
    for (let i = first; i < mesh.size; i++) {
        const at = i * NUMBERS_PER_POINT;
        const x = (mesh.points[at] - box[0]) / (box[2] - box[0]);
        const y = (mesh.points[at + 1] - box[1]) / (box[3] - box[1]);
        mesh.points[at + 2] = uv[0] + (uv[2] - uv[0]) * Math.min(1, Math.max(0, x));
        mesh.points[at + 3] = uv[1] + (uv[3] - uv[1]) * Math.min(1, Math.max(0, y));
    }
}

/** Nine-slice: `edges` are top, right, bottom and left as fractions of the picture's part, `fill` draws the middle. */
export type Slice = { edges: Box; fill: boolean; repeatX: number; repeatY: number };

const REPEAT = { stretch: 0, repeat: 1, round: 2, space: 3 };

type Tile = { from: number; to: number; start: number; end: number };

/** Returns the tiles of a column or row: their range in the box (`from`, `to`) and in the picture (`start`, `end`). */
function tilesBetween(from: number, to: number, start: number, end: number, tile: number, repeat: number): Tile[] {
    const room = to - from;
    if (room <= 0) return [];
    const count = tile > 0 ? room / tile : 1;
    if (repeat === REPEAT.stretch || count > 200) return [{ from, to, start, end }];
    if (repeat === REPEAT.repeat) {
        // centred as in CSS: the tiles at both ends are cut alike
        const whole = Math.ceil(count / 2 - 0.5);
        const first = from + room / 2 - tile / 2 - whole * tile;
        return Array.from({ length: whole * 2 + 1 }, (_, i) => {
            const left = first + i * tile;
            const at = (x: number) => start + ((x - left) / tile) * (end - start);
            const l = Math.max(from, left);
            const r = Math.min(to, left + tile);
            return { from: l, to: r, start: at(l), end: at(r) };
        }).filter((run) => run.to > run.from);
    }
    const tiles = repeat === REPEAT.round ? Math.max(1, Math.round(count)) : Math.floor(count);
    const size = repeat === REPEAT.round ? room / tiles : tile;
    const gap = repeat === REPEAT.round ? 0 : (room - tiles * size) / (tiles + 1);
    return Array.from({ length: tiles }, (_, i) => {
        const left = from + gap + i * (size + gap);
        return { from: left, to: left + size, start, end };
    });
}

/**
 * Draws a nine-slice. Its corners are as large as `borders`, or as in the picture if all borders are 0. They shrink if
 * the box is too small.
 */
export function drawSliced(
    mesh: Mesh,
    picture: Picture,
    clip: Box,
    slice: Slice,
    borders: Box,
    width: number,
    height: number,
) {
    const w = clip[2] - clip[0];
    const h = clip[3] - clip[1];
    const [top, right, bottom, left] = slice.edges;
    const natural: Box = [
        left * w * picture.width,
        top * h * picture.height,
        right * w * picture.width,
        bottom * h * picture.height,
    ];
    const wanted = borders.some((border) => border > 0) ? borders : natural;
    const shrink = Math.min(1, width / (wanted[0] + wanted[2] || 1), height / (wanted[1] + wanted[3] || 1));
    const [l, t, r, b] = wanted.map((border) => border * shrink);
    const columns = [0, l, width - r, width];
    const rows = [0, t, height - b, height];
    const us = [clip[0], clip[0] + left * w, clip[2] - right * w, clip[2]];
    const vs = [clip[1], clip[1] + top * h, clip[3] - bottom * h, clip[3]];
    // tiles along x are scaled like the top edge, tiles along y like the left edge
    const tileX = (natural[1] > 0 ? t / natural[1] : 1) * (us[2] - us[1]) * picture.width;
    const tileY = (natural[0] > 0 ? l / natural[0] : 1) * (vs[2] - vs[1]) * picture.height;
    for (let j = 0; j < 3; j++) {
        const down = tilesBetween(
            rows[j],
            rows[j + 1],
            vs[j],
            vs[j + 1],
            tileY,
            j === 1 ? slice.repeatY : REPEAT.stretch,
        );
        for (let i = 0; i < 3; i++) {
            if (i === 1 && j === 1 && !slice.fill) continue;
            const repeat = i === 1 ? slice.repeatX : REPEAT.stretch;
            const across = tilesBetween(columns[i], columns[i + 1], us[i], us[i + 1], tileX, repeat);
            for (const y of down) {
                for (const x of across) mesh.quad(x.from, y.from, x.to, y.to, x.start, y.start, x.end, y.end);
            }
        }
    }
}
