import type { PnodeInstance } from 'zu_common/scene/component/scene_c';
import { writeNotify } from 'zu_utils/util/ecs';

type Vector = [number, number, number];
interface Positioned {
    position: { x: number; y: number; z: number };
}

/** Pool of the named objects in the 3D scene. Implemented by the game; a headless world has no pool. */
export interface ScenePool {
    createTransformNode(
        name: string,
        parentName: string | undefined,
        position: Vector | undefined,
        rotation: Vector | undefined,
        scaling: Vector | undefined,
        fromTree: boolean,
    ): unknown;
    findTransformNode(name: string): unknown;
    recycleNode(name: string): void;
    createModel(
        modelId: string,
        cloneName: string,
        name: string,
        parentName: string,
        position: Vector | null,
        rotation: Vector | null,
    ): unknown;
    findModel(name: string): unknown;
    findNpcShadow(name: string): unknown;
    recycleModel(name: string): void;
    createModelTemp(modelId: string, name: string): unknown;
    recycleModelTemp(model: unknown): unknown;
}

/** Gives access to the 3D objects of the instances in the scene. Type arguments are not checked. */
export class PreferbModelLibs {
    /** Replaced by the game. Called when an instance of this class is created. */
    static getRecyclePool: () => ScenePool | undefined = () => undefined;

    recyclePool = PreferbModelLibs.getRecyclePool();

    creatModeInstancelByPid(pid: string, instance: PnodeInstance, parent: PnodeInstance) {
        const name = instance.uname as string;
        this.recyclePool?.createModel(pid, name, name, parent.uname as string, null, null);
    }

    /** Creates the transform node of an instance, unless the node exists or the instance is a group. */
    createTransformNodeByPre({ uname, parent, transformInfo }: PnodeInstance, fromTree: boolean): unknown {
        const pool = this.recyclePool;
        if (!pool || !uname || pool.findTransformNode(uname)) return undefined;
        const { position, rotation, scaling } = transformInfo;
        return pool.createTransformNode(uname, parent?.uname, position, rotation, scaling, fromTree);
    }

    creatModelTemp<T>(pid: string, name: string) {
        return this.recyclePool?.createModelTemp(pid, name) as T | undefined;
    }

    recycleModelTemp(model: unknown) {
        return this.recyclePool?.recycleModelTemp(model);
    }

    getTransformNodeByUname<T = Positioned>(uname: string) {
        return this.recyclePool?.findTransformNode(uname) as T | undefined;
    }

    /** Writes the position of a node relative to its parent into `out`. Without such a node, `out` stays unchanged. */
    getPosition(uname: string, out: Vector = [0, 0, 0]): Vector {
        const node = this.getTransformNodeByUname(uname);
        if (node) [out[0], out[1], out[2]] = [node.position.x, node.position.y, node.position.z];
        return out;
    }

    /** Does nothing. The transform node can be moved instead. */
    modifyPosition(_uname: string, _position: Vector) {}

    getModelInstanceByUname<T>(uname: string) {
        return this.recyclePool?.findModel(uname) as T | undefined;
    }

    getNpcShadowInstanceByUname<T>(uname: string) {
        return this.recyclePool?.findNpcShadow(uname) as T | undefined;
    }

    recycle(uname: string) {
        this.recyclePool?.recycleModel(uname);
    }

    destroy(uname: string) {
        this.recyclePool?.recycleModel(uname);
        this.recyclePool?.recycleNode(uname);
    }
}

/** Writing a value shows the instance `uname` with the model `pid`, and everything in the instance. */
export class ModelCreateCmd {
    @writeNotify createInfo: { pid: string; uname: string } | undefined = undefined;
}

/** Writing a value shows the models of everything below the root. */
export class CreateSceneModelsTreeCmd {
    @writeNotify create = false;
}

/**
 * Writing `true` creates the transform nodes of the instances in the scene, except those inside groups. Instances that
 * are added later are shown immediately.
 */
export class CreateTransfomNodeTreeCmd {
    @writeNotify create = false;
}
