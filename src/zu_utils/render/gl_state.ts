export type GL = WebGLRenderingContext | WebGL2RenderingContext;

const listeners = new Set<(gl: GL) => void>();

/**
 * Adds a listener for `resetGL`, so that a renderer can clear its cached GL state. Returns a function that removes it.
 */
export function onGLReset(listener: (gl: GL) => void): () => void {
    listeners.add(listener);
    return () => {
        listeners.delete(listener);
    };
}

/** Number of vertex attributes, and functions that have different names in WebGL 1 and 2. */
interface VertexArrays {
    attributes: number;
    unbind(): void;
    setDivisor(attribute: number, divisor: number): void;
}

const vertexArrays = new WeakMap<GL, VertexArrays>();

function vertexArraysOf(gl: GL): VertexArrays {
    let found = vertexArrays.get(gl);
    if (!found) {
        found = { attributes: gl.getParameter(gl.MAX_VERTEX_ATTRIBS), ...callsOf(gl) };
        vertexArrays.set(gl, found);
    }
    return found;
}

function callsOf(gl: GL) {
    if ('bindVertexArray' in gl) {
        return {
            unbind: () => gl.bindVertexArray(null),
            // The 3D engine may have added only `bindVertexArray` to a WebGL 1 context: some GPUs have no instancing.
            setDivisor: (attribute: number, divisor: number) => gl.vertexAttribDivisor?.(attribute, divisor),
        };
    }
    const arrays = gl.getExtension('OES_vertex_array_object');
    const instances = gl.getExtension('ANGLE_instanced_arrays');
    return {
        unbind: () => arrays?.bindVertexArrayOES(null),
        setDivisor: (attribute: number, divisor: number) => instances?.vertexAttribDivisorANGLE(attribute, divisor),
    };
}

/**
 * Unbinds the vertex array object and disables all attributes. A renderer without a vertex array of its own then can't
 * change those of others.
 */
export function unbindVertexArray(gl: GL) {
    const { attributes, unbind, setDivisor } = vertexArraysOf(gl);
    unbind();
    for (let attribute = attributes - 1; attribute >= 0; attribute--) {
        gl.disableVertexAttribArray(attribute);
        setDivisor(attribute, 0);
    }
}

/**
 * Restores the defaults of the GL state on which renderers rely. Call it after drawing or uploading. Restoring the
 * previous state instead would be slow: reading it makes the page wait for the GPU process.
 */
export function resetGL(gl: GL) {
    const { drawingBufferWidth: width, drawingBufferHeight: height } = gl;
    unbindVertexArray(gl);
    gl.useProgram(null);
    gl.bindBuffer(gl.ARRAY_BUFFER, null);
    gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, null);
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.bindRenderbuffer(gl.RENDERBUFFER, null);
    gl.activeTexture(gl.TEXTURE0);
    gl.bindTexture(gl.TEXTURE_2D, null);

    gl.disable(gl.BLEND);
    gl.disable(gl.CULL_FACE);
    gl.disable(gl.DEPTH_TEST);
    gl.disable(gl.SCISSOR_TEST);
    gl.disable(gl.STENCIL_TEST);
    gl.disable(gl.POLYGON_OFFSET_FILL);

    gl.blendEquation(gl.FUNC_ADD);
    gl.blendFunc(gl.ONE, gl.ZERO);
    gl.cullFace(gl.BACK);
    gl.frontFace(gl.CCW);
    gl.depthFunc(gl.LESS);
    gl.depthMask(true);
    gl.colorMask(true, true, true, true);
    gl.stencilMask(0xffffffff);
    gl.clearColor(0, 0, 0, 0);
    gl.viewport(0, 0, width, height);
    gl.scissor(0, 0, width, height);

    gl.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, 0);
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, 0);

    for (const listener of listeners) listener(gl);
}
