import type { Material } from '@babylonjs/core/Materials/material';
import type { Scene } from '@babylonjs/core/scene';
import type { GLTFLoader } from '@babylonjs/loaders/glTF/2.0/glTFLoader';
import type { IMaterial } from '@babylonjs/loaders/glTF/2.0/glTFLoaderInterfaces';
import { reportFailure } from 'zu_utils/util/failure';

const NAME = 'ZU_material';

/** How a kind of material is made from what a file says of it, and what has to be read for it. */
interface MaterialKind {
    create(name: string, says: object, scene: Scene): Material;
    load(loader: GLTFLoader, context: string, says: object, material: Material): Promise<unknown>;
}

const kinds = new Map<string, MaterialKind>();

/** Kinds of material that glTF files can ask for by their `type`. */
export const ZU_material = {
    regist<S extends object, M extends Material>(
        type: string,
        create: (name: string, says: S, scene: Scene) => M,
        load: (loader: GLTFLoader, context: string, says: S, material: M) => Promise<unknown>,
    ): void {
        kinds.set(type, { create, load } as unknown as MaterialKind);
    },
};

/** What a file says of a material, as far as it decides who shares it. */
interface Sharing {
    type?: string;
    instanceID?: string;
    diffuseTexture?: { offset?: unknown; scale?: unknown };
    useAlphaFromDiffuseTexture?: boolean;
    disableLighting?: boolean;
}

/** Furniture shares one material, and so do people; what is special about a surface gives it one of its own. */
const keyOf = (url: string, name: string | undefined, says: Sharing): string | undefined => {
    const at = url.lastIndexOf('/') + 1;
    const [folder, file] = [url.slice(0, at), url.slice(at)];
    const { instanceID, diffuseTexture: picture, useAlphaFromDiffuseTexture, disableLighting } = says;
    if (file.includes('cantable')) return 'cantable';
    const isPlain = picture && !picture.offset && !picture.scale && !useAlphaFromDiffuseTexture && !disableLighting;
    if (isPlain && folder.includes('v2') && !file.includes('mod')) return 'BASE';
    return instanceID || (folder.includes('mod/') ? 'mod_npc_instance' : name);
};

const shared = new WeakMap<Scene, Map<string, Material>>();

/** Until nobody shows it any more, or its pictures don't come: who wants it then begins anew. */
const share = (key: string, material: Material) => {
    const scene = material.getScene();
    const materials = shared.get(scene) ?? new Map<string, Material>();
    shared.set(scene, materials.set(key, material));
    const forget = () => materials.get(key) === material && materials.delete(key);
    material.onDisposeObservable.addOnce(forget);
    return forget;
};

/**
 * The material that a file describes in the game's own way, if it does; models whose materials have the same key share
 * one. Its pictures arrive after the import.
 */
export const createZuMaterial = (
    loader: GLTFLoader,
    { extensions, name, index }: IMaterial,
    url = '',
): Material | undefined => {
    const says = extensions?.[NAME] as Sharing | undefined;
    const kind = kinds.get(says?.type ?? '');
    if (!says || !kind) return undefined;
    const key = keyOf(url, name, says);
    const known = key && shared.get(loader.babylonScene)?.get(key);
    if (known) return known;
    const context = `/materials/${index}/${NAME}/`;
    const material = kind.create(name ?? `material${index}`, says, loader.babylonScene);
    const forget = key ? share(key, material) : undefined;
    kind.load(loader, context, says, material).catch((error) => {
        forget?.();
        reportFailure(context, error);
    });
    return material;
};
