import type { Animation } from '@babylonjs/core/Animations/animation';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { SceneMeshesOpt } from 'app_b/scene/optimize/scene_meshes_opt';
import { ModelObj } from 'zu_babylon/model_obj';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { ModelRecords } from './model_records';

/** Node or model to which a render object can be attached. */
export type Followed = TransformNode | ModelObj | null | undefined;

/** Throws an error. Stands in for methods that a class doesn't support. */
export const notImplemented = (): never => {
    throw new Error('Method not implemented.');
};

/** A kind of render object, with its file and its unused objects. */
export class RenderKind {
    count = 0;
    readonly free: RenderModel[] = [];
    private source?: ModelObj;

    constructor(
        readonly name: string,
        private readonly path: string,
        private readonly isEffect: boolean,
        /** Whether the models share their skeleton animations, as people do. */
        private readonly skeletonAnimOptimize = false,
    ) {}

    /** Returns the original model for the first object, and copies of it for the others. */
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
 * Object that is attached to a node for a while, such as an effect or a light. After use, it returns to a pool instead
 * of being destroyed.
 */
export class RenderModel extends ModelRecords {
    /**
     * Number of the current use. It changes with each use, so that an earlier owner can't return the object while the
     * next one uses it.
     */
    rdIndex = 0;
    parentName?: string;
    /** Called when the object has returned to its pool. */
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

    /** Called when the model is loaded. By default, taps pass through it to what lies behind. */
    protected loaded(): void {
        for (const mesh of this.meshes) mesh.isPickable = false;
    }

    /** Whether the model is loaded. */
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

    /** Attaches the object to another node, or to none. */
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
            // The object may have been shown or hidden again while its model was loading.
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

    /** Detaches and hides the object, and resets its transform. */
    tempResetParent(): void {
        this.tempSetParent(null);
        this.rdPosition(0, 0, 0);
        this.rdRotation(0, 0, 0);
        this.rdScaling(1, 1, 1);
        this.rdEnable(false);
    }

    /** Returns the object to its pool. Does nothing if it isn't in use. */
    recycle(): void {
        if (!this.isUsed) return;
        this.isUsed = false;
        this.tempResetParent();
        this.kind.free.push(this);
        this.onRecycle?.();
    }
}
