import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { SceneStruct } from 'zu_babylon/scene_struct';

export type Vector = readonly number[];

/** Returns a new unique number. */
export type NextId = () => number;

/** Position and rotation relative to the parent. */
export interface Place {
    parent?: TransformNode;
    position?: Vector;
    rotation?: Vector;
}

/** The only node that can be created without a parent. */
const ROOT = 'school01';

/** The named transform nodes of the scene, to which models and effects are attached. */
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

    /** Returns the node to the pool. Only detaches its children, which are returned separately. */
    recycle(uname: string): void {
        const node = this.nodeMap.get(uname);
        if (!node) return;
        this.nodeMap.delete(uname);
        for (const child of [...node.getChildren()]) child.parent = null;
        node.parent = null;
        this.nodePool.push(node);
    }
}
