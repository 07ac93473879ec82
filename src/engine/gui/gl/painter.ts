/*
 * Draws a `Surface` into a WebGL context in passes that share one viewport, one projection and one
 * pair of vertex buffers. `draw` first brings the glyph atlas, the mask texture and the vertices
 * up to date, then paints the layers into render targets, and finally the main list of batches
 * into the frame of the `View`. Layers and main list both go through `paintAll`, which sets up the
 * attributes, and `paint`, which picks a shader variant and issues one draw call per batch. GL
 * state is set anew in each `draw` and handed back through `restore`.
 */
import type { Affine } from '../shared/affine';
import type { Atlas, Page } from '../shared/atlas';
import type { Batch, Tone } from '../shared/batches';
import { LAYER_TEXTURES } from '../shared/display';
import { COLOR, IMAGE, SHADOW, TEXT } from '../shared/mesh';
import type { Surface } from '../shared/surface';
import { BYTES_PER_VERTEX } from '../shared/vertices';
import { GlyphPages } from './glyph_page';
import { IDENTITY, MaskTexture } from './mask';
import { Offscreen } from './offscreen';
import { type Program, Programs } from './programs';
import type { Texture } from './textures';

export type Area = { x: number; y: number; width: number; height: number };

/**
 * Where a surface is drawn. Areas are in pixels from the lower left corner of the target; `clear` is the background
 * colour, if any.
 */
export type View = {
    port: Area;
    /**
     * Limits both the background clear and the main list, but not the passes into masks and
     * layers.
     */
    scissor: Area;
    /** Whether the surface is rotated by 90 degrees: its width runs along the height of `port`. */
    turned: boolean;
    /**
     * With null, the target keeps its pixels and the surface is blended over them.
     */
    clear: [number, number, number, number] | null;
    /**
     * Null stands for the canvas itself.
     */
    frame: WebGLFramebuffer | null;
};

/**
 * `revision` is the surface revision last uploaded, so unchanged vertices aren't sent again.
 */
type Buffers = { points: WebGLBuffer; index: WebGLBuffer; revision: number };

/**
 * Shadows use the source of plain colours and differ only in their switches.
 */
const SOURCES = { [COLOR]: 'color', [IMAGE]: 'image', [TEXT]: 'canvas_text', [SHADOW]: 'color' };

/** Draws surfaces into a WebGL context that other renderers use as well. */
export class Painter {
    readonly programs: Programs;
    private glyphs: GlyphPages;
    private mask: MaskTexture;
    /** Render targets by index in `LAYER_TEXTURES`. */
    private layers: { target: Offscreen; picture: Texture }[] = [];
    private vaoExtension: OES_vertex_array_object | null;
    private instancingExtension: ANGLE_instanced_arrays | null;
    /**
     * Requesting the extension also enables it for shaders, so this must happen before the first
     * smooth variant is compiled.
     */
    private canSmooth: boolean;
    /**
     * Held weakly, so that a dropped surface isn't kept alive by its buffers.
     */
    private buffers = new WeakMap<Surface, Buffers>();

    constructor(
        private gl: WebGLRenderingContext,
        private atlas: Atlas,
        canvas: HTMLCanvasElement,
        /** Resets the state of the context for other renderers. */
        private restore: () => void,
    ) {
        this.programs = new Programs(gl);
        this.glyphs = new GlyphPages(gl, atlas, canvas);
        this.mask = new MaskTexture(gl, this.programs);
        this.vaoExtension = gl.getExtension('OES_vertex_array_object');
        this.instancingExtension = gl.getExtension('ANGLE_instanced_arrays');
        this.canSmooth = gl.getExtension('OES_standard_derivatives') !== null;
    }

    /** Compiles the common shader programs in advance, since this takes long on a phone. */
    prepare(scale: number) {
        this.glyphs.prepare();
        for (const kind of [COLOR, IMAGE, TEXT] as const) {
            // The switches must be joined in the same order as in `paint`, because the text is the
            // key of the compiled program. "BATCH PREMULTIPLIED CLIP_BOX" in another order would
            // be compiled a second time.
            const switches = switchesOf(kind, true, this.isSmooth(scale));
            for (const clip of ['', ' CLIP_BOX']) this.programs.get(SOURCES[kind], switches + clip);
        }
        // Creating the atlas texture and linking programs has changed bindings of the context.
        this.restore();
    }

