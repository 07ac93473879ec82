import { ZUSYS } from 'zu_sys/index';
import { isPowerOfTwo } from 'zu_utils/math/math';
import { type GL, resetGL } from 'zu_utils/render/gl_state';
import { KTX, type KtxTexture } from 'zu_utils/util/ktx';
import { loadImageAt } from './image';
import { RES_FILE, RES_IMAGE } from './kinds';
import { ResTab } from './res_mgr';

type Picture = HTMLImageElement;

/** A texture made from an image or a KTX file. Setting `src` loads it. */
export class ZuTexture {
    /** WebGL context of all textures. Must be set before the first one is loaded. */
    static gl: GL;

    /** Arguments of the request. The first one contains options. */
    args: readonly unknown[] = [];
    width = 0;
    height = 0;
    size = 0;
    format?: number;
    webglTex: WebGLTexture | null = null;
    resTab = new ResTab();
    onloaded?: (texture: ZuTexture) => void;
    onerror?: (failure: unknown) => void;
    _destroyed = false;
    private path = '';

    get src() {
        return this.path;
    }

    set src(path: string) {
        this.path = path;
        this.load();
    }

    async load(): Promise<void> {
        const { Depend } = ZUSYS;
        const path = Depend.queryRuntimeFullName(Depend.getPureResPath(this.path)) ?? this.path;
        try {
            await (path.endsWith('.ktx') ? this.loadKtx(path) : this.loadPicture(path));
            if (!this._destroyed) this.onloaded?.(this);
        } catch (error) {
            if (!this._destroyed) this.onerror?.(error);
        }
    }

    destroy() {
        this._destroyed = true;
        if (this.webglTex) ZuTexture.gl.deleteTexture(this.webglTex);
        this.webglTex = null;
        this.resTab.clear();
    }

    private async loadKtx(path: string) {
        const file = await this.resTab.load(RES_FILE, path);
        try {
            if (this._destroyed) return;
            const texture = KTX.parse(file.link);
            this.upload(texture, () => uploadLevels(ZuTexture.gl, texture));
        } finally {
            this.resTab.delete(file);
        }
    }

    private async loadPicture(path: string) {
        const image = await this.findPicture(path);
        if (this._destroyed) return;
        const { gl } = ZuTexture;
        const format = path.endsWith('.jpg') ? gl.RGB : gl.RGBA;
        this.format = format;
        this.upload(image, () => this.uploadPicture(image, format));
        this.resTab.clear();
    }

    /** Loads an image through the cache. If the dependency table doesn't list it, tries its URL. */
    private async findPicture(path: string): Promise<Picture> {
        try {
            return (await this.resTab.load(RES_IMAGE, path)).link;
        } catch (error) {
            if (this._destroyed || ZUSYS.Depend.getFile(path)) throw error;
            console.warn(`texture ${path} is loaded from its URL:`, error);
            return loadImageAt(this.path);
        }
    }

    private upload({ width, height }: { width: number; height: number }, fill: () => void) {
        const { gl } = ZuTexture;
        this.webglTex = gl.createTexture();
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, this.webglTex);
        gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, 0);
        gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, 0);
        fill();
        resetGL(gl);
        this.width = width;
        this.height = height;
        this.size = width * height * (this.format === gl.RGB ? 3 : 4);
    }

    private uploadPicture(image: Picture, format: number) {
        const { gl } = ZuTexture;
        const options = this.args[0] as { mipMap?: boolean; useForPowerOfTwo?: boolean } | undefined;
        if (!options?.mipMap || !options.useForPowerOfTwo) {
            gl.texImage2D(gl.TEXTURE_2D, 0, format, format, gl.UNSIGNED_BYTE, image);
            clampLinear(gl);
            return;
        }
        if (isPowerOfTwo(image.width) && isPowerOfTwo(image.height)) {
            gl.texImage2D(gl.TEXTURE_2D, 0, format, format, gl.UNSIGNED_BYTE, image);
        } else {
            console.error(`图片尺寸需要为 2 的幂 - ${this.path} - ${image.src}`);
            gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, 1, 1, 0, gl.RGBA, gl.UNSIGNED_BYTE, ERROR_COLOR);
        }
        gl.generateMipmap(gl.TEXTURE_2D);
    }
}

/** Conspicuous colour of a texture that can't have mipmaps. */
const ERROR_COLOR = new Uint8Array([207, 0, 112, 255]);

function uploadLevels(gl: GL, { mipmaps, format }: KtxTexture) {
    mipmaps.forEach(({ data, width, height }, level) => {
        gl.compressedTexImage2D(gl.TEXTURE_2D, level, format, width, height, 0, data);
    });
    clampLinear(gl);
}

function clampLinear(gl: GL) {
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
}
