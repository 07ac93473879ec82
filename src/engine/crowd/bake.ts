/*
 * Turns clips, which are functions of time, into rows of bytes that can be looked up while
 * drawing. For each sampled moment, bakePoses asks the clip for joint angles, placeJoints carries
 * them down the hierarchy into a rotation and position per bone, and writePose packs these into
 * the row. The order from bonesOf fixes each bone's number in the rows, so vertex data that refers
 * to bones by number must follow the same order.
 */
import { Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector.js';
import type { Clip, Movements, Pose, Skeleton, Vec3 } from './body';
import { POSE_BYTES, type PoseClip, type PoseTable, rowBytesOf, writePose } from './pose_table';

export const bonesOf = (skeleton: Skeleton): string[] => [
    ...skeleton.joints.map((joint) => joint.name),
    ...skeleton.helpers.map((helper) => helper.name),
];

/** Position of the joint about which a bone rotates, in the standing pose. */
export const jointPosition = (skeleton: Skeleton, build: string, bone: string): Vec3 =>
    skeleton.builds[build][skeleton.helpers.find((helper) => helper.name === bone)?.joint ?? bone];

interface Placed {
    turn: Quaternion;
    place: Vector3;
}

/**
 * Needs parents before children: a joint whose parent isn't placed yet is treated like a root and
 * gets the translation of the whole body.
 */
const placeJoints = (skeleton: Skeleton, places: Record<string, Vec3>, pose: Pose): Map<string, Placed> => {
    const placed = new Map<string, Placed>();
    for (const { name, parent } of skeleton.joints) {
        const [x, y, z] = pose.turns[name] ?? [0, 0, 0];
        const turn = Quaternion.RotationYawPitchRoll(y, x, z);
        const place = Vector3.FromArray(places[name]);
        const above = parent === null ? undefined : placed.get(parent);
        if (above) {
            // The arm is the standing offset from the parent. Only the parent's turn swings it;
            // the joint's own turn affects what hangs below it.
            const arm = place.subtract(Vector3.FromArray(places[parent!]));
            placed.set(name, {
                turn: above.turn.multiply(turn),
                place: arm.applyRotationQuaternion(above.turn).add(above.place),
            });
        } else {
            placed.set(name, { turn, place: place.add(Vector3.FromArray(pose.moved)) });
        }
    }
    for (const helper of skeleton.helpers) {
        const below = placed.get(helper.joint)!;
        // A helper's joint must have a parent, since the helper's rotation lies halfway between
        // the two.
        const above = placed.get(skeleton.joints.find((joint) => joint.name === helper.joint)!.parent!)!;
        placed.set(helper.name, { turn: Quaternion.Slerp(above.turn, below.turn, 0.5), place: below.place });
    }
    return placed;
};

const poseAt = (clip: Clip, phase: number): Pose => {
    const pose: Pose = { moved: [0, 0, 0], turns: {}, shown: [0, 0, 0, 0] };
    clip.pose(phase, pose);
    return pose;
};

/** Bakes the clips of all trades into one table. A clip that trades of the same build share is stored once. */
export const bakePoses = (skeleton: Skeleton, trades: Record<string, Movements>): PoseTable => {
    const bones = bonesOf(skeleton);
    const rowBytes = rowBytesOf(bones.length);
    const rows: Uint8Array[] = [];
    const values = new Float32Array(8);
    const writeRow = (build: string, pose: Pose) => {
        const row = new Uint8Array(rowBytes);
        const placed = placeJoints(skeleton, skeleton.builds[build], pose);
        bones.forEach((bone, i) => {
            const { turn, place } = placed.get(bone)!;
            values.set([turn.x, turn.y, turn.z, turn.w, place.x, place.y, place.z, 1]);
            writePose(row, i * POSE_BYTES, values);
        });
        row.set(pose.shown, bones.length * POSE_BYTES);
        rows.push(row);
    };

    // Keyed by build and by the clip object, not its name, because the same angles give other
    // positions on another build.
    const known = new Map<string, Map<Clip, Omit<PoseClip, 'name' | 'moves'>>>();
    const bake = (build: string, clip: Clip) => {
        const { seconds, loops, rate } = clip;
        // One second at a rate of 20 gives 21 rows, with phases 0, 0.05 and so on to exactly 1. At
        // least two rows keep the division by count - 1 valid.
        const count = Math.max(2, Math.round(seconds * rate) + 1);
        const first = rows.length;
        for (let row = 0; row < count; row++) writeRow(build, poseAt(clip, row / (count - 1)));
        return { first, count, seconds, loops };
    };
    const clips = Object.entries(trades).flatMap(([moves, { build, clips: own }]) => {
        const ofBuild = known.get(build) ?? new Map();
        known.set(build, ofBuild);
        return Object.entries(own).map(([name, clip]): PoseClip => {
            if (!ofBuild.has(clip)) ofBuild.set(clip, bake(build, clip));
            return { name, moves, ...ofBuild.get(clip) };
        });
    });
    const texels = new Uint8Array(rows.length * rowBytes);
    rows.forEach((row, i) => {
        texels.set(row, i * rowBytes);
    });
    return { bones, clips, rows: rows.length, texels };
};
