import type { SceneMeshesOpt } from 'app_b/scene/optimize/scene_meshes_opt';
import type { ModelObj } from 'zu_babylon/model_obj';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { OrthCameraAndDirectLightShadowOptimize as shadows } from 'zu_common/scene/oc_and_dl_shadow_opt';
import { Shape, ShapeManager } from './shape';

/** The batches of a scene, in the order in which they are asked. */
export class SPSMap {
    sps_classroom?: CombineStaticManager;
    sps_dinghall?: CombineStaticManager;
    sps_other?: CombineStaticManager;
    sps_shop?: CombineStaticManager;
    sps_wash?: CombineStaticManager;

    get all(): (CombineStaticManager | undefined)[] {
        return [this.sps_classroom, this.sps_dinghall, this.sps_other, this.sps_shop, this.sps_wash];
    }
}

/** One kind of furniture: what it is called, how many pieces there are, and the model that they are copies of. */
export type ShapeSource = [name: string, count: number, model: ModelObj];

/**
 * A fixed stock of furniture. Its pieces are drawn together with all of their shape that stand in the school, in one
 * call, and only those that the camera sees. Nothing is done for them in a picture before which none has changed.
 */
export class CombineStaticManager {
    static readonly spsMap = new Map<SceneStruct, SPSMap>();
    readonly shapeManagerMap = new Map<string, ShapeManager>();
    /** Once all pieces are there, the models that they are copies of may go. */
    readonly ready: Promise<unknown>;
    private readonly changed = new Set<Shape>();

    constructor(
        readonly name: string,
        scene: SceneStruct,
        sources: ShapeSource[],
        private readonly activeMeshesManager: SceneMeshesOpt,
    ) {
        this.ready = Promise.all(sources.flatMap((source) => this.stock(source)));
        scene.impl.onAfterRenderObservable.add(() => this.update());
    }

    static Init(scene: SceneStruct): SPSMap {
        const batches = CombineStaticManager.spsMap.get(scene) ?? new SPSMap();
        CombineStaticManager.spsMap.set(scene, batches);
        return batches;
    }

    /** A free piece of any batch of the scene. */
    static get(kind: string, index: number, scene: SceneStruct): Shape | undefined {
        for (const batch of CombineStaticManager.spsMap.get(scene)?.all ?? []) {
            const shape = batch?.get(kind, index);
            if (shape) return shape;
        }
        return undefined;
    }

    get(kind: string, index: number): Shape | undefined {
        const shape = this.shapeManagerMap.get(kind)?.get();
        if (shape) shape.rdIndex = index;
        return shape;
    }

    private stock([kind, count, model]: ShapeSource): (Promise<ModelObj> | undefined)[] {
        const manager = new ShapeManager(kind);
        this.shapeManagerMap.set(kind, manager);
        return Array.from({ length: count }, (_, i) => {
            const copy = model.clone(`${kind}_${i}`)!;
            manager.addShape(new Shape(copy, manager, (moved) => this.changed.add(moved)));
            return copy.loadPromise;
        });
    }

    private update(): void {
        if (this.changed.size === 0) return;
        for (const shape of this.changed) this.place(shape);
        this.changed.clear();
        shadows.dirty();
    }

    private place(shape: Shape): void {
        for (const mesh of shape.meshes) {
            this.activeMeshesManager.remove(mesh);
            shadows.removeMesh(mesh);
            if (!shape.isVisible) continue;
            mesh.unfreezeWorldMatrix();
            mesh.computeWorldMatrix(true);
            mesh.freezeWorldMatrix();
            this.activeMeshesManager.insert(mesh, true);
            shadows.addDeltaMesh(mesh);
        }
    }
}
