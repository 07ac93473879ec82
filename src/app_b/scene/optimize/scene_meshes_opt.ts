import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { ACROSS, Backdrop } from './backdrop';
import { StillMeshes } from './still_meshes';

const lists = new Map<string, SceneMeshesOpt>();

/** The meshes that a scene shows. Nothing else in it is looked at while a picture is drawn. */
export class SceneMeshesOpt {
    /** Those that may move: looked at in every picture, in this order. */
    readonly _meshes: AbstractMesh[] = [];
    private readonly listed = new Set<AbstractMesh>();
    private readonly still: StillMeshes;
    private readonly candidates = { data: [] as AbstractMesh[], length: 0 };
    private isDirty = true;
    private readonly backdrop?: Backdrop;
    private readonly onlyBackdrop: AbstractMesh[];
    /** What stands behind the moving in the last picture. */
    private behind?: AbstractMesh[];

    private constructor(readonly scene: SceneStruct) {
        this.still = new StillMeshes(scene.impl);
        this.backdrop = Backdrop.createFor(scene.impl);
        this.onlyBackdrop = this.backdrop ? [this.backdrop.mesh] : [];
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

    /** A mesh that will never move again costs nothing from then on. */
    insert(mesh: AbstractMesh | undefined, standsStill = false): void {
        if (!mesh || this.listed.has(mesh) || this.still.has(mesh)) return;
        // A mirrored copy has its faces the other way round: it is drawn by itself.
        if (standsStill && mesh._getWorldMatrixDeterminant() > 0) {
            this.still.add(mesh);
            return;
        }
        this.listed.add(mesh);
        this._meshes.push(mesh);
        this.isDirty = true;
    }

    /** Draws a mesh that stood still by itself, so that it can change its looks; or lets it rest again. */
    stir(mesh: AbstractMesh, isStirred: boolean): void {
        if (isStirred ? !this.still.delete(mesh) : !this.remove(mesh)) return;
        this.insert(mesh, !isStirred);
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

    /** Answers whether the mesh was shown. */
    remove(mesh: AbstractMesh): boolean {
        if (this.still.delete(mesh)) return true;
        if (!this.listed.delete(mesh)) return false;
        this._meshes.splice(this._meshes.indexOf(mesh), 1);
        this.isDirty = true;
        return true;
    }

    /** Chooses what the coming picture shows. */
    private prepare(): void {
        const { still, backdrop } = this;
        const camera = this.scene.impl.activeCamera as FreeCamera | null;
        if (!camera) return;
        let behind: AbstractMesh[] = still.carriers;
        if (!backdrop) {
            this.isDirty = still.update() || this.isDirty;
        } else if ((!still.isDirty && backdrop.covers(camera)) || this.drawBackdrop(backdrop, camera)) {
            backdrop.place(camera);
            behind = this.onlyBackdrop;
        }
        if (this.isDirty || behind !== this.behind) this.collect(behind);
    }

    private drawBackdrop(backdrop: Backdrop, camera: FreeCamera): boolean {
        this.isDirty = this.still.update(ACROSS) || this.isDirty;
        return backdrop.draw(camera, this.still.carriers);
    }

    private collect(behind: AbstractMesh[]): void {
        const { data } = this.candidates;
        this.isDirty = false;
        this.behind = behind;
        data.length = 0;
        if (behind === this.onlyBackdrop) data.push(...behind);
        // From near to far, as well as is known: people, then things, the ground last. What is hidden costs nothing.
        for (const mesh of this._meshes) data.push(mesh);
        if (behind !== this.onlyBackdrop) for (let i = behind.length - 1; i >= 0; i--) data.push(behind[i]);
        this.candidates.length = data.length;
    }
}
