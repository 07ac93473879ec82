/*
 * Draws meshes with vertex data that can change from frame to frame, on top of the general
 * renderer from the kit. DataBufferCfg collects vertices, colours, UVs and faces in plain lists,
 * and its update packs them into one vertex buffer and one index buffer. Scene.render sets the
 * blend state and renders its meshes; Mesh then binds textures and draws parts of these buffers.
 * Changes to the lists stay invisible until update has run, and a mesh without buffers draws
 * nothing.
 */
import * as kit from 'zu_sys/render/webgl';

type GL = WebGLRenderingContext;
type Loaded = (image: TexImageSource, name: string, engine: WebGLInstance) => void;

const settings = { alpha: true, antialias: false };

/** Renderer for effects, on a canvas that other code may also draw on. */
export class WebGLInstance extends kit.WebGLInstance {
    /**
     * Passed to the base constructor with the canvas already applied, since the context must exist
     * before super is called.
     */
    static ctxInitFunc = (canvas: HTMLCanvasElement) => kit.contextOf(canvas, settings);

    constructor(options: { canvas: HTMLCanvasElement }) {
        super(options, WebGLInstance.ctxInitFunc(options.canvas));
    }

    /**
     * Returns the existing texture if the name is taken; the unit then has no effect.
     */
    override createTexture(name: string, unit = 0): TextureInstance {
        return (this.getTexture(name) as TextureInstance | undefined) ?? new TextureInstance(name, this, unit);
    }

    /** Renders each frame until the renderer is destroyed. */
    override loop = (time = 0) => {
        // Ends the chain: a frame requested before the renderer was destroyed still arrives here,
        // but draws nothing and requests no other. The method is an arrow function because
        // requestAnimationFrame calls it without `this`.
        if (this.isDestroy) return;
        this.timestamp = time;
        this.renderLoop(time);
        requestAnimationFrame(this.loop);
    };
}

export class TextureInstance extends kit.TextureInstance {
    /** Loads an image. Set by the code that uses the renderer. */
    static override loadCall: (name: string, engine: WebGLInstance, loaded: Loaded) => void = () => {};

    /** Creates the texture from a loaded image. Both sides of the image must be powers of two. */
    static override loaded: Loaded = (image, name, engine) => {
        const { gl } = engine;
        const instance = engine.getTexture(name);
        // The image may arrive after the renderer has lost its context or the texture its entry,
        // so both are looked up again at this point.
        if (!gl || !instance) return;
        // Frees the previous GPU texture before its handle is replaced, for example when an image
        // is loaded again under the same name.
        if (instance.texture) gl.deleteTexture(instance.texture);
        const texture = gl.createTexture();
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, texture);
        // Image rows start at the top, whereas texture coordinates start at the bottom. The
        // setting belongs to the whole context, so it is reset after the upload to leave other
        // uploads unaffected.
        gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, 1);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, image);
        gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, 0);
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.NEAREST_MIPMAP_LINEAR);
        // The minifying filter above reads mipmaps. Without them the texture would be incomplete
        // and be sampled as black.
        gl.generateMipmap(gl.TEXTURE_2D);
        gl.bindTexture(gl.TEXTURE_2D, null);
        instance.texture = texture;
    };
}

export class ShaderCfg extends kit.ShaderCfg {
    constructor(
        readonly sname: string,
        readonly vs: string,
        readonly fs: string,
    ) {
        // The names must match the attributes in the vertex shader and the keys that Mesh.draw
        // looks up.
        super(sname, vs, fs, ['a_position', 'a_color', 'a_uv']);
    }
}

/**
 * Returns the three sides of a triangle as index pairs: [0, 1, 4] becomes 4-0, 0-1, 1-4.
 */
const linesOf = ([a, b, c]: number[]) => [c, a, a, b, b, c];

/** Vertices and faces of a mesh. They may change in each frame. */
export class DataBufferCfg {
    readonly VERTEX_SIZE = 3;
    readonly COLOR_SIZE = 4;
    readonly UV_SIZE = 2;
    readonly FACE_SIZE = 3;
    /**
     * Line indices per triangle corner: a face has 3 corners and gives 6 line indices.
     */
    readonly LINE_SIZE = 2;
    readonly POINT_SIZE = 1;
    vertex: number[][] = [];
    color: number[][] = [];
    uv: number[][] = [];
    face: number[][] = [];
    /** Number of floats per vertex. */
    FLOAT_SIZE = 0;
    /**
     * Offsets within a vertex are counted in floats, and those of faces, lines and points in
     * indices. Mesh.draw converts them to bytes.
     */
    vertex_offset = 0;
    color_offset = 0;
    uv_offset = 0;
    /** Number of indices for all drawing modes. */
    INT_SIZE = 0;
    face_offset = 0;
    line_offset = 0;
    point_offset = 0;
    vertexBuffer: WebGLBuffer | null = null;
    indexBuffer: WebGLBuffer | null = null;

    constructor(readonly vname: string) {}

    addVertex(x: number, y: number, z = 0) {
        this.addVertex2([x, y, z]);
    }

    addColor(r: number, g: number, b: number, a: number) {
        this.addColor2([r, g, b, a]);
    }

    addUV(u: number, v: number) {
        this.addUV2([u, v]);
    }

    addFace(a: number, b: number, c: number) {
        this.addFace2([a, b, c]);
    }

    addVertex2(place: number[]) {
        this.vertex.push(place);
    }

    addColor2(color: number[]) {
        this.color.push(color);
    }

    addUV2(place: number[]) {
        this.uv.push(place);
    }

    addFace2(corners: number[]) {
        this.face.push(corners);
    }

    clearVertex() {
        this.vertex = [];
    }

    clearColor() {
        this.color = [];
    }

