import type { Box } from './affine';
import type { Atlas, Page, Shelf } from './atlas';
import { alphaOf } from './color';
import { type Fill, isVisible, tint } from './gradient';
import { Mesh, TEXT } from './mesh';
import type { Line, Text } from './text';

const ALIGN = { left: 0, right: 1, center: 2, justify: 3 };

const BLANKS = ' \n\u00a0\u3000';

/** Cells larger than this are stretched instead: a single letter would eat the atlas. */
const MAX_CELL_SIZE = 240;

/** The text program shows a cell's outline, or only the fill within it. */
export const WITH_OUTLINE = 0xffffffff;
export const FILL_ONLY = 0xffffff00;

type Pass = { fill: Fill; extra: number; stroke: number; blur: number; x: number; y: number };

/** Strokes lie below all fills, or each glyph's rim would cover the one before it. */
function passesOf(text: Text): Pass[] {
    const { shadow, strokeWidth, strokeColor, color, gradient } = text;
    const passes: Pass[] = [];
    const plain = { extra: WITH_OUTLINE, stroke: strokeWidth, blur: 0, x: 0, y: 0 };
    if (shadow) passes.push({ ...plain, fill: shadow.color, blur: shadow.blur, x: shadow.x, y: shadow.y });
    const stroked = strokeWidth > 0 && alphaOf(strokeColor) > 0;
    if (stroked) passes.push({ ...plain, fill: strokeColor });
    passes.push({ ...plain, fill: gradient ?? color, extra: FILL_ONLY, stroke: stroked ? strokeWidth : 0 });
    return passes.filter((pass) => isVisible(pass.fill));
}

/** Where a line begins, and what is added after each character or blank to fill a justified one. */
function startOf(text: Text, line: Line, last: boolean, room: number) {
    const free = room - line.width;
    if (text.align === ALIGN.right) return { x: free, stretch: 0 };
    if (text.align === ALIGN.center) return { x: free / 2, stretch: 0 };
    const gaps = line.end - line.first - 1;
    return { x: 0, stretch: text.align === ALIGN.justify && !last && gaps > 0 ? Math.max(0, free) / gaps : 0 };
}

/** Makes the meshes of a text in `box`, from cells for a screen that is `scale` times as fine. */
export function drawText(text: Text, box: Box, scale: number, atlas: Atlas, shelves: Set<Shelf>): Mesh[] {
    const meshes: Mesh[] = [];
    const width = box[2] - box[0];
    const lines = text.breakInto(width);
    const face = text.getFace();
    const wish = text.size * scale;
    const size = Math.max(1, Math.min(MAX_CELL_SIZE, Math.round(wish * 2) / 2));
    const cellScale = wish > MAX_CELL_SIZE ? size / text.size : scale;
    const rise = (text.line - (face.ascent + face.descent) * text.size) / 2 + face.ascent * text.size;

    for (const pass of passesOf(text)) {
        const half = (length: number) => Math.round(length * cellScale * 2) / 2;
        const glyphs = atlas.glyphs(face, size, half(pass.stroke), half(pass.blur));
        const byPage = new Map<Page, Mesh>();
        lines.forEach((line, row) => {
            const { x, stretch } = startOf(text, line, row === lines.length - 1, width);
            const left = box[0] + x + pass.x + (row === 0 ? text.indent : 0) - text.penOf(line.first);
            const y = box[1] + row * text.line + rise + pass.y;
            for (let i = line.first; i < line.end; i++) {
                const char = text.chars[i];
                if (BLANKS.includes(char)) continue;
                const cell = atlas.cell(glyphs, char);
                shelves.add(cell.shelf);
                let mesh = byPage.get(cell.shelf.page);
                if (!mesh) {
                    mesh = new Mesh(TEXT, cell.shelf.page, [0, 0, 0, 0]);
                    mesh.cellScale = cellScale;
                    mesh.extra = pass.extra;
                    byPage.set(cell.shelf.page, mesh);
                }
                const pen = left + text.penOf(i) + stretch * (i - line.first);
                const { u, v, w, h, dx, dy } = cell;
                const at = mesh.point(pen, y, u, v, 1, dx, dy);
                mesh.point(pen, y, u + w, v, 1, dx + w, dy);
                mesh.point(pen, y, u + w, v + h, 1, dx + w, dy + h);
                mesh.point(pen, y, u, v + h, 1, dx, dy + h);
                mesh.index.push(at, at + 1, at + 2, at, at + 2, at + 3);
            }
        });
        for (const mesh of byPage.values()) {
            mesh.bounds = paintBoundsOfMesh(mesh);
            tint(mesh, pass.fill, box[2], box[3]);
            meshes.push(mesh);
        }
    }
    return meshes;
}

function paintBoundsOfMesh(mesh: Mesh): Box {
    const reach: Box = [Infinity, Infinity, -Infinity, -Infinity];
    for (let i = 0; i < mesh.size; i++) {
        const [x, y] = mesh.placeOf(i);
        reach[0] = Math.min(reach[0], x);
        reach[1] = Math.min(reach[1], y);
        reach[2] = Math.max(reach[2], x);
        reach[3] = Math.max(reach[3], y);
    }
    // whole pixels may lie up to one beside the exact place
    const pixel = 1 / mesh.cellScale;
    return [reach[0] - pixel, reach[1] - pixel, reach[2] + pixel, reach[3] + pixel];
}
