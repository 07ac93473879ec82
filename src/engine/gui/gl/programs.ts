/**
 * Keeps shader sources by name and turns them into linked programs, one per combination of
 * switches. `set` registers a source, `get` returns the cached program or has `link` build it, and
 * `view` lets the painter skip matrices that a program already holds. Both sources of a name,
 * ending in `_vs` and `_fs`, must be registered before its first `get`.
 */
export type Program = {
    program: WebGLProgram;
    uniforms: Record<string, WebGLUniformLocation | null>;
    /** Projection matrix that `Painter.setMatrices` last uploaded. */
    view: unknown;
};

/** Attributes by location. Equal in all programs except "clip", so that they are set up once for many draw calls. */
const ATTRIBUTES = ['position', 'uv0', 'color', 'extra'];
const CLIP_ATTRIBUTES = ['position', 'skinIndex'];
/**
 * A variant that lacks one of these gets a null location, for which WebGL ignores uploads.
 */
const UNIFORMS = [
    'worldMatrix',
    'viewMatrix',
    'projectMatrix',
    'alpha',
    'blur',
    'uRect',
    'texture',
    'textureSize',
    'clipBox',
    'clipIndices1',
    'clipIndices2',
    'clipTexture',
    'clipTextureSize',
    'hsvValue',
];

/** Compiles the registered sources, each combination of switches when it is first needed. */
export class Programs {
    private sources = new Map<string, string>();
    private compiled = new Map<string, Program>();

    constructor(private gl: WebGLRenderingContext) {}

    set(name: string, source: string) {
        this.sources.set(name, source);
        // Programs may have been built from the old source, so all are linked again when next
        // needed.
        this.compiled.clear();
    }

    get(name: string, switches: string): Program {
        // The order of the switches counts: the same ones in another order make another program.
        const key = `${name} ${switches}`;
        let program = this.compiled.get(key);
        if (!program) {
            program = this.link(name, switches);
            this.compiled.set(key, program);
        }
        return program;
    }

    private link(name: string, switches: string): Program {
        const { gl } = this;
        const program = gl.createProgram()!;
        // "BATCH SMOOTH" gives two define lines. An empty string splits into one empty name, which
        // the filter drops.
        const defines = switches
            .split(' ')
            .filter(Boolean)
            .map((name) => `#define ${name}\n`)
            .join('');
        for (const [kind, end] of [
            [gl.VERTEX_SHADER, 'vs'],
            [gl.FRAGMENT_SHADER, 'fs'],
        ] as const) {
            const shader = gl.createShader(kind)!;
            const source = this.sources.get(`${name}_${end}`);
            if (source === undefined) throw new Error(`GUI shader is not registered: ${name}_${end}`);
            gl.shaderSource(shader, insertDefines(source, defines));
            gl.compileShader(shader);
            gl.attachShader(program, shader);
            // Only marks the shader for deletion: it lives on while attached, so its log can still
            // be read below.
            gl.deleteShader(shader);
        }
        // Locations take effect at linking, so they must be bound before it.
        (name === 'clip' ? CLIP_ATTRIBUTES : ATTRIBUTES).forEach((attribute, at) => {
            gl.bindAttribLocation(program, at, attribute);
        });
        gl.linkProgram(program);
        // Linking also fails when the context is lost, which is no error in the shader and so
        // doesn't throw.
        if (!gl.getProgramParameter(program, gl.LINK_STATUS) && !gl.isContextLost()) {
            const logs = (gl.getAttachedShaders(program) ?? []).map((shader) => gl.getShaderInfoLog(shader));
            throw new Error(`GUI shader ${name} (${switches}): ${logs.join(' ')} ${gl.getProgramInfoLog(program)}`);
        }
        const uniforms: Program['uniforms'] = {};
        for (const uniform of UNIFORMS) uniforms[uniform] = gl.getUniformLocation(program, uniform);
        // Uniforms are written to the program in use.
        gl.useProgram(program);
        gl.uniform1f(uniforms.alpha, 1);
        gl.uniform1f(uniforms.blur, 1);
        gl.uniform1i(uniforms.texture, 0);
        gl.uniform1i(uniforms.clipTexture, 1);
        // A null `view` equals no matrix, so the first use uploads them.
        return { program, uniforms, view: null };
    }
}

/** Inserts the defines after the `#extension` lines, which must come first. */
function insertDefines(source: string, defines: string) {
    const lines = source.split('\n');
    const isExtension = (line: string) => line.startsWith('#extension');
    // Keeps the order within both groups of lines.
    return [...lines.filter(isExtension), defines, ...lines.filter((line) => !isExtension(line))].join('\n');
}
