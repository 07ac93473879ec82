/*
 * Turns the settings in `effectForms` into pooled effects. Registration puts a factory for each
 * name into `ModelManager`, which takes a spare effect or builds one, hands it the request, and
 * then calls `use`. `use` places the effect and starts its clips, whose end leads to the owner's
 * callback, to `recycle`, or to nothing if the effect loops. Tap data, icons and the ring need the
 * meshes, so `loaded` sets them up, and `use` renews the tap data.
 */
import type { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { SceneMeshesOpt } from 'app_b/scene/optimize/scene_meshes_opt';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { CircleProgress } from '../export_interface/circle_progress';
import { cellOffset, EnumEffectState } from '../export_interface/icon_cells';
import { EnumInstanceID } from '../export_interface/instance_control';
import { ModelManager, type RenderRequest } from '../model/model_manager';
import { type Followed, RenderKind, RenderModel } from '../model/render_model';
import { type EffectForm, effectForms } from './effects';
import { createRingFilling } from './ring_filling';

/** Data for a tap on a mesh: the event, the effect, and the node that carries the effect. */
export interface PickRecord {
    pickEventKey: string;
    parentName?: string;
    rdIndex: number;
    modelName: string;
}

declare module '@babylonjs/core/Meshes/abstractMesh' {
    interface AbstractMesh {
        _I_PICK?: PickRecord;
    }
}

/** Rendering group of progress bars, which are drawn over everything else. */
const IN_FRONT = 2;
const AUTO_RETURN_MS = 2000;

/** An effect of any kind, with the settings in `effectForms`. */
export class RenderEffect extends RenderModel {
    private readonly form: EffectForm;
    private request: RenderRequest = {};
    private state?: string;
    private ring?: AbstractMesh;
    private filling?: AnimationGroup;
    private returning?: ReturnType<typeof setTimeout>;

    constructor(kind: RenderKind, scene: SceneStruct) {
        super(kind, scene);
        this.form = effectForms[kind.name as keyof typeof effectForms];
        this.state = this.form.icon?.state;
    }

    /**
     * Replaces the whole request, so that nothing of the previous owner's remains. Must run before
     * `use`, because `start` reads it.
     */
    setRequest(request: RenderRequest): this {
        this.request = request;
        return this;
    }

    override use(index: number, followed: Followed, meshList: SceneMeshesOpt): void {
        super.use(index, followed, meshList);
        const { scale = 1, at = [0, 0, 0] } = this.form;
        // Set with each use, because returning to the pool resets the transform.
        this.rdScaling(scale, scale, scale);
        this.rdPosition(...(at as [number, number, number]));
        // The tap data holds the new index and parent, which `super.use` has just set. If the file
        // is still loading, `loaded` does this later.
        if (this.model.isLoaded) this.markMeshes();
        else if (this.form.play === 'once') this.endIfLate(index);
        this.start();
    }

    /** Ends the effect if its file is late, so that the owner doesn't wait. Only for effects that play once. */
    private endIfLate(index: number): void {
        this.model.ifLate(() => {
            // The effect may have been returned and reused meanwhile. If it was waiting as use 7
            // and is now use 8, the check for 7 does nothing.
            if (this.isInUse && this.rdIndex === index) this.end();
        });
    }

    protected override loaded(): void {
        if (this.form.hasRing) this.addRing();
        this.markMeshes();
        this.showPictures();
        // The effect may already be back in its pool, for example after `prepare`, and must not
        // move there.
        if (this.isInUse) this.model.restartAllParticle();
        else this.model.stopAnim();
    }

    override rdState(name: string): void {
        if (!this.form.icon) super.rdState(name);
        // Kept because the meshes may not be loaded yet; `loaded` then shows it.
        this.state = name;
        this.showPictures();
    }

    private markMeshes(): void {
        const { pick } = this.form;
        const { rdIndex, parentName, kind } = this;
        for (const mesh of this.meshes) {
            mesh.isPickable = pick !== undefined;
            if (pick) mesh._I_PICK = { pickEventKey: pick, parentName, rdIndex, modelName: kind.name };
        }
    }

    private showPictures(): void {
        const { icon, frame } = this.form;
        if (icon) this.showPicture(icon.mesh, this.state);
        if (frame) this.showPicture(frame.mesh, frame.state);
    }

    private showPicture(instanceID: string, state = ''): void {
        const mesh = this.findMesh(instanceID);
        // Changes the vector of this instance in place. A name that isn't in the atlas shows cell
        // 0; cell 10, for instance, gives (0.25, 0.75).
        mesh?.instancedBuffers.a_offset.set(...cellOffset(EnumEffectState[state] ?? 0));
    }

    private findMesh(instanceID: string): AbstractMesh | undefined {
        return this.meshes.find(({ metadata }) => metadata?.instanceID === instanceID);
    }

    private start(): void {
        const { play, clips = [this.kind.name] } = this.form;
        clearTimeout(this.returning);
        if (this.request.autoReturn) this.returning = setTimeout(() => this.recycle(), AUTO_RETURN_MS);
        this.model.restartAllParticle();
        this.ring?.instancedBuffers.a_progress.set(0, 0);
        if (!play && !this.form.clips) return;
        // `recycle` only pauses a loop, so its animation still counts as started and continues
        // here instead of beginning again.
        const isContinued = play === 'loop' && this.model.animation?.isStarted;
        if (isContinued) this.model.restartAllAnim();
        else this.play(clips, 0);
    }

    /** Plays the clips one after the other, from index `at` on. */
    private play(clips: string[], at: number): void {
        const { play, speed: usual = 1, hasRing } = this.form;
        const isLast = at === clips.length - 1;
        // For `eff_bar01`, clip 0 plays at the usual speed 1, clip 1 at the requested speed, and
        // clip 2 at 1 again. A requested speed of 0 or none counts as 1.
        const speed = hasRing && at === 1 ? this.request.speed || 1 : usual;
        const endCall = isLast ? () => this.end() : () => this.play(clips, at + 1);
        const isLoop = isLast && play !== 'once';
        // `goEnd` and `goBegin` show the beginning of the clip immediately.
        this.model.setAnim({ animName: clips[at], isLoop, speed, endCall, goEnd: true, goBegin: true });
        if (hasRing && at === 1) this.filling?.start(false, speed);
    }

    private end(): void {
        const { play, notifiesEnd } = this.form;
        if (notifiesEnd) (this.request.option as (() => void) | undefined)?.();
        else if (play === 'once') this.recycle();
    }

    /** Adds a ring to the first progress bar. Copies of that bar already have one. */
    private addRing(): void {
        let ring = this.findMesh(EnumInstanceID.progress);
        if (!ring) {
            const root = this.model.rootImpl!;
            ring = CircleProgress.create('ring', this.scene.impl);
            ring.parent = root.getDescendants(false, ({ name }) => name === 'ring')[0] ?? root;
        }
        this.ring = ring;
        this.filling = createRingFilling(ring);
        for (const mesh of this.meshes) {
            // Instances take their rendering group from their source mesh, so it is set there.
            // Meshes without a source keep theirs.
            const { sourceMesh } = mesh as AbstractMesh & { sourceMesh?: AbstractMesh };
            if (sourceMesh) sourceMesh.renderingGroupId = IN_FRONT;
        }
    }

    override recycle(): void {
        if (!this.isInUse) return;
        // Otherwise the timer of this use could end the next one early.
        clearTimeout(this.returning);
        if (this.form.play === 'loop') this.model.pauseAllAnim();
        else this.model.stopAnim();
        this.filling?.stop();
        this.model.stopAllParticle();
        super.recycle();
    }
}

/** Registers all effects of the school. */
export function registerEffects(): void {
    for (const [name, form] of Object.entries(effectForms)) {
        const kind = new RenderKind(name, `${name}/`, true);
        let only: RenderEffect | undefined;
        ModelManager.registFactory(name, (scene, request) => {
            // Must come before the pool is searched: the effect taken from its previous owner is
            // then the one handed out again, so no second one is created.
            if (form.isSingle) only?.recycle();
            const spare = kind.free.pop() as RenderEffect | undefined;
            // `count` grows when an effect is created, so it is still 0 at the first request.
            if (form.isOnly && kind.count) console.warn(`repeat ${spare ? 'used' : 'creat'} only model ${name}`);
            const effect = spare ?? new RenderEffect(kind, scene);
            only = effect;
            return effect.setRequest(request);
        });
    }
}
