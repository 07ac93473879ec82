import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { SceneStruct } from 'zu_babylon/scene_struct';

export type Vector = readonly number[];

/** Gives a number that nothing in the pool has had before. */
export type NextId = () => number;

/** Where a thing stands on its parent; without numbers right there. */
export interface Place {
    parent?: TransformNode;
    position?: Vector;
    rotation?: Vector;
}

/** The only node that stands on none. */
const ROOT = 'school01';

/** The named places of the scene, on which all else stands. */
export class OptimizeNode {
    readonly nodeMap = new Map<string, TransformNode>();
    readonly nodePool: TransformNode[] = [];

    constructor(
        private readonly scene: SceneStruct,
        private readonly nextId: NextId,
    ) {}

    create(
        uname: string,
        parentName: string | undefined,
        position: Vector = [0, 0, 0],
        rotation: Vector = [0, 0, 0],
        scaling: Vector = [1, 1, 1],
    ): number | undefined {
        if (this.nodeMap.has(uname)) {
            console.error(`已有${uname}同名TransformNode`);
            return undefined;
        }
        const parent = this.nodeMap.get(parentName ?? '');
        if (!parent && uname !== ROOT) {
            console.error(`TransformNode Parent node not found :　${uname}`);
            return undefined;
        }
        const node = this.nodePool.pop() ?? new TransformNode(uname, this.scene.impl);
        node.id = uname;
        node.name = uname;
        node.parent = parent ?? null;
        node.position.fromArray(position as number[]);
        node.rotation.fromArray(rotation as number[]);
        node.scaling.fromArray(scaling as number[]);
        node.computeWorldMatrix(true);
        this.nodeMap.set(uname, node);
        return this.nextId();
    }

    /** What others have hung on the node stays theirs: it is only taken off. */
    recycle(uname: string): void {
        const node = this.nodeMap.get(uname);
        if (!node) return;
        this.nodeMap.delete(uname);
        for (const child of [...node.getChildren()]) child.parent = null;
        node.parent = null;
        this.nodePool.push(node);
    }
}
