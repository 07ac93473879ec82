/** A minimal WebGL renderer: shows an image and a progress bar before the game is loaded, and small effects later. */

type GL = WebGLRenderingContext;
type Vector = [x: number, y: number, z: number];

const uniforms = [
    ...['u_mouse', 'u_time', 'u_resolution', 'u_translate', 'u_scale', 'u_rotate', 'u_float'],
    ...['u_sampler', 'u_sampler1'],
] as const;

type UniformLocations = Record<(typeof uniforms)[number], WebGLUniformLocation | null>;

/** Context attributes. If the start screen creates the context, the whole game uses it: a canvas has only one. */
const settings = { alpha: true, antialias: false, depth: true, stencil: true };

export const contextOf = (canvas: HTMLCanvasElement, settings: WebGLContextAttributes): GL | null => {
    for (const mode of WebGLInstance.contentModes) {
        try {
            const gl = canvas.getContext(mode, settings);
            if (gl) return gl as GL;
        } catch {
            // This host may know WebGL under the next name.
        }
    }
    console.warn('There is not webgl compatible :( ');
    return null;
};

export class WebGLInstance {
    static readonly contentModes = ['webgl', 'experimental-webgl', 'webgl2', 'webkit-3d', 'moz-webgl'];
    static readonly uniforms_1f = ['u_time'];
    static readonly uniforms_2fv = ['u_mouse'];
    static readonly uniforms_2f = ['u_resolution'];
    readonly canvas: HTMLCanvasElement;
    width: number;
    height: number;
    readonly gl: GL | null;
    u_mouse: [number, number] = [0, 0];
    timestamp = 0;
    readonly sceneMap = new Map<string, Scene>();
    readonly textureMap = new Map<string, TextureInstance>();
    renderLoop: (time: number) => void = () => {};
    private isOver = false;

    constructor({ canvas }: { canvas: HTMLCanvasElement }, gl = contextOf(canvas, settings)) {
        this.canvas = canvas;
        this.width = canvas.width;
        this.height = canvas.height;
        this.gl = gl;
    }

    get isDestroy() {
        return this.isOver;
    }

    loop(time = 0) {
        if (this.isOver) return;
        this.timestamp = time;
        this.renderLoop(time);
    }

    createTexture(fname: string, index = 0): TextureInstance {
        return this.textureMap.get(fname) ?? new TextureInstance(fname, this, index);
    }

    addTexture(texture: TextureInstance) {
        this.textureMap.set(texture.fname, texture);
    }

    getTexture(fname: string) {
        return this.textureMap.get(fname);
    }

    delTexture(texture: TextureInstance) {
        if (texture.texture) this.gl?.deleteTexture(texture.texture);
        this.textureMap.delete(texture.fname);
    }

    addScene(scene: Scene) {
        this.sceneMap.set(scene.name, scene);
    }

    clearColor() {
        this.gl?.viewport(0, 0, this.width, this.height);
        this.gl?.clearColor(0, 0, 0, 0);
    }

    destroy() {
        console.info('Progress WebGL destroy.');
        this.isOver = true;
        for (const texture of this.textureMap.values()) this.delTexture(texture);
    }
}

type Loaded = (image: TexImageSource, fname: string, engine: WebGLInstance) => void;

export class TextureInstance {
    /** Called for each new texture, to load its image and pass it to `loaded`. */
    static loadCall: (fname: string, engine: WebGLInstance, loaded: Loaded) => void = () => {};

