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

/** 3D scene of the school. Loading the school sets the optional fields. */
export const SchoolScene: SceneData & { recycle?: RecyclePool } = { sceneName: 'SCHOOL_SCENE' };

/** 3D scene that is drawn over the screens, for effects such as celebrations. */
export const EffectSceneData: SceneData = { sceneName: 'EFFECT_SCENE' };
