/*
 * Checks the path of a pose from clip to drawing: baking, encoding, decoding, and the row numbers
 * and weights that a rig hands to its mesh. A skeleton of three joints and two clips are baked
 * once when the module loads, and the tests share that table. The tests of a person get a new
 * scene and figure each time, on an engine that draws nothing, so results are read from the rig's
 * vector, a carried node or recorded uniform calls.
 */
import { NullEngine } from '@babylonjs/core/Engines/nullEngine';
import type { Effect } from '@babylonjs/core/Materials/effect';
import type { Vector4 } from '@babylonjs/core/Maths/math.vector';
import { Mesh } from '@babylonjs/core/Meshes/mesh';
import '@babylonjs/core/Meshes/instancedMesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { Scene } from '@babylonjs/core/scene';
import { beforeEach, describe, expect, it } from 'vitest';
import { bakePoses } from './bake';
import { type Clip, type Movements, type Skeleton, show, showOf } from './body';
import { Crowd } from './crowd';
import { prepareFigure } from './figure_mesh';
import { PersonRig } from './person_rig';
import { decodePoseTable, encodePoseTable, mixPose, shownAt } from './pose_table';

const skeleton: Skeleton = {
    joints: [
        { name: 'hips', parent: null },
        { name: 'arm', parent: 'hips' },
        { name: 'hand', parent: 'arm' },
    ],
    helpers: [{ name: 'elbow', joint: 'hand' }],
    builds: { child: { hips: [0, 0.5, 0], arm: [0.2, 0.8, 0], hand: [0.2, 0.4, 0] } },
};
const stand: Clip = { seconds: 1, loops: true, rate: 20, pose: () => {} };
const point: Clip = {
    seconds: 1,
    loops: false,
    rate: 20,
    pose: (phase, pose) => {
        pose.turns.arm = [(-Math.PI / 2) * phase, 0, 0];
        // Baking computes the last phase as 20 / 20, so the exact comparison holds for the final
        // row alone.
        if (phase === 1) show(pose, showOf(3, 2));
    },
};
const trades: Record<string, Movements> = {
    pupil: { build: 'child', clips: { stand, point } },
    guest: { build: 'child', clips: { stand } },
};
const table = bakePoses(skeleton, trades);
/**
 * Both clips have 21 rows: standing takes rows 0 to 20, pointing 21 to 41, and the guest's clip
 * refers to rows 0 to 20 again.
 */
const [standing, pointing, guest] = table.clips;
const last = pointing.first + pointing.count - 1;
const boneAt = (row: number, bone: string) =>
    mixPose(table, table.bones.indexOf(bone), row, row, 0, new Float32Array(8));

describe('the pose table', () => {
    it('moves the children of a rotated joint, and gives helpers half of the rotation', () => {
        const [hand, elbow] = [boneAt(last, 'hand'), boneAt(last, 'elbow')];
        // The hand hangs 0.4 below the arm, and a quarter turn about x carries that offset to z.
        // Two decimals allow for the rounding of stored values.
        expect([...hand.slice(4)]).toEqual([0.2, 0.8, 0.4, 1].map((value) => expect.closeTo(value, 2)));
        expect(hand[0]).toBeCloseTo(-Math.SQRT1_2, 2);
        // The hand has no turn of its own, so arm and hand have the same rotation, and so does the
        // helper halfway between them.
        expect([...elbow]).toEqual([...hand].map((value) => expect.closeTo(value, 2)));
    });

    it('is decoded as it was encoded, and a truncated file is rejected', () => {
        const file = encodePoseTable(table);
        expect(decodePoseTable(file)).toEqual(table);
        expect(() => decodePoseTable(file.subarray(0, file.length - 1))).toThrow('damaged');
    });

    it('stores a clip shared by two trades once, and the visible variants of each pose', () => {
        expect([guest.first, table.rows]).toEqual([standing.first, standing.count + pointing.count]);
        // showOf(3, 2) is 26, which show splits into index 2 and variant 2.
        expect([last - 1, last].map((row) => [...shownAt(table, row)])).toEqual([
            [0, 0, 0, 0],
            [0, 0, 2, 0],
        ]);
    });
});

