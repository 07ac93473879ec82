import { Material } from '@babylonjs/core/Materials/material';
import type { MaterialDefines } from '@babylonjs/core/Materials/materialDefines';
import { MaterialPluginBase } from '@babylonjs/core/Materials/materialPluginBase';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { Scene } from '@babylonjs/core/scene';

/**
 * Attributes of each ring, with their numbers of components: the shares of its two filled parts, then the colours of
 * the unfilled part, of the two filled parts and of the rims.
 */
export const RING_BUFFERS = { a_progress: 2, a_color0: 3, a_color1: 3, a_color2: 3, a_color_bg: 3 } as const;

const names = Object.keys(RING_BUFFERS) as (keyof typeof RING_BUFFERS)[];
const typeOf = (name: (typeof names)[number]) => `vec${RING_BUFFERS[name]}`;
const varyings = names.map((name) => `varying ${typeOf(name)} v_${name};`).join('\n');

const FILL = `
vec2 ringAt = v_ringPlace;
float ringReach = length(ringAt);
// Clockwise on the screen, where the plane's x axis points to the left.
float ringShare = fract(atan(-ringAt.x, ringAt.y) / 6.283185307 + 1.0);
vec3 ringBand = ringShare < v_a_progress.x ? v_a_color1
    : ringShare < v_a_progress.x + v_a_progress.y ? v_a_color2 : v_a_color0;
float ringInner = smoothstep(0.24, 0.25, ringReach);
float ringRim = 1.0 - smoothstep(0.26, 0.27, ringReach) + smoothstep(0.47, 0.48, ringReach);
color.rgb = mix(ringBand, v_a_color_bg, ringRim);
color.a = ringInner * mix(1.0, 0.8, ringRim) * (1.0 - smoothstep(0.49, 0.5, ringReach));`;

class RingPlugin extends MaterialPluginBase {
    constructor(material: StandardMaterial) {
        super(material, 'Ring', 220, { RING: false });
        this._enable(true);
    }

    override getClassName(): string {
        return 'RingPlugin';
    }

    override prepareDefines(defines: MaterialDefines): void {
        defines.RING = true;
    }

    override getAttributes(attributes: string[]): void {
        attributes.push(...names);
    }

    override getCustomCode(shader: string): { [point: string]: string } | null {
        const shared = `${varyings}\nvarying vec2 v_ringPlace;`;
        if (shader !== 'vertex') {
            return { CUSTOM_FRAGMENT_DEFINITIONS: shared, CUSTOM_FRAGMENT_BEFORE_FRAGCOLOR: FILL };
        }
        return {
            CUSTOM_VERTEX_DEFINITIONS: `${names.map((name) => `attribute ${typeOf(name)} ${name};`).join('\n')}\n${shared}`,
            CUSTOM_VERTEX_MAIN_END: `v_ringPlace = position.xy;\n${names.map((name) => `v_${name} = ${name};`).join('\n')}`,
        };
    }
}

/** Creates the material that draws a ring on a plane of size 1, filled according to the instance's attributes. */
export function createRingMaterial(name: string, scene: Scene): StandardMaterial {
    const material = new StandardMaterial(name, scene);
    material.disableLighting = true;
    material.specularColor = Color3.Black();
    material.emissiveColor = Color3.White();
    material.backFaceCulling = false;
    material.transparencyMode = Material.MATERIAL_ALPHABLEND;
    new RingPlugin(material);
    return material;
}
