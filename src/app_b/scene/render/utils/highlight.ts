import type { Material } from '@babylonjs/core/Materials/material';
import type { MaterialDefines } from '@babylonjs/core/Materials/materialDefines';
import { MaterialPluginBase } from '@babylonjs/core/Materials/materialPluginBase';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { SchoolScene } from 'app_b/constant/scene_data';
import { sharedMaterial } from 'zu_babylon/look/materials';

/** Adds the attribute `mmcolor` to the colour of each instance. */
class HighlightPlugin extends MaterialPluginBase {
    constructor(material: Material) {
        super(material, 'Highlight', 230, { HIGHLIGHT: false });
        this._enable(true);
    }

    override getClassName(): string {
        return 'HighlightPlugin';
    }

    override prepareDefines(defines: MaterialDefines): void {
        defines.HIGHLIGHT = true;
    }

    override getAttributes(attributes: string[]): void {
        attributes.push('mmcolor');
    }

    override getCustomCode(shader: string): { [point: string]: string } | null {
        return shader === 'vertex'
            ? {
                  CUSTOM_VERTEX_DEFINITIONS: 'attribute vec3 mmcolor;\nvarying vec3 v_mmcolor;',
                  CUSTOM_VERTEX_MAIN_END: 'v_mmcolor = mmcolor;',
              }
            : {
                  CUSTOM_FRAGMENT_DEFINITIONS: 'varying vec3 v_mmcolor;',
                  CUSTOM_FRAGMENT_BEFORE_FRAGCOLOR: 'color.rgb += v_mmcolor;',
              };
    }
}

/** Static meshes that are drawn separately while they are highlighted. */
const madeDynamic = new Set<AbstractMesh>();

/** Returns a copy of the material that supports the highlight. The contact shadow (`PAD`) keeps its material. */
function shiningOf(material: Material): Material | undefined {
    if (material.name === 'PAD') return material;
    const name = `${material.name}_shining`;
    const shining = sharedMaterial(name, material.getScene(), material.name);
    if (shining && !shining.pluginManager?.getPlugin('Highlight')) new HighlightPlugin(shining);
    return shining;
}

/**
 * Prepares a mesh for a highlight: `instancedBuffers.mmcolor` is added to its colour. Other meshes of its kind look as
 * before.
 */
export function initInstanceMaskColor(mesh: AbstractMesh): void {
    const source = ((mesh as InstancedMesh).sourceMesh ?? mesh) as Mesh;
    if (!source.metadata?.instanceMaskColor) {
        const shining = source.material && shiningOf(source.material);
        if (!shining) return;
        source.metadata = { ...source.metadata, instanceMaskColor: true };
        source.material = shining;
        source.registerInstancedBuffer('mmcolor', 3);
        source.instancedBuffers.mmcolor = Color3.Black();
        for (const instance of source.instances) instance.instancedBuffers.mmcolor = source.instancedBuffers.mmcolor;
    }
    mesh.instancedBuffers.mmcolor = Color3.Black();
    if (SchoolScene.recycle?.activeSceneMeshesOpt.setDynamic(mesh, true)) madeDynamic.add(mesh);
}

/** Ends a highlight. A static mesh is drawn in its batch again. */
export function endInstanceMaskColor(mesh: AbstractMesh): void {
    mesh.instancedBuffers?.mmcolor?.set(0, 0, 0);
    if (madeDynamic.delete(mesh)) SchoolScene.recycle?.activeSceneMeshesOpt.setDynamic(mesh, false);
}
