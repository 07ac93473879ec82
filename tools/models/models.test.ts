/*
 * Checks the steps from a shape of the kit to a finished model file, mostly with small boxes whose
 * results can be counted by hand. The tests cover rotations, the report of missing models, the
 * removal of hidden triangles, baked shade and the bytes of a written file. They call the steps
 * directly, without worker threads or a cache, and most build their own solid, since `dropUnseen`
 * and `bakeShade` change the one they get.
 */
import { models } from 'content/models/all';
import { box } from 'content/models/kit/box';
import { slab } from 'content/models/kit/flat';
import { furnitureShade } from 'content/models/kit/model';
import { join, Lit } from 'content/models/kit/shape';
import { rotate, type Vec } from 'content/models/kit/vector';
import { cla01 } from 'content/rooms/cla01';
import { piece } from 'content/rooms/form';
import { expect, test } from 'vitest';
import { bakeShade } from './bake/shade';
import { solidOf } from './bake/solid';
import { dropUnseen } from './bake/unseen';
import { weld } from './bake/weld';
import { quaternion, writeGltf } from './gltf';
import { missingModels } from './missing';

test('a rotated part in a file looks like a rotated shape of the kit', () => {
    // The first two turns use one axis each; the others mix axes, where a wrong order of rotations
    // would show.
    for (const turn of [
        [30, 0, 0],
        [0, -55, 0],
        [-45, -55, 14],
        [200, 80, -120],
    ] as Vec[]) {
        const [x, y, z, w] = quaternion(turn);
        const p: Vec = [0.3, -1.2, 0.7];
        // Rotates p by the quaternion: p + 2w(q x p) + 2(q x (q x p)), where q is [x, y, z].
        const cross = (a: Vec, b: Vec): Vec => [
            a[1] * b[2] - a[2] * b[1],
            a[2] * b[0] - a[0] * b[2],
            a[0] * b[1] - a[1] * b[0],
        ];
        const once = cross([x, y, z], p);
        const twice = cross([x, y, z], once);
        const turned = p.map((value, i) => value + 2 * (w * once[i] + twice[i]));
        rotate(p, ...turn).forEach((value, i) => {
            expect(turned[i]).toBeCloseTo(value, 5);
        });
    }
});

test('a missing model is reported with its room and similar names', () => {
    const known = new Set(Object.keys(models));
    expect(missingModels(known)).toEqual([]);
    const plan = { ...cla01, pieces: [piece('cla01_globe', 'clatabel', [0, 0]), piece('cla01_mark', '', [0, 0])] };
    // Three messages are expected in all, the first and two more, as one piece can stand for
    // several model ids.
    const [message, ...looks] = missingModels(known, [plan]);
    expect(message).toContain('cla01 places "cla01_globe", and there is no model clatabel; did you mean clatable');
    expect(looks).toHaveLength(2);
});

test('only triangles that the camera never sees are removed', () => {
    const house = join(box(2, 2, 2, 0, '#FFFFFF'), box(1, 1, 1, 0, '#FF0000'));
    const solid = solidOf({ name: 'house', shape: house });
    dropUnseen(solid, [0]);
    // `dropUnseen` shortens only the indices and leaves the vertex arrays whole, so the normals
    // have to be looked up through the indices that remain.
    const seen = new Set(Array.from(solid.indices, (i) => solid.normals.slice(i * 3, i * 3 + 3).join()));
    // The roof and the two sides that look at the camera; nothing of the box inside.
    expect([...seen].sort()).toEqual(['-1,0,0', '0,0,1', '0,1,0']);
    // Three faces of two triangles with three indices each make 18.
    expect(solid.indices).toHaveLength(18);

    // Starts from a fresh solid, because the first one has already lost its triangles. The half
    // turn brings the two other sides into view, so five faces remain, 5 * 6 = 30, and only the
    // bottom goes.
    const turned = solidOf({ name: 'house', shape: house });
    dropUnseen(turned, [0, 180]);
    expect(turned.indices).toHaveLength(30);
});

test('baking darkens corners, but not open ground', () => {
    const floor = slab(-3, -3, 3, 3, 0, '#FFFFFF', 0.5);
    const solid = solidOf({ name: 'corner', shape: join(floor, box(0.2, 2, 6, 0, '#FFFFFF').move(0.2, 1, 0)) });
    bakeShade(solid, { ...furnitureShade, grounded: false });
    const redAt = (x: number) => {
        // Exact comparison works here, as whole numbers survive both the rounding in `solidOf` and
        // the 32-bit floats. If no vertex matched, the colour would be undefined and the
        // expectation would fail.
        const i = solid.shades.findIndex((_, k) => solid.positions[k * 3] === x && solid.positions[k * 3 + 2] === 0);
        return solid.colours[i * 3];
    };
    expect(redAt(0)).toBeLessThan(0.95);
    expect(redAt(-2)).toBeCloseTo(1, 2);
});

test('a model file contains positions, colours, light and shared meshes', async () => {
    const shape = box(1, 1, 1, 0, '#FF8000').shine();
    const part = { name: 'cube', shape, instanceID: 'cube', at: [1, 2, 3] as Vec };
    // Reuses the same shape object, so the file must contain one mesh for both parts.
    const other = { ...part, name: 'second', instanceID: undefined, copies: [{ at: [5, 0, 0] as Vec, turn: 90 }] };
    const files = await writeGltf('thing', { parts: [part, other] }, new Map([[shape, weld(solidOf(part), 'BASE')]]));
    const gltf = JSON.parse(new TextDecoder().decode(files.get('thing.gltf')));
    expect(gltf.asset.extras).toEqual({ leftHanded: true });
    expect(gltf.extensionsRequired).toEqual(['KHR_mesh_quantization']);
    expect(gltf.meshes).toHaveLength(1);
    expect(gltf.nodes[0]).toMatchObject({
        name: 'cube',
        translation: [1, 2, 3],
        extras: { instanceID: 'cube' },
        mesh: 0,
    });
    expect(gltf.nodes[1].extensions.EXT_mesh_gpu_instancing.attributes).toHaveProperty('TRANSLATION');

    const { attributes } = gltf.meshes[0].primitives[0];
    const bytes = files.get('thing.mesh.bin')!;
    // Reads from the start of the buffer view and ignores offsets within it, which relies on the
    // separate vertex layout in `writeGltf`.
    const firstOf = (accessor: number, count: number) => {
        const { bufferView } = gltf.accessors[accessor];
        const start = gltf.bufferViews[bufferView].byteOffset ?? 0;
        return [...bytes.subarray(start, start + count)];
    };
    expect(firstOf(attributes.COLOR_0, 3)).toEqual([255, 128, 0]);
    // Undoes the packing of `lit` / 8 into a byte. A value of 1 is stored as 32, and 32 / 255 * 8
    // + 0.5 = 1.504, which rounds down to 1 again.
    expect(Math.floor((firstOf(attributes.TEXCOORD_0, 1)[0] / 255) * 8 + 0.5)).toBe(Lit.byItself);
});
