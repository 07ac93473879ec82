import type { Material } from '@babylonjs/core/Materials/material';
import { type Matrix, Vector4 } from '@babylonjs/core/Maths/math.vector';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import { Crowd } from './crowd';

/** The engine calls it before it draws an instance on its own. */
type BeforeDraw = (isInstance: boolean, world: Matrix, material?: Material) => void;

/** Makes a mesh the source of all people who look like it. Each instance brings its own pose. */
export const prepareFigure = (mesh: Mesh): void => {
    const crowd = Crowd.of(mesh.getScene());
    if (crowd.isOnCard) {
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
        if (effect) crowd.drawnAlone.get(world)?.sendPose(effect);
    };
};
