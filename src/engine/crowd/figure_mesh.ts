import { Vector4 } from '@babylonjs/core/Maths/math.vector';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';

/** Makes a mesh the source of many people. Each instance brings its own pose and look. */
export const prepareFigure = (mesh: Mesh): void => {
    for (const buffer of ['crowdAnim', 'crowdLook']) {
        mesh.registerInstancedBuffer(buffer, 4);
        mesh.instancedBuffers[buffer] = new Vector4(0, 0, 0, 0);
    }
};
