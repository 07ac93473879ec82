import { NullEngine } from '@babylonjs/core/Engines/nullEngine';
import type { Vector4 } from '@babylonjs/core/Maths/math.vector';
import { Mesh } from '@babylonjs/core/Meshes/mesh';
import '@babylonjs/core/Meshes/instancedMesh';
import { TransformNode } from '@babylonjs/core/Meshes/transformNode';
import { Scene } from '@babylonjs/core/scene';
import { beforeEach, describe, expect, it } from 'vitest';
import { bakePoses } from './bake';
import type { Clip, Person, Skeleton } from './body';
import { Crowd } from './crowd';
import { prepareFigure } from './figure_mesh';
import { PersonRig } from './person_rig';
import { decodePoseTable, encodePoseTable, mixPose } from './pose_table';

const skeleton: Skeleton = {
    joints: [
        { name: 'hips', parent: null },
        { name: 'arm', parent: 'hips' },
        { name: 'hand', parent: 'arm' },
    ],
    helpers: [{ name: 'elbow', joint: 'hand' }],
    builds: { child: { hips: [0, 0.5, 0], arm: [0.2, 0.8, 0], hand: [0.2, 0.4, 0] } },
};
const clips: Clip[] = [
    { name: 'stand', seconds: 1, pose: () => {} },
    {
        name: 'point',
        seconds: 1,
        pose: (phase, pose) => {
            pose.turns.arm = [(-Math.PI / 2) * phase, 0, 0];
        },
    },
];
const people: Person[] = [{ id: 'mod_student01', figure: 'short', outfit: ['FF8000', '102030'], wears: [0, 0, 0] }];
const table = bakePoses(skeleton, clips, people);
const [stand, point] = table.clips;
const boneAt = (row: number, bone: string) =>
    mixPose(table, table.bones.indexOf(bone), row, row, 0, new Float32Array(8));

describe('the table of poses', () => {
    it('moves what hangs on a turned joint, and bends helpers half', () => {
        const last = point.first + point.count - 1;
        const [hand, elbow] = [boneAt(last, 'hand'), boneAt(last, 'elbow')];
        expect([...hand.slice(4)]).toEqual([0.2, 0.8, 0.4, 1].map((value) => expect.closeTo(value, 4)));
        expect(hand[0]).toBeCloseTo(-Math.SQRT1_2, 3);
        expect([...elbow]).toEqual([...hand].map((value) => expect.closeTo(value, 3)));
    });

    it('comes back from its file, and a cut file is refused', () => {
        const file = encodePoseTable(table);
        expect(decodePoseTable(file)).toEqual(table);
        expect(() => decodePoseTable(file.subarray(0, file.length - 1))).toThrow('damaged');
    });

    it('ends with the outfits, a texel for each colour', () => {
        const row = table.texels.subarray(table.poseRows * table.bones.length * 16);
        expect([...row.subarray(0, 8)]).toEqual([255, 128, 0, 255, 16, 32, 48, 255]);
    });
});

describe('a person', () => {
    let scene: Scene;
    let figure: Mesh;
    const create = () => {
        const rig = new PersonRig('rig', scene);
        const instance = figure.createInstance('person');
        rig.look = [table.poseRows, 1, 0, 2];
        rig.wear(instance);
        return { rig, anim: instance.instancedBuffers.crowdAnim as Vector4 };
    };

    beforeEach(() => {
        scene = new Scene(new NullEngine());
        scene.deltaTime = 75;
        Crowd.of(scene).usePoses(table);
        figure = new Mesh('figure', scene);
        prepareFigure(figure);
    });

    it('goes smoothly through a clip and fades into the next', () => {
        const { rig, anim } = create();
        rig.crowdRow = stand.first + 2.25;
        expect(anim.asArray()).toEqual([2, 3, 0.25, 0]);
        rig.crowdRow = point.first + 4.4;
        expect(anim.asArray()).toEqual([2, point.first + 4, 0.5, 0]);
        rig.crowdRow = point.first + 5.5;
        expect(anim.z).toBe(1);
        rig.crowdRow = point.first + 6.5;
        expect(anim.asArray()).toEqual([point.first + 6, point.first + 7, 0.5, 0]);
    });

    it('never reads beyond the last row of a clip', () => {
        const { rig, anim } = create();
        rig.crowdRow = point.first + point.count - 1;
        expect(anim.y).toBe(table.poseRows - 1);
    });

    it('carries what hangs on its hand, and copies move on their own', () => {
        const { rig, anim } = create();
        const book = new TransformNode('book', scene);
        book.parent = rig.boneNode('hand');
        const copy = rig.clone('copy', null);
        copy.crowdRow = stand.first;
        rig.crowdRow = point.first + point.count - 1;
        expect(book.getAbsolutePosition().asArray()).toEqual([0.2, 0.8, 0.4].map((value) => expect.closeTo(value, 3)));
        expect([anim.x, copy.crowdRow]).toEqual([table.poseRows - 1, 0]);
        expect(copy.getChildren()).toHaveLength(0);
    });
});
