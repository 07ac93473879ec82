import type { Animation } from '@babylonjs/core/Animations/animation';
import type { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';
import type * as Buffers from '@babylonjs/core/Buffers/buffer';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Geometry } from '@babylonjs/core/Meshes/geometry';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import type { Scene } from '@babylonjs/core/scene';
import type * as Crowds from 'engine/crowd/crowd';
import type * as Poses from 'engine/crowd/pose_table';
import type { Engine } from 'zu_babylon/render3d/engine';
import type * as Loader from 'zu_babylon/render3d/loader';
import type * as Scenes from 'zu_babylon/render3d/scene';
import type * as Shadows from 'zu_common/scene/oc_and_dl_shadow_opt';
import { game, school } from './game';
import { isSame } from './unused';

const isMesh = (node: TransformNode): node is AbstractMesh => 'geometry' in node;

const nodesOf = (scene: Scene, files: string[]) =>
    [...scene.transformNodes, ...scene.meshes].filter(({ metadata }) => files.includes(metadata?.file));

/** Returns the key of a part, which is the same in all copies of the model. */
const partOf = ({ metadata }: TransformNode) => `${metadata.file} ${metadata.gltf}`;

const clipOf = ({ name, targetedAnimations }: AnimationGroup) =>
    `${targetedAnimations[0]?.target.metadata?.file} ${name}`;

/**
 * Returns the name of a geometry, which is the same in every scene. It identifies geometries that no node of `nodesOf`
 * has: cached ones, and those of people.
 */
const nameOf = ({ id }: Geometry) => id.split('@')[0];

/** Copies the vertices of a geometry into buffers that outlive its scene. Leaves out the data of instances. */
const verticesOf = (geometry: Geometry) => {
    const { VertexBuffer } = game<typeof Buffers>('@babylonjs/core/Buffers/buffer');
    return Object.entries(geometry.getVertexBuffers() ?? {}).flatMap(([kind, buffer]) => {
        if (buffer.getIsInstanced()) return [];
        const { byteStride: stride, byteOffset: offset, type, normalized } = buffer;
        const form = { stride, offset, size: buffer.getSize(), type, normalized, useBytes: true };
        return new VertexBuffer(geometry.getEngine(), buffer.getData()!, kind, form);
    });
};

/** Replaces the vertices of a geometry, and of all others that share them. */
const reshape = (old: Geometry, fresh: Geometry) => {
    const positions = old.getVertexBuffer('position');
    const sharing = old.getScene().geometries.filter((one) => one.getVertexBuffer('position') === positions);
    const vertices = verticesOf(fresh);
    for (const geometry of sharing) {
        geometry._boundingInfo = fresh._boundingInfo;
        for (const buffer of vertices) geometry.setVerticesBuffer(buffer, fresh.getTotalVertices());
        geometry.setIndices(fresh.getIndices()!);
    }
};

const place = (node: TransformNode, fresh: TransformNode) => {
    node.position.copyFrom(fresh.position);
    node.scaling.copyFrom(fresh.scaling);
    if (fresh.rotationQuaternion) node.rotationQuaternion?.copyFrom(fresh.rotationQuaternion);
    if (!isMesh(node)) return;
    const { minimum, maximum } = (fresh as Mesh).getBoundingInfo();
    node.buildBoundingInfo(minimum, maximum);
    if (!node.hasThinInstances) return;
    const copies = (fresh as Mesh).thinInstanceGetWorldMatrices().flatMap((matrix) => [...matrix.m]);
    (node as Mesh).thinInstanceSetBuffer('matrix', Float32Array.from(copies));
};

const keysOf = (animation: Animation) => animation.getKeys().map(({ frame, value }) => [frame, String(value)]);

const tracksOf = ({ targetedAnimations }: AnimationGroup) => targetedAnimations.map(({ animation }) => animation);

/** Replaces the keyframes of changed animations. Restarts running loops, since their length may have changed. */
const retime = (scene: Scene, patterns: Scene) => {
    const fresh = new Map(patterns.animationGroups.map((clip) => [clipOf(clip), clip]));
    const changed = scene.animationGroups.flatMap((clip) => {
        const pattern = fresh.get(clipOf(clip));
        return pattern && !isSame(tracksOf(clip).map(keysOf), tracksOf(pattern).map(keysOf)) ? { clip, pattern } : [];
    });
    for (const { clip, pattern } of changed) {
        for (const [i, track] of tracksOf(pattern).entries()) tracksOf(clip)[i].setKeys(track.getKeys());
        clip.to = pattern.to;
        if (clip.isPlaying && clip.loopAnimation) clip.stop(true).start(true, clip.speedRatio);
    }
};

/** Makes static meshes dynamic during `change`: their batches aren't updated when a mesh in them changes. */
const whileDynamic = (nodes: TransformNode[], change: () => void) => {
    const { meshList } = school();
    const still = nodes.filter(isMesh).filter((mesh) => mesh.isWorldMatrixFrozen);
    for (const mesh of still) {
        mesh.unfreezeWorldMatrix();
        meshList.setDynamic(mesh, true);
    }
    change();
    for (const mesh of still) {
        mesh.freezeWorldMatrix();
        meshList.setDynamic(mesh, false);
    }
};

/** Updates the school's models to `patterns`, a scene into which their files have just been imported. */
const follow = (scene: Scene, patterns: Scene, files: string[]) => {
    const nodes = nodesOf(scene, files);
    const parts = new Map(nodesOf(patterns, files).map((node) => [partOf(node), node]));
    const named = new Map(patterns.geometries.map((geometry) => [nameOf(geometry), geometry]));
    const shapes = new Map(scene.geometries.map((old) => [old, named.get(nameOf(old))]));
    // A geometry in several files is named after the file that was loaded first, so it is found by its mesh.
    for (const mesh of nodes.filter(isMesh)) shapes.set(mesh.geometry!, (parts.get(partOf(mesh)) as Mesh).geometry!);
    whileDynamic(nodes, () => {
        for (const [old, pattern] of shapes) if (pattern) reshape(old, pattern);
        for (const node of nodes) place(node, parts.get(partOf(node))!);
    });
    retime(scene, patterns);
};

/** Updates geometry, transforms and animations of models in the school. Their structure must be unchanged. */
export const renewModels = async (files: string[]) => {
    const { scene } = school();
    const isKnown = (file: string) =>
        nodesOf(scene, [file]).length || scene.geometries.some(({ id }) => id.startsWith(file));
    const known = files.filter(isKnown);
    if (!known.length) return;
    const { importModel } = game<typeof Loader>('zu_babylon/render3d/loader');
    const { Scene } = game<typeof Scenes>('zu_babylon/render3d/scene');
    const patterns = new Scene(scene.getEngine() as Engine, { virtual: true });
    const read = (file: string) => {
        const name = file.lastIndexOf('/') + 1;
        return importModel(patterns, file.slice(0, name), file.slice(name), undefined, {});
    };
    await Promise.all(known.map(read));
    follow(scene, patterns, known);
    patterns.dispose();
    game<typeof Shadows>('zu_common/scene/oc_and_dl_shadow_opt').OrthCameraAndDirectLightShadowOptimize.dirty();
};

/** Replaces the poses of all people in the school. */
export const renewPoses = (file: Uint8Array) => {
    const { decodePoseTable } = game<typeof Poses>('engine/crowd/pose_table');
    game<typeof Crowds>('engine/crowd/crowd').Crowd.of(school().scene).usePoses(decodePoseTable(file));
};
