import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Node } from '@babylonjs/core/node';
import type { IModelOpt } from 'zu_babylon/model_obj';
import { ModelObj } from 'zu_babylon/model_obj';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { OrthCameraAndDirectLightShadowOptimize as shadows } from 'zu_common/scene/oc_and_dl_shadow_opt';
import type { NextId, Place } from './optimize_node';
import type { SceneMeshesOpt } from './scene_meshes_opt';

/** People and what has a shadow of its own, or none. */
const CASTS_NONE = /mod_|eff_|npc_|light|shadow/;
/** Whose places may change. All else stands where it was put. */
const WALKS = /mod|npc/;
const PERSON = /mod_/;

/** Which model a name shows, and the spare ones of its kind. */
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

/** All that a model's animations move, such as the leaf of a door. */
const movedBy = ({ animationMap }: ModelObj): Set<unknown> =>
    new Set([...animationMap.values()].flatMap((group) => group.targetedAnimations.map(({ target }) => target)));

function isMoved(mesh: AbstractMesh, moved: Set<unknown>): boolean {
    for (let node: Node | null = mesh; node; node = node.parent) if (moved.has(node)) return true;
    return false;
}

/** Furniture, walls, doors and people: made once, then lent and taken back. */
export class OptimizeModel {
    readonly modelMap = new Map<string, Placed>();
    private readonly kinds = new Map<string, ModelKind>();
    /** Those that nobody finds by name. */
    private readonly lent = new Map<ModelObj, ModelKind>();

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
            // It may have gone again while its file was on the way.
            if (this.modelMap.get(uname) === placed) this.put(placed, uname, place);
        });
        return this.nextId();
    }

    /** A model that the caller places himself. */
    createTemp(modelName: string, name: string): ModelObj {
        const kind = this.kindOf(modelName, name);
        const model = this.take(kind, name);
        this.lent.set(model, kind);
        model.whenLoaded(() => {
            if (!this.lent.has(model)) return;
            for (const mesh of meshesOf(model)) {
                mesh.isPickable = false;
                mesh.unfreezeWorldMatrix();
                this.meshList.insert(mesh);
            }
        });
        return model;
    }

    recycleTemp(model: ModelObj): void {
        const kind = this.lent.get(model);
        if (!kind) return;
        this.lent.delete(model);
        this.rest(model, kind);
    }

    recycle(uname: string): void {
        const placed = this.modelMap.get(uname);
        if (!placed) return;
        this.modelMap.delete(uname);
        this.rest(placed.model, placed.kind);
    }

    private kindOf(modelName: string, name: string): ModelKind {
        let kind = this.kinds.get(modelName);
        if (!kind) {
            const source = new ModelObj(name, this.scene, optionsOf(modelName));
            source.setEnabled(false);
            // A person's own model is a pattern only: each who walks about is a copy of it.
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
            const standsStill = !WALKS.test(uname) && !isMoved(mesh, moved);
            if (standsStill) mesh.freezeWorldMatrix();
            this.meshList.insert(mesh, standsStill);
        }
        if (casts) shadows.dirty();
    }

    /** Out of sight, and no animation goes on there. */
    private rest(model: ModelObj, { name, free }: ModelKind): void {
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
