import { Constants } from '@babylonjs/core/Engines/constants';
import type { Material } from '@babylonjs/core/Materials/material';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Scene } from '@babylonjs/core/scene';
import { createCrowdMaterial } from 'engine/crowd/crowd_material';
import { LitBy, LitByPlugin } from './lit_by';

export type MaterialFactory = (name: string, scene: Scene) => Material;

const matt = (name: string, scene: Scene) => {
    const material = new StandardMaterial(name, scene);
    material.specularColor = Color3.Black();
    return material;
};

/** Shows plain vertex colours, without lighting. */
const unlit = (name: string, scene: Scene) => {
    const material = matt(name, scene);
    material.disableLighting = true;
    material.emissiveColor = Color3.White();
    return material;
};

const flat = (name: string, scene: Scene) => {
    const material = unlit(name, scene);
    material.disableDepthWrite = true;
    material.zOffset = -1;
    return material;
};

const glow = (name: string, scene: Scene) => {
    const material = flat(name, scene);
    material.alphaMode = Constants.ALPHA_ADD;
    return material;
};

const factories = new Map<string, MaterialFactory>([
    [
        'BASE',
        (name, scene) => {
            const material = matt(name, scene);
            new LitByPlugin(material, 'floor(uvUpdated.x * 8.0 + 0.5)');
            return material;
        },
    ],
    [
        'FOLK',
        (name, scene) => {
            const material = createCrowdMaterial(name, scene);
            new LitByPlugin(material, `crowdAnim.w > 0.5 ? ${LitBy.room}.0 : ${LitBy.personOutdoors}.0`);
            return material;
        },
    ],
    ['GLASS', unlit],
    ['PAD', flat],
    ['GLOW', glow],
    [
        'NIGHT',
        (name, scene) => {
            const material = glow(name, scene);
            new LitByPlugin(material, `${LitBy.night}.0`);
            return material;
        },
    ],
]);

/** Registers the factory for materials of this name. */
export const registerMaterial = (name: string, make: MaterialFactory): void => {
    factories.set(name, make);
};

const shared = new WeakMap<Scene, Map<string, Material>>();

/**
 * Returns the scene's material of that name, created on first use, or undefined if it has no factory. A model that
 * changes its material independently gives it a name of its own, and names the factory in `like`.
 */
export const sharedMaterial = (name: string, scene: Scene, like = name): Material | undefined => {
    let materials = shared.get(scene);
    if (!materials) {
        materials = new Map();
        shared.set(scene, materials);
    }
    const known = materials.get(name);
    if (known) return known;
    const made = factories.get(like)?.(name, scene);
    if (made) materials.set(name, made);
    return made;
};

/** Disposes nodes and the materials that nothing else uses. Those from `sharedMaterial` stay for the next model. */
export const disposeNodes = (root: TransformNode): void => {
    const materials = new Set(root.getChildMeshes().map((mesh) => mesh.material));
    root.dispose(false, false);
    for (const material of materials) {
        if (!material || shared.get(material.getScene())?.get(material.name) === material) continue;
        if (material.getBindedMeshes().length === 0) material.dispose(false, true);
    }
};
