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

/** The one 3D engine. All of its scenes read through the game's resource cache. */
export class Engine extends StockEngine {
    static loader: ResLoader;
    static ofl: OfflineProvider;

    readonly zuEngine = true;
    readonly loader = Engine.loader;
    /** The container of compressed textures, if the game was built with some that this device can show. */
    readonly textureContainer?: 'ktx';

    /** Only the first table counts: all reads of a run share it. */
    static prepare(resTab: ResTab): void {
        Engine.loader ??= new ResLoader(resTab);
        Engine.ofl ??= new OfflineProvider(Engine.loader.resTab);
    }

    constructor(canvas: HTMLCanvasElement, antialias?: boolean, options?: EngineOptions, adaptToDeviceRatio = false) {
        if (!Engine.loader) throw new Error('Engine.prepare has to run before an engine is made');
        super(canvas, antialias, options, adaptToDeviceRatio);
        const format = ZUSYS.Env.get<string>('compressed_tex_format');
        if (format && COMPRESSED_FORMATS.includes(format)) this.textureContainer = 'ktx';
        this._transformTextureUrl = queryImageRuntimePath;
        onGLReset(() => this.wipeCaches(true));
    }

    /** A texture goes by the name that was asked for, whichever variant was read: the next who asks shares it. */
    override createTexture(...wanted: Parameters<StockEngine['createTexture']>): InternalTexture {
        const texture = super.createTexture(...wanted);
        const [url] = wanted;
        if (url) texture.url = url;
        return texture;
    }

    /** The stock engine gives textures of depths the form that only buffers have in WebGL 1. */
    override _getInternalFormatFromDepthTextureFormat(_format: number, _hasDepth: boolean, hasStencil: boolean) {
        return hasStencil ? this._gl.DEPTH_STENCIL : this._gl.DEPTH_COMPONENT;
    }

    override _createRenderBuffer(...buffer: Parameters<StockEngine['_createRenderBuffer']>) {
        if (buffer[3] === this._gl.DEPTH_COMPONENT) buffer[3] = this._gl.DEPTH_COMPONENT16;
        return super._createRenderBuffer(...buffer);
    }

    /** Leaves the canvas's one WebGL context clean for whoever draws next. */
    resetGL(): void {
        resetGL(this._gl);
    }
}
