import { expect, it } from 'vitest';
import { Atlas, type Cell, type Shelf } from './atlas';
import { Face, Fonts, roughRuler } from './fonts';
import { drawText } from './glyph_run';
import { Text } from './text';

const SIZE = 256;
const face = new Face(roughRuler, '"Title"', 400, '');

const overlaps = (a: Cell, b: Cell) =>
    a.shelf.page === b.shelf.page && a.u < b.u + b.w && b.u < a.u + a.w && a.v < b.v + b.h && b.v < a.v + a.h;

/** Shows one text after the other and checks every visible cell. */
function play(atlas: Atlas, screens: { size: number; chars: string }[]) {
    let shown = new Set<Shelf>();
    for (const { size, chars } of screens) {
        const next = new Set<Shelf>();
        atlas.shown.add(next);
        const glyphs = atlas.glyphs(face, size, 0, 0);
        const cells = [...chars].map((char) => {
            const cell = atlas.cell(glyphs, char);
            next.add(cell.shelf);
            return cell;
        });
        atlas.shown.delete(shown);
        atlas.markUsed(next);
        shown = next;
        for (const cell of cells) {
            expect(cell.u + cell.w <= SIZE && cell.v + cell.h <= SIZE).toBe(true);
            expect(cells.some((other) => other !== cell && overlaps(cell, other))).toBe(false);
            expect(atlas.cell(glyphs, [...chars][cells.indexOf(cell)])).toBe(cell);
        }
        // no glyph may be drawn into a shelf that has been reused
        for (const { cell } of atlas.requests) expect(cell.shelf.page.shelves).toContain(cell.shelf);
        atlas.requests.length = 0;
    }
}

const chars = (from: number, count: number) =>
    String.fromCodePoint(...Array.from({ length: count }, (_, i) => 0x4e00 + from + i));

it('reuses its space: 400 screens of new texts in all sizes need at most three pages', () => {
    const atlas = new Atlas(SIZE);
    const screens = Array.from({ length: 400 }, (_, i) => ({ size: 14 + ((i * 7) % 30), chars: chars(i * 13, 12) }));
    play(atlas, screens);
    expect(atlas.pages.length).toBeLessThanOrEqual(3);
});

it('adds a page if a single screen needs it', () => {
    const atlas = new Atlas(SIZE);
    play(atlas, [{ size: 30, chars: chars(0, 150) }]);
    expect(atlas.pages.length).toBeGreaterThan(1);
});

it('makes room for new glyphs of a text without discarding its other glyphs', () => {
    const atlas = new Atlas(SIZE);
    const text = new Text(new Fonts(roughRuler));
    for (let i = 0; i < 50; i++) {
        const shelves = new Set<Shelf>();
        // in some rounds, the first character is still in the least recently used shelf
        text.content = chars((i - 5) * 20, 1) + chars(i * 20, 20);
        text.reset();
        drawText(text, [0, 0, SIZE, SIZE], 1, atlas, shelves);
        atlas.markUsed(shelves);
        for (const shelf of shelves) expect(shelf.page.shelves).toContain(shelf);
    }
    expect(atlas.pages.length).toBe(1);
});

it('increments its epoch when cells are reused', () => {
    const atlas = new Atlas(SIZE);
    play(
        atlas,
        [0, 100, 200].map((from) => ({ size: 30, chars: chars(from, 30) })),
    );
    expect(atlas.epoch).toBeGreaterThan(0);
});