    private isSmooth(scale: number) {
        return this.canSmooth && scale < MIN_UNSMOOTHED_SCALE;
    }

    draw(surface: Surface, view: View) {
        const { gl } = this;
        this.vaoExtension?.bindVertexArrayOES(null); // keeps our attributes out of the 3D engine's vertex array
        // Must come before the batches are painted: it creates the page textures that text batches
        // bind, and fills in their new glyphs.
        this.glyphs.flush();
        gl.disable(gl.DEPTH_TEST);
        gl.disable(gl.CULL_FACE);
        gl.disable(gl.STENCIL_TEST);
        gl.enable(gl.BLEND);
        gl.blendEquation(gl.FUNC_ADD);
        gl.colorMask(true, true, true, true);
        const { port, scissor } = view;
        gl.viewport(port.x, port.y, port.width, port.height);
        const project = projection(surface, view);
        // Masks and layers also span the space left of and below the port, so that the same
        // viewport puts each pixel at its final position. A port at x = 100 with a width of 800
        // needs a texture 900 pixels wide.
        const [right, top] = [port.x + port.width, port.y + port.height];
        if (surface.display.masks.length) {
            this.mask.draw(surface.display.masks, right, top, project);
            // Unit 1 is the one that `Programs` assigns to `clipTexture`. Unit 0 is left to the
            // pictures, which change from batch to batch.
            gl.activeTexture(gl.TEXTURE1);
            gl.bindTexture(gl.TEXTURE_2D, this.mask.texture);
        }
        // Has to follow the masks, since drawing them leaves their own vertex buffer bound.
        this.uploadVertices(surface);
        this.paintLayers(surface, right, top, project);
        // The masks and layers have left their own framebuffers bound and the scissor test off, so
        // both are set only now.
        gl.bindFramebuffer(gl.FRAMEBUFFER, view.frame);
        gl.enable(gl.SCISSOR_TEST);
        gl.scissor(scissor.x, scissor.y, scissor.width, scissor.height);
        if (view.clear) {
            gl.clearColor(...view.clear);
            gl.clear(gl.COLOR_BUFFER_BIT);
        }
        this.paintAll(surface.display.batches.list, surface, project);
        gl.disable(gl.SCISSOR_TEST);
        this.restore();
    }

    private paintLayers(surface: Surface, width: number, height: number, project: Float32Array) {
        // Goes from the highest sheet down, so that a layer can show layers of higher sheets,
        // which are finished by then. WebGL doesn't allow sampling a texture while drawing into
        // it.
        for (let sheet = LAYER_TEXTURES.length - 1; sheet >= 0; sheet--) {
            const layers = surface.display.layers.filter((layer) => layer.sheet === sheet);
            if (!layers.length) continue;
            // Clears the target once for all layers of the sheet, which share it.
            this.layerOf(sheet).target.start(width, height);
            for (const { batches } of layers) this.paintAll(batches.list, surface, project);
        }
    }

    /** Creates a render target on first use, since it takes as much memory as a frame of the whole screen. */
    private layerOf(sheet: number) {
        if (!this.layers[sheet]) {
            const target = new Offscreen(this.gl);
            // Blending onto transparent black leaves colours multiplied by their alpha, hence
            // `premultiplied`.
            this.layers[sheet] = { target, picture: { texture: target.texture, premultiplied: true } };
        }
        return this.layers[sheet];
    }

    private paintAll(batches: Batch[], surface: Surface, project: Float32Array) {
        this.gl.activeTexture(this.gl.TEXTURE0);
        const smooth = this.isSmooth(surface.display.scale);
        // No batch should match this value, so the first one binds the attributes again, as the
        // mask pass or another renderer may have changed them.
        let base = -1;
        for (const batch of batches) {
            if (batch.base !== base) {
                base = batch.base;
                this.bindAttributes(base);
            }
            this.paint(batch, project, smooth);
        }
    }

