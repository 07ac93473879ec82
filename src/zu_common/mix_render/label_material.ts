/*
 * Builds the material that lets many instances of one plane show different parts of a single
 * texture. A standard material draws the texture unlit, and a plugin adds code to its shaders that
 * reads two values per instance: the texture part and a colour.
 */
import { Constants } from '@babylonjs/core/Engines/constants';
import type { MaterialDefines } from '@babylonjs/core/Materials/materialDefines';
import { MaterialPluginBase } from '@babylonjs/core/Materials/materialPluginBase';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import type { BaseTexture } from '@babylonjs/core/Materials/Textures/baseTexture';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { Scene } from '@babylonjs/core/scene';

/**
 * `uvc.zw` is the size of the part and `uvc.xy` its offset. With 0.048828125 for both across, the
 * plane's edges at 0 and 1 land on 100 and 200 of 2048 pixels.
 */
const VERTEX = {
    CUSTOM_VERTEX_DEFINITIONS: 'attribute vec4 uvc; attribute vec3 mmcolor; varying vec3 labelColor;',
    CUSTOM_VERTEX_UPDATE_POSITION: 'uvUpdated = uvUpdated * uvc.zw + uvc.xy; labelColor = mmcolor;',
};
/**
 * The colour is multiplied by alpha because the texture is premultiplied. Without that,
 * transparent pixels would light up too.
 */
const FRAGMENT = {
    CUSTOM_FRAGMENT_DEFINITIONS: 'varying vec3 labelColor;',
    CUSTOM_FRAGMENT_BEFORE_FRAGCOLOR: 'color.rgb += labelColor * color.a;',
};

/** Shows on each instance its own part of the atlas, `uvc`, and adds its own colour, `mmcolor`. */
class LabelPlugin extends MaterialPluginBase {
    constructor(material: StandardMaterial) {
        super(material, 'Label', 200, { LABEL: false });
        // A material plugin adds no code until it is enabled.
        this._enable(true);
    }

    override getClassName(): string {
        return 'LabelPlugin';
    }

    override prepareDefines(defines: MaterialDefines): void {
        defines.LABEL = true;
    }

    override getAttributes(attributes: string[]): void {
        // The names have to match the instanced buffers registered on the source plane and the
        // attributes declared in `VERTEX`.
        attributes.push('uvc', 'mmcolor');
    }

    override getCustomCode(shader: string): { [point: string]: string } {
        return shader === 'vertex' ? VERTEX : FRAGMENT;
    }
}

export const createLabelMaterial = (scene: Scene, atlas: BaseTexture): StandardMaterial => {
    const material = new StandardMaterial('mix_gui_mat', scene);
    material.disableLighting = true;
    // With lighting off, the white emissive colour is what lets the texture appear in its own
    // colours.
    material.emissiveColor = Color3.White();
    material.specularColor = Color3.Black();
    material.diffuseTexture = atlas;
    material.useAlphaFromDiffuseTexture = true;
    // The GUI draws premultiplied colours into its texture.
    material.alphaMode = Constants.ALPHA_PREMULTIPLIED;
    // Otherwise the transparent parts of a label would hide what is drawn behind it later.
    material.disableDepthWrite = true;
    // The base constructor registers the plugin with the material, so the result needn't be kept.
    new LabelPlugin(material);
    return material;
};
