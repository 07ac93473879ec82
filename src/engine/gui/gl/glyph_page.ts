import { type Atlas, GAP, type GlyphRequest, type Page } from '../shared/atlas';

/**
 * Draws new glyphs on a 2D canvas and copies them into the atlas's textures: red outline (green if blurred), green
 * fill, blue background.
 */
export class GlyphPages {
    private context: CanvasRenderingContext2D;

    constructor(
        private gl: WebGLRenderingContext,
        private atlas: Atlas,
        canvas: HTMLCanvasElement,
    ) {
        // each upload reads the canvas, which can be slow if its pixels are on the GPU
        this.context = canvas.getContext('2d', { willReadFrequently: true })!;
    }

    /** Draws all requested glyphs. Returns whether this has changed the state of the WebGL context. */
    flush(): boolean {
        const { requests } = this.atlas;
        if (!requests.length) return false;
        const { gl } = this;
        gl.activeTexture(gl.TEXTURE0);
        gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, 0);
        gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, 1); // canvases are premultiplied too, so nothing is converted
        gl.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
        for (const sheet of sheetsOf(groupByShelf(requests))) this.draw(sheet);
        requests.length = 0;
        return true;
    }

    /** Creates the texture of the first page in advance, since this takes a while. */
    prepare() {
        this.bind(this.atlas.pages[0]);
    }

    private bind(page: Page) {
        page.handle ??= this.create();
        this.gl.bindTexture(this.gl.TEXTURE_2D, page.handle as WebGLTexture);
    }

    private create() {
        const { gl } = this;
        const { size } = this.atlas;
        const texture = gl.createTexture()!;
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, size, size, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
        for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER]) {
            gl.texParameteri(gl.TEXTURE_2D, filter, gl.LINEAR);
        }
        for (const wrap of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) {
            gl.texParameteri(gl.TEXTURE_2D, wrap, gl.CLAMP_TO_EDGE);
        }
        return texture;
    }

    /**
     * Draws glyphs and uploads them as one rectangle, which includes the gaps: old pixels there would bleed into
     * stretched glyphs.
     */
    private draw(sheet: GlyphRequest[][]) {
        const { gl, context } = this;
        const { canvas } = context;
        const { shelf, u } = sheet[0][0].cell;
        const last = sheet[sheet.length - 1][0].cell.shelf;
        const right = Math.max(...sheet.flat().map(({ cell }) => cell.u + cell.w + GAP));
        canvas.width = Math.min(this.atlas.size, right) - u;
        canvas.height = Math.min(this.atlas.size, last.y + last.height + GAP) - shelf.y;
        for (const request of sheet.flat()) drawGlyph(context, request, request.cell.u - u, request.cell.v - shelf.y);
        this.bind(shelf.page);
        gl.texSubImage2D(gl.TEXTURE_2D, 0, u, shelf.y, gl.RGBA, gl.UNSIGNED_BYTE, canvas);
    }
}

/** Groups glyphs that are side by side on a shelf. */
function groupByShelf(requests: GlyphRequest[]): GlyphRequest[][] {
    const runs: GlyphRequest[][] = [];
    const sorted = [...requests].sort((a, b) => a.cell.v - b.cell.v || a.cell.u - b.cell.u);
    for (const request of sorted) {
        const run = runs.at(-1);
        const last = run?.at(-1)?.cell;
        const next = last?.shelf === request.cell.shelf && request.cell.u - last.u - last.w < 2;
        if (next) run!.push(request);
        else runs.push([request]);
    }
    return runs;
}

/** Combines the glyphs of adjacent new shelves into one upload, since each upload has a fixed cost. */
function sheetsOf(runs: GlyphRequest[][]): GlyphRequest[][][] {
    const sheets: GlyphRequest[][][] = [];
    for (const run of runs) {
        const sheet = sheets.at(-1);
        const above = sheet?.at(-1)?.[0].cell;
        const { shelf, u } = run[0].cell;
        const follows = above?.shelf.page === shelf.page && above.shelf.y + above.shelf.height + GAP === shelf.y;
        if (follows && above.u === 0 && u === 0) sheet!.push(run);
        else sheets.push([run]);
    }
    return sheets;
}

function drawGlyph(context: CanvasRenderingContext2D, request: GlyphRequest, left: number, top: number) {
    const { cell, char, font, stroke, blur, x } = request;
    const y = top + request.y;
    context.save();
    context.beginPath();
    context.rect(left, top, cell.w, cell.h);
    context.clip();
    context.fillStyle = '#00f';
    context.fillRect(left, top, cell.w, cell.h);
    context.font = font;
    context.textBaseline = 'alphabetic';
    context.lineJoin = 'round'; // miter joins make spikes on Chinese glyphs
    let pen = left + x;
    if (blur > 0) {
        // only the shadow is needed, so the glyph itself is drawn far outside
        const away = 10000;
        context.shadowColor = '#0f0';
        context.shadowBlur = blur;
        context.shadowOffsetX = away;
        pen -= away;
    }
    if (stroke > 0) {
        context.lineWidth = stroke;
        context.strokeStyle = blur > 0 ? '#0f0' : '#f00';
        context.strokeText(char, pen, y);
    }
    context.fillStyle = '#0f0';
    context.fillText(char, pen, y);
    context.restore();
}
