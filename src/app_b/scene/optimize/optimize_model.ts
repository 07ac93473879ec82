import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Node } from '@babylonjs/core/node';
import type { IModelOpt } from 'zu_babylon/model_obj';
import { ModelObj } from 'zu_babylon/model_obj';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { OrthCameraAndDirectLightShadowOptimize as shadows } from 'zu_common/scene/oc_and_dl_shadow_opt';
import type { NextId, Place } from './optimize_node';
import type { SceneMeshesOpt } from './scene_meshes_opt';

/** Models without a shadow in the shadow map: people have a contact shadow, effects and lights have none. */
const CASTS_NONE = /mod_|eff_|npc_|light|shadow/;
/** Names of objects that can move. All others stay where they were placed. */
const MOVABLE = /mod|npc/;
const PERSON = /mod_/;

/** A kind of model, with the models that aren't in use. */
interface ModelKind {
    name: string;
    source: ModelObj;
    free: ModelObj[];
}

interface Placed {
    model: ModelObj;
    kind: ModelKind;
}

const optionsOf = (modelName: string): IModelOpt => ({
    fileName: modelName,
    path: PERSON.test(modelName) ? 'mod/' : 'v2/',
    skeletonAnimOptimize: modelName.includes('mod'),
});

const meshesOf = (model: ModelObj): AbstractMesh[] => model.rootImpl?.getChildMeshes() ?? [];

/** Returns the nodes that the model's animations move, such as the leaf of a door. */
const movedBy = ({ animationMap }: ModelObj): Set<unknown> =>
    new Set([...animationMap.values()].flatMap((group) => group.targetedAnimations.map(({ target }) => target)));

function isMoved(mesh: AbstractMesh, moved: Set<unknown>): boolean {
    for (let node: Node | null = mesh; node; node = node.parent) if (moved.has(node)) return true;
    return false;
}

/** Pool of models, such as furniture, walls, doors and people. */
export class OptimizeModel {
    readonly modelMap = new Map<string, Placed>();
    private readonly kinds = new Map<string, ModelKind>();
    /** Models created by `createTemp`. They can't be found by name. */
    private readonly temporary = new Map<ModelObj, ModelKind>();

    constructor(
        private readonly scene: SceneStruct,
        private readonly meshList: SceneMeshesOpt,
        private readonly nextId: NextId,
    ) {}

    find(uname: string): ModelObj | undefined {
        return this.modelMap.get(uname)?.model;
    }

    create(modelName: string, name: string, uname: string, place: Place): number | undefined {
        if (this.modelMap.has(uname)) {
            console.error(`已有${uname}同名模型`);
            return undefined;
        }
        const kind = this.kindOf(modelName, name);
        const placed = { model: this.take(kind, name), kind };
        this.modelMap.set(uname, placed);
        placed.model.whenLoaded(() => {
            // The model may have been recycled while its file was loading.
            if (this.modelMap.get(uname) === placed) this.put(placed, uname, place);
        });
        return this.nextId();
    }

    /** Returns a model that the caller places. */
    createTemp(modelName: string, name: string): ModelObj {
        const kind = this.kindOf(modelName, name);
        const model = this.take(kind, name);
        this.temporary.set(model, kind);
        model.whenLoaded(() => {
            if (!this.temporary.has(model)) return;
            for (const mesh of meshesOf(model)) {
                mesh.isPickable = false;
                mesh.unfreezeWorldMatrix();
                this.meshList.insert(mesh);
            }
        });
        return model;
    }

    recycleTemp(model: ModelObj): void {
        const kind = this.temporary.get(model);
        if (!kind) return;
        this.temporary.delete(model);
        this.release(model, kind);
    }

    recycle(uname: string): void {
        const placed = this.modelMap.get(uname);
        if (!placed) return;
        this.modelMap.delete(uname);
        this.release(placed.model, placed.kind);
    }

    private kindOf(modelName: string, name: string): ModelKind {
        let kind = this.kinds.get(modelName);
        if (!kind) {
            const source = new ModelObj(name, this.scene, optionsOf(modelName));
            source.setEnabled(false);
            // The source model of a person is only a template: all people in the school are copies.
            kind = { name: modelName, source, free: PERSON.test(modelName) ? [] : [source] };
            this.kinds.set(modelName, kind);
        }
        return kind;
    }

    private take({ source, free }: ModelKind, name: string): ModelObj {
        return free.pop() ?? source.clone(name)!;
    }

    private put({ model, kind }: Placed, uname: string, place: Place): void {
        const { parent, position = [0, 0, 0], rotation = [0, 0, 0] } = place;
        model.setPosition(position);
        model.setRotate(rotation);
        model.setParentNode(parent);
        model.setEnabled(true);
        model.rootImpl!.id = uname;
        const casts = !CASTS_NONE.test(kind.name);
        const isPerson = PERSON.test(kind.name);
        const moved = movedBy(model);
        model.rootImpl!.computeWorldMatrix(true);
        for (const mesh of meshesOf(model)) {
            mesh.isPickable = isPerson;
            mesh.unfreezeWorldMatrix();
            mesh.computeWorldMatrix(true);
            const { sourceMesh } = mesh as AbstractMesh & { sourceMesh?: AbstractMesh };
            (sourceMesh ?? mesh).receiveShadows = !isPerson;
            if (casts) shadows.addDeltaMesh(mesh);
            const standsStill = !MOVABLE.test(uname) && !isMoved(mesh, moved);
            if (standsStill) mesh.freezeWorldMatrix();
            this.meshList.insert(mesh, standsStill);
        }
        if (casts) shadows.dirty();
    }

    /** Hides a model, stops its animation and returns it to the pool. */
    private release(model: ModelObj, { name, free }: ModelKind): void {
        for (const mesh of meshesOf(model)) {
            shadows.removeMesh(mesh);
            this.meshList.remove(mesh);
        }
        if (!CASTS_NONE.test(name)) shadows.dirty();
        model.stopAnim();
        model.setParentNode(null);
        model.setEnabled(false);
        free.push(model);
    }
}
