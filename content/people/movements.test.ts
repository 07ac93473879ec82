import { models } from 'content/models/all';
import { uses } from 'content/tables/day';
import { bakePoses } from 'engine/crowd/bake';
import { type Shown, showOf } from 'engine/crowd/body';
import { mixPose, POSE_VALUES, type PoseClip } from 'engine/crowd/pose_table';
import { describe, expect, it } from 'vitest';
import { movements } from './movements';
import { HAND } from './shown';
import { skeleton } from './skeleton';

const table = bakePoses(skeleton, movements);
const pose = new Float32Array(POSE_VALUES);

/** Position of the point `depth` below a joint, in a row of the table. */
const below = (row: number, bone: string, depth = 0) => {
    const [x, y, z, w, px, py, pz] = mixPose(table, table.bones.indexOf(bone), row, row, 0, pose);
    return [px - 2 * (x * y - w * z) * depth, py - (1 - 2 * (x * x + z * z)) * depth, pz - 2 * (y * z + w * x) * depth];
};
const joints = skeleton.joints.map(({ name }) => name);
const farthest = (a: number, b: number) =>
    Math.max(
        ...joints.map((joint) => {
            const [from, to] = [below(a, joint, 0.15), below(b, joint, 0.15)];
            return Math.hypot(...from.map((value, i) => value - to[i]));
        }),
    );
const rowsOf = ({ first, count }: PoseClip) => Array.from({ length: count }, (_, i) => first + i);

/** Maximum speed of a part of the body, in world units per second. */
const FAST = 7.7;

describe('animations', () => {
    it('fit into 2048 rows, the smallest texture limit of phones', () => {
        expect(table.rows).toBeLessThanOrEqual(2048);
    });

    it('loop without a jump, and never move too fast', () => {
        const troubles = table.clips.flatMap((clip) => {
            const rows = rowsOf(clip);
            const seam = clip.loops ? farthest(rows[0], rows[rows.length - 1]) : 0;
            const quickest = Math.max(...rows.slice(1).map((row) => farthest(row - 1, row)));
            const speed = (quickest * (clip.count - 1)) / clip.seconds;
            return seam > 0.004 || speed > FAST
                ? [`${clip.moves} ${clip.name}: ${seam.toFixed(3)}, ${speed.toFixed(1)}`]
                : [];
        });
        expect(troubles).toEqual([]);
    });

    it('leave the hands of students at a computer empty', () => {
        const [, , name] = uses.find(([state]) => state === 'computer_used')!;
        const shown: Shown = [0, 0, 0, 0];
        movements.student.clips[name].pose(0.25, { moved: [0, 0, 0], turns: {}, shown });
        expect(showOf(3, shown[2])).toBe(HAND.empty);
    });

    it.each([
        ['sit', 'cladesk', 0, 0],
        ['sit01', 'gamdesk', 0, 0],
        ['eat', 'cantable', 0.5, 1],
        ['shit', 'was01_toilets', 0, 0],
        ['play02', 'cou01_horibar', 0, 0],
        ['play03', 'cou01_swing', 0, 0],
    ])('%s: students sit neither in front of nor behind the seat of %s', (name, model, placeX, placeZ) => {
        const { first } = table.clips.find((clip) => clip.name === name && clip.moves === 'student')!;
        const [, height, forward] = below(first, 'legL');
        const hips = placeZ + forward;
        const seat = models[model]()
            .parts.flatMap(({ shape }) => shape?.positions ?? [])
            .filter(
                ([x, y, z]) => Math.abs(x - placeX) < 0.65 && Math.abs(y - height) < 0.1 && Math.abs(z - hips) < 0.4,
            )
            .map(([, , z]) => z);
        expect(Math.min(...seat)).toBeLessThan(hips);
        expect(Math.max(...seat)).toBeGreaterThan(hips);
    });

    it.each(['walk', 'run', 'take', 'escape'])('%s: feet on the ground stay still at 4 units per second', (name) => {
        for (const clip of table.clips.filter((one) => one.name === name)) {
            const sole = skeleton.builds[movements[clip.moves].build].shinL[1];
            const seconds = clip.seconds / (clip.count - 1);
            // The last row is the first one of the next cycle.
            const steps = rowsOf(clip)
                .slice(0, -1)
                .map((row, i) => {
                    const [, y, z] = below(row, 'shinL', sole);
                    return { height: y, place: z + 4 * seconds * i };
                });
            const standing = steps.filter(({ height }) => height < 0.012);
            const places = standing.map(({ place }) => place);
            expect(Math.min(...steps.map(({ height }) => height))).toBeGreaterThan(-0.012);
            expect(standing.length).toBeGreaterThan(2);
            expect(Math.max(...places) - Math.min(...places)).toBeLessThan(0.05);
        }
    });
});
