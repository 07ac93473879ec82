import type { Material } from '@babylonjs/core/Materials/material';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { SceneMeshesOpt } from 'app_b/scene/optimize/scene_meshes_opt';
import { sharedMaterial } from 'zu_babylon/look/materials';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { OrthCameraAndDirectLightShadowOptimize as shadows } from 'zu_common/scene/oc_and_dl_shadow_opt';
import { RenderShijuan, Shape, ShapeManager } from './shape';

/** The furniture batches of a scene, in the order in which they are searched. */
export class SPSMap {
    /** Main material of the pieces. */
    readonly materail?: Material;
    sps_classroom?: CombineStaticManager;
    sps_dinghall?: CombineStaticManager;
    sps_other?: CombineStaticManager;
    sps_shop?: CombineStaticManager;
    sps_wash?: CombineStaticManager;

    constructor({ impl }: SceneStruct) {
        this.materail = sharedMaterial('BASE', impl);
    }

    get all(): (CombineStaticManager | undefined)[] {
        return [this.sps_classroom, this.sps_dinghall, this.sps_other, this.sps_shop, this.sps_wash];
    }
}

/** A fixed stock of furniture. Visible pieces are drawn together with other furniture of the same shape. */
export class CombineStaticManager {
    static readonly spsMap = new Map<SceneStruct, SPSMap>();
    readonly shapeManagerMap = new Map<string, ShapeManager>();
    readonly shapeArray: Shape[] = [];
    /** Pieces to update with the next change in the batch. */
    readonly changed = new Set<Shape>();
    private isDirty = false;

    /** Creates `counts[i]` pieces of `kinds[i]` as copies of `sources[i]`, which may be removed afterwards. */
    constructor(
        readonly name: string,
        readonly scene: SceneStruct,
        kinds: string[],
        counts: number[],
        sources: TransformNode[],
        private readonly activeMeshesManager: SceneMeshesOpt,
    ) {
        kinds.forEach((kind, i) => {
            this.stock(new ShapeManager(kind), counts[i], sources[i]);
        });
        scene.impl.onAfterRenderObservable.add(() => this.update());
    }

    static Init(scene: SceneStruct): SPSMap {
        const batches = CombineStaticManager.spsMap.get(scene) ?? new SPSMap(scene);
        CombineStaticManager.spsMap.set(scene, batches);
        return batches;
    }

    /** Returns a free piece of this kind, from the first batch that has one. */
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

    private stock(shapes: ShapeManager, count: number, source: TransformNode): void {
        this.shapeManagerMap.set(shapes.shapeName, shapes);
        const Kind = shapes.shapeName === 'RenderShijuan' ? RenderShijuan : Shape;
        for (let i = 0; i < count; i++) {
            const shape = new Kind(source, this, shapes, this.shapeArray.length);
            shapes.addShape(shape);
            this.shapeArray.push(shape);
        }
    }

    /** Marks a piece that has moved, appeared or disappeared. The change is applied after the next render. */
    change(shape: Shape): void {
        this.changed.add(shape);
        this.dirty();
    }

    dirty(): void {
        this.isDirty = true;
    }

    private update(): void {
        if (!this.isDirty) return;
        this.isDirty = false;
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
