/*
 * Holds a Babylon scene and its cameras, and moves it between the states pause, active and
 * dispose. A scene starts paused and needs `addCamera`, `setCurrCamera` and then `active()`, in
 * this order, before `render()` draws anything. The observer fields are replaceable callbacks for
 * state and camera changes, while the two call lists run around each drawn frame. Dispose is
 * final: neither `active()` nor `pause()` leaves that state.
 */
import type { Camera } from '@babylonjs/core/Cameras/camera';
import { Constants } from '@babylonjs/core/Engines/constants';
import type { PointerInfo } from '@babylonjs/core/Events/pointerEvents';
import type { EventState } from '@babylonjs/core/Misc/observable';
import type { Scene as StockScene } from '@babylonjs/core/scene';
import { SceneRenderFlags } from './base';
import { FactorySceneGUI } from './base_factory';
import type { Engine } from './render3d/engine';
import { addOnce, removeFrom } from './util/call_list';

type CameraCall = (camera?: Camera) => void;

/** A named scene with its cameras, drawn only while it is active. */
export class SceneStructBase<S extends StockScene = StockScene> {
    readonly impl: S;
    renderFlag: SceneRenderFlags = SceneRenderFlags.pause;
    camera?: Camera;
    readonly cameraMap = new Map<string, Camera>();
    readonly beforeRenderCallList: ((scene: this) => void)[] = [];
    readonly afterRenderCallList: ((scene: this) => void)[] = [];

    activeObserver: CameraCall = () => console.warn(`Scene ${this.name} active!`);
    disposeObserver: CameraCall = () => console.warn(`Scene ${this.name} dispose!`);
    changeCameraObserver: CameraCall = () => console.log(`Scene ${this.name} camera change!`);
    removeCameraObserver: CameraCall = () => console.log(`Scene ${this.name} camera change!`);

    pickCall = (_info: PointerInfo, _state: EventState): void => {};

    constructor(
        readonly name: string,
        readonly engine: Engine,
    ) {
        // Calls the subclass's override, if there is one, before the subclass's own fields are
        // initialised.
        this.impl = this.create(engine);
    }

    protected create(engine: Engine): S {
        return FactorySceneGUI(engine) as S;
    }

    render(): void {
        if (this.renderFlag !== SceneRenderFlags.active) return;
        const { engine } = this;
        engine.disableScissor();
        // A call that unregisters itself here shifts the list under the loop: with [a, b, c], if a
        // removes itself, c comes next and b misses this frame.
        for (const call of this.beforeRenderCallList) call(this);
        // Set after the calls above, since they may have changed the alpha mode.
        engine.setAlphaMode(Constants.ALPHA_DISABLE);
        this.impl.render();
        // Comes before the after-render calls, so that they start from the reset state and not
        // from what the scene left.
        engine.resetGL();
        for (const call of this.afterRenderCallList) call(this);
    }

    active(): void {
        // Without a current camera this returns silently, and the scene stays undrawn.
        if (!this.camera || this.renderFlag === SceneRenderFlags.dispose) return;
        this.renderFlag = SceneRenderFlags.active;
        const { onPointerObservable } = this.impl;
        // Keeps a repeated `active()` from attaching `pickCall` twice, though `activeObserver` is
        // still called again.
        if (!onPointerObservable.hasObservers()) onPointerObservable.add(this.pickCall);
        this.activeObserver(this.camera);
    }

    pause(): void {
        if (this.renderFlag !== SceneRenderFlags.dispose) this.renderFlag = SceneRenderFlags.pause;
        this.impl.onPointerObservable.removeCallback(this.pickCall);
    }

    addCamera(camera: Camera): void {
        // Cameras are keyed by their own name, so a second one with the same name takes the first
        // one's place.
        this.cameraMap.set(camera.name, camera);
    }

    setCurrCamera(name: string): void {
        const camera = this.cameraMap.get(name);
        if (!camera) {
            console.warn(`SceneStruct.setCurrCamera：目标场景没有Name为${name}的相机`);
            // An unknown name leaves the current camera in use.
            return;
        }
        this.camera = camera;
        this.impl.activeCamera = camera;
        this.changeCameraObserver(camera);
    }

    removeCamera(name: string): void {
        const camera = this.cameraMap.get(name);
        if (!camera) return;
        if (camera === this.camera) {
            // Told before the camera is cleared and disposed, so the observer can still use it.
            this.removeCameraObserver(camera);
            this.camera = undefined;
            // Drawing stops with the loss of the current camera; it takes `setCurrCamera` and
            // `active()` to resume.
            this.renderFlag = SceneRenderFlags.pause;
        }
        this.cameraMap.delete(name);
        camera.dispose();
    }

    dispose(): void {
        // Goes first, while `impl` and the camera still exist.
        this.disposeObserver(this.camera);
        this.impl.dispose();
        this.camera = undefined;
        this.renderFlag = SceneRenderFlags.dispose;
    }

    registerBeforeRenderCall(call: (scene: this) => void): void {
        addOnce(this.beforeRenderCallList, call);
    }

    unregisterBeforeRenderCall(call: (scene: this) => void): void {
        removeFrom(this.beforeRenderCallList, call);
    }

    registerAfterRenderCall(call: (scene: this) => void): void {
        addOnce(this.afterRenderCallList, call);
    }

    unregisterAfterRenderCall(call: (scene: this) => void): void {
        removeFrom(this.afterRenderCallList, call);
    }
}
