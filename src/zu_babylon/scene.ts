/*
 * Owns the 3D engine, keeps scenes by name and draws one of them, the main scene, in each frame.
 * `init` must run before the first `createScene`, because scenes are built on the engine it
 * stores. Everything is static: the engine and the scenes are in `SceneManagerData`, while the
 * frame limiter and the callback lists are on the class. For each frame, `getFlushTerm` tells
 * whether to skip it, and `renderLoop` runs the callbacks around the drawing.
 */
import { Scene as StockScene } from '@babylonjs/core/scene';
import { ZUSYS } from 'zu_sys/index';
import { BABYLONLoading } from './babylondownload';
import { SceneRenderFlags } from './base';
import { FactoryEngine } from './base_factory';
import { BabylonLogTool, type Engine } from './render3d/engine';
import { initExtends } from './render3d/extend';
import { SceneStruct } from './scene_struct';
import { addOnce, removeFrom } from './util/call_list';

type Call = () => void;

interface Registry {
    canvas: HTMLCanvasElement;
    engine: Engine;
    mainscene?: SceneStruct;
    readonly sceneMap: Map<string, SceneStruct>;
}

/**
 * The cast hides that `canvas` and `engine` are undefined until `init` has set them.
 */
export const SceneManagerData = { sceneMap: new Map<string, SceneStruct>() } as Registry;

/** The one 3D engine on the game's canvas, and its scenes by name. */
export class SceneManager {
    static FPSLimit = 30;
    static limitFrame = true;
    static lastTime = 0;
    static fpsStartTime = 0;
    static timeByTimes = 0;
    /**
     * Holds this start value until the first full second has been measured.
     */
    static curFPS = 30;
    static readonly beforeRenderCallList: Call[] = [];
    static readonly afterRenderCallList: Call[] = [];

    static init(canvas: HTMLCanvasElement, done?: Call): void {
        initExtends();
        SceneManagerData.canvas = canvas;
        SceneManagerData.engine = FactoryEngine(canvas);
        SceneManagerData.engine.loadingScreen = BABYLONLoading;
        done?.();
    }

    /**
     * A known name returns the existing scene, so callers share it. A new scene is recorded but
     * doesn't become the main one.
     */
    static createScene(name: string): SceneStruct {
        const known = SceneManagerData.sceneMap.get(name);
        if (known) return known;
        const scene = new SceneStruct(name, SceneManagerData.engine);
        scene.impl.useConstantAnimationDeltaTime = false;
        // These limits, in milliseconds, are statics of the stock class and so apply to all
        // scenes, not just to this one.
        StockScene.MinDeltaTime = 16;
        StockScene.MaxDeltaTime = 200;
        SceneManager.recordScene(scene);
        return scene;
    }

    static recordScene(scene: SceneStruct): void {
        // A scene without a name is only reported. It can't be found by name later, and
        // `createScene` would create another one for the same empty name.
        if (scene.name) SceneManagerData.sceneMap.set(scene.name, scene);
        else BabylonLogTool.warn(`SceneStruct Name: ${scene.name} 无效！`);
    }

    /**
     * A name takes precedence over `scene`. If no scene has that name, there is no main scene
     * afterwards, and `renderLoop` draws nothing.
     */
    static setMainScene(scene: SceneStruct, name?: string): void {
        SceneManagerData.mainscene = name ? SceneManagerData.sceneMap.get(name) : scene;
    }

    static disposeScene(name: string): void {
        const scene = SceneManagerData.sceneMap.get(name);
        if (scene) {
            // Cleared first, so that `renderLoop` doesn't go on drawing a disposed scene.
            if (SceneManagerData.mainscene === scene) SceneManagerData.mainscene = undefined;
            scene.dispose();
        }
        SceneManagerData.sceneMap.delete(name);
    }

    static renderOtherScene(name: string): void {
        const scene = SceneManagerData.sceneMap.get(name);
        // The main scene is left out, since `renderLoop` draws it. An unknown name does nothing.
        if (scene !== SceneManagerData.mainscene) scene?.render();
    }

    static registerBeforeRenderCall(call: Call): void {
        addOnce(SceneManager.beforeRenderCallList, call);
    }

    static unregisterBeforeRenderCall(call: Call): void {
        removeFrom(SceneManager.beforeRenderCallList, call);
    }

    static registerAfterRenderCall(call: Call): void {
        addOnce(SceneManager.afterRenderCallList, call);
    }

    static unregisterAfterRenderCall(call: Call): void {
        removeFrom(SceneManager.afterRenderCallList, call);
    }

    /** Draws the main scene. Called by the frame manager in each frame. */
    static renderLoop(): void {
        // Read before the callbacks run, so a callback that switches the main scene takes effect
        // in the next frame.
        const { mainscene, engine } = SceneManagerData;
        // Callbacks run in every call, even if there is no main scene or it is paused.
        for (const call of SceneManager.beforeRenderCallList) call();
        if (mainscene && mainscene.renderFlag !== SceneRenderFlags.pause) {
            engine.beginFrame();
            mainscene.render();
            engine.endFrame();
        }
        for (const call of SceneManager.afterRenderCallList) call();
    }

    /** Returns whether this frame comes too early for the frame rate limit and must be skipped. */
    static getFlushTerm(): boolean {
        // A call that returns false also counts the frame and restarts the interval, so this
        // should be asked just once per frame.
        const now = ZUSYS.Time.now();
        // With a limit of 30, the interval is 33.3 ms: 20 ms after the last accepted frame the
        // result is true, after 34 ms it is false.
        if (SceneManager.limitFrame && now - SceneManager.lastTime < 1000 / SceneManager.FPSLimit) return true;
        SceneManager.timeByTimes += 1;
        // Starts the first measuring period at the first accepted frame.
        SceneManager.fpsStartTime ||= now;
        SceneManager.lastTime = now;
        // The frames accepted during a period become the rate as they are, without division by its
        // exact length: 25 frames counted when 1010 ms have passed give 25.
        if (now - SceneManager.fpsStartTime >= 1000) {
            SceneManager.curFPS = SceneManager.timeByTimes;
            SceneManager.timeByTimes = 0;
            SceneManager.fpsStartTime = now;
        }
        return false;
    }

    static getFPS(): number {
        return SceneManager.curFPS;
    }

    /**
     * Detaches the scene from the canvas. The scene then receives only the events passed to its `onPointer...` methods.
     */
    static formatScenePointerEvent(scene: SceneStruct): void {
        scene.impl.detachControl();
    }

    /**
     * Creates a framebuffer with a 2 x 2 RGBA texture as its colour target. The texture isn't
     * returned, so callers can reach it only through the framebuffer.
     */
    static createFBO(gl: WebGLRenderingContext): WebGLFramebuffer | null {
        const framebuffer = gl.createFramebuffer();
        gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer);
        const texture = gl.createTexture();
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, 2, 2, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
        gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
        // Only the framebuffer is unbound. Texture unit 0 stays active with the new texture bound,
        // which matters to code that relies on earlier bindings.
        gl.bindFramebuffer(gl.FRAMEBUFFER, null);
        return framebuffer;
    }

    /**
     * Only logs; scenes are released through `disposeScene`.
     */
    static beforeSceneDestroy(): void {
        BabylonLogTool.log('destory hook');
    }
}
