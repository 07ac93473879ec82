/*
 * Runs the shadow optimizer without drawing a frame: camera, light and meshes are real ones on a
 * `NullEngine`, while a plain object stands in for the shadow map and records the updates. Meshes
 * are registered first, `doOptimize` then hooks into the scene, and each `draw` fires that hook
 * once.
 */
import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { NullEngine } from '@babylonjs/core/Engines/nullEngine';
import { DirectionalLight } from '@babylonjs/core/Lights/directionalLight';
import type { ShadowGenerator } from '@babylonjs/core/Lights/Shadows/shadowGenerator';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import type { AbstractMesh } from '@babylonjs/core/Meshes/abstractMesh';
import { CreateBox } from '@babylonjs/core/Meshes/Builders/boxBuilder';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { Scene } from '@babylonjs/core/scene';
import { expect, it } from 'vitest';
import { OrthCameraAndDirectLightShadowOptimize as Shadows } from './oc_and_dl_shadow_opt';

it('keeps the shadow square under the camera, and renders only the meshes inside it', () => {
    const scene = new Scene(new NullEngine());
    const camera = new FreeCamera('camera', new Vector3(0, 50, -50), scene);
    camera.setTarget(Vector3.Zero());
    Object.assign(camera, { orthoLeft: -10, orthoRight: 10, orthoTop: 5, orthoBottom: -5 });
    const holder = new TransformNode('holder', scene);
    const light = new DirectionalLight('light_all', new Vector3(1, -2, 1), scene);
    // The optimizer moves the light's parent and leaves the light's own position alone, so without
    // a parent the square would stay put.
    light.parent = holder;
    const map: { renderList: AbstractMesh[]; refreshRate: number } = { renderList: [], refreshRate: 1 };
    const generator = { getShadowMap: () => map } as unknown as ShadowGenerator;
    const box = (name: string, x: number) => {
        const mesh = CreateBox(name, {}, scene);
        mesh.position.x = x;
        // World bounds decide whether a mesh is in the square, and no render pass updates them
        // here.
        mesh.computeWorldMatrix(true);
        return mesh;
    };
    const draw = () => {
        scene.onBeforeRenderObservable.notifyObservers(scene);
        return map.renderList.map(({ id }) => id);
    };
    const desk = box('desk', 3);
    for (const mesh of [desk, box('far', 200), box('roleshadow1', 0)]) Shadows.addDeltaMesh(mesh);
    Shadows.addMustMesh(box('wall', 300));

    Shadows.doOptimize(camera, light, undefined, generator);
    expect(light.shadowFrustumSize).toBe(20);
    // Two corners of the view lie outside the initial square, so the square is enlarged.
    expect(draw()).toEqual(['wall', 'desk']);
    // 1.5 * hypot(10, 5) * 2, from half the width and half the height of the view.
    expect(light.shadowFrustumSize).toBeCloseTo(33.54, 2);
    expect(map.refreshRate).toBe(0);

    // The list stays empty while the view is covered, which shows that the hook returns before it
    // rebuilds anything.
    map.renderList = [];
    expect(draw()).toEqual([]);
    Shadows.dirty();
    expect(draw()).toEqual(['wall', 'desk']);
    Shadows.removeMesh(desk);
    // Needs no `dirty`: the view leaves the square, which reaches only some 20 units from the
    // origin, so the hook rebuilds the list around x = 200.
    camera.position.x += 200;
    expect(draw()).toEqual(['wall', 'far']);
    expect(holder.position.x).toBeCloseTo(200);
    expect(holder.position.z).toBeCloseTo(0);
});
