/*
 * Sets up the camera and the meshes for a picture of models in Babylon. `pointCamera` places an
 * orthographic camera by pitch and yaw, and `draw` turns the arrays of one drawn thing into a mesh
 * with a thin instance per place. Both leave the rendering to the caller.
 */
import { Camera } from '@babylonjs/core/Cameras/camera';
import type { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { Material } from '@babylonjs/core/Materials/material';
import { type Matrix, Vector3 } from '@babylonjs/core/Maths/math.vector';
import { Mesh } from '@babylonjs/core/Meshes/mesh';
import '@babylonjs/core/Meshes/thinInstanceMesh';
import { VertexData } from '@babylonjs/core/Meshes/mesh.vertexData';
import type { Scene } from '@babylonjs/core/scene';
import { sharedMaterial } from 'zu_babylon/look/materials';
import type { Drawn } from './read';

export const radians = (degrees: number) => (degrees * Math.PI) / 180;

export interface View {
    /** Half the height of the visible area. */
    size: number;
    width: number;
    height: number;
    pitch?: number;
    yaw?: number;
}

/** Points the camera at a place, by default from the same direction as the school's camera. */
export function pointCamera(camera: FreeCamera, target: Vector3, view: View): void {
    const { size, width, height, pitch = 45, yaw = 125 } = view;
    const [p, y] = [radians(pitch), radians(yaw)];
    camera.rotation.set(p, y, 0);
    // The unit vector of the view. For pitch 45 and yaw 125 it is [0.579, -0.707, -0.406], the
    // exact opposite of the direction to the camera in `unseen.ts`.
    const ahead = new Vector3(Math.sin(y) * Math.cos(p), -Math.sin(p), Math.cos(y) * Math.cos(p));
    // The distance doesn't change the size in an orthographic view. It only has to keep the models
    // between `minZ` and `maxZ`.
    camera.position = target.subtract(ahead.scale(100));
    camera.mode = Camera.ORTHOGRAPHIC_CAMERA;
    [camera.orthoTop, camera.orthoBottom] = [size, -size];
    [camera.orthoLeft, camera.orthoRight] = [(-size * width) / height, (size * width) / height];
    [camera.minZ, camera.maxZ] = [1, 240];
}

/** Creates a mesh that is drawn at all places in one draw call. */
export function draw(scene: Scene, { name, material, like, arrays, indices }: Drawn, places: Matrix[]): Mesh {
    const mesh = new Mesh(name, scene);
    const data = new VertexData();
    // Equal lengths mean three colour values per vertex, thus no opacity.
    const isSolid = arrays.COLOR_0.length === arrays.POSITION.length;
    data.positions = arrays.POSITION;
    data.normals = arrays.NORMAL ?? null;
    data.uvs = arrays.TEXCOORD_0 ?? null;
    // Babylon expects four values per vertex, so an alpha of 1 is inserted. Index 5, the green of
    // vertex 1, reads from 1 * 3 + 1 = 4.
    data.colors = isSolid
        ? Array.from({ length: (arrays.COLOR_0.length / 3) * 4 }, (_, i) =>
              i % 4 === 3 ? 1 : arrays.COLOR_0[Math.floor(i / 4) * 3 + (i % 4)],
          )
        : arrays.COLOR_0;
    data.indices = indices;
    data.applyToMesh(mesh);
    mesh.hasVertexAlpha = !isSolid;
    mesh.sideOrientation = Material.ClockWiseSideOrientation;
    mesh.material = sharedMaterial(material, scene, like) ?? null;
    const matrices = new Float32Array(places.length * 16);
    places.forEach((place, i) => {
        place.copyToArray(matrices, i * 16);
    });
    // The buffer is static: moving a place afterwards has no effect on the mesh.
    mesh.thinInstanceSetBuffer('matrix', matrices, 16, true);
    return mesh;
}
