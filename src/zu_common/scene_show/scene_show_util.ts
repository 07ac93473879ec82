import type { World } from 'zu_utils/util/ecs';
import {
    CreateSceneModelsTreeCmd,
    CreateTransfomNodeTreeCmd,
    ModelCreateCmd,
    PreferbModelLibs,
} from './component/scene_show_c';
import { SceneShowSys } from './system/scene_show_sys';

export const SceneUtilShow = {
    /** Connects the scene of a world to the 3D scene. `PreferbModelLibs.getRecyclePool` must already return a pool. */
    init(world: World) {
        world.registerSingle(new PreferbModelLibs(), 'preferbModelLibs');
        world.registerSingle(new CreateTransfomNodeTreeCmd(), 'createTransfomNodeTreeCmd');
        world.registerSingle(new CreateSceneModelsTreeCmd(), 'createSceneModelsTreeCmd');
        world.registerSingle(new ModelCreateCmd(), 'modelCreateCmd');
        world.registerSystem('SceneShowSys', new SceneShowSys());
    },
};
