import type { Animation } from '@babylonjs/core/Animations/animation';
import type { Material } from '@babylonjs/core/Materials/material';
import { LIGHT_TYPE } from 'app_b/constant/school_con';
import { createAlphaAnimation } from 'app_b/utils/scene_tool';
import { ModelManager } from '../model/model_manager';
import { RenderKind, RenderModel } from '../model/render_model';

const FRAMES = 30;

/** Animations that fade the glow in at night and out by day, shared by all lights. */
const fades: Record<number, Animation> = {
    [LIGHT_TYPE.night]: createAlphaAnimation('light_night', 'alpha', 1, 0, 1, FRAMES),
    [LIGHT_TYPE.day]: createAlphaAnimation('light_day', 'alpha', 1, 1, 0, FRAMES),
};

/** Glow of the lamps in a room, or of all street lamps. Lights of one kind share a material, so they fade together. */
export class RoomLight extends RenderModel {
    private fades = 0;

    private get material(): Material | null | undefined {
        return this.meshes[this.meshes.length - 1]?.material;
    }

    override rdAnimation(type: number, animation: Animation): void {
        const fade = ++this.fades;
        this.model.whenLoaded(() => {
            const { material } = this;
            // Only the last fade may hide the light: a newer one may have begun meanwhile.
            const hide = () => {
                if (type === LIGHT_TYPE.day && fade === this.fades) this.rdEnable(false);
            };
            if (material) this.scene.impl.beginDirectAnimation(material, [animation], 0, FRAMES, false, 1, hide);
        });
    }
}

/** Fades all lights in (night) or out (day) within the given number of seconds. */
export function fadeLights(lights: Iterable<RenderModel>, type: number, seconds: number): void {
    const fade = fades[type];
    fade.framePerSecond = FRAMES / seconds;
    for (const light of lights) {
        if (type === LIGHT_TYPE.night) light.rdEnable(true);
        light.rdAnimation(type, fade);
    }
}

/** Registers the lights by their names in the prefabs. */
export function registerLights(): void {
    for (const name of ['m_light01', 'm_light02', 'm_light03', 'm_light04', 'm_light05', 'm_light06', 'm_light07']) {
        ModelManager.registKind(new RenderKind(name, `transparent/${name}/`, false), RoomLight);
    }
}