    private uploadVertices(surface: Surface) {
        const { gl } = this;
        let buffers = this.buffers.get(surface);
        if (!buffers) {
            buffers = { points: gl.createBuffer()!, index: gl.createBuffer()!, revision: -1 };
            this.buffers.set(surface, buffers);
        }
        // Bound even if the data is unchanged, because the attribute pointers and draw calls refer
        // to the bound buffers.
        gl.bindBuffer(gl.ARRAY_BUFFER, buffers.points);
        gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, buffers.index);
        if (buffers.revision === surface.revision) return;
        buffers.revision = surface.revision;
        const { floats, filled, index, indices } = surface.vertices;
        // The arrays may be larger than their contents, so only the used part is uploaded.
        gl.bufferData(gl.ARRAY_BUFFER, floats.subarray(0, filled), gl.DYNAMIC_DRAW);
        gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, index.subarray(0, indices), gl.DYNAMIC_DRAW);
    }

    /**
     * Points the attributes at vertex `base`, from which the indices of a batch count. Indices
     * have 16 bits and WebGL 1 has no base vertex for draw calls, so vertices beyond 65535 can
     * only be reached by moving the start.
     */
    private bindAttributes(base: number) {
        const { gl } = this;
        const start = base * BYTES_PER_VERTEX;
        for (let i = 0; i < 4; i++) {
            gl.enableVertexAttribArray(i);
            // A divisor left over from instanced drawing would make the attribute advance per
            // instance instead of per vertex.
            this.instancingExtension?.vertexAttribDivisorANGLE(i, 0);
        }
        gl.vertexAttribPointer(0, 2, gl.FLOAT, false, BYTES_PER_VERTEX, start);
        gl.vertexAttribPointer(1, 2, gl.FLOAT, false, BYTES_PER_VERTEX, start + 8);
        gl.vertexAttribPointer(2, 4, gl.UNSIGNED_BYTE, true, BYTES_PER_VERTEX, start + 16);
        gl.vertexAttribPointer(3, 4, gl.UNSIGNED_BYTE, true, BYTES_PER_VERTEX, start + 20);
    }

    private paint(batch: Batch, project: Float32Array, smooth: boolean) {
        const { gl } = this;
        const { kind, box, mask, tone, texture } = batch;
        // A batch that shows a layer carries an entry of `LAYER_TEXTURES` in place of a real
        // texture.
        const sheet = LAYER_TEXTURES.indexOf(texture as object);
        const isLayer = sheet >= 0;
        const picture = isLayer ? this.layerOf(sheet).picture : kind === IMAGE ? (texture as Texture) : null;
        // Layers match the target pixel for pixel, so sampling them several times would gain
        // nothing.
        const switches = [switchesOf(kind, picture?.premultiplied ?? false, smooth && !isLayer)];
        if (box) switches.push('CLIP_BOX');
        if (mask) switches.push('CLIP');
        if (tone) switches.push(...toneSwitches(tone));
        const program = this.programs.get(SOURCES[kind as keyof typeof SOURCES], switches.join(' '));
        const { uniforms } = program;
        gl.useProgram(program.program);
        // Compares identity: uniforms stay in the program, and `projection` returns the same
        // object while nothing changes. Surfaces share programs, so drawing them in turn uploads
        // the matrices again.
        if (program.view !== project) this.setMatrices(program, project);
        if (picture) gl.bindTexture(gl.TEXTURE_2D, picture.texture);
        if (kind === TEXT) gl.bindTexture(gl.TEXTURE_2D, (texture as Page).handle as WebGLTexture);
        if (box) {
            const [l, t, r, b] = box;
            // Passes centre and half size: a box from (10, 20) to (110, 60) becomes (60, 40, 50,
            // 20).
            gl.uniform4f(uniforms.clipBox, (l + r) / 2, (t + b) / 2, (r - l) / 2, (b - t) / 2);
        }
        if (mask) {
            gl.uniform1f(uniforms.clipIndices1, mask);
            gl.uniform1f(uniforms.clipIndices2, 0);
            gl.uniform2f(uniforms.clipTextureSize, this.mask.width, this.mask.height);
        }
        if (tone) {
            const [hue, saturation, brightness] = tone;
            // At -100 or below, the `GRAY` switch removes the colour, so the saturation passed on
            // is 0.
            gl.uniform3f(uniforms.hsvValue, hue / 360, saturation > -100 ? saturation / 100 : 0, brightness / 100);
        }
        if (kind === SHADOW) {
            // Uniforms apply to the whole draw call, so the first instance decides for the batch.
            // This must follow `setMatrices`, which resets the world matrix.
            const { mesh, at } = batch.instances[0];
            gl.uniformMatrix4fv(uniforms.worldMatrix, false, matrixOf(at));
            gl.uniform1f(uniforms.blur, mesh.shadow!.blur);
            gl.uniform4f(uniforms.uRect, ...mesh.shadow!.box);
        }
        // the text shader returns premultiplied colours, the others don't
        const own = kind === TEXT ? gl.ONE : gl.SRC_ALPHA;
        // Alpha has a factor of its own, ONE, so that render targets get correct coverage:
        // half-transparent white on an empty layer gives alpha 0.5, where SRC_ALPHA would give
        // 0.25.
        gl.blendFuncSeparate(own, gl.ONE_MINUS_SRC_ALPHA, gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
        // The offset is in bytes, two per index: `from` = 300 starts at byte 600.
        gl.drawElements(gl.TRIANGLES, batch.count, gl.UNSIGNED_SHORT, batch.from * 2);
    }

    private setMatrices(program: Program, project: Float32Array) {
        const { gl } = this;
        const { uniforms } = program;
        program.view = project;
        gl.uniformMatrix4fv(uniforms.worldMatrix, false, IDENTITY);
        gl.uniformMatrix4fv(uniforms.viewMatrix, false, IDENTITY);
        gl.uniformMatrix4fv(uniforms.projectMatrix, false, project);
        gl.uniform2f(uniforms.textureSize, this.atlas.size, this.atlas.size);
    }
}

