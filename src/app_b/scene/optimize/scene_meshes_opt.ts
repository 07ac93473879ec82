import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { Backdrops } from './backdrops';
import { StillMeshes } from './still_meshes';

const lists = new Map<string, SceneMeshesOpt>();

/** The meshes that a scene renders. The 3D engine checks no others in its render loop. */
export class SceneMeshesOpt {
    /** Meshes that aren't drawn in batches: those that can move or change their look, and mirrored ones. */
    readonly _meshes: AbstractMesh[] = [];
    private readonly listed = new Set<AbstractMesh>();
    private readonly still: StillMeshes;
    private readonly candidates = { data: [] as AbstractMesh[], length: 0 };
    private isDirty = true;
    private readonly backdrops?: Backdrops;
    /** Mesh that shows the static meshes as a texture, if they are drawn that way. */
    private backdrop?: AbstractMesh;

    private constructor(readonly scene: SceneStruct) {
        this.still = new StillMeshes(scene.impl);
        this.backdrops = Backdrops.createFor(scene.impl);
        scene.impl.onBeforeRenderObservable.add(() => this.prepare());
        scene.impl.getActiveMeshCandidates = () => this.candidates;
    }

    static get(scene: SceneStruct): SceneMeshesOpt {
        let list = lists.get(scene.name);
        if (list?.scene !== scene) {
            list = new SceneMeshesOpt(scene);
            lists.set(scene.name, list);
        }
        return list;
    }

    /** Adds a mesh. With `standsStill`, it is drawn in a batch, unless it is mirrored. */
    insert(mesh: AbstractMesh | undefined, standsStill = false): void {
        if (!mesh || this.listed.has(mesh) || this.still.has(mesh)) return;
        // Mirrored meshes have reversed faces, so they can't be drawn in a batch.
        if (standsStill && mesh._getWorldMatrixDeterminant() > 0) {
            this.still.add(mesh);
            return;
        }
        this.listed.add(mesh);
        this._meshes.push(mesh);
        this.isDirty = true;
    }

    /**
     * Takes a static mesh out of its batch, so that its look can change, or puts it back. Returns false if the mesh to
     * take out isn't in a batch, or the mesh to put back isn't in the scene.
     */
    setDynamic(mesh: AbstractMesh, isDynamic: boolean): boolean {
        if (isDynamic ? !this.still.delete(mesh) : !this.remove(mesh)) return false;
        this.insert(mesh, !isDynamic);
        return true;
    }

    swap(mesh: AbstractMesh, old: AbstractMesh): void {
        if (!this.listed.has(old)) {
            this.remove(old);
            this.insert(mesh);
            return;
        }
        this.listed.delete(old);
        this.listed.add(mesh);
        this._meshes[this._meshes.indexOf(old)] = mesh;
        this.isDirty = true;
    }

    /** Removes a mesh. Returns whether the scene had it. */
    remove(mesh: AbstractMesh): boolean {
        if (this.still.delete(mesh)) return true;
        if (!this.listed.delete(mesh)) return false;
        this._meshes.splice(this._meshes.indexOf(mesh), 1);
        this.isDirty = true;
        return true;
    }

    /** Chooses the meshes of the frame that is about to be rendered. */
    private prepare(): void {
        const { still, backdrops } = this;
        const camera = this.scene.impl.activeCamera as FreeCamera | null;
        if (!camera) return;
        const backdrop = backdrops?.choose(camera, still);
        const isOther = backdrop !== this.backdrop || (!backdrop && (still.update() || backdrops !== undefined));
        this.backdrop = backdrop;
        if (this.isDirty || isOther) this.collect();
    }

    private collect(): void {
        const { candidates, backdrop, still } = this;
        const { data } = candidates;
        this.isDirty = false;
        data.length = 0;
        if (backdrop) data.push(backdrop);
        // Roughly from front to back, because the GPU skips hidden pixels. The 3D engine sorts the meshes by material,
        // and keeps this order for those with the same material.
        for (const mesh of this._meshes) data.push(mesh);
        if (!backdrop) for (let i = still.carriers.length - 1; i >= 0; i--) data.push(still.carriers[i]);
        candidates.length = data.length;
    }
}
