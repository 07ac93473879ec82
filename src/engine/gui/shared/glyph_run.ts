import type { Box } from './affine';
import type { Atlas, Page, Shelf } from './atlas';
import { alphaOf } from './color';
import { type Fill, isVisible, tint } from './gradient';
import { Mesh, TEXT } from './mesh';
import type { Line, Text } from './text';

const ALIGN = { left: 0, right: 1, center: 2, justify: 3 };

const BLANKS = ' \n\u00a0\u3000';

/** Maximum font size of glyph cells in pixels. Larger text is stretched, so that no character fills a texture. */
const MAX_CELL_SIZE = 240;

/** Values of `Mesh.extra` for the text shader: draw a glyph with its outline, or only the fill. */
export const WITH_OUTLINE = 0xffffffff;
export const FILL_ONLY = 0xffffff00;

type Pass = { fill: Fill; extra: number; stroke: number; blur: number; x: number; y: number };

/**
 * Returns the layers of a text, from back to front. Strokes lie below all fills: otherwise each outline would cover the
 * previous glyph.
 */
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

/** Returns the start of a line, and the extra space after each character if the line is justified. */
function startOf(text: Text, line: Line, last: boolean, room: number) {
    const free = room - line.width;
    if (text.align === ALIGN.right) return { x: free, stretch: 0 };
    if (text.align === ALIGN.center) return { x: free / 2, stretch: 0 };
    const gaps = line.end - line.first - 1;
    return { x: 0, stretch: text.align === ALIGN.justify && !last && gaps > 0 ? Math.max(0, free) / gaps : 0 };
}

/** Creates the meshes of a text in `box`. `scale` is screen pixels per unit. */
export function drawText(text: Text, box: Box, scale: number, atlas: Atlas, shelves: Set<Shelf>): Mesh[] {
    const meshes: Mesh[] = [];
    const width = box[2] - box[0];
    const lines = text.breakInto(width);
    const face = text.getFace();
    const pixelSize = text.size * scale;
    const size = Math.max(1, Math.min(MAX_CELL_SIZE, Math.round(pixelSize * 2) / 2));
    const cellScale = pixelSize > MAX_CELL_SIZE ? size / text.size : scale;
    const rise = (text.line - (face.ascent + face.descent) * text.size) / 2 + face.ascent * text.size;
    // a new glyph must not replace another glyph of this text
    atlas.shown.add(shelves);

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
    atlas.shown.delete(shelves);
    return meshes;
}

function paintBoundsOfMesh(mesh: Mesh): Box {
    const bounds: Box = [Infinity, Infinity, -Infinity, -Infinity];
    for (let i = 0; i < mesh.size; i++) {
        const [x, y] = mesh.placeOf(i);
        bounds[0] = Math.min(bounds[0], x);
        bounds[1] = Math.min(bounds[1], y);
        bounds[2] = Math.max(bounds[2], x);
        bounds[3] = Math.max(bounds[3], y);
    }
    // snapping moves glyphs by less than a pixel
    const pixel = 1 / mesh.cellScale;
    return [bounds[0] - pixel, bounds[1] - pixel, bounds[2] + pixel, bounds[3] + pixel];
}