/**
 * Below this scale (screen pixels per unit), pictures are sampled four times per pixel: otherwise fine lines would be
 * lost.
 */
const MIN_UNSMOOTHED_SCALE = 0.8;

const SWITCHES = {
    [COLOR]: 'BATCH VERTEX_COLOR',
    [IMAGE]: 'BATCH',
    [TEXT]: 'BATCH VERTEX_COLOR',
    [SHADOW]: 'BATCH VERTEX_COLOR BOX_SHADOW_BLUR',
};

function switchesOf(kind: number, premultiplied: boolean, smooth: boolean) {
    const switches = SWITCHES[kind as keyof typeof SWITCHES];
    if (kind !== IMAGE) return switches;
    return switches + (premultiplied ? ' PREMULTIPLIED' : '') + (smooth ? ' SMOOTH' : '');
}

/** Shader switches for a colour tone. `GRAY` weights the channels by perceived brightness, unlike `HSV`. */
function toneSwitches([hue, saturation, brightness]: Tone) {
    if (saturation > -100) return ['HSV'];
    // For example, [0, -100, 0] needs only `GRAY`, while [0, -100, 20] also needs `HSV` for its
    // brightness.
    return hue || brightness ? ['HSV', 'GRAY'] : ['GRAY'];
}

const projections = new WeakMap<Surface, { key: string; matrix: Float32Array }>();

/** Returns the matrix from screen pixels (y down) to clip space: the same object until size or rotation changes. */
function projection(surface: Surface, { turned }: View): Float32Array {
    const { width: w, height: h } = surface.display;
    const key = `${w} ${h} ${turned}`;
    const known = projections.get(surface);
    if (known?.key === key) return known.matrix;
    // Column by column. Upright, (0, 0) goes to (-1, 1), the upper left corner. Turned, it goes to
    // (1, 1), the upper right one, and (w, 0) to (1, -1): x runs downwards and y to the left.
    const matrix = new Float32Array(
        turned
            ? [0, -2 / w, 0, 0, -2 / h, 0, 0, 0, 0, 0, 1, 0, 1, 1, 0, 1]
            : [2 / w, 0, 0, 0, 0, -2 / h, 0, 0, 0, 0, 1, 0, -1, 1, 0, 1],
    );
    projections.set(surface, { key, matrix });
    return matrix;
}

/**
 * Column-major, so the translation comes last: x' = a * x + c * y + e and y' = b * x + d * y + f.
 */
const matrixOf = ({ a, b, c, d, e, f }: Affine) => new Float32Array([a, b, 0, 0, c, d, 0, 0, 0, 0, 1, 0, e, f, 0, 1]);
