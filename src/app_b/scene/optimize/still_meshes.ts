import type { Camera } from '@babylonjs/core/Cameras/camera';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Scene } from '@babylonjs/core/scene';
import { StillKind, type View } from './still_kind';

/**
 * Distance beyond the view, in world units, within which meshes are drawn too. Smaller camera movements need no update.
 */
const MARGIN = 3;

const createView = (): View => ({ axes: new Float32Array(6), left: 0, right: 0, low: 0, high: 0 });

/** Returns the key of the mesh's batch. All meshes in a batch have the same shape and material. */
function keyOf(mesh: AbstractMesh): unknown {
    if (mesh instanceof InstancedMesh) return mesh.sourceMesh;
    return `${mesh.name}/${mesh.material?.name}/${mesh.getTotalVertices()}`;
}

/**
 * Draws static meshes in batches. The lists of visible instances are only updated when a mesh is added or removed, or
 * when the camera's view leaves the area that they cover.
 */
export class StillMeshes {
    /** Meshes that draw the instances in view. */
    readonly carriers: AbstractMesh[] = [];
    private readonly kinds = new Map<unknown, StillKind>();
    /** Whether a mesh has been added or removed since the last update. */
    isDirty = true;
    private readonly view = createView();
    /** Area whose instances the carriers draw. */
    private readonly chosen = createView();

    constructor(private readonly scene: Scene) {}

    add(mesh: AbstractMesh): void {
        const key = keyOf(mesh);
        let kind = this.kinds.get(key);
        if (!kind) {
            kind = new StillKind(mesh instanceof InstancedMesh ? mesh.sourceMesh : (mesh as Mesh));
            this.kinds.set(key, kind);
        }
        kind.add(mesh);
        this.isDirty = true;
    }

    has(mesh: AbstractMesh): boolean {
        return !!this.kinds.get(keyOf(mesh))?.has(mesh);
    }

    /** Removes a mesh from its batch. Returns whether it was in one. */
    delete(mesh: AbstractMesh): boolean {
        const wasThere = !!this.kinds.get(keyOf(mesh))?.delete(mesh);
        this.isDirty ||= wasThere;
        return wasThere;
    }

    /**
     * Updates the carriers if necessary. Returns whether they were updated.
     *
     * @param growth factor for the width and height of the camera's view
     */
    update(growth = 1): boolean {
        const camera = this.scene.activeCamera;
        if (!camera) return false;
        this.updateView(camera, growth);
        const { view, chosen } = this;
        const isInside =
            view.left >= chosen.left &&
            view.right <= chosen.right &&
            view.low >= chosen.low &&
            view.high <= chosen.high;
        if (isInside && !this.isDirty) return false;
        this.isDirty = false;
        chosen.axes.set(view.axes);
        chosen.left = view.left - MARGIN;
        chosen.right = view.right + MARGIN;
        chosen.low = view.low - MARGIN;
        chosen.high = view.high + MARGIN;
        this.carriers.length = 0;
        for (const kind of this.kinds.values()) {
            const carrier = kind.choose(chosen);
            if (carrier) this.carriers.push(carrier);
        }
        return true;
    }

    private updateView(camera: Camera, growth: number): void {
        const { m } = camera.computeWorldMatrix();
        const { view } = this;
        const { axes } = view;
        for (let i = 0; i < 3; i++) {
            axes[i] = m[i];
            axes[3 + i] = m[4 + i];
        }
        const across = m[12] * axes[0] + m[13] * axes[1] + m[14] * axes[2];
        const up = m[12] * axes[3] + m[13] * axes[4] + m[14] * axes[5];
        view.left = across + (camera.orthoLeft ?? 0) * growth;
        view.right = across + (camera.orthoRight ?? 0) * growth;
        view.low = up + (camera.orthoBottom ?? 0) * growth;
        view.high = up + (camera.orthoTop ?? 0) * growth;
    }
}
