import { createImage } from './image';
import { fs_progress, vs_progress } from './shader_progress.canvas';
import { fs_texture, vs_texture } from './shader_texture.canvas';
import { DataBufferCfg, Mesh, Scene, ShaderCfg, TextureInstance, WebGLInstance } from './webgl';

export interface LaunchOptions {
    /** Path of the start image in the package. */
    bgurl: string;
    /** The start image, if it is already loaded. */
    image?: TexImageSource;
}

/** Twice the height of the progress bar, in pixels. */
const DOUBLE_BAR_HEIGHT = 20;

/** Returns a rectangle as wide as the canvas, from its lower edge up to `top`, a coordinate in clip space. */
export const quad = (name: string, top: number, hasPicture: boolean, gl: WebGLRenderingContext) => {
    const data = new DataBufferCfg(name);
    for (const [x, y] of [
        [-1, -1],
        [1, -1],
        [1, top],
        [-1, top],
    ]) {
        data.addVertex(x, y);
        if (hasPicture) data.addUV(Math.max(x, 0), Math.max(y, 0));
    }
    data.addFace(0, 1, 2);
    data.addFace(0, 2, 3);
    data.update(gl);
    return data;
};

/** Start screen: an image over the whole canvas, and a progress bar. */
export class RenderLauncher {
    static webgldemo?: WebGLInstance;
    static handler = 0;
    static opt: { meshProgress?: Mesh } = {};

    static createTextureLoad = (fname: string, _engine: WebGLInstance, _loaded: unknown) => {
        const image = createImage();
        image.onload = () => RenderLauncher.loadImageSucc(image, fname);
        image.src = fname;
    };

    static loadImageSucc = (image: TexImageSource, fname: string) => {
        if (RenderLauncher.webgldemo) TextureInstance.loaded(image, fname, RenderLauncher.webgldemo);
    };

    static active(canvas: HTMLCanvasElement, kind: string, options: LaunchOptions) {
        if (kind !== 'progress') return;
        const { image } = options;
        if (image) RenderLauncher.createTextureLoad = (fname) => RenderLauncher.loadImageSucc(image, fname);
        RenderLauncher.progress(canvas, options);
    }

    static progress(canvas: HTMLCanvasElement, { bgurl }: LaunchOptions) {
        const engine = new WebGLInstance({ canvas });
        RenderLauncher.webgldemo = engine;
        TextureInstance.loadCall = RenderLauncher.createTextureLoad;
        const { gl } = engine;
        if (!gl) return;
        const scene = new Scene('06', engine);
        const background = new Mesh('meshBG', quad('01', 1, true, gl), new ShaderCfg('05', vs_texture, fs_texture));
        background.texture = engine.createTexture(bgurl);
        const low = quad('03', DOUBLE_BAR_HEIGHT / canvas.height - 1, false, gl);
        const bar = new Mesh('meshProgress', low, new ShaderCfg('06', vs_progress, fs_progress));
        bar.ufloat = 0.01;
        scene.addMesh(background);
        scene.addMesh(bar);
        RenderLauncher.opt.meshProgress = bar;
        engine.renderLoop = () => {
            engine.width = canvas.width;
            engine.height = canvas.height;
            engine.clearColor();
            scene.viewport = [0, 0, canvas.width, canvas.height];
            scene.render(true);
        };
        const draw = (time = 0) => {
            engine.loop(time);
            RenderLauncher.handler = requestAnimationFrame(draw);
        };
        draw();
    }

    static updateProgress(fraction: number) {
        const { meshProgress } = RenderLauncher.opt;
        if (meshProgress) meshProgress.ufloat = fraction;
    }

    static puase() {}

    static destroy() {
        const { webgldemo } = RenderLauncher;
        if (!webgldemo || webgldemo.isDestroy) return;
        cancelAnimationFrame(RenderLauncher.handler);
        webgldemo.destroy();
        RenderLauncher.webgldemo = undefined;
        RenderLauncher.opt = {};
    }
}
