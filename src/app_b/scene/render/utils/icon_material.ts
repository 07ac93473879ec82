import { Constants } from '@babylonjs/core/Engines/constants';
import type { MaterialDefines } from '@babylonjs/core/Materials/materialDefines';
import { MaterialPluginBase } from '@babylonjs/core/Materials/materialPluginBase';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import { Texture } from '@babylonjs/core/Materials/Textures/texture';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { Scene } from '@babylonjs/core/scene';
import { BiaoQingInfo } from '../export_interface/icon_cells';

const ATLAS = 'res_3d/images/tips.jpg';

/** Shifts the texture coordinates of each instance to its cell of the atlas. */
class CellPlugin extends MaterialPluginBase {
    constructor(material: StandardMaterial) {
        super(material, 'Cell', 220, { CELL: false });
        this._enable(true);
    }

    override getClassName(): string {
        return 'CellPlugin';
    }

    override prepareDefines(defines: MaterialDefines): void {
        defines.CELL = true;
    }

    override getAttributes(attributes: string[]): void {
        attributes.push('a_offset');
    }

    override getCustomCode(shader: string): { [point: string]: string } | null {
        if (shader !== 'vertex') return null;
        return {
            CUSTOM_VERTEX_DEFINITIONS: 'attribute vec2 a_offset;',
            CUSTOM_VERTEX_MAIN_END: '#ifdef DIFFUSE\nvDiffuseUV += a_offset;\n#endif',
        };
    }
}

/** Creates the material for the icon atlas, whose icons aren't affected by the light. */
export function createIconMaterial(name: string, scene: Scene): StandardMaterial {
    const material = new StandardMaterial(name, scene);
    material.disableLighting = true;
    material.emissiveColor = Color3.White();
    material.specularColor = Color3.Black();
    material.backFaceCulling = false;
    material.alphaMode = Constants.ALPHA_COMBINE;
    const atlas = new Texture(ATLAS, scene, true, true);
    atlas.uScale = 1 / BiaoQingInfo.HCount;
    atlas.vScale = 1 / BiaoQingInfo.VCount;
    material.diffuseTexture = atlas;
    new CellPlugin(material);
    return material;
}
