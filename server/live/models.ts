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
    /** The files in which its shapes lie. */
    shapes: string[];
}

const placeless = (node: object) => ({ ...node, translation: undefined, rotation: undefined, scale: undefined });

/** What a model is made of, without the shapes and places of its parts and the keys of its clips. */
const outlineOf = ({ nodes, meshes, materials, animations }: Gltf) =>
    JSON.stringify([
        nodes?.map(placeless),
        meshes,
        materials,
        animations?.map(({ name, channels }) => [name, channels]),
    ]);

/** The game's models as open pages have them. */
export class KnownModels {
    private readonly models = new Map<string, Known>();

    constructor(private readonly read: (path: string) => string) {}

    /** Tells which models look different with these files. Gives nothing when one has other parts than before. */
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
