/*
 * Creates, changes and removes the objects of the school scene by name, passing each request to
 * the pool for that kind of object. The pools that draw something share one mesh list, while
 * nodes, models and character shadows share one counter for their numbers. Parents are looked up
 * by name at creation, so a node has to exist before the things attached to it. Lights are kept in
 * a map of their own, because a change between day and night affects them together.
 */
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { LIGHT_TYPE } from 'app_b/constant/school_con';
import type { IModelAnimOpt, ModelObj } from 'zu_babylon/model_obj';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import type { ScenePool } from 'zu_common/scene_show/component/scene_show_c';
import { fadeLights } from '../render/light/room_light';
import { IRenderModelManage } from '../render/model/model_manager';
import type { RenderModel } from '../render/model/render_model';
import { type Label, type LabelMaker, OptimizeMixGUI } from './optimize_mix_gui';
import { OptimizeModel } from './optimize_model';
import { OptimizeNode, type Vector } from './optimize_node';
import { OptimizeNpcShadow } from './optimize_npc_shadow';
import { SceneMeshesOpt } from './scene_meshes_opt';

type Maybe<T> = T | null | undefined;

/** Objects of the school's scene, by the names that the simulation uses. Removed ones are reused, except labels. */
export class RecyclePool implements ScenePool {
    readonly activeSceneMeshesOpt: SceneMeshesOpt;
    readonly renderModelManage: IRenderModelManage;
    readonly optMixGUI: OptimizeMixGUI;
    readonly optModel: OptimizeModel;
    readonly optNode: OptimizeNode;
    readonly optNpcShadow: OptimizeNpcShadow;
    /**
     * Lights by the unique name passed to `createModel`. They aren't in `optModel`, so `findModel`
     * doesn't find them.
     */
    private readonly lights = new Map<string, RenderModel>();
    /** Last number given to a transform node, model or shadow. */
    private counter = 0;
    /**
     * Whether lights created from now on start lit.
     */
    private isNight = false;

    constructor(readonly sceneStruct: SceneStruct) {
        const meshList = SceneMeshesOpt.get(sceneStruct);
        // Counts up before returning, so the first number is 1 and 0 is never given.
        const nextId = () => ++this.counter;
        this.activeSceneMeshesOpt = meshList;
        this.renderModelManage = new IRenderModelManage(sceneStruct, meshList);
        this.optMixGUI = new OptimizeMixGUI(sceneStruct, meshList);
        this.optModel = new OptimizeModel(sceneStruct, meshList, nextId);
        this.optNode = new OptimizeNode(sceneStruct, nextId);
        this.optNpcShadow = new OptimizeNpcShadow(meshList, nextId);
    }

    getOptimize(scene: SceneStruct): SceneMeshesOpt {
        return SceneMeshesOpt.get(scene);
    }

    createTransformNode(
        uname: string,
        parentName?: string,
        position?: Maybe<Vector>,
        rotation?: Maybe<Vector>,
        scaling?: Maybe<Vector>,
        _fromTree?: boolean,
    ): number | undefined {
        // Default parameters replace undefined but not null, so null is converted first. A null
        // scaling thus becomes [1, 1, 1], and a null position [0, 0, 0].
        return this.optNode.create(
            uname,
            parentName,
            position ?? undefined,
            rotation ?? undefined,
            scaling ?? undefined,
        );
    }

    findTransformNode(uname: string) {
        return this.optNode.nodeMap.get(uname);
    }

    recycleNode(uname: string): void {
        // Has to come first, because the node can't be found by name once `optNode.recycle` has
        // run.
        this.renderModelManage.recycleAllOn(this.findTransformNode(uname));
        this.optNode.recycle(uname);
    }

    /** Returns the model's number, or undefined if it can't be created. */
    createModel(
        modelName: string,
        name: string,
        uname: string,
        parentName: string,
        position?: Maybe<Vector>,
        rotation?: Maybe<Vector>,
    ): number | undefined {
        const parent = this.findTransformNode(parentName);
        const place = { parent, position: position ?? undefined, rotation: rotation ?? undefined };
        if (!modelName) {
            console.warn(`没有 ${modelName} 的模型`);
            return undefined;
        }
        // The model name decides which pool is used. Shadows need an exact match, while any name
        // containing "light" becomes a light, which gets only the parent and not the position or
        // rotation.
        if (modelName === 'npc_shadow') return this.optNpcShadow.create(name, uname, place);
        if (modelName.includes('light')) return this.createLight(modelName, uname, parent);
        // The number is returned at once, although the model is only placed when its file has
        // loaded.
        return this.optModel.create(modelName, name, uname, place);
    }

