import { Camera } from '@babylonjs/core/Cameras/camera';
import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { Scene } from '@babylonjs/core/scene';

const PITCH = Math.PI / 4;
const YAW = (125 * Math.PI) / 180;

/** Creates a camera for the school: orthographic, looking down from one corner. */
export const createSchoolCamera = (name: string, scene: Scene): FreeCamera => {
    const camera = new FreeCamera(name, Vector3.Zero(), scene);
    camera.mode = Camera.ORTHOGRAPHIC_CAMERA;
    camera.rotation.set(PITCH, YAW, 0);
    return camera;
};

/** Moves the camera so that a point on the ground is in the centre of the view. */
export const lookAtGround = (camera: FreeCamera, x: number, z: number, distance = 100): void => {
    camera.getDirectionToRef(Vector3.Forward(), camera.position);
    camera.position.scaleInPlace(-distance).addInPlaceFromFloats(x, 0, z);
};
