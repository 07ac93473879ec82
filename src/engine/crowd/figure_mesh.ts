import type { Material } from '@babylonjs/core/Materials/material';
import { type Matrix, Vector4 } from '@babylonjs/core/Maths/math.vector';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { Crowd } from './crowd';

/** Hook that the 3D engine calls before each mesh or instance that it draws separately. */
type BeforeDraw = (isInstance: boolean, world: Matrix, material?: Material) => void;

/** Prepares a mesh as the source of all people with the same looks. Each instance has its own pose. */
export const prepareFigure = (mesh: Mesh): void => {
    const crowd = Crowd.of(mesh.getScene());
    if (crowd.hasGpuPoses) {
        mesh.registerInstancedBuffer('crowdAnim', 4);
        mesh.instancedBuffers.crowdAnim = new Vector4(0, 0, 0, 0);
        return;
    }
    mesh._instanceDataStorage.hardwareInstancedRendering = false;
    const drawing = mesh as unknown as { _onBeforeDraw: BeforeDraw };
    const place = drawing._onBeforeDraw;
    drawing._onBeforeDraw = (isInstance, world, material) => {
        place(isInstance, world, material);
        const effect = material?.getEffect();
        if (effect) crowd.drawnSeparately.get(world)?.sendPose(effect);
    };
};