describe('a person', () => {
    let scene: Scene;
    let figure: Mesh;
    const create = () => {
        const rig = new PersonRig('rig', scene);
        const instance = figure.createInstance('person');
        rig.bindMesh(instance);
        return { rig, anim: instance.instancedBuffers.crowdAnim as Vector4 };
    };

    const open = (hasGpuPoses: boolean) => {
        scene = new Scene(new NullEngine());
        // Must precede Crowd.of, which reads the capabilities once, when it creates the scene's
        // crowd.
        Object.assign(scene.getEngine().getCaps(), { instancedArrays: hasGpuPoses });
        // Half of the 150 ms fade, so each assignment to crowdRow advances a fade by 0.5.
        scene.deltaTime = 75;
        Crowd.of(scene).usePoses(table);
        figure = new Mesh('figure', scene);
        prepareFigure(figure);
    };

    beforeEach(() => open(true));

    it('interpolates the poses of a clip and fades into the next clip', () => {
        const { rig, anim } = create();
        rig.crowdRow = pointing.first + 2.25;
        expect(anim.asArray()).toEqual([pointing.first + 2, pointing.first + 3, 0.25, 0]);
        // The fade starts at row 23, the rounded 23.25, and this same assignment already advances
        // it to 0.5.
        rig.crowdRow = standing.first;
        const [from, , share] = anim.asArray();
        expect([from, share]).toEqual([pointing.first + 2, 0.5]);
        rig.crowdRow = standing.first;
        expect(anim.z).toBe(1);
        rig.crowdRow = standing.first;
        expect(anim.x).toBeGreaterThanOrEqual(standing.first);
        expect(anim.y).toBeLessThan(standing.first + standing.count);
    });

    it('never reads beyond the last row of a clip', () => {
        const { rig, anim } = create();
        rig.crowdRow = last;
        // Row 41 has no fraction, so both rows are 41; a second row of 42 would lie past the end
        // of the table.
        expect(anim.y).toBe(table.rows - 1);
    });

    it('has its own offset in looping clips, but ends all others together with everybody', () => {
        const people = Array.from({ length: 8 }, create);
        const moments = (row: number) => {
            for (const { rig } of people) rig.crowdRow = row;
            return new Set(people.map(({ anim }) => (anim.x + anim.z).toFixed(2))).size;
        };
        expect(moments(standing.first)).toBe(8);
        // Two assignments use up the fade and the third shows row 41 itself, as clips that don't
        // loop ignore the offset.
        for (let i = 0; i < 3; i++) moments(last);
        expect(moments(last)).toBe(1);
    });

    it('moves objects attached to its hand, and its copies move independently', () => {
        const { rig, anim } = create();
        const book = new TransformNode('book', scene);
        book.parent = rig.boneNode('hand')!;
        expect(rig.boneNode('tail')).toBeUndefined();
        const copy = rig.clone('copy', null);
        copy.crowdRow = standing.first;
        // A rig without an earlier clip doesn't fade, so the book reaches the final pose at once.
        rig.crowdRow = last;
        expect(book.getAbsolutePosition().asArray()).toEqual([0.2, 0.8, 0.4].map((value) => expect.closeTo(value, 2)));
        expect([anim.x, copy.crowdRow]).toEqual([last, standing.first]);
        expect(copy.getChildren()).toHaveLength(0);
    });

    it('sends its pose to a GPU that cannot read the pose table', () => {
        open(false);
        const rig = new PersonRig('rig', scene);
        rig.bindMesh(figure.createInstance('person'));
        rig.crowdRow = last;
        const sent: Record<string, number[]> = {};
        rig.sendPose({
            setFloat4: (name: string, ...values: number[]) => {
                sent[name] = values;
            },
            // Copies the values, because all rigs fill one shared array.
            setFloatArray4: (name: string, values: Float32Array) => {
                sent[name] = [...values];
            },
        } as unknown as Effect);
        const hand = table.bones.indexOf('hand') * 8;
        expect(sent.crowdPose.slice(hand + 4, hand + 8)).toEqual(
            [0.2, 0.8, 0.4, 1].map((value) => expect.closeTo(value, 2)),
        );
        // The variants come after room for 24 bones, not just the four in use: they are the last 4
        // of 196 values.
        expect(sent.crowdPose.slice(-4)).toEqual([0, 0, 2, 0]);
    });
});
