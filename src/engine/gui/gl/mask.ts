import type { Mask } from '../shared/surface';
import type { Programs } from './programs';

/** The texture that tells which slanted clips cover a pixel: one bit each, in red, green and blue. */
export class MaskTexture {
    width = 0;
    height = 0;
    readonly texture: WebGLTexture;
    private frame: WebGLFramebuffer;
    private points: WebGLBuffer;

    constructor(
        private gl: WebGLRenderingContext,
        private programs: Programs,
    ) {
        this.texture = gl.createTexture()!;
        this.frame = gl.createFramebuffer()!;
        this.points = gl.createBuffer()!;
    }

    /** Leaves its own framebuffer, program and buffer bound. `width` and `height` are those of the real target. */
    draw(masks: Mask[], width: number, height: number, project: Float32Array) {
        const { gl } = this;
        this.fit(width, height);
        gl.bindFramebuffer(gl.FRAMEBUFFER, this.frame);
        gl.disable(gl.SCISSOR_TEST);
        gl.clearColor(0, 0, 0, 0);
        gl.clear(gl.COLOR_BUFFER_BIT);
        const { program, uniforms } = this.programs.get('clip', '');
        gl.useProgram(program);
        gl.uniformMatrix4fv(uniforms.viewMatrix, false, IDENTITY);
        gl.uniformMatrix4fv(uniforms.projectMatrix, false, project);
        gl.blendFunc(gl.ONE, gl.ONE); // every clip has a bit of its own, so their sum is their union
        const points = masks.flatMap(({ at, box: [l, t, r, b] }, bit) =>
            [
                [l, t],
                [r, t],
                [r, b],
                [l, t],
                [r, b],
                [l, b],
            ].flatMap(([x, y]) => [at.a * x + at.c * y + at.e, at.b * x + at.d * y + at.f, 0, bit]),
        );
        gl.bindBuffer(gl.ARRAY_BUFFER, this.points);
        gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(points), gl.DYNAMIC_DRAW);
        gl.enableVertexAttribArray(0);
        gl.enableVertexAttribArray(1);
        gl.disableVertexAttribArray(2);
        gl.disableVertexAttribArray(3);
        gl.vertexAttribPointer(0, 3, gl.FLOAT, false, 16, 0);
        gl.vertexAttribPointer(1, 1, gl.FLOAT, false, 16, 12);
        gl.drawArrays(gl.TRIANGLES, 0, points.length / 4);
    }

    private fit(width: number, height: number) {
        if (width === this.width && height === this.height) return;
        const { gl } = this;
        this.width = width;
        this.height = height;
        gl.activeTexture(gl.TEXTURE1);
        gl.bindTexture(gl.TEXTURE_2D, this.texture);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
        for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER]) {
            gl.texParameteri(gl.TEXTURE_2D, filter, gl.NEAREST);
        }
        for (const wrap of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) {
            gl.texParameteri(gl.TEXTURE_2D, wrap, gl.CLAMP_TO_EDGE);
        }
        gl.bindFramebuffer(gl.FRAMEBUFFER, this.frame);
        gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, this.texture, 0);
    }
}

export const IDENTITY = new Float32Array([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1]);
