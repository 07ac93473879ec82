/*
 * Opens a page that runs the 3D layer without the rest of the game, so that tests can place
 * models, draw frames and read pixels. `openStage` loads the packages, takes abilities from WebGL
 * if asked, and then builds the scene. The result stays in the page as `window.stage`, where
 * evaluated code finds it. `setUp` and `weaken` are sent to the page as text and can't use imports
 * or variables of this module.
 */
import type { ModelObj, SceneStruct } from 'zu_babylon/scene_base';
import type { Game } from '../game';
import { openPackages } from '../packages';

export interface Stage {
    scene: SceneStruct;
    render(): void;
    /** Places a model and resolves when it has loaded. Further models of the same file are copies. */
    put(fileName: string, path: string, at: number[], turn?: number): Promise<ModelObj>;
    /** Set by a benchmark to move people. */
    walk?(time: number): void;
    /**
     * Names given to the file loader, in order, including those that failed. Images have a loader
     * of their own and aren't listed.
     */
    requests: string[];
    /** Returns the colour at a point of the canvas, counted from its top left corner. */
    colorAt(x: number, y: number): number[];
}

declare global {
    interface Window {
        stage: Stage;
    }
}

const setUp = () => {
    const { SceneManager, SceneManagerData } = _$zu.require('zu_babylon/scene');
    const { setResPath } = _$zu.require('zu_babylon/scene_base');
    const { CameraTool } = _$zu.require('zu_babylon/scene_tool');
    const { SchoolLight } = _$zu.require('zu_babylon/look/light');
    const { RES_FILE, RES_IMAGE } = _$zu.require('zu_utils/res/kinds');
    const { loadImageAt: imageAt } = _$zu.require('zu_utils/res/image');
    const { register } = _$zu.require('zu_utils/res/res_mgr');
    const { createSchoolCamera, lookAtGround } = _$zu.require('zu_babylon/look/camera');

    const requests: string[] = [];
    const load = async (_tab: unknown, _kind: unknown, name: string) => {
        requests.push(name);
        const answer = await fetch(`/${name}`);
        if (!answer.ok) throw new Error(`${answer.status} ${name}`);
        return new Uint8Array(await answer.arrayBuffer());
    };
    register(RES_FILE, load, undefined, () => 1, true);
    const show = (_tab: unknown, _kind: unknown, name: string) => imageAt(`/${name}`);
    register(RES_IMAGE, show, undefined, () => 1, true);

    const canvas = document.createElement('canvas');
    canvas.width = innerWidth;
    canvas.height = innerHeight;
    document.body.append(canvas);
    // Comes before `SceneManager.init`, because the first call fixes the settings of a context and
    // later ones get the same context. `preserveDrawingBuffer` keeps the picture after a frame, so
    // `colorAt` can read it at any time.
    const gl = canvas.getContext('webgl', { antialias: true, preserveDrawingBuffer: true, stencil: true })!;
    setResPath('res_3d/');
    SceneManager.init(canvas);
    const scene: SceneStruct = SceneManager.createScene('MAIN_SCENE');
    const camera = createSchoolCamera('indexCamera', scene.impl);
    lookAtGround(camera, 0, 0);
    CameraTool.changeCameraOrth(camera, 6, canvas.width, canvas.height);
    scene.addCamera(camera);
    scene.setCurrCamera('indexCamera');
    new SchoolLight(scene.impl);
    scene.active();
    SceneManager.setMainScene(scene);

    const sources = new Map<string, ModelObj>();
    const put = async (fileName: string, path: string, at: number[], turn = 0) => {
        const source = sources.get(fileName);
        const isPerson = path === 'mod/';
        const people = { skeletonAnimOptimize: isPerson, sklaiName: 'mod_student01.sklai' };
        const model = source ? source.clone(fileName)! : scene.insertMesh(fileName, { path, fileName, ...people });
        // Happens before anything is awaited, so simultaneous calls for one file find the source
        // even while it loads. The key is the file name alone, so a name must not be used for two
        // folders.
        if (!source) sources.set(fileName, model);
        model.setPosition(at);
        model.setRotate([0, turn, 0]);
        return model.loadPromise!;
    };
    const colorAt = (x: number, y: number) => {
        const pixel = new Uint8Array(4);
        // WebGL counts rows from the bottom. On a canvas 300 high, y 0 reads row 299.
        gl.readPixels(x, SceneManagerData.canvas.height - 1 - y, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
        return Array.from(pixel);
    };
    window.stage = { scene, render: () => SceneManager.renderLoop(), put, requests, colorAt };
};

/** Imitates phones whose GPU has no textures in vertex shaders and no instancing. */
const weaken = () => {
    // The originals are kept to answer all other questions.
    const { getParameter, getExtension } = WebGLRenderingContext.prototype;
    Object.assign(WebGLRenderingContext.prototype, {
        getParameter(this: WebGLRenderingContext, name: number) {
            return name === this.MAX_VERTEX_TEXTURE_IMAGE_UNITS ? 0 : getParameter.call(this, name);
        },
        getExtension(this: WebGLRenderingContext, name: string) {
            // `null` is WebGL's usual answer for an extension that isn't supported. The cast only
            // satisfies the types.
            return name === 'ANGLE_instanced_arrays' ? null : getExtension.call(this, name as 'OCULUS_multiview');
        },
    });
};

/** Opens a page with the 3D layer on its own canvas, and with the school's light and camera. */
export const openStage = async (width = 390, height = 844, isWeak = false): Promise<Game> => {
    const game = await openPackages(width, height);
    // Must come before `setUp`, because the engine asks for the abilities of the GPU when it is
    // created.
    if (isWeak) await game.page.evaluate(weaken);
    await game.page.evaluate(setUp);
    return game;
};
