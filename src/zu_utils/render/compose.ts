/*
 * Composites textures into one rectangle of the screen or of a framebuffer, with a single shader
 * program. The constructor builds the program; `add` turns a picture into an entry with its own
 * buffers and keeps `list` sorted, and `render` binds the output, sets the GL state and draws the
 * visible entries in list order. Entries own their buffers but not their textures. Render targets
 * are tracked separately, and their textures are deleted with them.
 */
import { type GL, resetGL, unbindVertexArray } from './gl_state';

/** A texture of which only the part `availWidth` x `availHeight` is used. */
export interface Picture {
    texture: WebGLTexture;
    availWidth: number;
    availHeight: number;
    width: number;
    height: number;
}

export interface RenderTarget extends Picture {
    fbo: WebGLFramebuffer;
    depth: WebGLRenderbuffer;
}

/**
 * The optional fields are filled in two steps, the arrays by `initData` and then the buffers by
 * `updateData`; both must have run before the entry is drawn.
 */
export interface DrawEntry extends Picture {
    z: number;
    visibility: boolean;
    vertex_data?: number[];
    face_data?: number[];
    uv_data?: number[];
    vertex_buffer?: WebGLBuffer;
    uv_buffer?: WebGLBuffer;
    face_buffer?: WebGLBuffer;
}

/**
 * Start of the z values given to entries added without one, so that explicit values below
 * 4294967296 lie beneath them.
 */
const FIRST_FREE_Z = 2 ** 32;
const FLOATS_PER_CORNER = 2;

/**
 * Corners in clip space, counterclockwise from the bottom left. Both triangles below keep that
 * direction, which `setDrawingState` declares as the front; reversed ones would be culled.
 */
const CORNERS = [-1, -1, 1, -1, 1, 1, -1, 1];
const TRIANGLES = [0, 1, 2, 0, 2, 3];

/**
 * Draws textures over each other, each over the whole output, the lowest z first. Their colours must be premultiplied.
 */
export class Composer {
    static vs = `
        precision highp float;
        precision highp int;
        attribute vec2 a_position;
        attribute vec2 a_uv;
        varying vec2 v_uv;
        void main() {
            v_uv = a_uv;
            gl_Position = vec4(a_position, 0.0, 1.0);
        }`;
    static fs = `
        precision highp float;
        precision highp int;
        uniform sampler2D u_sampler;
        varying vec2 v_uv;
        void main() {
            gl_FragColor = texture2D(u_sampler, v_uv);
        }`;

    /** Maximum number of vertex attributes. `init` reads it from the context. */
    static MAX_VERTEX_ATTRIBS = 16;

    /**
     * Kept in ascending z, which is the drawing order.
     */
    list: DrawEntry[] = [];
    renderObjList: RenderTarget[] = [];
    /**
     * The next z to hand out. Explicit values do not raise it, so an entry with a larger explicit
     * z stays above later automatic ones.
     */
    zMax = FIRST_FREE_Z;
    /** Framebuffer to draw into; null for the screen. */
    fbo: WebGLFramebuffer | null = null;
    /** If set, the output is first cleared with this colour. */
    clearColor?: readonly [number, number, number, number];
    /** Sets the GL state for drawing, such as the blend function. The owner can replace it. */
    defBeforeRender?: () => void = this.setDrawingState;

    /**
     * Stays null if compiling fails; then no program is made and `render` draws nothing.
     */
    vshader: WebGLShader | null = null;
    fshader: WebGLShader | null = null;
    shader_program: WebGLProgram | null = null;
    /** Null in WebGL 2, which has vertex arrays without an extension. */
    vao: OES_vertex_array_object | null = null;
    _a_position_loc = -1;
    _a_uv_loc = -1;
    _u_sampler: WebGLUniformLocation | null = null;

    constructor(
        readonly gl: GL,
        private readonly _width: number,
        private readonly _height: number,
        private readonly _x = 0,
        private readonly _y = 0,
    ) {
        this.init();
    }

    get width() {
        return this._width;
    }

