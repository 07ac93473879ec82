import { Engine as StockEngine } from '@babylonjs/core/Engines/engine';
import type { EngineOptions } from '@babylonjs/core/Engines/thinEngine';
import type { InternalTexture } from '@babylonjs/core/Materials/Textures/internalTexture';
import { ZUSYS } from 'zu_sys/index';
import { onGLReset, resetGL } from 'zu_utils/render/gl_state';
import type { ResTab } from 'zu_utils/res/res_mgr';
import { queryImageRuntimePath } from './image_path';
import { OfflineProvider } from './offline_provider';
import { ResLoader } from './res_loader';

/** The 3D layer's own log, silent unless a developer switches it on. */
export const BabylonLogTool = {
    logFlag: false,
    warnFlag: false,
    log(...values: unknown[]): void {
        if (this.logFlag) console.log(...values);
    },
    warn(...values: unknown[]): void {
        if (this.warnFlag) console.warn(...values);
    },
};

const COMPRESSED_FORMATS = ['astc', 's3tc'];

/** The game's 3D engine. Its scenes load files through the resource cache. */
export class Engine extends StockEngine {
    static loader: ResLoader;
    static ofl: OfflineProvider;

    readonly zuEngine = true;
    readonly loader = Engine.loader;
    /** File format of compressed textures, if the game was built with some that this device supports. */
    readonly textureContainer?: 'ktx';

    /** Sets the resource table that all engines share. Only the first call has an effect. */
    static prepare(resTab: ResTab): void {
        Engine.loader ??= new ResLoader(resTab);
        Engine.ofl ??= new OfflineProvider(Engine.loader.resTab);
    }

    constructor(canvas: HTMLCanvasElement, antialias?: boolean, options?: EngineOptions, adaptToDeviceRatio = false) {
        if (!Engine.loader) throw new Error('Engine.prepare must be called before an engine is created');
        super(canvas, antialias, options, adaptToDeviceRatio);
        const format = ZUSYS.Env.get<string>('compressed_tex_format');
        if (format && COMPRESSED_FORMATS.includes(format)) this.textureContainer = 'ktx';
        this._transformTextureUrl = queryImageRuntimePath;
        onGLReset(() => this.wipeCaches(true));
    }

    /**
     * Stores the requested URL instead of that of the loaded variant, so that the next request finds and shares the
     * texture.
     */
    override createTexture(...request: Parameters<StockEngine['createTexture']>): InternalTexture {
        const texture = super.createTexture(...request);
        const [url] = request;
        if (url) texture.url = url;
        return texture;
    }

    /** Fixes the stock engine, whose format for depth textures is only valid for renderbuffers in WebGL 1. */
    override _getInternalFormatFromDepthTextureFormat(_format: number, _hasDepth: boolean, hasStencil: boolean) {
        return hasStencil ? this._gl.DEPTH_STENCIL : this._gl.DEPTH_COMPONENT;
    }

    override _createRenderBuffer(...buffer: Parameters<StockEngine['_createRenderBuffer']>) {
        if (buffer[3] === this._gl.DEPTH_COMPONENT) buffer[3] = this._gl.DEPTH_COMPONENT16;
        return super._createRenderBuffer(...buffer);
    }

    /** Resets the state of the WebGL context for the next renderer. */
    resetGL(): void {
        resetGL(this._gl);
    }
}
