/** Render target whose pixels have the same positions as in the final one. Its texture is sampled pixel for pixel. */
export class Offscreen {
    width = 0;
    height = 0;
    readonly texture: WebGLTexture;
    private frame: WebGLFramebuffer;

    constructor(private gl: WebGLRenderingContext) {
        this.texture = gl.createTexture()!;
        this.frame = gl.createFramebuffer()!;
    }

    /** Binds the framebuffer, resizes it if necessary, and clears it. */
    start(width: number, height: number) {
        const { gl } = this;
        gl.bindFramebuffer(gl.FRAMEBUFFER, this.frame);
        if (width !== this.width || height !== this.height) this.resize(width, height);
        gl.disable(gl.SCISSOR_TEST);
        gl.clearColor(0, 0, 0, 0);
        gl.clear(gl.COLOR_BUFFER_BIT);
    }

    private resize(width: number, height: number) {
        const { gl } = this;
        this.width = width;
        this.height = height;
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, this.texture);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
        for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER]) {
            gl.texParameteri(gl.TEXTURE_2D, filter, gl.NEAREST);
        }
        for (const wrap of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) {
            gl.texParameteri(gl.TEXTURE_2D, wrap, gl.CLAMP_TO_EDGE);
        }
        gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, this.texture, 0);
    }
}
