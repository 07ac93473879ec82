import { Constants } from '@babylonjs/core/Engines/constants';
import { Material } from '@babylonjs/core/Materials/material';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import type { BaseTexture } from '@babylonjs/core/Materials/Textures/baseTexture';
import { Texture } from '@babylonjs/core/Materials/Textures/texture';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { GLTFLoader } from '@babylonjs/loaders/glTF/2.0/glTFLoader';
import type { IMaterial, ITextureInfo } from '@babylonjs/loaders/glTF/2.0/glTFLoaderInterfaces';
import { reportFailure } from 'zu_utils/util/failure';
import { pathFrom } from './image_path';

/**
 * Replaces the image of a texture. `slot` is "texture" followed by the texture's index, or anything if the file has
 * only one texture. `path` is relative to the file's folder. `kind` and `flag` are ignored.
 */
export type IImageSolt = [slot: string, kind: number, path: string, flag?: unknown];
/** Replacement for a material. Ignored, since the game's own files have no replaceable materials. */
export type IMaterialSolt = readonly unknown[];

const loadTexture = (
    loader: GLTFLoader,
    context: string,
    info: ITextureInfo,
    slots: IImageSolt[],
    assign: (texture: BaseTexture) => void,
): void => {
    const { textures = [], images = [] } = loader.gltf;
    const source = textures[info.index]?.source;
    const replaced = slots.find(([slot]) => textures.length === 1 || slot === `texture${info.index}`)?.[2];
    const uri = replaced ?? (source === undefined ? undefined : images[source]?.uri);
    if (!uri || uri.startsWith('data:')) {
        loader.loadTextureInfoAsync(context, info, assign).catch((error) => reportFailure(context, error));
        return;
    }
    const texture = new Texture(pathFrom(loader.rootUrl ?? '', uri), loader.babylonScene, { invertY: false });
    texture.coordinatesIndex = info.texCoord ?? 0;
    assign(texture);
};

/**
 * Converts an ordinary glTF material for the school's lights. The import doesn't wait for images. If one fails, the
 * material has its plain colour.
 */
export const createPlainMaterial = (loader: GLTFLoader, gltf: IMaterial, slots: IImageSolt[]): StandardMaterial => {
    const material = new StandardMaterial(gltf.name ?? `material${gltf.index}`, loader.babylonScene);
    const context = `/materials/${gltf.index}`;
    const { baseColorFactor = [1, 1, 1, 1], baseColorTexture } = gltf.pbrMetallicRoughness ?? {};
    material.diffuseColor = Color3.FromArray(baseColorFactor).toGammaSpace();
    material.specularColor = Color3.Black();
    material.emissiveColor = Color3.FromArray(gltf.emissiveFactor ?? [0, 0, 0]).toGammaSpace();
    material.backFaceCulling = !gltf.doubleSided;
    material.twoSidedLighting = !!gltf.doubleSided;
    if (gltf.alphaMode === 'BLEND') {
        material.alpha = baseColorFactor[3];
        material.transparencyMode = Material.MATERIAL_ALPHABLEND;
        material.alphaMode = Constants.ALPHA_COMBINE;
    } else if (gltf.alphaMode === 'MASK') {
        material.transparencyMode = Material.MATERIAL_ALPHATEST;
        material.alphaCutOff = gltf.alphaCutoff ?? 0.5;
    }
    if (gltf.extensions?.KHR_materials_unlit) {
        material.disableLighting = true;
        material.emissiveColor = material.diffuseColor;
    }
    if (baseColorTexture) {
        loadTexture(loader, `${context}/baseColorTexture`, baseColorTexture, slots, (texture) => {
            texture.hasAlpha = gltf.alphaMode === 'BLEND' || gltf.alphaMode === 'MASK';
            material.useAlphaFromDiffuseTexture = gltf.alphaMode === 'BLEND';
            material.diffuseTexture = texture;
        });
    }
    if (gltf.emissiveTexture) {
        loadTexture(loader, `${context}/emissiveTexture`, gltf.emissiveTexture, slots, (texture) => {
            material.emissiveTexture = texture;
        });
    }
    return material;
};
