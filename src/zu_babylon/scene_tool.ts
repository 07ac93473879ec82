import type { Camera } from '@babylonjs/core/Cameras/camera';
import { Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { type Imported, type ImportOptions, importModel } from './render3d/loader';
import type { Scene } from './render3d/scene';

export type Xyz = readonly [x: number, y: number, z: number] | readonly number[];

export interface ITransformCfg {
    position?: Xyz;
    scale?: Xyz;
    /** Euler angles in radians. */
    rotate?: Xyz;
}

/** Folders of the 3D files. The game sets `ResPath` before its engine starts. */
export const ResourcePaths = {
    ResPath: 'app/scene_res/res/',
    SceneResPath: 'scenes/',
    ModelResPath: 'models/',
    NodeResPath: 'models/',
    EffectResPath: 'effects/',
};

export const NodeTools = {
    sceneAsRightHand: false,

    positNode(node: TransformNode, [x, y, z]: Xyz): void {
        if (NodeTools.sceneAsRightHand) node.position.set(-x, y, -z);
        else node.position.set(x, y, z);
    },

    scaleNode(node: TransformNode, [x, y, z]: Xyz): void {
        node.scaling = new Vector3(x, y, NodeTools.sceneAsRightHand ? -z : z);
    },

    rotateNode(node: TransformNode, angles: Xyz): void {
        node.rotationQuaternion ??= new Quaternion();
        NodeTools.rotateQuaternion(node.rotationQuaternion, angles);
    },

    rotateQuaternion(quaternion: Quaternion, [x, y, z]: Xyz): void {
        if (NodeTools.sceneAsRightHand) Quaternion.RotationYawPitchRollToRef(y - Math.PI, x, -z, quaternion);
        else Quaternion.RotationYawPitchRollToRef(y, x, z, quaternion);
    },

    nodeLookAt(node: TransformNode, [x, y, z]: Xyz): void {
        node.lookAt(new Vector3(x, y, NodeTools.sceneAsRightHand ? -z : z));
    },

    nodeTransform(node: TransformNode, transform?: ITransformCfg): void {
        if (transform?.position) NodeTools.positNode(node, transform.position);
        if (transform?.scale) NodeTools.scaleNode(node, transform.scale);
        if (transform?.rotate) NodeTools.rotateNode(node, transform.rotate);
    },
};

const toHundredths = (value: number) => Math.round(value * 100) / 100;

export const CameraTool = {
    /** Fits an orthographic camera to the canvas; `size` is half its height, or half its width with `fitWidth`. */
    changeCameraOrth(camera: Camera, size: number, width: number, height: number, fitWidth = false): void {
        const halfWidth = fitWidth ? size : toHundredths((size * width) / height);
        const halfHeight = fitWidth ? toHundredths((size * height) / width) : size;
        camera.orthoLeft = -halfWidth;
        camera.orthoRight = halfWidth;
        camera.orthoTop = halfHeight;
        camera.orthoBottom = -halfHeight;
    },

    getAccurateSize(size: number, width: number, height: number): number {
        return size / (width / height);
    },
};

/** What a load reads from the model that asks for it. */
export interface LoadRequest extends ImportOptions {
    path: string;
    fileName?: string;
    modelName?: string | string[];
    scene: { impl: Scene };
}
interface ModelRequest extends LoadRequest {
    loaded(imported: Imported): void;
}
interface SceneRequest extends LoadRequest {
    appened(scene: Scene): void;
}

const importInto = async (
    folder: string,
    request: ModelRequest,
    rootUrl?: string,
    fileName?: string,
): Promise<void> => {
    const { scene, path, modelName, imageSolts, materialSolts } = request;
    const root = rootUrl || ResourcePaths.ResPath + folder + path;
    const file = fileName || `${request.fileName}.gltf`;
    request.loaded(await importModel(scene.impl, root, file, modelName, { imageSolts, materialSolts }));
};

/** Turns a model's options into paths, and reads the files. */
export const LoaderTool = {
    async loadSceneAsync(request: SceneRequest, rootUrl?: string, fileName?: string): Promise<void> {
        const root = rootUrl || ResourcePaths.ResPath + ResourcePaths.SceneResPath + request.path;
        await importModel(request.scene.impl, root, fileName || `${request.fileName}.gltf`, undefined, {});
        request.appened(request.scene.impl);
    },

    insertMeshAsync(request: ModelRequest, rootUrl?: string, fileName?: string): Promise<void> {
        return importInto(ResourcePaths.ModelResPath, request, rootUrl, fileName);
    },

    insertEffectAsync(request: ModelRequest, rootUrl?: string, fileName?: string): Promise<void> {
        return importInto(ResourcePaths.EffectResPath, request, rootUrl, fileName);
    },

    /** The file of poses of people; replaceable, since one file serves them all. */
    async loadSklai(request: LoadRequest, rootUrl?: string, fileName?: string): Promise<[string?, ArrayBuffer?]> {
        const root = rootUrl || ResourcePaths.ResPath + ResourcePaths.ModelResPath + request.path;
        const url = root + (fileName || `${request.fileName}.sklai`);
        try {
            return [url, (await request.scene.impl.offlineProvider.read(url)) as ArrayBuffer];
        } catch (error) {
            console.error(url, error);
            return [undefined, undefined];
        }
    },
};