    static loaded: Loaded = (image, fname, { gl, textureMap }) => {
        const instance = textureMap.get(fname);
        if (!gl || !instance) return;
        const texture = gl.createTexture();
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, 1);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, image);
        for (const side of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) {
            gl.texParameteri(gl.TEXTURE_2D, side, gl.CLAMP_TO_EDGE);
        }
        for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER]) {
            gl.texParameteri(gl.TEXTURE_2D, filter, gl.LINEAR);
        }
        gl.bindTexture(gl.TEXTURE_2D, null);
        instance.texture = texture;
    };

    texture: WebGLTexture | null = null;

    constructor(
        readonly fname: string,
        private readonly engine: WebGLInstance,
        private readonly index = 0,
    ) {
        engine.addTexture(this);
        const { loadCall, loaded } = this.constructor as typeof TextureInstance;
        loadCall(fname, engine, loaded);
    }

    /** Binds the texture. Returns whether its image is loaded. */
    active() {
        const gl = this.engine.gl!;
        gl.activeTexture(this.index ? gl.TEXTURE1 : gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, this.texture);
        return this.texture !== null;
    }

    remove() {
        this.engine.delTexture(this);
    }
}

export class ShaderCfg {
    texActive = false;
    readonly uniformLocations = {} as UniformLocations;
    /** Location of each attribute; negative if the program doesn't use it. */
    readonly inputs: Record<string, number> = {};
    private vertexShader?: WebGLShader | null;
    private fragmentShader?: WebGLShader | null;
    /** Undefined before the first use; null if a shader doesn't compile on this device. */
    private program?: WebGLProgram | null;

    constructor(
        readonly name: string,
        private readonly vertexSource: string,
        private readonly fragmentSource: string,
        private readonly attributeNames: readonly string[] = ['position', 'a_uv'],
    ) {}

    /** Activates the program, and compiles it on first use. */
    getPrograme(gl: GL) {
        if (this.program === undefined) this.program = this.link(gl);
        const { program } = this;
        if (!program) return null;
        for (const place of Object.values(this.inputs)) if (place >= 0) gl.enableVertexAttribArray(place);
        gl.useProgram(program);
        if (this.texActive) {
            gl.uniform1i(this.uniformLocations.u_sampler, 0);
            gl.uniform1i(this.uniformLocations.u_sampler1, 1);
        }
        return program;
    }

    getVSShader(gl: GL) {
        this.vertexShader ??= this.compile(gl, 'VERTEX_SHADER', this.vertexSource);
        return this.vertexShader;
    }

    getFSShader(gl: GL) {
        this.fragmentShader ??= this.compile(gl, 'FRAGMENT_SHADER', this.fragmentSource);
        return this.fragmentShader;
    }

    private compile(gl: GL, kind: 'VERTEX_SHADER' | 'FRAGMENT_SHADER', source: string) {
        const shader = gl.createShader(gl[kind])!;
        gl.shaderSource(shader, source);
        gl.compileShader(shader);
        if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return shader;
        console.error(`ERROR IN '${kind}' SHADER: ${gl.getShaderInfoLog(shader)}`);
        return null;
    }

    private link(gl: GL) {
        const vertex = this.getVSShader(gl);
        const fragment = this.getFSShader(gl);
        if (!vertex || !fragment) return null;
        const program = gl.createProgram();
        gl.attachShader(program, vertex);
        gl.attachShader(program, fragment);
        gl.linkProgram(program);
        for (const name of uniforms) this.uniformLocations[name] = gl.getUniformLocation(program, name);
        for (const name of this.attributeNames) this.inputs[name] = gl.getAttribLocation(program, name);
        return program;
    }
}

export class DataBufferCfg {
    readonly vertex_data: number[] = [];
    readonly face_data: number[] = [];
    readonly uv_data: number[] = [];
    vertex_buffer?: WebGLBuffer;
    face_buffer?: WebGLBuffer;
    uv_buffer?: WebGLBuffer;

    constructor(readonly name: string) {}

    addVertex(x: number, y: number, _z?: number) {
        this.vertex_data.push(x, y);
    }

    addFace(a: number, b: number, c: number) {
        this.face_data.push(a, b, c);
    }

    addUV(u: number, v: number) {
        this.uv_data.push(u, v);
    }

