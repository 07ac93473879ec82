/*
 * Builds the engine, scene and ribbon mesh for a canvas and keeps the latest ones in static
 * fields. It also installs the loader through which textures get their images: the loader fetches
 * an image, `fitTexture` adjusts its size, and the callback hands it to the engine.
 */
import { DataBufferCfg, Mesh, Scene, ShaderCfg, TextureInstance, WebGLInstance } from 'zu_gui/effect/webgl';
import { ZUSYS } from 'zu_sys/index';
import { nextPowerOfTwo } from 'zu_utils/math/math';
import { fs_ribbon, vs_ribbon } from './shader';

/** Returns the image, scaled up if necessary: textures with mipmaps need sides that are powers of two. */
export function fitTexture(image: HTMLImageElement): TexImageSource {
    // An image of 300 x 200 becomes 512 x 256. Both sides are stretched separately, so the whole
    // image still fills the texture.
    const [width, height] = [nextPowerOfTwo(image.width), nextPowerOfTwo(image.height)];
    if (width === image.width && height === image.height) return image;
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    canvas.getContext('2d')!.drawImage(image, 0, 0, width, height);
    return canvas;
}

/** Sets up the renderer and the mesh of a trail. */
export class RenderLauncher {
    static webgldemo?: WebGLInstance;
    static scene?: Scene;
    static mesh?: Mesh;

    static active(canvas: HTMLCanvasElement) {
        return RenderLauncher.simple(canvas);
    }

    static simple(canvas: HTMLCanvasElement): Mesh | undefined {
        const engine = new WebGLInstance({ canvas });
        RenderLauncher.webgldemo = engine;
        TextureInstance.loadCall = RenderLauncher.createTextureLoad;
        // The engine is already stored at this point, so `destroy` can reach it even without a
        // context.
        if (!engine.gl) return undefined;
        const mesh = new Mesh('mesh01', new DataBufferCfg('01'), new ShaderCfg('01', vs_ribbon, fs_ribbon));
        mesh.triangleFrame = true;
        const scene = new Scene('01', engine);
        scene.addMesh(mesh);
        Object.assign(RenderLauncher, { scene, mesh });
        return mesh;
    }

    static destroy() {
        const { webgldemo } = RenderLauncher;
        // Makes repeated calls harmless, also after the engine was destroyed elsewhere.
        if (!webgldemo || webgldemo.isDestroy) return;
        webgldemo.destroy();
        RenderLauncher.webgldemo = undefined;
    }

    static createTextureLoad(name: string, engine: WebGLInstance, loaded: typeof TextureInstance.loaded) {
        const image = ZUSYS.createImage();
        // The handler is set before `src` starts the loading, and the size is known only once it
        // runs.
        image.onload = () => loaded(fitTexture(image), name, engine);
        image.src = name;
    }
}
