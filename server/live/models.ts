import { posix } from 'node:path';
import { isModel } from './file_kinds';

interface Gltf {
    nodes?: object[];
    meshes?: object[];
    materials?: object[];
    buffers?: { uri?: string }[];
    animations?: { name?: string; channels: object[] }[];
}

interface Known {
    outline: string;
    /** Paths of the model's buffer files, which contain its geometry and keyframes. */
    shapes: string[];
}

const withoutTransform = (node: object) => ({ ...node, translation: undefined, rotation: undefined, scale: undefined });

/** Returns the structure of a model, without geometry, transforms and keyframes. */
const outlineOf = ({ nodes, meshes, materials, animations }: Gltf) =>
    JSON.stringify([
        nodes?.map(withoutTransform),
        meshes,
        materials,
        animations?.map(({ name, channels }) => [name, channels]),
    ]);

/** Structure and buffer files of all models, to find out which changes open pages can apply. */
export class KnownModels {
    private readonly models = new Map<string, Known>();

    constructor(private readonly read: (path: string) => string) {}

    /** Returns the models that these files change, or undefined if the structure of one has changed. */
    update(changed: string[]): string[] | undefined {
        let isRebuilt = false;
        for (const path of changed.filter(isModel)) {
            const gltf: Gltf = JSON.parse(this.read(path));
            const outline = outlineOf(gltf);
            const shapes = gltf.buffers?.flatMap(({ uri }) => (uri ? posix.join(posix.dirname(path), uri) : [])) ?? [];
            isRebuilt ||= outline !== (this.models.get(path)?.outline ?? outline);
            this.models.set(path, { outline, shapes });
        }
        if (isRebuilt) return undefined;
        return [...this.models].flatMap(([path, { shapes }]) =>
            [path, ...shapes].some((file) => changed.includes(file)) ? path : [],
        );
    }
}
