import type { Mask } from '../shared/display';
import { Offscreen } from './offscreen';
import type { Programs } from './programs';

/** Texture with one bit per rotated clip, in red, green and blue. The bit is set where the clip covers the pixel. */
export class MaskTexture extends Offscreen {
    private points: WebGLBuffer;

    constructor(
        private context: WebGLRenderingContext,
        private programs: Programs,
    ) {
        super(context);
        this.points = context.createBuffer()!;
    }

    /** Draws the masks. Leaves its own framebuffer, program and buffer bound. */
    draw(masks: Mask[], width: number, height: number, project: Float32Array) {
        const { context: gl } = this;
        this.start(width, height);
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
}

export const IDENTITY = new Float32Array([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1]);
