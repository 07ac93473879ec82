import { Geometry as StockGeometry } from '@babylonjs/core/Meshes/geometry';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Scene } from '@babylonjs/core/scene';
import type { ResLoader } from './res_loader';

/** Its name in the resource cache: several lists of indices can draw one list of vertices. */
export const geometryKey = (id: string, indices?: number): string => `${id}${indices ?? ''}`;

/**
 * A geometry that many meshes and imports share. It is held in the resource cache while a mesh uses it; then the cache
 * keeps it as long as it can afford to, and the next import finds it there.
 */
export class Geometry extends StockGeometry {
    /** Whether all of its vertices have come. */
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

    /** Calls once all vertices are there. */
    addAttrsOKListen(call: () => void): void {
        if (this.attrsOK) call();
        else this.attrsOKListen.push(call);
    }

    override applyToMesh(mesh: Mesh): void {
        this.loader.holdGeometry(this.key);
        super.applyToMesh(mesh);
    }

    /** The engine calls this when the last mesh is gone. */
    override dispose(): void {
        this.loader.releaseGeometry(this.key);
    }

    /** Called when the resource cache lets go. */
    destroy(): void {
        super.dispose();
    }
}
