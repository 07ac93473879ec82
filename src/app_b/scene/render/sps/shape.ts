import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { copyPiece } from 'zu_babylon/model_copy';
import { ModelObj } from 'zu_babylon/model_obj';
import { type Followed, notImplemented } from '../model/render_model';
import type { CombineStaticManager } from './combine_static_manager';

type Vector = [x: number, y: number, z: number];

/** A piece of furniture from a batch. Its owner takes it, places it and returns it. */
export class Shape {
    rdIndex = 0;
    parentName?: string;
    private position: Vector = [0, 0, 0];
    private rotation: Vector = [0, 0, 0];
    private scaling: Vector = [1, 1, 1];
    private isShown = false;
    /** Place in the world to which the piece's own position is added while it follows no node. */
    protected origin: Vector = [0, 0, 0];
    /** Node with the piece's transform in the world. */
    protected readonly place: TransformNode;
    readonly meshes: AbstractMesh[];
    private stopFollowing?: () => void;
    private followed?: TransformNode;

    constructor(
        source: TransformNode,
        protected readonly spsManager: CombineStaticManager,
        private readonly shapeManager: ShapeManager,
        /** Index of the piece in its batch. */
        readonly spsIndex: number,
    ) {
        this.place = new TransformNode(`${spsManager.name}_${spsIndex}`, source.getScene());
        copyPiece(source, this.place);
        this.meshes = this.place.getChildMeshes();
    }

    get isVisible(): boolean {
        return this.isShown;
    }

    set scale(value: number) {
        this.rdScaling(value, value, value);
    }

    rdPosition(...position: Vector): void {
        this.position = position;
        this.settle();
    }

    rdRotation(...rotation: Vector): void {
        this.rotation = rotation;
        this.settle();
    }

    rdScaling(...scaling: Vector): void {
        this.scaling = scaling;
        this.settle();
    }

    rdEnable(isShown: boolean): void {
        if (this.isShown === isShown) return;
        this.isShown = isShown;
        this.spsManager.change(this);
    }

    getPosition(): number[] {
        return this.place.position.asArray();
    }

    rdUesd(name: string): void {
        this.parentName = name;
    }

    /** Follows another node from now on, or none. */
    tempSetParent(parent: Followed): void {
        this.stopFollowing?.();
        this.followed = (parent instanceof ModelObj ? parent.rootImpl : parent) ?? undefined;
        const moves = this.followed?.onAfterWorldMatrixUpdateObservable;
        const observer = moves?.add(() => this.settle());
        this.stopFollowing = () => observer?.remove();
        this.followed?.computeWorldMatrix(true);
        this.settle();
    }

    /**
     * Updates the transform. The piece's own position is added along the axes of the world, regardless of the followed
     * node's rotation.
     */
    private settle(): void {
        const { place, followed } = this;
        const at = followed?.absolutePosition.asArray() ?? this.origin;
        const turn = followed?.absoluteRotationQuaternion.toEulerAngles().asArray() ?? [0, 0, 0];
        const size = followed?.absoluteScaling.asArray() ?? [1, 1, 1];
        const isMoved = [
            move(place.position, this.position, (value, k) => value + at[k]),
            move(place.rotation, this.rotation, (value, k) => value + turn[k]),
            move(place.scaling, this.scaling, (value, k) => value * size[k]),
        ].includes(true);
        if (isMoved) this.spsManager.change(this);
    }

    rdReset(): void {
        this.stopFollowing?.();
        this.stopFollowing = undefined;
        this.followed = undefined;
        this.rdEnable(false);
    }

    recycle(): void {
        this.rdReset();
        this.shapeManager.addShape(this);
    }

    // Not supported: furniture has no animations or states, and returns to its batch instead of being destroyed.
    rdAnimation = notImplemented;
    rdAnimationEnd = notImplemented;
    rdState = notImplemented;
    rdDestroy = notImplemented;
}

/** An exam paper. Its position is absolute, and drawn with the next change in the batch. */
export class RenderShijuan extends Shape {
    override rdPosition(...position: Vector): void {
        this.origin = position;
        this.place.position.set(...position);
        this.spsManager.changed.add(this);
    }
}

/** Sets each coordinate of `target` to the result of `along`. Returns whether any has changed. */
function move(target: TransformNode['position'], own: Vector, along: (value: number, k: number) => number): boolean {
    const [x, y, z] = own.map(along);
    if (target.x === x && target.y === y && target.z === z) return false;
    target.set(x, y, z);
    return true;
}

/** The free pieces of one kind. */
export class ShapeManager {
    private readonly shapeArray: Shape[] = [];

    constructor(readonly shapeName: string) {}

    addShape(shape: Shape): void {
        this.shapeArray.push(shape);
    }

    get(): Shape | undefined {
        const shape = this.shapeArray.pop();
        shape?.rdEnable(true);
        return shape;
    }
}