    update(gl: GL) {
        const fill = (target: number, data: BufferSource) => {
            const buffer = gl.createBuffer();
            gl.bindBuffer(target, buffer);
            gl.bufferData(target, data, gl.STATIC_DRAW);
            return buffer;
        };
        this.vertex_buffer ??= fill(gl.ARRAY_BUFFER, new Float32Array(this.vertex_data));
        this.uv_buffer ??= fill(gl.ARRAY_BUFFER, new Float32Array(this.uv_data));
        this.face_buffer ??= fill(gl.ELEMENT_ARRAY_BUFFER, new Uint16Array(this.face_data));
    }
}

export class Mesh<Data = DataBufferCfg> {
    texture?: TextureInstance;
    maskTexture?: TextureInstance;
    translate: Vector = [0, 0, 0];
    scale: Vector = [1, 1, 1];
    rotate: Vector = [0, 0, 0];
    /** Value of the uniform `u_float`. */
    ufloat = 0;

    constructor(
        readonly id: string,
        readonly dataBufferCfg: Data,
        readonly shaderCfg: ShaderCfg,
    ) {}

    render({ engine }: Scene) {
        const gl = engine.gl!;
        const { shaderCfg: shader } = this;
        if (!this.bind(gl) || !shader.getPrograme(gl)) return;
        const { uniformLocations } = shader;
        gl.uniform2f(uniformLocations.u_mouse, ...engine.u_mouse);
        gl.uniform1f(uniformLocations.u_time, engine.timestamp * 0.001);
        gl.uniform1f(uniformLocations.u_float, this.ufloat);
        gl.uniform2f(uniformLocations.u_resolution, engine.width, engine.height);
        gl.uniform3f(uniformLocations.u_translate, ...this.translate);
        gl.uniform3f(uniformLocations.u_scale, ...this.scale);
        gl.uniform3f(uniformLocations.u_rotate, ...this.rotate);
        this.draw(gl);
        gl.flush();
    }

    /**
     * Binds the textures. Returns whether the image of the mask is loaded, or that of the texture if there is no mask.
     * Returns true if there is no texture.
     */
    protected bind(_gl: GL) {
        if (!this.texture) return true;
        const hasTexture = this.texture.active();
        this.shaderCfg.texActive = this.maskTexture ? this.maskTexture.active() : hasTexture;
        return this.shaderCfg.texActive;
    }

    protected draw(gl: GL) {
        const data = this.dataBufferCfg as DataBufferCfg;
        const { inputs } = this.shaderCfg;
        const point = (place: number, buffer?: WebGLBuffer) => {
            if (place < 0 || !buffer) return;
            gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
            gl.vertexAttribPointer(place, 2, gl.FLOAT, false, 8, 0);
        };
        point(inputs.position, data.vertex_buffer);
        point(inputs.a_uv, data.uv_buffer);
        if (data.face_buffer) {
            gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, data.face_buffer);
            gl.drawElements(gl.TRIANGLES, data.face_data.length, gl.UNSIGNED_SHORT, 0);
        }
    }
}

export class Scene {
    viewport: [x: number, y: number, width: number, height: number] = [0, 0, 0, 0];
    readonly meshMap = new Map<string, Mesh<unknown>>();

    constructor(
        readonly name: string,
        readonly engine: WebGLInstance,
    ) {
        engine.addScene(this);
    }

    addMesh(mesh: Mesh<unknown>) {
        this.meshMap.set(mesh.id, mesh);
    }

    render(clear: boolean) {
        const gl = this.engine.gl!;
        gl.bindFramebuffer(gl.FRAMEBUFFER, null);
        gl.scissor(...this.viewport);
        gl.viewport(...this.viewport);
        if (clear) {
            gl.depthMask(true);
            gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT | gl.STENCIL_BUFFER_BIT);
        }
        gl.disable(gl.CULL_FACE);
        gl.enable(gl.BLEND);
        gl.blendFuncSeparate(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA, gl.ONE, gl.ONE);
        for (const mesh of this.meshMap.values()) mesh.render(this);
    }
}
