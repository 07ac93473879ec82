import type { Camera } from '@babylonjs/core/Cameras/camera';
import type { ShadowGenerator } from '@babylonjs/core/Lights/Shadows/shadowGenerator';
import type { RecyclePool } from 'app_b/scene/optimize/recycle_pool';
import type { SceneStruct } from 'zu_babylon/scene_struct';

interface SceneData {
    readonly sceneName: string;
    shadowGenerator?: ShadowGenerator;
    sceneStruct?: SceneStruct;
    camera?: Camera;
}

/** The school's scene as the start-up has built it, for all that draw into it. */
export const SchoolScene: SceneData & { recycle?: RecyclePool } = { sceneName: 'SCHOOL_SCENE' };

/** The same of the scene that celebrates rewards over the screens. */
export const EffectSceneData: SceneData = { sceneName: 'EFFECT_SCENE' };
