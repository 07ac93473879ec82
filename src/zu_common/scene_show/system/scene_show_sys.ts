import { type PnodeInstance, SceneNodeTree } from 'zu_common/scene/component/scene_c';
import {
    CreateSceneModelsTreeCmd,
    CreateTransfomNodeTreeCmd,
    ModelCreateCmd,
    PreferbModelLibs,
} from 'zu_common/scene_show/component/scene_show_c';
import { listenModify, type ModifyEvent, read, type Single, write } from 'zu_utils/util/ecs';

type Stores<T extends object[]> = { [K in keyof T]: Single<T[K]> };

/** Keeps the 3D scene in sync with `SceneNodeTree`. */
export class SceneShowSys {
    @listenModify(ModelCreateCmd)
    @read(ModelCreateCmd, SceneNodeTree)
    @write(PreferbModelLibs)
    createModelListen(
        _event: ModifyEvent,
        [{ data: command }, { data: tree }]: Stores<[ModelCreateCmd, SceneNodeTree]>,
        [{ data: models }]: Stores<[PreferbModelLibs]>,
    ) {
        if (!command.createInfo) return;
        const { uname, pid } = command.createInfo;
        const instance = tree.getPreferObjByName(uname);
        if (instance) show(models, instance, pid);
    }

    @listenModify(SceneNodeTree)
    @read(SceneNodeTree, CreateTransfomNodeTreeCmd)
    @write(PreferbModelLibs)
    createModelListenFromTree(
        { field }: ModifyEvent,
        [{ data: tree }, { data: shown }]: Stores<[SceneNodeTree, CreateTransfomNodeTreeCmd]>,
        [{ data: models }]: Stores<[PreferbModelLibs]>,
    ) {
        const added = tree.currentAddPerferb;
        if (field === 'currentAddPerferb' && added && shown.create) show(models, added, added.pid);
    }

    @listenModify(SceneNodeTree)
    @read(SceneNodeTree)
    @write(PreferbModelLibs)
    pnodeInstancelDesdroyListen(
        { field }: ModifyEvent,
        [{ data: tree }]: Stores<[SceneNodeTree]>,
        [{ data: models }]: Stores<[PreferbModelLibs]>,
    ) {
        const removed = tree.currentDelPerferb;
        if (field === 'currentDelPerferb' && removed?.uname) models.destroy(removed.uname);
    }

    @listenModify(CreateSceneModelsTreeCmd)
    @read(SceneNodeTree)
    @write(PreferbModelLibs)
    createSceneTreelListen(
        _event: ModifyEvent,
        [{ data: tree }]: Stores<[SceneNodeTree]>,
        [{ data: models }]: Stores<[PreferbModelLibs]>,
    ) {
        for (const child of tree.root?.children ?? []) show(models, child, child.pid);
    }

    @listenModify(CreateTransfomNodeTreeCmd)
    @read(SceneNodeTree)
    @write(PreferbModelLibs)
    createTransformTreelListen(
        _event: ModifyEvent,
        [{ data: tree }]: Stores<[SceneNodeTree]>,
        [{ data: models }]: Stores<[PreferbModelLibs]>,
    ) {
        if (tree.root) makeNodes(models, tree.root);
    }
}

function show(models: PreferbModelLibs, instance: PnodeInstance, modelId: string | undefined) {
    models.createTransformNodeByPre(instance, false);
    if (modelId) models.creatModeInstancelByPid(modelId, instance, instance);
    for (const child of instance.children) show(models, child, child.pid);
}

function makeNodes(models: PreferbModelLibs, instance: PnodeInstance) {
    if (!instance.uname) return;
    models.createTransformNodeByPre(instance, true);
    for (const child of instance.children) makeNodes(models, child);
}
