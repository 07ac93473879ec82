import { TargetCamera } from '@babylonjs/core/Cameras/targetCamera';
import { AbstractEngine } from '@babylonjs/core/Engines/abstractEngine';
import { EngineStore } from '@babylonjs/core/Engines/engineStore';
import type { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import { Engine } from './engine';
import { releaseSource } from './instance_sources';
import { readKtxPictures } from './ktx_pictures';

export { queryImageRuntimePath } from './image_path';

const WHITE_PIXEL =
    'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4AWP4DwABAQEAiuJTfQAAAABJRU5ErkJggg==';

const loadImage = AbstractEngine._FileToolsLoadImage;

/**
 * Loads images through the resource cache. After an error, the material shows its plain colour until a retry succeeds.
 */
const loadImageCached: typeof loadImage = (input, success, failure, ...rest) => {
    if (typeof input !== 'string' || input.startsWith('data:') || input.startsWith('blob:')) {
        return loadImage(input, success, failure, ...rest);
    }
    Engine.ofl.loadImage(input, undefined, success, (error) => failure(`No picture ${input}`, error));
    return null;
};

const setTarget = TargetCamera.prototype.setTarget;

/** Makes `setTarget` take world coordinates if the camera has a parent node, which must not be rotated or scaled. */
function aimInWorld(this: TargetCamera, target: Vector3): void {
    const parent = this.metadata?.targetNotExtend ? null : this.parent;
    setTarget.call(this, parent ? target.subtract(parent.getWorldMatrix().getTranslation()) : target);
}

const disposeInstance = InstancedMesh.prototype.dispose;

/** Disposes the hidden source mesh together with its last instance. Materials stay, since other meshes may use them. */
function disposeWithSource(this: InstancedMesh, doNotRecurse?: boolean): void {
    const source = this.sourceMesh;
    disposeInstance.call(this, doNotRecurse, false);
    if (source.instances.length === 0) releaseSource(source);
}

let installed = false;

/** Adjusts the stock engine to the game, once and before any engine exists. */
export const initExtends = (): void => {
    if (installed) return;
    installed = true;
    EngineStore.FallbackTexture = WHITE_PIXEL;
    AbstractEngine._FileToolsLoadImage = loadImageCached;
    readKtxPictures();
    TargetCamera.prototype.setTarget = aimInWorld;
    InstancedMesh.prototype.dispose = disposeWithSource;
};
