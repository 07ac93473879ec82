import { Geometry as StockGeometry } from '@babylonjs/core/Meshes/geometry';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Scene } from '@babylonjs/core/scene';
import type { ResLoader } from './res_loader';

/**
 * Returns the key in the resource cache. It includes the index accessor, since several index lists can use the same
 * vertices.
 */
export const geometryKey = (id: string, indices?: number): string => `${id}${indices ?? ''}`;

/**
 * A geometry shared by many meshes and imports. The resource cache keeps it while a mesh uses it, and for some time
 * after that, so that the next import can reuse it.
 */
export class Geometry extends StockGeometry {
    /** Whether all vertex data is loaded. */
    attrsOK = false;
    private attrsOKListen: (() => void)[] = [];

    constructor(
        id: string,
        scene: Scene,
        private readonly loader: ResLoader,
        readonly zu_indices?: number,
    ) {
        super(id, scene);
    }

    get key(): string {
        return geometryKey(this.id, this.zu_indices);
    }

    attrsOKCall(): void {
        this.attrsOK = true;
        const waiting = this.attrsOKListen;
        this.attrsOKListen = [];
        for (const call of waiting) call();
    }

    /** Calls back once all vertex data is loaded. */
    addAttrsOKListen(call: () => void): void {
        if (this.attrsOK) call();
        else this.attrsOKListen.push(call);
    }

    override applyToMesh(mesh: Mesh): void {
        this.loader.holdGeometry(this.key);
        super.applyToMesh(mesh);
    }

    /** Called by the engine when the last mesh is gone. Only releases the cached geometry. */
    override dispose(): void {
        this.loader.releaseGeometry(this.key);
    }

    /** Frees the vertex data. Called when the resource cache drops the geometry, and after a failed load. */
    destroy(): void {
        super.dispose();
    }
}
