import { Matrix, Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector';

interface Accessor {
    bufferView: number;
    byteOffset?: number;
    componentType: number;
    count: number;
    type: 'SCALAR' | 'VEC2' | 'VEC3' | 'VEC4';
}

interface GltfNode {
    name: string;
    mesh?: number;
    children?: number[];
    translation?: number[];
    rotation?: number[];
    scale?: number[];
    extras?: { instanceID?: string };
    extensions?: { EXT_mesh_gpu_instancing?: { attributes: Record<string, number> } };
}

export interface Gltf {
    accessors: Accessor[];
    bufferViews: { byteOffset?: number; byteStride?: number }[];
    meshes: { name: string; primitives: { attributes: Record<string, number>; indices: number; material: number }[] }[];
    materials: { name: string; extras?: { like?: string } }[];
    nodes: GltfNode[];
    scenes: { nodes: number[] }[];
    animations?: {
        name: string;
        samplers: { input: number; output: number }[];
        channels: { sampler: number; target: { node: number; path: 'translation' | 'rotation' | 'scale' } }[];
    }[];
}

/** Pose from a model's animation: name of the clip and progress from 0 to 1. */
export type Moment = [clip: string, share: number];

/** Mesh of one node in a model file. `places` are the transforms of the node's instances. */
export interface Drawn {
    name: string;
    material: string;
    /** Name of the shared material. `material` is the same name, or that of the model's own copy. */
    like: string;
    sharedAs?: string;
    arrays: Record<string, number[]>;
    indices: number[];
    places: Matrix[];
}

const sizes = { SCALAR: 1, VEC2: 2, VEC3: 3, VEC4: 4 };
const readers: Record<number, [bytes: number, read: (view: DataView, at: number) => number]> = {
    5120: [1, (view, at) => Math.max(-1, view.getInt8(at) / 127)],
    5121: [1, (view, at) => view.getUint8(at) / 255],
    5123: [2, (view, at) => view.getUint16(at, true)],
    5125: [4, (view, at) => view.getUint32(at, true)],
    5126: [4, (view, at) => view.getFloat32(at, true)],
};

function readAccessor(gltf: Gltf, buffer: DataView, index: number): number[] {
    const { bufferView, byteOffset = 0, componentType, count, type } = gltf.accessors[index];
    const view = gltf.bufferViews[bufferView];
    const [bytes, read] = readers[componentType];
    const size = sizes[type];
    const stride = view.byteStride ?? bytes * size;
    const start = (view.byteOffset ?? 0) + byteOffset;
    return Array.from({ length: count * size }, (_, i) =>
        read(buffer, start + Math.floor(i / size) * stride + (i % size) * bytes),
    );
}

const matrix = (scale?: number[], rotation?: number[], translation?: number[]) =>
    Matrix.Compose(
        Vector3.FromArray(scale ?? [1, 1, 1]),
        Quaternion.FromArray(rotation ?? [0, 0, 0, 1]),
        Vector3.FromArray(translation ?? [0, 0, 0]),
    );

/** Moves the nodes to a pose of a clip. */
function pose(gltf: Gltf, buffer: DataView, [name, share]: Moment): void {
    const clip = gltf.animations?.find((animation) => animation.name === name);
    for (const { sampler, target } of clip?.channels ?? []) {
        const { input, output } = clip!.samplers[sampler];
        const times = readAccessor(gltf, buffer, input);
        const values = readAccessor(gltf, buffer, output);
        const size = values.length / times.length;
        const key = Math.round(share * (times.length - 1));
        gltf.nodes[target.node][target.path] = values.slice(key * size, key * size + size);
    }
}

/** Returns the meshes of a model file, at rest or after applying poses. */
export function readModel(gltf: Gltf, buffer: DataView, moments: Moment[] = []): Drawn[] {
    for (const moment of moments) pose(gltf, buffer, moment);
    const drawn: Drawn[] = [];

    const copies = (node: GltfNode, own: Matrix): Matrix[] => {
        const attributes = node.extensions?.EXT_mesh_gpu_instancing?.attributes;
        if (!attributes) return [own];
        const [at, turn, scale] = ['TRANSLATION', 'ROTATION', 'SCALE'].map((name) =>
            readAccessor(gltf, buffer, attributes[name]),
        );
        return Array.from({ length: at.length / 3 }, (_, i) =>
            matrix(scale.slice(i * 3, i * 3 + 3), turn.slice(i * 4, i * 4 + 4), at.slice(i * 3, i * 3 + 3)).multiply(
                own,
            ),
        );
    };

    const visit = (index: number, parent: Matrix) => {
        const node = gltf.nodes[index];
        const own = matrix(node.scale, node.rotation, node.translation).multiply(parent);
        if (node.mesh !== undefined) {
            const { name, primitives } = gltf.meshes[node.mesh];
            const { attributes, indices, material } = primitives[0];
            drawn.push({
                name,
                material: gltf.materials[material].name,
                like: gltf.materials[material].extras?.like ?? gltf.materials[material].name,
                sharedAs: node.extras?.instanceID,
                arrays: Object.fromEntries(
                    Object.entries(attributes).map(([key, accessor]) => [key, readAccessor(gltf, buffer, accessor)]),
                ),
                indices: readAccessor(gltf, buffer, indices),
                places: copies(node, own),
            });
        }
        for (const child of node.children ?? []) visit(child, own);
    };
    for (const index of gltf.scenes[0].nodes) visit(index, Matrix.Identity());
    return drawn;
}
