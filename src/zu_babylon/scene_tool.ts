/*
 * Holds the folders of the 3D files, places nodes, fits orthographic cameras and loads models,
 * scenes and effects. A load builds its folder from `ResPath`, a subfolder and the request's path,
 * awaits `importModel`, and then hands over the result through a callback of the request. Loads
 * exist in two forms: the Async ones return a promise that can reject, the others return nothing
 * and report the error. Node placement depends on the shared flag `NodeTools.sceneAsRightHand`,
 * which is read at each call.
 */
import type { Camera } from '@babylonjs/core/Cameras/camera';
import { Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { reportFailure } from 'zu_utils/util/failure';
import { type Imported, type ImportOptions, importModel } from './render3d/loader';
import type { Scene } from './render3d/scene';

/**
 * The second form admits arrays of any length. The tools read the first three numbers, so a
 * shorter array yields undefined coordinates.
 */
export type Xyz = readonly [x: number, y: number, z: number] | readonly number[];

export interface ITransformCfg {
    position?: Xyz;
    scale?: Xyz;
    /** Euler angles in radians. */
    rotate?: Xyz;
}

/** Folder of all 3D files, with a subfolder for each type. */
export let ResPath = 'app/scene_res/res/';
export const SceneResPath = 'scenes/';
export const ModelResPath = 'models/';
export const NodeResPath = 'models/';
export const EffectResPath = 'effects/';

/** Sets the folder of 3D files. */
export const setResPath = (path: string): void => {
    ResPath = path;
};

/**
 * Loads call this when they start, so a folder set with `setResPath` applies to later loads.
 */
export const getResPath = () => ResPath;
export const getSceneResPath = () => SceneResPath;
export const getModelResPath = () => ModelResPath;
export const getNodeResPath = () => NodeResPath;
export const getEffectResPath = () => EffectResPath;

export const NodeTools = {
    sceneAsRightHand: false,

    positNode(node: TransformNode, [x, y, z]: Xyz): void {
        // With the flag set, [1, 2, 3] ends up at (-1, 2, -3).
        if (NodeTools.sceneAsRightHand) node.position.set(-x, y, -z);
        else node.position.set(x, y, z);
    },

    scaleNode(node: TransformNode, [x, y, z]: Xyz): void {
        // Just z is mirrored here: with the flag set, [1, 1, 1] becomes (1, 1, -1).
        node.scaling = new Vector3(x, y, NodeTools.sceneAsRightHand ? -z : z);
    },

    rotateNode(node: TransformNode, angles: Xyz): void {
        // Babylon ignores a node's Euler `rotation` once it has a quaternion. An existing
        // quaternion is overwritten in place, so other holders of it see the new rotation.
        node.rotationQuaternion ??= new Quaternion();
        NodeTools.rotateQuaternion(node.rotationQuaternion, angles);
    },

    rotateQuaternion(quaternion: Quaternion, [x, y, z]: Xyz): void {
        // Babylon takes yaw, pitch and roll, hence the order y, x, z. With the flag set, yaw is
        // turned back by half a turn: [0, Math.PI, 0] gives yaw 0, so no rotation.
        if (NodeTools.sceneAsRightHand) Quaternion.RotationYawPitchRollToRef(y - Math.PI, x, -z, quaternion);
        else Quaternion.RotationYawPitchRollToRef(y, x, z, quaternion);
    },

    nodeLookAt(node: TransformNode, [x, y, z]: Xyz): void {
        node.lookAt(new Vector3(x, y, NodeTools.sceneAsRightHand ? -z : z));
    },

    nodeTransform(node: TransformNode, transform?: ITransformCfg): void {
        // Parts missing from the configuration keep the node's present values.
        if (transform?.position) NodeTools.positNode(node, transform.position);
        if (transform?.scale) NodeTools.scaleNode(node, transform.scale);
        if (transform?.rotate) NodeTools.rotateNode(node, transform.rotate);
    },
};

const toHundredths = (value: number) => Math.round(value * 100) / 100;

export const CameraTool = {
    /** Fits an orthographic camera to the canvas. `size` is half the view's height; with `fitWidth`, half its width. */
    changeCameraOrth(camera: Camera, size: number, width: number, height: number, fitWidth = false): void {
        // For size 5 on a 1920 by 1080 canvas, the half width is 5 * 1920 / 1080, rounded to 8.89,
        // and the half height stays 5. With `fitWidth`, the half width stays 5 and the half height
        // is 2.81. The canvas must have non-zero sides, or the divisions give no usable bounds.
        const halfWidth = fitWidth ? size : toHundredths((size * width) / height);
        const halfHeight = fitWidth ? toHundredths((size * height) / width) : size;
        camera.orthoLeft = -halfWidth;
        camera.orthoRight = halfWidth;
        camera.orthoTop = halfHeight;
        camera.orthoBottom = -halfHeight;
    },

    getAccurateSize(size: number, width: number, height: number): number {
        // Converts a half width to the matching half height without rounding: 5 at 1920 by 1080
        // gives 2.8125.
        return size / (width / height);
    },
};

/** Properties of a model or scene that determine what is loaded. */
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

/** `rootUrl` and `fileName` override the folder and name that follow from the request. */
type Load<R, Result> = (request: R, rootUrl?: string, fileName?: string) => Result;

/**
 * The request needs a `fileName` unless the caller passes one to the load function; otherwise the
 * name becomes "undefined.gltf".
 */
const fileOf = ({ fileName }: LoadRequest) => `${fileName}.gltf`;

const importFrom =
    (getFolder: () => string): Load<ModelRequest, Promise<void>> =>
    async (request, rootUrl, fileName) => {
        const { scene, path, modelName, imageSolts, materialSolts } = request;
        // An empty `rootUrl` counts as not given. With the default folder, the path "a/" leads to
        // "app/scene_res/res/models/a/" for models.
        const root = rootUrl || getResPath() + getFolder() + path;
        const options = { imageSolts, materialSolts };
        // `loaded` runs after a successful import, and an exception in it rejects the promise just
        // like a failed import.
        request.loaded(await importModel(scene.impl, root, fileName || fileOf(request), modelName, options));
    };

const loadSceneAsync: Load<SceneRequest, Promise<void>> = async (request, rootUrl, fileName) => {
    const root = rootUrl || getResPath() + getSceneResPath() + request.path;
    // Imports without a model name or options, so those in the request have no effect on scenes.
    // The callback gets the scene itself, not the imported result.
    await importModel(request.scene.impl, root, fileName || fileOf(request), undefined, {});
    request.appened(request.scene.impl);
};
const insertMeshAsync = importFrom(getModelResPath);
const insertEffectAsync = importFrom(getEffectResPath);

/** Wraps a load function for callers that don't wait for it, and reports its errors. */
const withoutPromise =
    <R extends LoadRequest>(load: Load<R, Promise<void>>): Load<R, void> =>
    (request, rootUrl, fileName) => {
        // The load functions are async, so errors thrown before their first await arrive here too,
        // as do those from the request's callbacks.
        load(request, rootUrl, fileName).catch((error) => reportFailure(request.path + fileOf(request), error));
    };

/** Loads the files of scenes, models and effects. */
export const LoaderTool = {
    loadScene: withoutPromise(loadSceneAsync),
    loadSceneAsync,
    insertMesh: withoutPromise(insertMeshAsync),
    insertMeshAsync,
    insertEffect: withoutPromise(insertEffectAsync),
    insertEffectAsync,

    /** Loads the pose file of a person's model. The game replaces this method, since all people share one file. */
    async loadSklai(request: LoadRequest, rootUrl?: string, fileName?: string): Promise<[string?, ArrayBuffer?]> {
        const root = rootUrl || getResPath() + getModelResPath() + request.path;
        // No separator is inserted, so the path has to end with a slash: "p/" and "a" give
        // "app/scene_res/res/models/p/a.sklai".
        const url = root + (fileName || `${request.fileName}.sklai`);
        try {
            return [url, (await request.scene.impl.offlineProvider.read(url)) as ArrayBuffer];
        } catch (error) {
            console.error(url, error);
            // A failed read doesn't reject; callers must check for undefined before using the
            // pair.
            return [undefined, undefined];
        }
    },
};
