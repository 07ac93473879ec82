/*
 * Turns a glTF file into nodes, meshes, lights, particle systems, skeletons and animation groups
 * of a scene, on top of the stock loader. `importModel` reads the JSON and hands it over with a
 * `ModelFile`, from which the registered extension takes the settings of this import. The stock
 * loader then calls the extension's hooks for nodes, primitives, vertex data and animations.
 * Geometry and animation keys go through the caches on `Engine`, so `Engine.prepare` must have run
 * before an import.
 */
import '@babylonjs/loaders/glTF/2.0/Extensions/EXT_mesh_gpu_instancing';
import '@babylonjs/loaders/glTF/2.0/Extensions/KHR_mesh_quantization';
import { AnimationGroup } from '@babylonjs/core/Animations/animationGroup';
import type { Skeleton } from '@babylonjs/core/Bones/skeleton';
import { VertexBuffer } from '@babylonjs/core/Buffers/buffer';
import { DirectionalLight } from '@babylonjs/core/Lights/directionalLight';
import { HemisphericLight } from '@babylonjs/core/Lights/hemisphericLight';
import { Color3 } from '@babylonjs/core/Maths/math.color';
import { Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector';
import { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import type { Geometry as StockGeometry } from '@babylonjs/core/Meshes/geometry';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { Node } from '@babylonjs/core/node';
import type { IParticleSystem } from '@babylonjs/core/Particles/IParticleSystem';
import { GLTFLoader, LoadBoundingInfoFromPositionAccessor } from '@babylonjs/loaders/glTF/2.0/glTFLoader';
import type { IGLTFLoaderExtension } from '@babylonjs/loaders/glTF/2.0/glTFLoaderExtension';
import { registerGLTFExtension } from '@babylonjs/loaders/glTF/2.0/glTFLoaderExtensionRegistry';
import type { IAnimation, IMesh, IMeshPrimitive, INode, ISkin } from '@babylonjs/loaders/glTF/2.0/glTFLoaderInterfaces';
import { GLTFFileLoader } from '@babylonjs/loaders/glTF/glTFFileLoader';
import { prepareFigure } from 'engine/crowd/figure_mesh';
import { PersonRig } from 'engine/crowd/person_rig';
import { ZUSYS } from 'zu_sys/index';
import { TaskMgr } from 'zu_utils/util/task_mgr';
import { TaskType } from 'zu_utils/util/task_pool';
import { addMoments } from '../animation_event';
import { SchoolLight } from '../look/light';
import { disposeNodes, sharedMaterial } from '../look/materials';
import { createParticles, type Emitter } from '../look/particles';
import { type Channel, readKeyData, targetPathType } from './anim_file';
import { addChannel, type ChannelTarget, installActivity, makeKeys, valueOf, valuesPerKey } from './channels';
import { Engine } from './engine';
import { Geometry, geometryKey } from './geometry';
import { createInstanceOf, instanceSource } from './instance_sources';
import type { GltfFile } from './offline_provider';
import { createPlainMaterial, type IImageSolt, type IMaterialSolt } from './plain_material';
import { Scene } from './scene';
import { createZuMaterial } from './zu_material';

export interface ImportOptions {
    imageSolts?: IImageSolt[];
    materialSolts?: IMaterialSolt[];
}

/** Result of an import. The first node is the root. */
export interface Imported {
    nodes: TransformNode[];
    particleSystems: IParticleSystem[];
    skeletons: Skeleton[];
    animationGroups: AnimationGroup[];
}

/**
 * A light that a node of the file carries. `ground` has an effect on hemispheric lights only, and
 * a school light uses none of the optional values.
 */
interface LightOnNode {
    name: string;
    type: 'directional' | 'hemispheric' | 'school';
    direction?: number[];
    diffuse?: number[];
    ground?: number[];
}

/** A glTF node with the additional properties of the game's files. */
type GameNode = INode & { light?: LightOnNode; extras?: { instanceID?: string; person?: boolean } };
/**
 * The name of a shared geometry can stand in the mesh itself or in its extras. If both exist, the
 * one in the mesh wins.
 */
type GameMesh = IMesh & { geometry?: string; extras?: { geometry?: string } };
/**
 * Channels are tuples here, not the objects of standard glTF. They start with the animated path
 * and the node's index. An animation without `buffer` is an ordinary one and is left to the stock
 * loader.
 */
type GameAnimation = Omit<IAnimation, 'channels'> & {
    buffer?: number;
    channels: Channel[];
    /** Times of the named moments, in seconds. */
    extras?: { moments?: Record<string, number> };
};

/**
 * Maps glTF attributes to the engine's vertex buffer kinds. `buildGeometry` goes through this
 * table and not through the file's attributes, so an attribute without an entry, such as JOINTS_1,
 * is not uploaded.
 */
const VERTEX_KINDS: Record<string, string> = {
    POSITION: VertexBuffer.PositionKind,
    NORMAL: VertexBuffer.NormalKind,
    TANGENT: VertexBuffer.TangentKind,
    TEXCOORD_0: VertexBuffer.UVKind,
    TEXCOORD_1: VertexBuffer.UV2Kind,
    JOINTS_0: VertexBuffer.MatricesIndicesKind,
    WEIGHTS_0: VertexBuffer.MatricesWeightsKind,
    COLOR_0: VertexBuffer.ColorKind,
    _CROWDPART: 'crowdPart',
};

installActivity(Node.prototype);

/** File loader of one import, with the options that `ModelFormat` needs. */
class ModelFile extends GLTFFileLoader {
    /** Key of the file and its replaced pictures. Imports with the same key share the sources of their instances. */
    readonly sourceKey = this.url + JSON.stringify(this.options.imageSolts ?? '');

    constructor(
        readonly url: string,
        readonly leftHanded: boolean,
        readonly options: ImportOptions,
    ) {
        // The stock loader must neither set materials nor make instances, since `ModelFormat` does
        // both. With a target rate of 1 frame per second, the stock loader's frame numbers equal
        // seconds: a key at 2.5 s becomes frame 2.5.
        super({ skipMaterials: true, createInstances: false, targetFps: 1, animationStartMode: 0 });
    }
}

const EXTENSION = 'school_model';
const LOADING_PRIORITY = 99999;

/**
 * Extends the stock glTF loader: shared geometry and materials, one hidden source for all instances of a mesh, people,
 * lights, and animations whose keys are in a separate buffer.
 */
class ModelFormat implements IGLTFLoaderExtension {
    readonly name = EXTENSION;
    readonly enabled = true;
    private readonly file = this.loader.parent as ModelFile;

    constructor(private readonly loader: GLTFLoader) {}

    dispose(): void {}

    /**
     * Adds the metadata and the light before the caller gets the node. `file` and `gltf` come last
     * in the spread, so extras with these names can't replace them.
     */
    loadNodeAsync(context: string, node: GameNode, assign: (made: TransformNode) => void): Promise<TransformNode> {
        const finish = (made: TransformNode) => {
            made.metadata = { ...made.metadata, ...node.extras, file: this.file.url, gltf: `nodes/${node.index}` };
            if (node.light) this.addLight(made, node.light);
            assign(made);
        };
        // The stock loader doesn't enter a hook of an extension again while that hook runs for the
        // same node. So this call reaches the stock code instead of recursing.
        return node.extras?.person ? this.loadPerson(node, finish) : this.loader.loadNodeAsync(context, node, finish);
    }

    /**
     * Builds a rig in place of the stock node and loads the mesh's first primitive as its figure.
     * The rig and the figure are recorded on the node before anything is awaited, because the
     * stock loader starts the animations without waiting for vertex data, and `targetOf` then
     * reads both fields.
     */
    private async loadPerson(node: GameNode, assign: (made: TransformNode) => void): Promise<PersonRig> {
        const rig = new PersonRig(node.name ?? 'person', this.loader.babylonScene);
        node._babylonTransformNode = rig;
        assign(rig);
        const mesh = this.loader.gltf.meshes![node.mesh!];
        const context = `/meshes/${node.mesh}/primitives/0`;
        let figure: AbstractMesh | undefined;
        await this.loader._loadMeshPrimitiveAsync(context, rig.name, node, mesh, mesh.primitives[0], (made) => {
            figure = made;
            made.parent = rig;
            node._primitiveBabylonMeshes = [made];
        });
        // Binding waits until the vertex data has arrived. By then the callback above has run, so
        // `figure` is set.
        rig.bindMesh(figure!);
        return rig;
    }

    private addLight(node: TransformNode, { name, type, direction, diffuse, ground }: LightOnNode): void {
        const scene = this.loader.babylonScene;
        if (type === 'school') {
            const light = new SchoolLight(scene, node);
            // Forwards `night` to the light, so that code which holds only the node can read and
            // change it.
            Object.defineProperty(node, 'night', {
                get: () => light.night,
                set: (share: number) => {
                    light.night = share;
                },
            });
            return;
        }
        const Light = type === 'directional' ? DirectionalLight : HemisphericLight;
        // Without a direction, a directional light shines straight down, while a hemispheric light
        // has its bright side straight up.
        const light = new Light(name, Vector3.FromArray(direction ?? [0, type === 'directional' ? -1 : 1, 0]), scene);
        light.parent = node;
        if (diffuse) light.diffuse = Color3.FromArray(diffuse);
        if (ground && light instanceof HemisphericLight) light.groundColor = Color3.FromArray(ground);
    }

    /**
     * Decides whether a primitive gets a mesh of its own or an instance of a hidden source. Skins,
     * morph targets and GPU instancing need their own mesh, and so does everything in a
     * right-handed file. The instancing extension raises `_disableInstancedMesh` above 0 while it
     * loads a node.
     */
    _loadMeshPrimitiveAsync(
        context: string,
        name: string,
        node: GameNode,
        mesh: IMesh,
        primitive: IMeshPrimitive,
        assign: (made: AbstractMesh) => void,
    ): Promise<AbstractMesh> {
        const load = (meshName: string, done: (made: Mesh) => void) =>
            this.loader._loadMeshPrimitiveAsync(context, meshName, node, mesh, primitive, (made) => {
                this.setMaterial(made as Mesh, primitive);
                done(made as Mesh);
            });
        const own = node.skin !== undefined || !!primitive.targets || this.loader._disableInstancedMesh > 0;
        if (own || !this.file.leftHanded) return load(name, assign);

        // Two nodes that use mesh 3 both arrive here with the context `/meshes/3/primitives/0`, so
        // they get the same id and share one source. An `instanceID` in the extras replaces this
        // key, and then even different files can share a source.
        const instanceID = node.extras?.instanceID ?? `${this.file.sourceKey}#${context}`;
        const source = instanceSource(this.loader.babylonScene, instanceID, () => {
            let made: Mesh | undefined;
            const ready = load(instanceID, (loading) => {
                made = loading;
            });
            // The stock loader calls back with the new mesh before it returns its promise, so
            // `made` is already set. Only the vertex data is still on its way, and `ready` stands
            // for that.
            return { mesh: made!, ready };
        });
        const instance = createInstanceOf(source.mesh);
        instance.name = name;
        instance.id = name;
        instance.metadata = { instanceID };
        assign(instance);
        // The instance was probably created before the source had any vertices, so its bounding
        // box is built from the source once that is ready. Until then, `instance` is already in
        // the scene but its size can't be relied on.
        return source.ready.then(() => {
            const { minimum, maximum } = source.mesh.getBoundingInfo();
            instance.buildBoundingInfo(minimum, maximum, Scene.ZUBoxMatrix);
            return instance;
        });
    }

    /**
     * Takes the first material that is available: one shared by name, then one from
     * `createZuMaterial`, then a plain one. Replaced pictures are passed to the plain material
     * only. A primitive without a material looks up index -1, finds nothing and returns early,
     * which also skips `prepareFigure`.
     */
    private setMaterial(mesh: Mesh, primitive: IMeshPrimitive): void {
        const gltf = this.loader.gltf.materials?.[primitive.material ?? -1];
        if (!gltf) return;
        const { extras = {}, name = '' } = gltf;
        mesh.material =
            sharedMaterial(name, this.loader.babylonScene, extras.like) ??
            createZuMaterial(this.loader, gltf, this.file.url) ??
            createPlainMaterial(this.loader, gltf, this.file.options.imageSolts ?? []);
        if (primitive.attributes?._CROWDPART !== undefined) prepareFigure(mesh);
    }

    _loadVertexDataAsync(context: string, primitive: IMeshPrimitive, babylonMesh: Mesh): Promise<StockGeometry> {
        const { attributes, indices } = primitive;
        if (!attributes) return Promise.reject(new Error(`${context}: Attributes are missing`));
        // Splitting `/meshes/3/primitives/0` at the slashes gives an empty first part, then
        // "meshes", then "3", so the mesh index is part 2.
        const meshIndex = Number(context.split('/')[2]);
        const mesh = this.loader.gltf.meshes![meshIndex] as GameMesh;
        const name = mesh.geometry ?? mesh.extras?.geometry ?? `${this.file.url}#${context}`;
        const scene = this.loader.babylonScene;
        // A mesh with GPU instancing can't share its geometry, which contains the instance matrices.
        const own = this.loader._disableInstancedMesh > 0 ? babylonMesh.uniqueId : '';
        // The scene is part of the id because a geometry belongs to one scene. For the name
        // `desk`, scene 12 and index accessor 7, the full key is `desk@12##7`, and with GPU
        // instancing on mesh 40 it is `desk@12#40#7`. The last `#` keeps mesh 4 with accessor 17
        // apart from mesh 41 with accessor 7.
        const id = `${name}@${scene.uid}#${own}#`;
        // This flag and `hasVertexAlpha` belong to the mesh, not to the geometry. They must be set
        // here, since `buildGeometry` doesn't run if the geometry comes from the cache.
        if (indices === undefined) babylonMesh.isUnIndexed = true;
        const colors = this.loader.gltf.accessors![attributes.COLOR_0];
        if (colors?.type === 'VEC4') babylonMesh.hasVertexAlpha = true;
        return Engine.loader.loadGeometry(geometryKey(id, indices), () => this.buildGeometry(id, context, primitive));
    }

    /**
     * Reads all attributes and the indices in parallel, and resolves when the last one is in
     * place. Its result goes into the resource cache, so it must not depend on the mesh that
     * happened to ask first.
     */
    private async buildGeometry(
        id: string,
        context: string,
        { attributes, indices }: IMeshPrimitive,
    ): Promise<Geometry> {
        const { loader } = this;
        const geometry = new Geometry(id, loader.babylonScene, Engine.loader, indices);
        const accessorOf = (index: number, place: string) => {
            const accessor = loader.gltf.accessors?.[index];
            if (!accessor) throw new Error(`${context}/${place}: Failed to find index (${index})`);
            return accessor;
        };
        const reads = Object.entries(VERTEX_KINDS)
            .filter(([attribute]) => attributes[attribute] !== undefined)
            .map(async ([attribute, kind]) => {
                const accessor = accessorOf(attributes[attribute], attribute);
                const buffer = await loader._loadVertexAccessorAsync(`/accessors/${accessor.index}`, accessor, kind);
                // If the position accessor states its minimum and maximum, the box comes from
                // there, and the engine needn't compute it from the vertices.
                const box = kind === VertexBuffer.PositionKind && LoadBoundingInfoFromPositionAccessor(accessor);
                if (box) {
                    geometry._boundingInfo = box;
                    geometry.useBoundingInfoFromGeometry = true;
                }
                geometry.setVerticesBuffer(buffer, accessor.count);
            });
        if (indices !== undefined) {
            const accessor = accessorOf(indices, 'indices');
            const read = loader._loadIndicesAccessorAsync(`/accessors/${accessor.index}`, accessor);
            reads.push(read.then((numbers) => geometry.setIndices(numbers)));
        }
        // `Promise.all` rejects at the first failure, while other reads may still be running. They
        // have to settle before the geometry is destroyed, or a late one would add its buffer
        // afterwards. `destroy` is needed because `dispose` merely gives up a hold on the cached
        // geometry.
        try {
            await Promise.all(reads);
        } catch (error) {
            // Free the part that is already on the GPU.
            await Promise.allSettled(reads);
            geometry.destroy();
            throw error;
        }
        geometry.attrsOKCall();
        return geometry;
    }

    /**
     * Returning null hands the animation back to the stock loader. Otherwise the channels load in
     * parallel, and one that fails makes the whole import fail.
     */
    loadAnimationAsync(context: string, animation: IAnimation): Promise<AnimationGroup> | null {
        const { buffer, channels, name, index, extras } = animation as unknown as GameAnimation;
        if (buffer === undefined) return null;
        const group = new AnimationGroup(name ?? `animation${index}`, this.loader.babylonScene);
        // Set before any keys are awaited, so that `importModel` can find and dispose the group if
        // a channel fails.
        animation._babylonAnimationGroup = group;
        const load = async (channel: Channel) => {
            const target = this.targetOf(channel);
            const keys = await this.loadKeys(context, buffer, channel, target);
            addChannel(group, targetPathType[channel[0]], keys, target);
        };
        return Promise.all(channels.map(load)).then(() => {
            addMoments(group, extras?.moments);
            return group;
        });
    }

    /**
     * Collects everything that a channel may animate. A node without a camera looks up index -1
     * and gets `undefined`. The aspect ratio is the one at the time of loading.
     */
    private targetOf([path, index]: Channel): ChannelTarget {
        const { nodes = [], cameras = [] } = this.loader.gltf;
        if (!targetPathType[path]) throw new Error(`/target/path: Invalid value (${path})`);
        const node = nodes[index];
        if (!node) throw new Error(`/target/node: Failed to find index (${index})`);
        return {
            node: node._babylonTransformNode,
            meshes: node._primitiveBabylonMeshes ?? [],
            camera: cameras[node.camera ?? -1]?._babylonCamera,
            aspect: this.loader.babylonScene.getEngine().getScreenAspectRatio(),
        };
    }

    /** Returns the cached keys of a channel. Decodes and caches them if they are missing. */
    private async loadKeys(context: string, buffer: number, channel: Channel, target: ChannelTarget) {
        const { uri = '', byteLength, index } = this.loader.gltf.buffers![buffer];
        // The tuple's parts are joined with commas behind the buffer's index, so channels share
        // keys only if the file name, the animation and every part of the channel agree.
        const name = `${ZUSYS.BaseTools.fileName(uri)}/${context}/channel/${[buffer, ...channel].join()}`;
        const known = Engine.ofl.loadAnimationKeys(name);
        if (known) return known;
        const bytes = await this.loader.loadBufferAsync(
            `/buffers/${index}`,
            this.loader.gltf.buffers![buffer],
            0,
            byteLength,
        );
        const value = valueOf(targetPathType[channel[0]], target);
        const view = new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.byteLength);
        const keys = makeKeys(readKeyData(view, channel, value.width, valuesPerKey(channel[2])), value);
        Engine.ofl.createAnimationKeys(name, keys);
        // Two imports can decode the same channel at the same time. The cache keeps the keys that
        // were stored first, so reading them back gives both imports the same array.
        return Engine.ofl.loadAnimationKeys(name) ?? keys;
    }
}

// `false` means that a file needn't list the extension as used, so each glTF 2.0 load gets a
// `ModelFormat`. Its loader's parent must therefore be a `ModelFile`.
registerGLTFExtension(EXTENSION, false, (loader) => new ModelFormat(loader));

/** Creates the node that mirrors ordinary glTF, which is right-handed. The root's transform stays free for the game. */
const createMirror = (root: TransformNode): TransformNode => {
    // The scaling acts first and the half turn about the y axis second. The point (1, 2, 3)
    // becomes (1, 2, -3) and then (-1, 2, 3), so in total x changes its sign.
    const mirror = new TransformNode('__mirror__', root.getScene());
    mirror.rotationQuaternion = new Quaternion(0, 1, 0, 0);
    mirror.scaling.set(1, 1, -1);
    mirror.parent = root;
    return mirror;
};

/** Resolves in a gap between frames. Call it before work that takes a few milliseconds. */
const untilIdle = (): Promise<void> =>
    new Promise((done) => TaskMgr.set(done, undefined, LOADING_PRIORITY, TaskType.ASYNC));

/** Reads a glTF file into a scene: all of it, or only the nodes with the given names. */
export const importModel = async (
    scene: Scene,
    rootUrl: string,
    fileName: string,
    nodeNames: string | string[] | undefined,
    options: ImportOptions,
): Promise<Imported> => {
    const url = rootUrl + fileName;
    const { json } = (await scene.offlineProvider.read(url)) as GltfFile & {
        json: {
            asset?: { extras?: { leftHanded?: boolean; particles?: Emitter[] } };
            animations?: IAnimation[];
            skins?: ISkin[];
        };
    };
    await untilIdle();
    const { leftHanded = false, particles } = json.asset?.extras ?? {};
    const root = new TransformNode('__root__', scene);
    if (particles) root.metadata = { particles };
    const file = new ModelFile(url, leftHanded, options);
    // The stock loader puts its nodes under this one instead of creating a root. Files that are
    // already left-handed go directly under the root.
    file.customRootNode = leftHanded ? root : createMirror(root);
    try {
        const imported = await new GLTFLoader(file).importMeshAsync(
            nodeNames,
            scene,
            null,
            { json, bin: null },
            rootUrl,
            undefined,
            fileName,
        );
        // Behind the root, the list holds meshes only. Plain transform nodes can be reached
        // through the root's descendants.
        return {
            nodes: [root, ...imported.meshes.filter((mesh) => mesh instanceof AbstractMesh)],
            particleSystems: createParticles(root),
            skeletons: imported.skeletons,
            animationGroups: imported.animationGroups,
        };
    } catch (error) {
        // Animation groups and skeletons aren't part of the node tree, so disposing the root
        // doesn't reach them. The loader has left them on the parsed JSON, and entries it never
        // got to are skipped.
        disposeNodes(root);
        for (const { _babylonAnimationGroup: group } of json.animations ?? []) group?.dispose();
        for (const { _data: made } of json.skins ?? []) made?.babylonSkeleton.dispose();
        throw error;
    }
};
