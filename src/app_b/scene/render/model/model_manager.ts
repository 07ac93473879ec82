import type { SceneMeshesOpt } from 'app_b/scene/optimize/scene_meshes_opt';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import type { Followed, RenderKind, RenderModel } from './render_model';

/** Options of an effect: a callback for its end, the speed of its ring, and whether it ends after a fixed time. */
export interface RenderRequest {
    option?: unknown;
    speed?: number;
    autoReturn?: boolean;
}

export type RenderFactory = (scene: SceneStruct, request: RenderRequest) => RenderModel;

/** Creates render objects by the names of their files. */
export class ModelManager {
    static readonly factoryMap = new Map<string, RenderFactory>();
    private uses = 0;

    constructor(
        private readonly scene: SceneStruct,
        private readonly meshList: SceneMeshesOpt,
    ) {}

    static registFactory(name: string, factory: RenderFactory): void {
        ModelManager.factoryMap.set(name, factory);
    }

    /** Registers a kind of render object. Unused objects are reused before new ones are created. */
    static registKind(kind: RenderKind, Form: new (kind: RenderKind, scene: SceneStruct) => RenderModel): void {
        ModelManager.registFactory(kind.name, (scene) => kind.free.pop() ?? new Form(kind, scene));
    }

    get(name: string, followed: Followed, request: RenderRequest): RenderModel | undefined {
        const model = ModelManager.factoryMap.get(name)?.(this.scene, request);
        model?.use(++this.uses, followed, this.meshList);
        return model;
    }
}

/** All render objects that are in use, by file and number. */
export class IRenderModelManage {
    readonly renderModelMap = new Map<string, Map<number, RenderModel>>();
    private readonly modelManager: ModelManager;

    constructor(scene: SceneStruct, meshList: SceneMeshesOpt) {
        this.modelManager = new ModelManager(scene, meshList);
    }

    getRenderModel(name: string, followed?: Followed, option?: unknown, speed?: number, autoReturn?: boolean) {
        const model = this.modelManager.get(name, followed, { option, speed, autoReturn });
        if (!model) return undefined;
        this.modelsOf(name).set(model.rdIndex, model);
        model.onRecycle = () => this.modelsOf(name).delete(model.rdIndex);
        return model;
    }

    /** Loads the file of a render object in advance. */
    prepare(name: string): void {
        this.getRenderModel(name)?.recycle();
    }

    modelsOf(name: string): Map<number, RenderModel> {
        let models = this.renderModelMap.get(name);
        if (!models) {
            models = new Map();
            this.renderModelMap.set(name, models);
        }
        return models;
    }

    /** Returns an object to its pool. If it is no longer in use, only logs a warning. */
    recycleRenderModel(index: number, name: string): void {
        const models = this.renderModelMap.get(name);
        const model = models?.get(index);
        if (model) model.recycle();
        else if (models) console.warn('not find renderModel', index, name);
        else console.warn('not find renderModelMap', name);
    }

    /** Returns all objects on a removed node to their pools. */
    recycleAllOn(node: Followed): void {
        if (!node) return;
        for (const models of this.renderModelMap.values()) {
            for (const model of models.values()) if (model.isOn(node)) model.recycle();
        }
    }
}
