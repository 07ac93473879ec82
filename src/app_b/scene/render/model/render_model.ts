import type { Animation } from '@babylonjs/core/Animations/animation';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { SceneMeshesOpt } from 'app_b/scene/optimize/scene_meshes_opt';
import { ModelObj } from 'zu_babylon/model_obj';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { ModelRecords } from './model_records';

/** What a render object can hang on. */
export type Followed = TransformNode | ModelObj | null | undefined;

/** For what a kind can't do. */
export const notImplemented = (): never => {
    throw new Error('Method not implemented.');
};

/** One kind of render object: its file, read once, and those objects that nobody needs at the moment. */
export class RenderKind {
    count = 0;
    readonly free: RenderModel[] = [];
    private source?: ModelObj;

    constructor(
        readonly name: string,
        private readonly path: string,
        private readonly isEffect: boolean,
        /** People share their movements. */
        private readonly skeletonAnimOptimize = false,
    ) {}

    /** The first one shows the file's own model, the others copies of it. */
    nextModel(scene: SceneStruct): ModelObj {
        this.count++;
        if (this.source) return this.source.clone(`${this.name}_${this.count}`)!;
        const { name, path, isEffect, skeletonAnimOptimize } = this;
        const source = new ModelObj(name, scene, { fileName: name, path, isEffect, skeletonAnimOptimize });
        source.setEnabled(false);
        source.whenLoaded(ModelRecords.Record);
        this.source = source;
        return source;
    }
}

/**
 * Something small that comes and goes and hangs on another node: an effect, a lamp. It is never destroyed, but taken up
 * again by the next who needs one.
 */
export class RenderModel extends ModelRecords {
    /** Another one for each use, so that nobody can take back what belongs to the next owner. */
    rdIndex = 0;
    parentName?: string;
    /** Told when it has been given back, by whomever. */
    onRecycle?: () => void;
    protected readonly model: ModelObj;
    private readonly anchor: TransformNode;
    private meshList?: SceneMeshesOpt;
    private isUsed = false;
    private uses = 0;
    private followed: Followed;

    constructor(
        protected readonly kind: RenderKind,
        protected readonly scene: SceneStruct,
    ) {
        super();
        this.model = kind.nextModel(scene);
        this.anchor = new TransformNode(`${this.model.name}_place`, scene.impl);
        this.model.setParentNode(this.anchor);
        this.model.whenLoaded(() => this.loaded());
    }

    /** Whoever taps on it means what lies below, unless its kind knows better. */
    protected loaded(): void {
        for (const mesh of this.meshes) mesh.isPickable = false;
    }

    /** Whether it can be seen: its file may still be on the way. */
    get isThere(): boolean {
        return this.model.isLoaded;
    }

    get isInUse(): boolean {
        return this.isUsed;
    }

    protected get meshes() {
        return this.model.rootImpl?.getChildMeshes() ?? [];
    }

    use(index: number, followed: Followed, meshList: SceneMeshesOpt): void {
        this.rdIndex = index;
        this.meshList = meshList;
        this.isUsed = true;
        this.tempSetParent(followed);
        this.rdEnable(true);
    }

    /** Goes with another node from now on, or with none. */
    tempSetParent(followed: Followed): void {
        const use = ++this.uses;
        this.followed = followed;
        if (!(followed instanceof ModelObj)) {
            this.parentName = followed?.name;
            this.anchor.parent = followed ?? null;
            return;
        }
        this.parentName = followed.rootImpl?.id ?? followed.name;
        followed.whenLoaded(({ rootImpl }) => {
            if (use === this.uses) this.anchor.parent = rootImpl ?? null;
        });
    }

    isOn(node: Followed): boolean {
        return !!node && this.followed === node;
    }

    rdgetPosition(): number[] {
        const root = this.model.rootImpl;
        if (!root) return [0, 0, 0];
        root.computeWorldMatrix(true);
        return root.absolutePosition.asArray();
    }

    rdPosition(x: number, y: number, z: number): void {
        this.anchor.position.set(x, y, z);
    }

    rdRotation(x: number, y: number, z: number): void {
        this.anchor.rotation.set(x, y, z);
    }

    rdScaling(x: number, y: number, z: number): void {
        this.anchor.scaling.set(x, y, z);
    }

    rdEnable(isEnabled: boolean): void {
        this.model.setEnabled(isEnabled);
        this.model.whenLoaded(() => {
            // Since then it may have been switched again.
            if (this.model.isEnabled !== isEnabled) return;
            for (const mesh of this.meshes) {
                if (isEnabled) this.meshList?.insert(mesh);
                else this.meshList?.remove(mesh);
            }
        });
    }

    rdAnimation(_type: number, _animation?: Animation): void {
        notImplemented();
    }

    rdAnimationEnd(_value: unknown): void {
        notImplemented();
    }

    rdState(_name: string): void {
        notImplemented();
    }

    /** Stands for itself, hidden, and where it stood at first. */
    tempResetParent(): void {
        this.tempSetParent(null);
        this.rdPosition(0, 0, 0);
        this.rdRotation(0, 0, 0);
        this.rdScaling(1, 1, 1);
        this.rdEnable(false);
    }

    /** Gives it back. A second time does nothing. */
    recycle(): void {
        if (!this.isUsed) return;
        this.isUsed = false;
        this.tempResetParent();
        this.kind.free.push(this);
        this.onRecycle?.();
    }
}