    /** Creates the light of a room's lamps or of the street lamps. By day it stays off until the evening. */
    private createLight(modelName: string, uname: string, parent: Parameters<IRenderModelManage['getRenderModel']>[1]) {
        const light = this.renderModelManage.getRenderModel(modelName, parent);
        if (!light) return undefined;
        // A light created at night is lit immediately, without waiting for the next
        // `diurnalVariation`.
        light.rdEnable(this.isNight);
        this.lights.set(uname, light);
        return light.rdIndex;
    }

    findModel(uname: string): ModelObj | undefined {
        return this.optModel.find(uname);
    }

    findNpcShadow(uname: string) {
        return this.optNpcShadow.find(uname);
    }

    recycleModel(uname: string): void {
        // Needs the model, so it runs before the name is deleted. The steps after it ignore names
        // that they don't know, so the caller needn't say whether the name belongs to a model, a
        // shadow or a light.
        this.renderModelManage.recycleAllOn(this.findModel(uname));
        this.optModel.recycle(uname);
        this.optNpcShadow.recycle(uname);
        this.lights.get(uname)?.recycle();
        this.lights.delete(uname);
    }

    /**
     * A node takes precedence over a model with the same name, and an unknown name does nothing.
     * Batched meshes are drawn from a matrix copied when the model was placed, so a later move
     * doesn't show on them.
     */
    modifyPosition([x, y, z]: Vector, uname: string): void {
        const node = this.findTransformNode(uname);
        if (node) node.position.set(x, y, z);
        else this.findModel(uname)?.setPosition([x, y, z]);
    }

    modifyRotation([x, y, z]: Vector, uname: string): void {
        const node = this.findTransformNode(uname);
        if (node) node.rotation.set(x, y, z);
        else this.findModel(uname)?.setRotate([x, y, z]);
    }

    modifyScaling([x, y, z]: Vector, uname: string): void {
        const node = this.findTransformNode(uname);
        if (node) node.scaling.set(x, y, z);
        else this.findModel(uname)?.setScale([x, y, z]);
    }

    /**
     * Turns a model about the vertical axis to face along a direction, ignoring its height and
     * length. For example, [0, 0, 1] gives angle 0, [1, 0, 0] gives π/2 and [0, 0, -1] gives π.
     * Nodes aren't turned by this.
     */
    modifyDirection([x, , z]: Vector, uname: string): void {
        this.findModel(uname)?.setRotate([0, Math.atan2(x, z), 0]);
    }

    modifyAnimation(request: IModelAnimOpt, uname: string): void {
        this.findModel(uname)?.setAnim(request);
    }

    modifyEnable(isEnabled: boolean, uname: string): void {
        this.findModel(uname)?.setEnabled(isEnabled);
    }

    createModelTemp(modelName: string, name: string): ModelObj {
        return this.optModel.createTemp(modelName, name);
    }

    /**
     * The model is looked up by identity, so an object that `createModelTemp` didn't return, or
     * one already recycled, is ignored.
     */
    recycleModelTemp(model: unknown): void {
        this.optModel.recycleTemp(model as ModelObj);
    }

    /** Fades all lamps in or out. */
    diurnalVariation(type: number, seconds = 30): void {
        // Remembered for lights created later, which the fade below doesn't reach. Any type other
        // than night counts as day.
        this.isNight = type === LIGHT_TYPE.night;
        fadeLights(this.lights.values(), type, seconds);
    }

    /** Turns all lamps off without fading. */
    allLightMask(): void {
        // Also keeps lights created after this call off, until `diurnalVariation` switches to
        // night.
        this.isNight = false;
        for (const light of this.lights.values()) light.rdEnable(false);
    }

    creatMixgui<L extends Label>(maker: LabelMaker<L>, name: string, distance = 0, type = '', props: object = {}): L {
        return this.optMixGUI.create(maker, name, distance, type, props);
    }

    cancelUseMixgui(label: Label): void {
        this.optMixGUI.hide(label);
    }

    repeatMixgui(label: Label): void {
        this.optMixGUI.show(label);
    }

    /**
     * The list is looked up for the given scene, which may differ from `sceneStruct`. Showing a
     * listed mesh or hiding an absent one changes nothing. Meshes inserted here are drawn
     * individually, not in a batch.
     */
    optimizeControl(scene: SceneStruct, mesh: AbstractMesh, isShown: boolean): void {
        const meshList = this.getOptimize(scene);
        if (isShown) meshList.insert(mesh);
        else meshList.remove(mesh);
    }

    /**
     * If the old mesh is drawn individually, the new one takes its position in the list. Otherwise
     * the old one is removed from its batch, if it has one, and the new one is appended.
     */
    optimizeSwap(scene: SceneStruct, mesh: AbstractMesh, old: AbstractMesh): void {
        this.getOptimize(scene).swap(mesh, old);
    }
}
