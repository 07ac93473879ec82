import type { Face } from './fonts';

/** A glyph in the atlas: its texels, and their offset (`dx`, `dy`) from the pen position on the baseline. */
export type Cell = { u: number; v: number; w: number; h: number; dx: number; dy: number; shelf: Shelf };

export type Shelf = { page: Page; y: number; height: number; filled: number; used: number; drop: (() => void)[] };

/** One texture of the atlas. `handle` belongs to the painter. */
export type Page = { shelves: Shelf[]; handle: unknown };

/** A glyph that must still be drawn into its cell; `x` and `y` are the pen position there. */
export type GlyphRequest = {
    cell: Cell;
    char: string;
    font: string;
    stroke: number;
    blur: number;
    x: number;
    y: number;
};

/** Glyphs of the same face, size in pixels, stroke and blur. */
export type Glyphs = { face: Face; size: number; stroke: number; blur: number; cells: Map<string, Cell> };

/** Texels between cells and between shelves. */
export const GAP = 1;
const SHELF_HEIGHT_STEP = 4;

/** Allocates cells for glyphs in rows (shelves) of suitable height. Reuses the least recently used shelves. */
export class Atlas {
    readonly pages: Page[] = [{ shelves: [], handle: null }];
    readonly requests: GlyphRequest[] = [];
    /** Incremented when glyphs are discarded. Older meshes of texts must then request their cells again. */
    epoch = 0;
    private clock = 0;
    private sets = new Map<string, Glyphs>();
    /** Shelves that must not be reused: those of the display lists, and those of the text that is being drawn. */
    readonly shown = new Set<Set<Shelf>>();

    constructor(readonly size: number) {}

    glyphs(face: Face, size: number, stroke: number, blur: number): Glyphs {
        const key = `${face.font(size)}|${stroke}|${blur}`;
        let glyphs = this.sets.get(key);
        if (!glyphs) {
            glyphs = { face, size, stroke, blur, cells: new Map() };
            this.sets.set(key, glyphs);
        }
        return glyphs;
    }

    cell(glyphs: Glyphs, char: string): Cell {
        const known = glyphs.cells.get(char);
        if (known) return known;
        const { face, size, stroke, blur } = glyphs;
        const ink = face.outline(char);
        const pad = Math.ceil(stroke / 2 + blur) + 1;
        const x = Math.ceil(ink.left * size) + pad;
        const y = Math.ceil(ink.up * size) + pad;
        const w = Math.max(1, Math.min(this.size, x + Math.ceil(ink.right * size) + pad));
        const h = Math.max(1, Math.min(this.size, y + Math.ceil(ink.down * size) + pad));
        const shelf = this.findShelf(w, h);
        const cell = { u: shelf.filled, v: shelf.y, w, h, dx: -x, dy: -y, shelf };
        shelf.filled += w + GAP;
        shelf.drop.push(() => glyphs.cells.delete(char));
        glyphs.cells.set(char, cell);
        this.requests.push({ cell, char, font: face.font(size), stroke, blur, x, y });
        return cell;
    }

    /** Marks the shelves in a surface's new display list as used. */
    markUsed(shelves: Set<Shelf>) {
        this.clock++;
        for (const shelf of shelves) shelf.used = this.clock;
    }

    /** Discards all glyphs. Called when a font has loaded, since characters may look different now. */
    clear() {
        this.sets.clear();
        this.requests.length = 0;
        for (const page of this.pages) page.shelves = [];
        this.epoch++;
    }

    private findShelf(width: number, height: number): Shelf {
        const tall = Math.min(this.size, Math.ceil(height / SHELF_HEIGHT_STEP) * SHELF_HEIGHT_STEP);
        const fits = (shelf: Shelf) => shelf.filled + width <= this.size;
        for (const more of [0, SHELF_HEIGHT_STEP * 2]) {
            for (const page of this.pages) {
                const open = page.shelves.find((s) => s.height >= tall && s.height <= tall + more && fits(s));
                if (open) return open;
            }
            if (more) break;
            const fresh = this.pages.map((page) => this.addShelf(page, tall)).find(Boolean);
            if (fresh) return fresh;
        }
        return this.reuse(tall) ?? this.addShelf(this.addPage(), tall)!;
    }

    private addShelf(page: Page, height: number): Shelf | undefined {
        const last = page.shelves.at(-1);
        const y = last ? last.y + last.height + GAP : 0;
        if (y + height > this.size) return undefined;
        const shelf = { page, y, height, filled: 0, used: this.clock, drop: [] };
        page.shelves.push(shelf);
        return shelf;
    }

    private addPage(): Page {
        const page = { shelves: [], handle: null };
        this.pages.push(page);
        return page;
    }

    /**
     * Joins adjacent shelves that aren't in `shown` into one that is high enough. Chooses the least recently used.
     */
    private reuse(height: number): Shelf | undefined {
        const busy = new Set<Shelf>();
        for (const shelves of this.shown) for (const shelf of shelves) busy.add(shelf);
        let best: { page: Page; from: number; to: number; used: number } | undefined;
        for (const page of this.pages) {
            const { shelves } = page;
            for (let from = 0; from < shelves.length; from++) {
                let used = 0;
                for (let to = from; to < shelves.length && !busy.has(shelves[to]); to++) {
                    used = Math.max(used, shelves[to].used);
                    if (shelves[to].y + shelves[to].height - shelves[from].y < height) continue;
                    if (!best || used < best.used) best = { page, from, to, used };
                    break;
                }
            }
        }
        if (!best) return undefined;
        const { page, from, to } = best;
        const { y } = page.shelves[from];
        const rest = page.shelves[to].y + page.shelves[to].height - y - height;
        for (const old of page.shelves.slice(from, to + 1)) for (const drop of old.drop) drop();
        const shelf: Shelf = { page, y, height, filled: 0, used: this.clock, drop: [] };
        const spare = rest > GAP + SHELF_HEIGHT_STEP * 2;
        const parts = spare
            ? [shelf, { ...shelf, y: y + height + GAP, height: rest - GAP, used: 0, drop: [] }]
            : [shelf];
        if (!spare) shelf.height += rest;
        page.shelves.splice(from, to - from + 1, ...parts);
        // discard requests for cells on the old shelves: they would be drawn over the new glyphs
        for (let i = this.requests.length - 1; i >= 0; i--) {
            if (!this.isCurrent(this.requests[i].cell)) this.requests.splice(i, 1);
        }
        this.epoch++;
        return shelf;
    }

    private isCurrent({ shelf }: Cell) {
        return shelf.page.shelves.includes(shelf);
    }
}
