/*
 * Builds progress rings as instances of one hidden plane per scene. The plane is created at the
 * first request and carries the material and the registered buffers, while each ring has its own
 * progress and colors in them. The progress starts at zero and is changed from outside through
 * `a_progress`.
 */
import { Color3 } from '@babylonjs/core/Maths/math.color';
import { Vector2 } from '@babylonjs/core/Maths/math.vector';
import { CreatePlane } from '@babylonjs/core/Meshes/Builders/planeBuilder';
import type { InstancedMesh } from '@babylonjs/core/Meshes/instancedMesh';
import type { Mesh } from '@babylonjs/core/Meshes/mesh';
import type { Scene } from '@babylonjs/core/scene';
import { createRingMaterial, RING_BUFFERS } from '../utils/ring_material';

const sources = new WeakMap<Scene, Mesh>();

const SIZE = 0.35;
const EMPTY = Color3.FromHexString('#DCD3EA');
const FILLED = Color3.FromHexString('#3CC24A');
const RIM = Color3.FromHexString('#FFFDF6');

function createSource(scene: Scene): Mesh {
    const plane = CreatePlane('Progress', { size: 1 }, scene);
    plane.material = createRingMaterial('ProgressMatNoTex', scene);
    plane.metadata = { instanceID: 'progress' };
    for (const [name, size] of Object.entries(RING_BUFFERS)) plane.registerInstancedBuffer(name, size);
    plane.instancedBuffers.a_progress = Vector2.Zero();
    for (const name of ['a_color0', 'a_color1', 'a_color2', 'a_color_bg']) plane.instancedBuffers[name] = EMPTY;
    // Hides only the plane itself; its instances are still drawn.
    plane.setEnabled(false);
    sources.set(scene, plane);
    scene.onDisposeObservable.addOnce(() => sources.delete(scene));
    return plane;
}

/** Creates progress rings. All rings of a scene are drawn in one call. */
export const CircleProgress = {
    create(name: string, scene: Scene): InstancedMesh {
        const ring = (sources.get(scene) ?? createSource(scene)).createInstance(name);
        ring.metadata = { instanceID: 'progress' };
        // Each ring needs a vector of its own, because its filling is animated in place. The
        // colors can be shared, as nothing here changes them.
        ring.instancedBuffers.a_progress = Vector2.Zero();
        ring.instancedBuffers.a_color0 = EMPTY;
        ring.instancedBuffers.a_color1 = FILLED;
        ring.instancedBuffers.a_color2 = FILLED;
        ring.instancedBuffers.a_color_bg = RIM;
        ring.scaling.setAll(SIZE);
        ring.isPickable = false;
        return ring;
    },
};
