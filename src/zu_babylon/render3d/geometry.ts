import { Geometry as StockGeometry } from '@babylonjs/core/Meshes/geometry';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Scene } from '@babylonjs/core/scene';
import type { ResLoader } from './res_loader';

/**
 * A geometry that many meshes and imports share. It is held in the resource cache while a mesh uses it; then the cache
 * keeps it as long as it can afford to, and the next import finds it there.
 */
export class Geometry extends StockGeometry {
    constructor(
        key: string,
        scene: Scene,
        private readonly loader: ResLoader,
    ) {
        super(key, scene);
    }

    override applyToMesh(mesh: Mesh): void {
        this.loader.holdGeometry(this.id);
        super.applyToMesh(mesh);
    }

    /** The engine calls this when the last mesh is gone. */
    override dispose(): void {
        this.loader.releaseGeometry(this.id);
    }

    /** Called when the resource cache lets go. */
    destroy(): void {
        super.dispose();
    }
}
