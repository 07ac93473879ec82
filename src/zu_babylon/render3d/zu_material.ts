import type { Material } from '@babylonjs/core/Materials/material';
import type { Scene } from '@babylonjs/core/scene';
import type { GLTFLoader } from '@babylonjs/loaders/glTF/2.0/glTFLoader';
import type { IMaterial } from '@babylonjs/loaders/glTF/2.0/glTFLoaderInterfaces';
import { reportFailure } from 'zu_utils/util/failure';

const NAME = 'ZU_material';

/** Functions of one material type: they create a material from its settings in a file, and load its textures. */
interface MaterialKind {
    create(name: string, settings: object, scene: Scene): Material;
    load(loader: GLTFLoader, context: string, settings: object, material: Material): Promise<unknown>;
}

const kinds = new Map<string, MaterialKind>();

/** Registry of the material types that glTF files can refer to. */
export const ZU_material = {
    regist<S extends object, M extends Material>(
        type: string,
        create: (name: string, settings: S, scene: Scene) => M,
        load: (loader: GLTFLoader, context: string, settings: S, material: M) => Promise<unknown>,
    ): void {
        kinds.set(type, { create, load } as unknown as MaterialKind);
    },
};

/** Material type, and the settings that determine which models share the material. */
interface Sharing {
    type?: string;
    instanceID?: string;
    diffuseTexture?: { offset?: unknown; scale?: unknown };
    useAlphaFromDiffuseTexture?: boolean;
    disableLighting?: boolean;
}

/**
 * Returns the key under which a material is shared: one key for canteen tables and one for other plain models of rooms
 * and furniture; otherwise the instance id, one key for all people, or the material's name.
 */
const keyOf = (url: string, name: string | undefined, settings: Sharing): string | undefined => {
    const at = url.lastIndexOf('/') + 1;
    const [folder, file] = [url.slice(0, at), url.slice(at)];
    const { instanceID, diffuseTexture: picture, useAlphaFromDiffuseTexture, disableLighting } = settings;
    if (file.includes('cantable')) return 'cantable';
    const isPlain = picture && !picture.offset && !picture.scale && !useAlphaFromDiffuseTexture && !disableLighting;
    if (isPlain && folder.includes('v2') && !file.includes('mod')) return 'BASE';
    return instanceID || (folder.includes('mod/') ? 'mod_npc_instance' : name);
};

const shared = new WeakMap<Scene, Map<string, Material>>();

/**
 * Shares a material until it is disposed. Returns a function that ends this earlier, for materials whose textures fail
 * to load.
 */
const share = (key: string, material: Material) => {
    const scene = material.getScene();
    const materials = shared.get(scene) ?? new Map<string, Material>();
    shared.set(scene, materials.set(key, material));
    const stopSharing = () => materials.get(key) === material && materials.delete(key);
    material.onDisposeObservable.addOnce(stopSharing);
    return stopSharing;
};

/**
 * Creates a material from settings in the game's own format. Returns undefined if there are none, or if their type
 * isn't registered. Models whose materials have the same key share one. The import doesn't wait for the textures.
 */
export const createZuMaterial = (
    loader: GLTFLoader,
    { extensions, name, index }: IMaterial,
    url = '',
): Material | undefined => {
    const settings = extensions?.[NAME] as Sharing | undefined;
    const kind = kinds.get(settings?.type ?? '');
    if (!settings || !kind) return undefined;
    const key = keyOf(url, name, settings);
    const known = key && shared.get(loader.babylonScene)?.get(key);
    if (known) return known;
    const context = `/materials/${index}/${NAME}/`;
    const material = kind.create(name ?? `material${index}`, settings, loader.babylonScene);
    const stopSharing = key ? share(key, material) : undefined;
    kind.load(loader, context, settings, material).catch((error) => {
        stopSharing?.();
        reportFailure(context, error);
    });
    return material;
};