    get height() {
        return this._height;
    }

    /**
     * Creates a framebuffer with an RGBA texture and a 16-bit depth buffer. The target is
     * registered, so `destroy` frees it if the caller has not done so.
     */
    createRenderTarget(width: number, height: number): RenderTarget {
        const { gl } = this;
        const texture = gl.createTexture();
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, texture);
        // The default minifying filter needs mipmaps, which this texture lacks; it could not be
        // sampled without this setting.
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
        gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR);
        clampToEdge(gl);
        // Passing null allocates the storage without uploading pixels.
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);

        const depth = gl.createRenderbuffer();
        gl.bindRenderbuffer(gl.RENDERBUFFER, depth);
        gl.renderbufferStorage(gl.RENDERBUFFER, gl.DEPTH_COMPONENT16, width, height);

        const fbo = gl.createFramebuffer();
        gl.bindFramebuffer(gl.FRAMEBUFFER, fbo);
        gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
        gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.RENDERBUFFER, depth);
        resetGL(gl);

        const target = { texture, availWidth: width, availHeight: height, width, height, fbo, depth };
        this.renderObjList.push(target);
        return target;
    }

    /** Destroys a target that `createRenderTarget` has created. */
    destroyRenderObject(target: RenderTarget) {
        const index = this.renderObjList.indexOf(target);
        if (index < 0) return;
        this.destroyRenderObject1(target);
        this.renderObjList.splice(index, 1);
    }

    /**
     * Deletes whichever parts are given, but leaves `renderObjList` alone; removing the entry
     * there is up to the caller.
     */
    destroyRenderObject1({ texture, fbo, depth }: Partial<RenderTarget>) {
        const { gl } = this;
        if (texture) gl.deleteTexture(texture);
        if (fbo) gl.deleteFramebuffer(fbo);
        if (depth) gl.deleteRenderbuffer(depth);
    }

    /** Sets the output: a target, a framebuffer or, without an argument, the screen. */
    bingRenderTarget(target?: RenderTarget | WebGLFramebuffer | null) {
        // A plain framebuffer has no `fbo` property, which tells it apart from a target.
        this.fbo = target && 'fbo' in target ? target.fbo : (target ?? null);
    }

    /**
     * The default for `z` is evaluated only when it is omitted, so explicit values use up no
     * number. The picture's fields are copied: later changes to its sizes have no effect on the
     * entry.
     */
    add(picture: Picture, z = this.zMax++) {
        const { texture, availWidth, availHeight, width, height } = picture;
        const entry: DrawEntry = { texture, availWidth, availHeight, width, height, z, visibility: true };
        this.initData(entry);
        this.updateData(entry);
        this.list.push(entry);
        this.list.sort((a, b) => a.z - b.z);
    }

    /**
     * Affects every entry with this texture, whereas `delete` removes just one.
     */
    setVisibility({ texture }: Pick<Picture, 'texture'>, visible: boolean) {
        for (const entry of this.list) if (entry.texture === texture) entry.visibility = visible;
    }

    /** Removes the lowest entry with this texture. */
    delete({ texture }: Pick<Picture, 'texture'>): boolean {
        // The list is sorted by z, so the first match is the lowest.
        const index = this.list.findIndex((entry) => entry.texture === texture);
        if (index < 0) return false;
        const [entry] = this.list.splice(index, 1);
        this.destroyObj(entry);
        return true;
    }

    render() {
        const { gl } = this;
        this.beforeRender();
        this.beforeEnableVertexAttribArray(gl);
        // Checked only after the vertex attributes have been dealt with, so that step also happens
        // when there is nothing to draw.
        if (!this.hasWork) return;
        gl.useProgram(this.shader_program);
        gl.activeTexture(gl.TEXTURE0);
        // Unit 0 matches the active `TEXTURE0`, to which `draw` binds each texture.
        gl.uniform1i(this._u_sampler, 0);
        gl.enableVertexAttribArray(this._a_position_loc);
        gl.enableVertexAttribArray(this._a_uv_loc);
        for (const entry of this.list) if (entry.visibility) this.draw(entry);
        resetGL(gl);
    }

    /**
     * Also deletes the textures of the render targets, but not others that were passed to `add`.
     * With the program set to null, later calls of `render` draw nothing until `init` builds it
     * again.
     */
    destroy() {
        for (const entry of this.list) this.destroyObj(entry);
        for (const target of this.renderObjList) this.destroyRenderObject1(target);
        this.gl.deleteShader(this.vshader);
        this.gl.deleteShader(this.fshader);
        this.gl.deleteProgram(this.shader_program);
        this.vshader = null;
        this.fshader = null;
        this.shader_program = null;
        this.list = [];
        this.renderObjList = [];
    }

    /**
     * Hidden entries count too: if all are hidden, the output is still bound and, with
     * `clearColor`, cleared.
     */
    private get hasWork() {
        return this.shader_program !== null && this.list.length > 0;
    }

    /**
     * Can be called repeatedly, since existing shaders and an existing program are kept.
     */
    init() {
        const { gl } = this;
        Composer.MAX_VERTEX_ATTRIBS = gl.getParameter(gl.MAX_VERTEX_ATTRIBS);
        this.vao ??= gl.getExtension('OES_vertex_array_object');
        this.initShader(gl);
        if (this.shader_program || !this.vshader || !this.fshader) return;
        const program = gl.createProgram();
        gl.attachShader(program, this.vshader);
        gl.attachShader(program, this.fshader);
        gl.linkProgram(program);
        // Locations can be queried only after linking.
        this._a_position_loc = gl.getAttribLocation(program, 'a_position');
        this._a_uv_loc = gl.getAttribLocation(program, 'a_uv');
        this._u_sampler = gl.getUniformLocation(program, 'u_sampler');
        this.shader_program = program;
    }

    initShader(gl: GL | null) {
        this.getVSShader(gl);
        this.getFSShader(gl);
    }

    /** Returns the vertex shader. Compiles it if it is missing and `gl` is given. */
    getVSShader(gl: GL | null) {
        // A failed compilation leaves null, so the next call with a context tries again.
        if (gl) this.vshader ??= this.compile(gl, gl.VERTEX_SHADER, 'VERTEX_SHADER', Composer.vs);
        return this.vshader;
    }

    getFSShader(gl: GL | null) {
        if (gl) this.fshader ??= this.compile(gl, gl.FRAGMENT_SHADER, 'FRAGMENT_SHADER', Composer.fs);
        return this.fshader;
    }

    private compile(gl: GL, type: number, name: string, source: string): WebGLShader | null {
        const shader = gl.createShader(type) as WebGLShader;
        gl.shaderSource(shader, source);
        gl.compileShader(shader);
        if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return shader;
        console.error(`ERROR IN '${name}' SHADER: ${gl.getShaderInfoLog(shader)}`);
        return null;
    }

    /** Sets the vertices of an entry: the corners of the output, and of the used part of the texture. */
    initData(entry: DrawEntry) {
        // If 5 of 10 columns are used, `u` is 0.5 and the right-hand corners sample at 0.5 instead
        // of 1. The pairs below follow the order of `CORNERS`.
        const u = entry.availWidth / entry.width;
        const v = entry.availHeight / entry.height;
        entry.vertex_data = [...CORNERS];
        entry.face_data = [...TRIANGLES];
        entry.uv_data = [0, 0, u, 0, u, v, 0, v];
    }

    /** Creates the missing buffers of an entry. */
    updateData(entry: DrawEntry) {
        const { gl } = this;
        // Existing buffers are kept, so changing an entry's arrays later does not upload them
        // again.
        entry.vertex_buffer ??= this.fill(gl.ARRAY_BUFFER, new Float32Array(entry.vertex_data!));
        entry.uv_buffer ??= this.fill(gl.ARRAY_BUFFER, new Float32Array(entry.uv_data!));
        // 16-bit indices, as `drawElements` is told with `UNSIGNED_SHORT`.
        entry.face_buffer ??= this.fill(gl.ELEMENT_ARRAY_BUFFER, new Uint16Array(entry.face_data!));
    }

    private fill(target: number, data: Float32Array | Uint16Array): WebGLBuffer {
        const { gl } = this;
        // A bound vertex array object would record the element buffer.
        unbindVertexArray(gl);
        const buffer = gl.createBuffer();
        gl.bindBuffer(target, buffer);
        gl.bufferData(target, data, gl.STATIC_DRAW);
        gl.bindBuffer(target, null);
        return buffer;
    }

    /**
     * Leaves the texture alone, because other entries or its provider may still use it.
     */
    destroyObj({ vertex_buffer, uv_buffer, face_buffer }: DrawEntry) {
        for (const buffer of [vertex_buffer, uv_buffer, face_buffer]) if (buffer) this.gl.deleteBuffer(buffer);
    }

    /** Unbinds another renderer's vertex array object. Otherwise it would record this composer's attributes. */
    beforeEnableVertexAttribArray(gl: GL) {
        unbindVertexArray(gl);
    }

    /** Binds the output, and clears it if `clearColor` is set. Does nothing if there are no entries. */
    beforeRender() {
        if (!this.hasWork) return;
        const { gl, _x, _y, _width, _height, clearColor } = this;
        gl.bindFramebuffer(gl.FRAMEBUFFER, this.fbo);
        gl.scissor(_x, _y, _width, _height);
        gl.viewport(_x, _y, _width, _height);
        if (clearColor) {
            // `clear` ignores the viewport; without the scissor test it would wipe the whole
            // framebuffer, not just this rectangle.
            gl.enable(gl.SCISSOR_TEST);
            // The colour mask applies to clearing as well, so a channel that was masked off
            // earlier would keep its old content.
            gl.colorMask(true, true, true, true);
            gl.clearColor(...clearColor);
            gl.clear(gl.COLOR_BUFFER_BIT);
        }
        this.defBeforeRender?.();
    }

    /**
     * Gets its `this` from being called as `this.defBeforeRender()`; calling it detached would
     * fail.
     */
    private setDrawingState() {
        const { gl } = this;
        gl.enable(gl.CULL_FACE);
        gl.cullFace(gl.BACK);
        gl.frontFace(gl.CCW);
        // The order of the list decides what covers what, so depth is neither written nor tested.
        gl.depthMask(false);
        gl.disable(gl.DEPTH_TEST);
        gl.enable(gl.BLEND);
        gl.blendEquation(gl.FUNC_ADD);
        // Adds the source to the target scaled by 1 - alpha. Half-transparent red, premultiplied
        // to (0.5, 0, 0, 0.5), over white gives (1, 0.5, 0.5).
        gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
    }

    /**
     * Relies on `render` having selected the program and enabled both attributes.
     */
    private draw(entry: DrawEntry) {
        const { gl } = this;
        gl.bindTexture(gl.TEXTURE_2D, entry.texture);
        // Wrapping is stored in the texture, not in the context, so it is set for each one drawn.
        clampToEdge(gl);
        this.bindAttribute(this._a_position_loc, entry.vertex_buffer as WebGLBuffer);
        this.bindAttribute(this._a_uv_loc, entry.uv_buffer as WebGLBuffer);
        gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, entry.face_buffer as WebGLBuffer);
        gl.drawElements(gl.TRIANGLES, TRIANGLES.length, gl.UNSIGNED_SHORT, 0);
    }

    private bindAttribute(attribute: number, buffer: WebGLBuffer) {
        const { gl } = this;
        // Must come first: `vertexAttribPointer` ties the attribute to whichever buffer is bound
        // at that moment.
        gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
        gl.vertexAttribPointer(attribute, FLOATS_PER_CORNER, gl.FLOAT, false, 0, 0);
    }
}

/**
 * Acts on the texture bound to the active unit, so bind it first. WebGL 1 can sample textures
 * whose sides are not powers of two only with this wrapping.
 */
function clampToEdge(gl: GL) {
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
}
