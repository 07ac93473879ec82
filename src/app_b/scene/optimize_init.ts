import { LoaderTool } from 'zu_babylon/scene_tool';
import { getRoot } from 'zu_gui/main';
import { reach } from 'zu_utils/util/reach';
import { registerEffects } from './render/effect/render_effect';
import { SceneInstanceControl } from './render/export_interface/instance_control';
import { registerLights } from './render/light/room_light';

const POSES = ['res_3d/models/mod/', 'mod_student01.sklai'] as const;

// One file holds the movements of all people.
const { loadSklai } = LoaderTool;
LoaderTool.loadSklai = (model) => loadSklai(model, ...POSES);

/** Lets labels hang in the school. */
export function initMixGuiBabylon(): void {
    const layer = 'zu_common/mix_render/mix_gui_babylon';
    reach(layer, 'MixGUIBabylon.Init')(getRoot().parentNode?.realNode?.document);
}

/** Makes effects and lights known. Before any model loads. */
export function sceneInstanceControl(): void {
    SceneInstanceControl.Init();
    registerEffects();
    registerLights();
}
