import { ColorCurves } from '@babylonjs/core/Materials/colorCurves';
import { ImageProcessingConfiguration } from '@babylonjs/core/Materials/imageProcessingConfiguration';
import { Material } from '@babylonjs/core/Materials/material';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import type { Texture } from '@babylonjs/core/Materials/Textures/texture';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import type { Scene } from '@babylonjs/core/scene';
import type { GLTFLoader } from '@babylonjs/loaders/glTF/2.0/glTFLoader';
import type { ITextureInfo } from '@babylonjs/loaders/glTF/2.0/glTFLoaderInterfaces';
import { ZU_material } from 'zu_babylon/render3d/zu_material';

type Rgb = [red: number, green: number, blue: number];

interface TextureInfo extends ITextureInfo {
    offset: [u: number, v: number];
    scale: [u: number, v: number];
    level?: number;
}

interface Surface {
    cull?: 'front' | 'off';
}
interface Glossy extends Surface {
    glossiness: number;
    specularColor: Rgb;
    diffuseColor: Rgb;
    diffuseTexture?: TextureInfo;
}
interface Metallic extends Surface {
    metallic: number;
    roughness: number;
    baseColor: Rgb;
    baseTexture?: TextureInfo;
}
interface Physical extends Surface {
    metallic: number;
    roughness: number;
    albedoColor: Rgb;
    reflectivityColor: Rgb;
    albedoTexture?: TextureInfo;
    HSB?: [hue: number, saturation: number, exposure: number];
}

/** Specular reflectance of non-metals. */
const NON_METAL = 0.04;

const { ClockWiseSideOrientation, CounterClockWiseSideOrientation } = Material;
const sideOf = (scene: Scene, isFront: boolean) =>
    scene.useRightHandedSystem === isFront ? CounterClockWiseSideOrientation : ClockWiseSideOrientation;

/** Approximates a physically based surface by specular colour and power. */
function shine(name: string, scene: Scene, diffuse: Color3, specular: Color3, roughness: number): StandardMaterial {
    const material = new StandardMaterial(name, scene);
    material.sideOrientation = sideOf(scene, true);
    material.diffuseColor = diffuse;
    material.specularColor = specular.scale(1 - roughness);
    material.specularPower = 2 / Math.max(roughness, 0.1) ** 4;
    return material;
}

/** Specular colour: neutral for non-metals, the surface's own colour for metals. */
const specularOf = (color: Rgb, metallic: number) =>
    Color3.Lerp(new Color3(NON_METAL, NON_METAL, NON_METAL), Color3.FromArray(color), metallic);

async function finish(
    loader: GLTFLoader,
    context: string,
    { cull }: Surface,
    material: StandardMaterial,
    slot: string,
    info?: TextureInfo,
): Promise<void> {
    if (cull === 'front') material.sideOrientation = sideOf(loader.babylonScene, false);
    if (cull === 'off') material.backFaceCulling = false;
    if (!info) return;
    const { offset, scale, level = 1 } = info;
    await loader.loadTextureInfoAsync(context + slot, info, (loaded) => {
        const texture = loaded as Texture;
        [texture.uOffset, texture.vOffset] = offset;
        [texture.uScale, texture.vScale] = scale;
        texture.level = level;
        material.diffuseTexture = texture;
    });
}

export const registPBRSpecularGlossiness = () =>
    ZU_material.regist<Glossy, StandardMaterial>(
        'PBRSpecularGlossiness',
        (name, { glossiness, specularColor, diffuseColor }, scene) =>
            shine(name, scene, Color3.FromArray(diffuseColor), Color3.FromArray(specularColor), 1 - glossiness),
        (loader, context, cfg, material) =>
            finish(loader, context, cfg, material, 'diffuseTexture', cfg.diffuseTexture),
    );

export const registPBRMetallicRoughness = () =>
    ZU_material.regist<Metallic, StandardMaterial>(
        'PBRMetallicRoughness',
        (name, { metallic, roughness, baseColor }, scene) =>
            shine(name, scene, Color3.FromArray(baseColor), specularOf(baseColor, metallic), roughness),
        (loader, context, cfg, material) => finish(loader, context, cfg, material, 'baseTexture', cfg.baseTexture),
    );

function grade(material: StandardMaterial, [hue, saturation, exposure]: [number, number, number]): void {
    const curves = new ColorCurves();
    curves.globalHue = hue;
    curves.globalSaturation = saturation;
    curves.globalExposure = exposure;
    material.imageProcessingConfiguration = new ImageProcessingConfiguration();
    material.imageProcessingConfiguration.colorCurvesEnabled = true;
    material.imageProcessingConfiguration.colorCurves = curves;
}

export const registPBRFactory = () =>
    ZU_material.regist<Physical, StandardMaterial>(
        'PBR',
        (name, { metallic, roughness, albedoColor, reflectivityColor }, scene) => {
            const specular = specularOf(albedoColor, metallic).multiply(Color3.FromArray(reflectivityColor));
            return shine(name, scene, Color3.FromArray(albedoColor), specular, roughness);
        },
        (loader, context, cfg, material) => {
            if (cfg.HSB) grade(material, cfg.HSB);
            return finish(loader, context, cfg, material, 'albedoTexture', cfg.albedoTexture);
        },
    );
