import type { Pixels, Uploader } from '../shared/picture_store';

/** A picture on the GPU. Decoded images are premultiplied, so that filtering leaves no fringes at their edges. */
export type Texture = { texture: WebGLTexture; premultiplied: boolean };

export class Textures implements Uploader {
    constructor(
        private gl: WebGLRenderingContext,
        private restore: () => void,
    ) {}

    upload({ alpha, format, width, height, data }: Pixels): Texture {
        const { gl } = this;
        const texture = gl.createTexture()!;
        const packed = format >= 0;
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, 0);
        gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, 1);
        gl.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
        if (packed) {
            gl.compressedTexImage2D(gl.TEXTURE_2D, 0, format, width, height, 0, data as ArrayBufferView);
        } else {
            const layout = alpha ? gl.RGBA : gl.RGB;
            gl.texImage2D(gl.TEXTURE_2D, 0, layout, layout, gl.UNSIGNED_BYTE, data as TexImageSource);
        }
        this.setLinearFilter();
        this.restore();
        return { texture, premultiplied: !packed };
    }

    /**
     * Sets linear filtering without mipmaps. With them, the shrunk middle of a nine-slice would be sampled from a
     * smaller level and show notches along its edge.
     */
    private setLinearFilter() {
        const { gl } = this;
        for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER]) {
            gl.texParameteri(gl.TEXTURE_2D, filter, gl.LINEAR);
        }
        for (const wrap of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) {
            gl.texParameteri(gl.TEXTURE_2D, wrap, gl.CLAMP_TO_EDGE);
        }
    }

    /** Creates an empty texture to render into, or resizes `old`. */
    blank(width: number, height: number, old: unknown): Texture {
        const { gl } = this;
        const texture = (old as Texture | undefined)?.texture ?? gl.createTexture()!;
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
        this.setLinearFilter();
        this.restore();
        return { texture, premultiplied: true };
    }

    release(handle: unknown) {
        this.gl.deleteTexture((handle as Texture).texture);
    }
}
