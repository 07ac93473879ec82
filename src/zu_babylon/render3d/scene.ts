import '@babylonjs/core/Animations/animatable';
import '@babylonjs/core/Culling/ray';
import type { PickingInfo } from '@babylonjs/core/Collisions/pickingInfo';
import { Matrix } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { IFileRequest } from '@babylonjs/core/Misc/fileRequest';
import { LoadFileError } from '@babylonjs/core/Misc/fileTools';
import { Observable } from '@babylonjs/core/Misc/observable';
import { PrecisionDate } from '@babylonjs/core/Misc/precisionDate';
import type { WebRequest } from '@babylonjs/core/Misc/webRequest';
import { type SceneOptions, Scene as StockScene } from '@babylonjs/core/scene';
import { Engine } from './engine';
import type { OfflineProvider } from './offline_provider';

declare module '@babylonjs/core/node' {
    interface Node {
        /** Id of the model, the same on all of its meshes. Picks return it. */
        rayID?: number;
    }
}

export interface Pick3D extends PickingInfo {
    target?: AbstractMesh;
    rayID?: number;
}

export type PointerKind = 'Down' | 'Move' | 'Up';

const MIN_STEP_MS = 16;
const MAX_STEP_MS = 200;

/** The stock engine's scene, with files loaded through the game's cache. */
export class Scene extends StockScene {
    /** Called for each new hidden source mesh, before its first instance is created. */
    static ZURecordInstancedSource?: (source: Mesh, scene: StockScene) => void;
    /** Creates an instance of a source. Returns undefined to use an ordinary one. */
    static ZUCreateInstancedMesh?: (source: Mesh, scene: StockScene) => AbstractMesh | undefined;

    /** Initial world matrix for the bounding box of an instance. */
    static ZUBoxMatrix = Matrix.Identity();

    declare offlineProvider: OfflineProvider;
    private lastAnimated = 0;

    constructor(engine: Engine, options?: SceneOptions) {
        super(engine, options);
        this.offlineProvider = Engine.ofl;
    }

    pick3D(): Pick3D {
        return this.pickBox(this.pointerX, this.pointerY);
    }

    /**
     * Picks a mesh whose bounding box is hit by the ray through a point of the canvas: the first one found, not the
     * nearest.
     */
    pickBox(x: number, y: number): Pick3D {
        const pick = this.pickWithBoundingInfo(x, y, (mesh) => mesh.isPickable && mesh.isEnabled(), true) as Pick3D;
        pick.target = pick.pickedMesh ?? undefined;
        pick.rayID = pick.target?.rayID;
        return pick;
    }

    /** Processes a pointer event as if it came from the canvas. */
    feedPointer(kind: PointerKind, event: unknown): void {
        (this._inputManager as unknown as Record<`_onPointer${PointerKind}`, (event: unknown) => void>)[
            `_onPointer${kind}`
        ](event);
    }

    /** Limits the time step, so that animations don't jump after a pause. */
    override _animate(step?: number): void {
        const now = PrecisionDate.Now;
        const passed = this.lastAnimated ? now - this.lastAnimated : 0;
        this.lastAnimated = now;
        const bounded = Math.min(MAX_STEP_MS, Math.max(MIN_STEP_MS, passed));
        super._animate(step ?? (this.useConstantAnimationDeltaTime ? undefined : bounded * this.animationTimeScale));
    }

    override _loadFile(
        file: File | string,
        success: (data: string | ArrayBuffer) => void,
        progress?: (event: ProgressEvent) => void,
        offline?: boolean,
        asBytes?: boolean,
        failure?: (request?: WebRequest, error?: LoadFileError) => void,
    ): IFileRequest {
        if (typeof file !== 'string' || file.startsWith('data:')) {
            return super._loadFile(file, success, progress, offline, asBytes, failure);
        }
        let wanted = true;
        const request: IFileRequest = {
            onCompleteObservable: new Observable(),
            abort: () => {
                wanted = false;
            },
        };
        this.offlineProvider
            .read(file)
            .then(
                (data) => wanted && success(data as ArrayBuffer),
                (error) => wanted && failure?.(undefined, new LoadFileError(String(error))),
            )
            .finally(() => request.onCompleteObservable.notifyObservers(request));
        return request;
    }
}
