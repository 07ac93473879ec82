/*
 * Turns a model and the packed meshes of its shapes into a glTF file and its binary resources.
 * `writeGltf` builds a document in memory: `nodeOf` walks the tree of parts and creates nodes,
 * meshes and materials on the way, then `addClip` attaches animations to those nodes by name, and
 * finally the library serialises everything. Meshes, materials and key times are kept in maps for
 * the length of one call, so that equal ones are stored once.
 */
import {
    type Accessor,
    Document,
    type Mesh,
    type Node,
    NodeIO,
    type TypedArray,
    VertexLayout,
} from '@gltf-transform/core';
import { EXTMeshGPUInstancing, KHRMaterialsUnlit, KHRMeshQuantization } from '@gltf-transform/extensions';
import type { Clip, Copy, Model, Part } from 'content/models/kit/model';
import type { Shape } from 'content/models/kit/shape';
import type { Vec } from 'content/models/kit/vector';
import type { Packed } from './bake/weld';

type Quaternion = [number, number, number, number];

/** Returns the quaternion of a rotation as in the kit's `rotate`: in degrees about z, then x, then y. */
export function quaternion([x, y, z]: Vec): Quaternion {
    // Quaternions take half the angle, hence 360 instead of 180. A turn of [0, 90, 0] gives sy =
    // cy = 0.7071 and so the result [0, 0.7071, 0, 0.7071].
    const half = (degrees: number) => (degrees * Math.PI) / 360;
    const [sx, cx, sy, cy] = [Math.sin(half(x)), Math.cos(half(x)), Math.sin(half(y)), Math.cos(half(y))];
    const [sz, cz] = [Math.sin(half(z)), Math.cos(half(z))];
    return [
        cy * sx * cz + sy * cx * sz,
        sy * cx * cz - cy * sx * sz,
        cy * cx * sz - sy * sx * cz,
        cy * cx * cz + sy * sx * sz,
    ];
}

/** A placeholder of one pixel, which the game replaces by another picture. */
const EMPTY_PICTURE = Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8/5+hHgAHggJ/PchI7wAAAABJRU5ErkJggg==',
    'base64',
);

const sizes = { SCALAR: 1, VEC2: 2, VEC3: 3, VEC4: 4 } as const;

