/*
 * Connects a Babylon scene to pointer listeners and to the models placed in it. Down, move and up
 * events enter through `onPointerDown` and its siblings, which hand them to `impl`; `pickCall`,
 * which the base class attaches to the scene's pointer observable in `active()`, then passes them
 * with a pick result to the listener maps. Clicks take a shorter path: `onPointerClick` picks and
 * calls its listeners directly.
 */
import { PointerEventTypes, type PointerInfo } from '@babylonjs/core/Events/pointerEvents';
import type { EventState } from '@babylonjs/core/Misc/observable';
import { FactoryScene3D } from './base_factory';
import { AppendModelObj, type IAppendOpt, type IModelOpt, ModelObj } from './model_obj';
import type { Engine } from './render3d/engine';
import type { Pick3D, Scene } from './render3d/scene';
import { SceneStructBase } from './scene_struct_base';

/** Argument of pointer listeners: the pick, the event and, except for clicks, the engine's event state. */
export interface Scene3DEventInfo<E = unknown> {
    rayInfo: Pick3D;
    e: E;
    s?: EventState;
}
export type SceneListener = (info: Scene3DEventInfo) => void;
/**
 * Each listener is its own key, so adding one twice still gives one call, and removal needs the
 * same function reference.
 */
type Listeners = Map<SceneListener, SceneListener>;

/** Returns the pick result of a down or up event, with the id of the picked model. */
const pickOf = (info: PointerInfo): Pick3D => {
    const pick = info.pickInfo as Pick3D;
    // A miss turns Babylon's null into undefined and leaves `rayID` as it was.
    pick.target = pick.pickedMesh ?? undefined;
    if (pick.target) pick.rayID = pick.target.rayID;
    return pick;
};

/** A scene with models and pointer listeners. */
export class SceneStruct extends SceneStructBase<Scene> {
    readonly lightMap = new Map<string, unknown>();
    readonly appendMeshMap = new Map<string, AppendModelObj>();
    readonly pointerDownListenMap: Listeners = new Map();
    readonly pointerMoveListenMap: Listeners = new Map();
    readonly pointerUpListenMap: Listeners = new Map();
    readonly pointerClickListenMap: Listeners = new Map();

    /**
     * Runs inside the base constructor, before this class's fields exist, so it must not touch the
     * listener maps or `appendMeshMap`.
     */
    protected override create(engine: Engine): Scene {
        const scene = FactoryScene3D(engine);
        scene.renderTargetsEnabled = true;
        return scene;
    }

    /**
     * `pause()` removes this callback by reference, so replacing it while the scene is active
     * would leave the old one attached.
     */
    override pickCall = (info: PointerInfo, state: EventState): void => {
        const notify = (listeners: Listeners, rayInfo: Pick3D) => {
            // Loops over the live map: a listener removed by an earlier one is not called any
            // more, and one added during the loop still is.
            for (const listener of listeners.values()) listener({ rayInfo, e: info, s: state });
        };
        if (info.type === PointerEventTypes.POINTERDOWN) {
            // Without down listeners the event's pick info isn't read at all.
            if (this.pointerDownListenMap.size) notify(this.pointerDownListenMap, pickOf(info));
        } else if (info.type === PointerEventTypes.POINTERMOVE) {
            // Picks once per move event, so the listeners share one result object and see each
            // other's changes to it.
            notify(this.pointerMoveListenMap, this.impl.pick3D());
        } else if (info.type === PointerEventTypes.POINTERUP) {
            notify(this.pointerUpListenMap, pickOf(info));
        }
    };

    addDownListen(listener: SceneListener): void {
        this.pointerDownListenMap.set(listener, listener);
    }

    removeDownListen(listener: SceneListener): void {
        this.pointerDownListenMap.delete(listener);
    }

    addMoveListen(listener: SceneListener): void {
        this.pointerMoveListenMap.set(listener, listener);
    }

    removeMoveListen(listener: SceneListener): void {
        this.pointerMoveListenMap.delete(listener);
    }

    addUpListen(listener: SceneListener): void {
        this.pointerUpListenMap.set(listener, listener);
    }

    removeUpListen(listener: SceneListener): void {
        this.pointerUpListenMap.delete(listener);
    }

    addClickListen(listener: SceneListener): void {
        this.pointerClickListenMap.set(listener, listener);
    }

    removeClickListen(listener: SceneListener): void {
        this.pointerClickListenMap.delete(listener);
    }

    onPointerDown(event: unknown): void {
        this.impl.feedPointer('Down', event);
    }

    onPointerMove(event: unknown): void {
        this.impl.feedPointer('Move', event);
    }

    onPointerUp(event: unknown): void {
        this.impl.feedPointer('Up', event);
    }

    /** Replaceable: the school's scene picks at the position that the GUI reports. */
    onPointerClick = (event: unknown): void => {
        // Neither the render flag nor the pointer observable is consulted, so a paused scene still
        // reports clicks.
        const rayInfo = this.impl.pick3D();
        for (const listener of this.pointerClickListenMap.values()) listener({ rayInfo, e: event });
    };

    importScene(name: string, options: IAppendOpt = {}): void {
        // A second import under the same name replaces the map entry.
        this.appendMeshMap.set(name, new AppendModelObj(name, this, options));
    }

    /**
     * Unlike `importScene`, this records nothing in the scene's maps, so the caller has to keep
     * the returned model.
     */
    insertMesh(name: string, options: IModelOpt = {}): ModelObj {
        return new ModelObj(name, this, options);
    }

    stopAnim(): void {
        this.impl.stopAllAnimations();
    }

    override dispose(): void {
        this.appendMeshMap.clear();
        super.dispose();
    }
}
