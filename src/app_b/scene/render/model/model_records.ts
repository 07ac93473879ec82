/*
 * Sorts loaded models into static lists by what they contain. `RenderKind` passes `Record` to the
 * first model of each kind, so copies don't appear here.
 */
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { ModelObj } from 'zu_babylon/model_obj';

/** Models of render objects by content (skeleton, particles, animation or static meshes), for debugging. */
export class ModelRecords {
    /** Position in the loading order, by name. */
    static readonly ClassNameList = new Map<string, number>();
    static readonly SkeletonMeshList: ModelObj[] = [];
    static readonly ParticleMeshList: ModelObj[] = [];
    static readonly AnimationMeshList: ModelObj[] = [];
    /**
     * This list and the next two belong together: the same index stands for the same model.
     */
    static readonly OneStaticMeshNameList: string[] = [];
    static readonly OneStaticMeshList: AbstractMesh[] = [];
    static readonly OneStaticMeshVertexList: number[] = [];
    static readonly OneMoreStaticMeshList: ModelObj[] = [];

    static Record(model: ModelObj): void {
        const { name, meshMap, skeletonMap, particleSysList, animationMap } = model;
        ModelRecords.ClassNameList.set(name, ModelRecords.ClassNameList.size + 1);
        // Independent of the chain below, so a model with a skeleton can also appear in another
        // list.
        if (skeletonMap.size || model.skeletonAnimOptimize) ModelRecords.SkeletonMeshList.push(model);
        // Of these branches, the first match counts: a model with both particles and animations
        // goes to the particles.
        if (particleSysList.length) ModelRecords.ParticleMeshList.push(model);
        else if (animationMap.size) ModelRecords.AnimationMeshList.push(model);
        else if (meshMap.size !== 2) ModelRecords.OneMoreStaticMeshList.push(model);
        else if (!name.includes('schoolbg')) {
            const mesh = [...meshMap.values()][1] as AbstractMesh;
            ModelRecords.OneStaticMeshNameList.push(name);
            ModelRecords.OneStaticMeshList.push(mesh);
            ModelRecords.OneStaticMeshVertexList.push(mesh.getTotalVertices());
        }
    }
}
