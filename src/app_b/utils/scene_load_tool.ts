import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { loadWithRetries } from 'app_a/widget/loading/client/loading';
import { SchoolScene } from 'app_b/constant/scene_data';
import { CAMERA_INIT } from 'app_b/constant/scene_data_show_con';
import { createSchoolCamera } from 'zu_babylon/look/camera';
import { lightOf } from 'zu_babylon/look/light';
import type { ModelObj } from 'zu_babylon/model_obj';
import { SceneManagerData } from 'zu_babylon/scene';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { CameraTool } from 'zu_babylon/scene_tool';
import { OrthCameraAndDirectLightShadowOptimize } from 'zu_common/scene/oc_and_dl_shadow_opt';

const CAMERA = 'indexCamera';
const LIGHT = 'light_school01';

/** Far clipping distance of the camera, beyond the farthest ground in the widest view. */
const FARTHEST_SEEN = 160;

/** Depth range in which objects cast shadows, measured from the sun. */
const NEAREST = -10;
const FARTHEST = 100;

/** Light of the whole school, with the animations "day" and "night". */
export let overallLight: ModelObj | undefined;

/** Creates the school's camera. Its first view shows a new player the gate, the plaza and the first classroom. */
export function createCamera(): FreeCamera {
    const { sceneStruct } = SchoolScene;
    const { width, height } = SceneManagerData.canvas;
    const camera = createSchoolCamera(CAMERA, sceneStruct!.impl);
    CameraTool.changeCameraOrth(camera, CAMERA_INIT.size, width, height);
    sceneStruct!.addCamera(camera);
    sceneStruct!.setCurrCamera(CAMERA);
    camera.minZ = 1;
    camera.maxZ = FARTHEST_SEEN;
    camera.position.set(CAMERA_INIT.x, CAMERA_INIT.y, CAMERA_INIT.z);
    SchoolScene.camera = camera;
    return camera;
}

async function loadLight(scene: SceneStruct): Promise<ModelObj> {
    const light = scene.insertMesh(LIGHT, { fileName: LIGHT, path: `${LIGHT}/` });
    try {
        await light.loadPromise;
    } catch (error) {
        console.error('loadScene error', error);
        // The next attempt loads a new light.
        light.dispose();
        throw error;
    }
    return light;
}

/** Loads the light of the school. The sun casts shadows where the camera looks. */
export async function loadMainScene(): Promise<ModelObj> {
    const scene = SchoolScene.sceneStruct!;
    const light = await loadWithRetries(() => loadLight(scene));
    overallLight = light;
    const school = lightOf(scene.impl)!;
    const { sun } = school;
    sun.shadowMinZ = NEAREST;
    sun.shadowMaxZ = FARTHEST;
    const shadows = school.castShadows(1024, FARTHEST - NEAREST);
    OrthCameraAndDirectLightShadowOptimize.doOptimize(SchoolScene.camera!, sun, undefined, shadows);
    SchoolScene.shadowGenerator = shadows;
    return light;
}