    clearUV() {
        this.uv = [];
    }

    clearFace() {
        this.face = [];
    }

    /**
     * Packs the lists and uploads them. A kind of data with an empty list takes no room: with
     * colours and UVs a vertex has 3 + 4 + 2 = 9 floats, without UVs 7. A list that isn't empty
     * needs one entry per vertex, because a missing entry would shift the floats of the vertices
     * after it.
     */
    update(gl: GL) {
        const { vertex, color, uv, face } = this;
        const colorSize = color.length ? this.COLOR_SIZE : 0;
        this.color_offset = vertex.length ? this.VERTEX_SIZE : 0;
        this.uv_offset = this.color_offset + colorSize;
        this.FLOAT_SIZE = this.uv_offset + (uv.length ? this.UV_SIZE : 0);
        const points = vertex.flatMap((place, i) => [...place, ...(color[i] ?? []), ...(uv[i] ?? [])]);
        // One index buffer holds three sections: triangles, then their sides, then each vertex as
        // a point. With 2 faces, the lines start at index 6 and the points at 18.
        const indices = [...face.flat(), ...face.flatMap(linesOf), ...vertex.keys()];
        this.line_offset = face.length * this.FACE_SIZE;
        this.point_offset = this.line_offset * (1 + this.LINE_SIZE);
        this.INT_SIZE = indices.length;
        // Buffers are created at the first update and refilled later, so the object must stay with
        // the same context.
        this.vertexBuffer ??= gl.createBuffer();
        this.indexBuffer ??= gl.createBuffer();
        gl.bindBuffer(gl.ARRAY_BUFFER, this.vertexBuffer);
        gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(points), gl.STATIC_DRAW);
        gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, this.indexBuffer);
        // Indices have 16 bits, which matches UNSIGNED_SHORT in Mesh.draw. A vertex number above
        // 65535 would wrap around.
        gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, new Uint16Array(indices), gl.STATIC_DRAW);
    }
}

export class Mesh extends kit.Mesh<DataBufferCfg> {
    wireFrame = false;
    triangleFrame = false;
    pointFrame = false;

    protected override bind(gl: GL) {
        const textures = [this.texture, this.maskTexture].filter((one) => one !== undefined);
        if (!this.texture) {
            // Clears textures that earlier drawing may have left bound. An empty unit is sampled
            // as opaque black, which adds nothing to the vertex colours in fs_ribbon. Unit 0 comes
            // last and so stays the active one.
            for (const unit of [gl.TEXTURE1, gl.TEXTURE0]) {
                gl.activeTexture(unit);
                gl.bindTexture(gl.TEXTURE_2D, null);
            }
            this.shaderCfg.texActive = false;
            return true;
        }
        // The map runs first so that active is called on both textures. Calling it inside `every`
        // would skip the mask when the first texture fails.
        this.shaderCfg.texActive = textures.map((one) => one.active()).every(Boolean);
        return this.shaderCfg.texActive;
    }

    protected override draw(gl: GL) {
        const { dataBufferCfg: data, shaderCfg: shader } = this;
        if (!data.indexBuffer) return;
        gl.bindBuffer(gl.ARRAY_BUFFER, data.vertexBuffer);
        const inputs: [name: string, size: number, offset: number][] = [
            ['a_position', data.VERTEX_SIZE, data.vertex_offset],
            ['a_color', data.COLOR_SIZE, data.color_offset],
            ['a_uv', data.UV_SIZE, data.uv_offset],
        ];
        for (const [name, size, offset] of inputs) {
            const place = shader.inputs[name];
            // Relies on how update lays out a vertex. Without UVs, uv_offset equals FLOAT_SIZE, so
            // offset + size exceeds it, and the attribute is switched off instead of reading the
            // next vertex.
            const isGiven = offset + size <= data.FLOAT_SIZE;
            // The location is -1 when the shader program doesn't use the attribute.
            if (place < 0) continue;
            if (isGiven) gl.vertexAttribPointer(place, size, gl.FLOAT, false, data.FLOAT_SIZE * 4, offset * 4);
            else gl.disableVertexAttribArray(place);
        }
        gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, data.indexBuffer);
        const lines = data.point_offset - data.line_offset;
        const show = (isWanted: boolean, mode: number, count: number, offset: number) => {
            // Offsets are in bytes here, and a 16-bit index has two. The count is checked because
            // the lists may be empty.
            if (isWanted && count) gl.drawElements(mode, count, gl.UNSIGNED_SHORT, offset * 2);
        };
        // All three flags start as false, so nothing is drawn until one is set. With the depth
        // test off, triangles cover the lines, and points cover both.
        show(this.wireFrame, gl.LINES, lines, data.line_offset);
        show(this.triangleFrame, gl.TRIANGLES, data.line_offset, data.face_offset);
        show(this.pointFrame, gl.POINTS, data.vertex.length, data.point_offset);
    }
}

export class Scene extends kit.Scene {
    constructor(
        readonly sname: string,
        engine: WebGLInstance,
    ) {
        super(sname, engine);
    }

    /** Draws over the existing content, unless `clear` is set. Colours are premultiplied. */
    override render(clear: boolean) {
        const gl = this.engine.gl!;
        gl.viewport(...this.viewport);
        if (clear) {
            gl.clearColor(0, 0, 0, 0);
            gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT | gl.STENCIL_BUFFER_BIT);
        }
        // Sets the state on each render, as other code may have changed it on the shared context.
        // Without culling, faces show whichever way they wind; without a depth test, later meshes
        // cover earlier ones.
        gl.disable(gl.CULL_FACE);
        gl.disable(gl.DEPTH_TEST);
        gl.enable(gl.BLEND);
        gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
        for (const mesh of this.meshMap.values()) mesh.render(this);
    }
}
