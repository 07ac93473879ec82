import { Camera } from '@babylonjs/core/Cameras/camera';
import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { Color3, Color4 } from '@babylonjs/core/Maths/math.color';
import { Plane } from '@babylonjs/core/Maths/math.plane';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { EffectSceneData, SchoolScene } from 'app_b/constant/scene_data';
import { SceneNameGroup } from 'app_b/constant/scene_data_show_con';
import { rayIntersectsPlane } from 'app_b/utils/scene_tool';
import { SceneManager, SceneManagerData } from 'zu_babylon/scene';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { CameraTool } from 'zu_babylon/scene_tool';
import { getRoot } from 'zu_gui/main';
import { ZUSYS } from 'zu_sys/index';
import { getGlobal } from 'zu_utils/util/frame_mgr';

const MODULE = 'app_b/scene/manage/effect_scene';
const CAMERA = 'effectOrthoCamera';
/** World units from the centre of the view to its top. */
const SIZE = 12;
const DISTANCE = 100;

const fitToCanvas = ({ camera }: SceneStruct) => {
    const { width, height } = SceneManagerData.canvas;
    if (camera) CameraTool.changeCameraOrth(camera, SIZE, width, height);
};

function create(): SceneStruct {
    if (ZUSYS.Log.cc.info(MODULE)) ZUSYS.Log.log('create EffectScene');
    const scene = SceneManager.createScene(SceneNameGroup.effectSceneName);
    const { impl } = scene;
    // Draws over the school and its screens without clearing them.
    impl.autoClear = false;
    impl.clearColor = new Color4(0, 0, 0, 0);
    impl.ambientColor = Color3.Black();
    impl.detachControl();
    scene.registerBeforeRenderCall(fitToCanvas);
    const camera = new FreeCamera(CAMERA, new Vector3(0, 0, -DISTANCE), impl);
    camera.mode = Camera.ORTHOGRAPHIC_CAMERA;
    scene.addCamera(camera);
    scene.setCurrCamera(CAMERA);
    fitToCanvas(scene);
    return scene;
}

const draw = () => EffectSceneData.sceneStruct?.render();

/** Scene for effects, drawn over the screens. It isn't drawn while it is paused. */
export const EffectScene = {
    init() {
        EffectSceneData.sceneStruct ??= create();
        // New steps run after the existing ones, so the effects are drawn over the school and the screens.
        if (!getGlobal().isPermanent(draw)) getGlobal().setPermanent(draw);
        EffectScene.pause();
    },

    pause(done?: () => void) {
        EffectSceneData.sceneStruct?.pause();
        done?.();
    },

    active(): SceneStruct {
        if (!EffectSceneData.sceneStruct) EffectScene.init();
        const scene = EffectSceneData.sceneStruct!;
        scene.active();
        return scene;
    },
};

const ground = new Plane(0, 1, 0, 0);

/** Returns the point on the ground that a camera shows at a position of the GUI. */
export function getScreenPoint(x: number, y: number, cameraName: string, scene = SchoolScene.sceneStruct) {
    const { canvas } = SceneManagerData;
    const { width, height } = getRoot().vdocument;
    return rayIntersectsPlane(cameraName, (x * canvas.width) / width, (y * canvas.height) / height, ground, scene);
}

/**
 * Returns the position in the effect scene for a position of the GUI. The camera of that scene looks parallel to the
 * ground, so the result is the origin of the picking ray.
 */
export const getEffectPoint = (x: number, y: number) => getScreenPoint(x, y, CAMERA, EffectSceneData.sceneStruct)!;
