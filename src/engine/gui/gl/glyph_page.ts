import type { Atlas, Page, Wish } from '../shared/atlas';

/** Draws new glyphs on a 2D canvas and copies them into the atlas's textures: red outline, green fill, blue ground. */
export class GlyphPages {
    private context: CanvasRenderingContext2D;

    constructor(
        private gl: WebGLRenderingContext,
        private atlas: Atlas,
        canvas: HTMLCanvasElement,
    ) {
        // read back for every upload: a canvas on the graphics card would be slower
        this.context = canvas.getContext('2d', { willReadFrequently: true })!;
    }

    /** True when the textures changed, and so the context's state. */
    flush(): boolean {
        const { wishes } = this.atlas;
        if (!wishes.length) return false;
        const { gl } = this;
        gl.activeTexture(gl.TEXTURE0);
        gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, 0);
        gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, 0);
        gl.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
        for (const run of runsOf(wishes)) this.draw(run);
        wishes.length = 0;
        return true;
    }

    private texture(page: Page): WebGLTexture {
        const { gl } = this;
        page.handle ??= this.create();
        gl.bindTexture(gl.TEXTURE_2D, page.handle as WebGLTexture);
        return page.handle as WebGLTexture;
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

    /** Glyphs that stand side by side on one shelf go up together. */
    private draw(run: Wish[]) {
        const { gl, context } = this;
        const { shelf, u: start } = run[0].cell;
        const { canvas } = context;
        const end = run[run.length - 1].cell;
        canvas.width = end.u + end.w - start;
        canvas.height = Math.max(...run.map((wish) => wish.cell.h));
        for (const wish of run) drawGlyph(context, wish, wish.cell.u - start);
        this.texture(shelf.page);
        gl.texSubImage2D(gl.TEXTURE_2D, 0, start, shelf.y, gl.RGBA, gl.UNSIGNED_BYTE, canvas);
    }
}

function runsOf(wishes: Wish[]): Wish[][] {
    const runs: Wish[][] = [];
    const sorted = [...wishes].sort((a, b) => a.cell.v - b.cell.v || a.cell.u - b.cell.u);
    for (const wish of sorted) {
        const run = runs.at(-1);
        const last = run?.at(-1)?.cell;
        const next = last?.shelf === wish.cell.shelf && wish.cell.u - last.u - last.w < 2;
        if (next) run!.push(wish);
        else runs.push([wish]);
    }
    return runs;
}

function drawGlyph(context: CanvasRenderingContext2D, { cell, char, font, stroke, blur, x, y }: Wish, left: number) {
    context.save();
    context.beginPath();
    context.rect(left, 0, cell.w, cell.h);
    context.clip();
    context.fillStyle = '#00f';
    context.fillRect(left, 0, cell.w, cell.h);
    context.font = font;
    context.textBaseline = 'alphabetic';
    context.lineJoin = 'round'; // pointed joins grow thorns on Chinese glyphs
    let pen = left + x;
    if (blur > 0) {
        // only the shadow is wanted: the glyph itself stands far outside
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
