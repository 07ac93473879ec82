import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { setDefaultFont } from 'app_a/util/default_style';
import { SchoolScene } from 'app_b/constant/scene_data';
import { Scene } from 'zu_babylon/render3d/scene';
import type { SceneStruct } from 'zu_babylon/scene_struct';
import { LoaderTool } from 'zu_babylon/scene_tool';
import { MixGUIBabylon } from 'zu_common/mix_render/mix_gui_babylon';
import { getRoot } from 'zu_gui/main';
import { registerEffects } from './render/effect/render_effect';
import { SceneInstanceControl } from './render/export_interface/instance_control';
import { registerLights } from './render/light/room_light';
import { registerFigures } from './render/model/figures';
import { furniture, stockFurniture } from './render/sps/furniture';

const POSES = ['res_3d/models/mod/', 'mod_student01.sklai'] as const;

// All people share the animations of one file.
const { loadSklai } = LoaderTool;
LoaderTool.loadSklai = (model) => loadSklai(model, ...POSES);

/** Sets the initial orientation of bounding boxes. Must run before any model loads. */
export function boundingBoxInit(): void {
    const node = new TransformNode('__', SchoolScene.sceneStruct!.impl);
    node.rotation.z = -Math.PI / 2;
    Scene.ZUBoxMatrix = node.computeWorldMatrix(true).clone();
    node.dispose();
}

/** Prepares the labels in the school. */
export function initMixGuiBabylon(): void {
    MixGUIBabylon.setDefaultFont = setDefaultFont;
    MixGUIBabylon.Init(getRoot().parentNode?.realNode?.document);
}

/** Registers effects, lights and figures. Must run before any model loads. */
export function sceneInstanceControl(): void {
    SceneInstanceControl.Init();
    registerEffects();
    registerLights();
    registerFigures();
}

/** Creates the furniture that developers can place in the school. The game itself doesn't use it. */
export async function SPSInit(scene = SchoolScene.sceneStruct as SceneStruct): Promise<void> {
    const slots = Object.keys(furniture) as (keyof typeof furniture)[];
    await Promise.all(slots.map((slot) => stockFurniture(slot, scene)));
}
