import type * as SceneData from 'app_b/constant/scene_data';
import type { Kind } from 'zu_utils/res/res';
import type * as Resources from 'zu_utils/res/res_mgr';

/** Returns a module of the running game. */
export const game = <M>(name: string) => _$zu.require(name) as M;

/** Returns the scene of the school and its list of meshes. */
export const school = () => {
    const { sceneStruct, recycle } = game<typeof SceneData>('app_b/constant/scene_data').SchoolScene;
    if (!sceneStruct || !recycle) throw new Error('the school is not open yet');
    return { scene: sceneStruct.impl, meshList: recycle.activeSceneMeshesOpt };
};

/** Replaces a cached resource, if the game has it. Later requests get the new one. */
export const replaceCached = async <T>(kind: Kind<T>, path: string, load: () => T | Promise<T>) => {
    const tab = new (game<typeof Resources>('zu_utils/res/res_mgr').ResTab)();
    const cached = tab.get(kind, path);
    if (cached) cached.link = await load();
    tab.clear();
};
