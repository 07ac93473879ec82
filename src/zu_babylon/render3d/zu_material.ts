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

/** The material that a file describes in the game's own way, if it does. Its pictures arrive after the import. */
export const createZuMaterial = (loader: GLTFLoader, { extensions, name, index }: IMaterial): Material | undefined => {
    const says = extensions?.[NAME] as { type?: string } | undefined;
    const kind = kinds.get(says?.type ?? '');
    if (!says || !kind) return undefined;
    const context = `/materials/${index}/${NAME}/`;
    const material = kind.create(name ?? `material${index}`, says, loader.babylonScene);
    kind.load(loader, context, says, material).catch((error) => reportFailure(context, error));
    return material;
};
