import { FreeCamera } from '@babylonjs/core/Cameras/freeCamera';
import { NullEngine } from '@babylonjs/core/Engines/nullEngine';
import { Vector3 } from '@babylonjs/core/Maths/math.vector';
import { CreatePlane } from '@babylonjs/core/Meshes/Builders/planeBuilder';
import '@babylonjs/core/Meshes/instancedMesh';
import { Scene } from '@babylonjs/core/scene';
import { expect, test, vi } from 'vitest';
import type { WidgetAtlas } from './atlas';
import { MixComponent } from './component';
import { atlasSteps, showPart } from './steps';

test('a copy shows the same part of the atlas as its original and is destroyed with it', () => {
    const scene = new Scene(new NullEngine());
    // The camera is 20 away from the planes, twice the `distanceCamera` of 10, which is where the
    // factor 2 in the expected scaling comes from.
    new FreeCamera('eye', new Vector3(0, 0, -20), scene);
    const plane = CreatePlane('plane', { size: 1 }, scene);
    plane.registerInstancedBuffer('uvc', 4);
    plane.registerInstancedBuffer('mmcolor', 3);
    const atlas = { add: () => ({}), remove: vi.fn() };
    Object.assign(MixComponent, atlasSteps(atlas as unknown as WidgetAtlas));

    const first = MixComponent.Create(
        { mname: 'first', width: 3, height: 1, distanceCamera: 10, OrignalPlane: plane },
        { wname: 'label', prop: { width: 100, height: 100 } },
    );
    // `Create` doesn't reserve a rectangle, so the test sets one before it shows the part and
    // makes the copy.
    first.mapbox = { x: 100, y: 200, w: 100, h: 100 };
    showPart(first.meshObj!, first.mapbox);
    const copy = first.clone({ mname: 'copy', width: 1, height: 1 });
    for (const { meshObj } of [first, copy]) {
        // Offset first, then size, as fractions of 2048. 100 / 2048 is 0.048828125. The vertical
        // offset counts from the bottom: 1 - (200 + 100) / 2048 is 0.853515625.
        expect(meshObj!.instancedBuffers.uvc.asArray()).toEqual([0.048828125, 0.853515625, 0.048828125, 0.048828125]);
    }
    scene.render();
    // The original grows from 3 by 1 to 6 by 2. The copy was given no `distanceCamera` and keeps
    // its size.
    expect([first, copy].map(({ meshObj }) => meshObj!.scaling.asArray())).toEqual([
        [6, 2, 2],
        [1, 1, 1],
    ]);
    first.destroy();
    // The widget is removed once, with its rectangle, because the copy has no widget of its own.
    expect([first.isActive, copy.isActive, plane.instances, atlas.remove.mock.calls]).toEqual([
        false,
        false,
        [],
        [[{}, { x: 100, y: 200, w: 100, h: 100 }]],
    ]);
});
