/*
 * Renders a scene on the stock `NullEngine`, which needs no canvas, to replay the order of events
 * that could hide an instance for good. A frame comes first, then the geometry, then the promise
 * that ends the loading state, then a second frame.
 */
import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { NullEngine } from '@babylonjs/core/Engines/nullEngine';
import { StandardMaterial } from '@babylonjs/core/Materials/standardMaterial';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { CreateBoxVertexData } from '@babylonjs/core/Meshes/Builders/boxBuilder';
import '@babylonjs/core/Meshes/instancedMesh';
import { Mesh } from '@babylonjs/core/Meshes/mesh';
import { Scene } from '@babylonjs/core/scene';
import { expect, test } from 'vitest';
import { createInstanceOf, instanceSource } from './instance_sources';

test('an instance is visible even if frames were rendered while its source was loading', async () => {
    const scene = new Scene(new NullEngine());
    new FreeCamera('camera', new Vector3(0, 0, -5), scene);
    let arrive = () => {};
    const ready = new Promise<void>((done) => {
        arrive = done;
    });
    const source = instanceSource(scene, 'box', () => ({ mesh: new Mesh('box', scene), ready }));
    source.mesh.material = new StandardMaterial('plain', scene);
    createInstanceOf(source.mesh).alwaysSelectAsActiveMesh = true;
    let drawn = 0;
    source.mesh.onBeforeRenderObservable.add(() => drawn++);
    scene.render();
    CreateBoxVertexData({}).applyToMesh(source.mesh);
    arrive();
    await source.ready;
    scene.render();
    // The first frame finds the source still marked as loading, so it adds nothing to the count.
    // The second frame adds 1, and a count of 0 would mean that the instance stayed invisible.
    expect(drawn).toBe(1);
});