/** Returns the files of a model by name. `meshes` contains the mesh data of each part's shape. */
export async function writeGltf(
    name: string,
    model: Model,
    meshes: Map<Shape, Packed>,
): Promise<Map<string, Uint8Array>> {
    const document = new Document();
    // `particles` may be undefined. `JSON.stringify` leaves such fields out, which is also how the
    // generator disappears below.
    const extras = { leftHanded: true, particles: model.particles };
    // Removes the library's name, which every model file would repeat.
    Object.assign(document.getRoot().getAsset(), { extras, generator: undefined });
    const buffer = document.createBuffer().setURI(`${name}.mesh.bin`);
    const instancing = document.createExtension(EXTMeshGPUInstancing);
    const materials = new Map<string, ReturnType<Document['createMaterial']>>();
    const nodes = new Map<string, Node>();
    let usesInstancing = false;

    const accessor = (type: keyof typeof sizes, array: TypedArray, normalized = false): Accessor =>
        document.createAccessor().setType(type).setArray(array).setNormalized(normalized).setBuffer(buffer);

    const materialOf = ({ material: like = 'BASE', ownMaterial }: Part) => {
        // A part with its own material gets one named after the model, and `like` in the extras
        // tells readers which shared material it resembles. Other parts use the shared name
        // itself.
        const title = ownMaterial ? name : like;
        const material = materials.get(title) ?? document.createMaterial(title);
        if (ownMaterial) material.setExtras({ like });
        // The check for a texture keeps a second part with the same material from adding the
        // picture again.
        if (like === 'PICTURE' && !material.getBaseColorTexture()) {
            const texture = document.createTexture('picture').setImage(EMPTY_PICTURE).setMimeType('image/png');
            material.setBaseColorTexture(texture.setURI(`${name}.png`));
            material.setAlphaMode('BLEND');
            material.setExtension('KHR_materials_unlit', document.createExtension(KHRMaterialsUnlit).createUnlit());
        }
        materials.set(title, material);
        return material;
    };

    const written = new Map<Shape, Mesh>();

    const meshOf = (part: Part, shape: Shape): Mesh => {
        // Parts with the same shape object share one mesh, so the first of them decides its name
        // and material. `meshes` must have an entry for every shape in the model.
        const mesh = written.get(shape) ?? newMesh(part, meshes.get(shape)!);
        written.set(shape, mesh);
        return mesh;
    };

    const newMesh = (part: Part, packed: Packed) => {
        // `pack` leaves out the normals exactly for the materials whose colours carry an opacity,
        // so missing normals also mean four colour values per vertex instead of three.
        const solid = packed.normals !== undefined;
        // Normals are stored as integers, which readers have to support.
        document.createExtension(KHRMeshQuantization).setRequired(true);
        const primitive = document
            .createPrimitive()
            .setIndices(accessor('SCALAR', packed.indices))
            .setAttribute('POSITION', accessor('VEC3', packed.positions))
            .setAttribute('COLOR_0', accessor(solid ? 'VEC3' : 'VEC4', packed.colours, true))
            .setMaterial(materialOf(part));
        if (packed.normals) primitive.setAttribute('NORMAL', accessor('VEC3', packed.normals, true));
        if (packed.uvs) primitive.setAttribute('TEXCOORD_0', accessor('VEC2', packed.uvs, true));
        return document.createMesh(part.name).addPrimitive(primitive);
    };

    const copiesOf = (copies: Copy[]) => {
        // Tells the end of `writeGltf` to keep the instancing extension, which it otherwise
        // removes.
        usesInstancing = true;
        // A single number scales all axes alike: 2 becomes [2, 2, 2]. The three attributes must
        // list the copies in the same order, as readers combine them by index.
        const scaleOf = ({ scale = 1 }: Copy) => (typeof scale === 'number' ? [scale, scale, scale] : scale);
        return instancing
            .createInstancedMesh()
            .setAttribute('TRANSLATION', accessor('VEC3', Float32Array.from(copies.flatMap(({ at }) => at))))
            .setAttribute(
                'ROTATION',
                accessor('VEC4', Float32Array.from(copies.flatMap(({ turn = 0 }) => quaternion([0, turn, 0])))),
            )
            .setAttribute('SCALE', accessor('VEC3', Float32Array.from(copies.flatMap(scaleOf))));
    };

    const nodeOf = (part: Part): Node => {
        const node = document.createNode(part.name);
        // Clips find their nodes through this map, so a part that a clip moves needs a name of its
        // own: a later part with the same name would take its place.
        nodes.set(part.name, node);
        if (part.at) node.setTranslation(part.at);
        if (part.turn) node.setRotation(quaternion(part.turn));
        if (part.scale) node.setScale(part.scale);
        if (part.instanceID) node.setExtras({ instanceID: part.instanceID });
        if (part.shape) node.setMesh(meshOf(part, part.shape));
        if (part.copies) node.setExtension('EXT_mesh_gpu_instancing', copiesOf(part.copies));
        for (const child of part.children ?? []) node.addChild(nodeOf(child));
        return node;
    };

    const clocks = new Map<string, Accessor>();
    const clockOf = (times: number[]): Accessor => {
        // Tracks with equal key times share one accessor, whichever clip they belong to.
        const key = times.join();
        const clock = clocks.get(key) ?? accessor('SCALAR', Float32Array.from(times));
        clocks.set(key, clock);
        return clock;
    };

    const addClip = ({ name: title, tracks }: Clip) => {
        const animation = document.createAnimation(title);
        for (const { part, path, times, values } of tracks) {
            const node = nodes.get(part);
            if (!node) throw new Error(`${name}: the clip "${title}" moves "${part}", which the model lacks`);
            // Rotations come in degrees and are stored as quaternions. glTF blends these along the
            // shorter arc, so keys at 0 and 360 degrees alone show no movement; a full turn needs
            // keys in between.
            const output =
                path === 'rotation'
                    ? accessor('VEC4', Float32Array.from(values.flatMap(quaternion)))
                    : accessor('VEC3', Float32Array.from(values.flat()));
            const sampler = document.createAnimationSampler().setInput(clockOf(times)).setOutput(output);
            const channel = document.createAnimationChannel().setTargetNode(node).setTargetPath(path);
            animation.addSampler(sampler).addChannel(channel.setSampler(sampler));
        }
    };

    const scene = document.createScene(name);
    for (const part of model.parts) scene.addChild(nodeOf(part));
    // Clips have to follow the parts, because `addClip` looks up nodes that `nodeOf` has
    // registered.
    model.clips?.forEach(addClip);
    // Without this, a model without copies would still name the extension in its file.
    if (!usesInstancing) instancing.dispose();

    // The separate layout gives each vertex attribute its own stretch of the buffer instead of
    // interleaving them.
    const io = new NodeIO()
        .registerExtensions([EXTMeshGPUInstancing, KHRMaterialsUnlit, KHRMeshQuantization])
        .setVertexLayout(VertexLayout.SEPARATE);
    const { json, resources } = await io.writeJSON(document, { basename: name });
    return new Map([[`${name}.gltf`, new TextEncoder().encode(JSON.stringify(json))], ...Object.entries(resources)]);
}
