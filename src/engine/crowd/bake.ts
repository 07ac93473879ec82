import { Quaternion, Vector3 } from '@babylonjs/core/Maths/math.vector.js';
import type { Clip, Person, Pose, Skeleton, Vec3 } from './body';
import { POSE_BYTES, type PoseClip, type PoseTable, TEXELS_PER_BONE, writePose } from './pose_table';

const ROWS_PER_SECOND = 20;

export const bonesOf = (skeleton: Skeleton): string[] => [
    ...skeleton.joints.map((joint) => joint.name),
    ...skeleton.helpers.map((helper) => helper.name),
];

/** Where the joint lies that a bone turns about, in the standing pose. */
export const jointPlace = (skeleton: Skeleton, build: string, bone: string): Vec3 =>
    skeleton.builds[build][skeleton.helpers.find((helper) => helper.name === bone)?.joint ?? bone];

interface Placed {
    turn: Quaternion;
    place: Vector3;
}

const placeJoints = (skeleton: Skeleton, places: Record<string, Vec3>, pose: Pose): Map<string, Placed> => {
    const placed = new Map<string, Placed>();
    for (const { name, parent } of skeleton.joints) {
        const [x, y, z] = pose.turns[name] ?? [0, 0, 0];
        const turn = Quaternion.RotationYawPitchRoll(y, x, z);
        const place = Vector3.FromArray(places[name]);
        const above = parent === null ? undefined : placed.get(parent);
        if (above) {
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
        const above = placed.get(skeleton.joints.find((joint) => joint.name === helper.joint)!.parent!)!;
        placed.set(helper.name, { turn: Quaternion.Slerp(above.turn, below.turn, 0.5), place: below.place });
    }
    return placed;
};

const texelOf = (color: string) => [0, 2, 4].map((at) => Number.parseInt(color.slice(at, at + 2), 16)).concat(255);

/** Writes every clip for every build of body, and every person's outfit, as one table. */
export const bakePoses = (skeleton: Skeleton, clips: Clip[], people: Person[]): PoseTable => {
    const bones = bonesOf(skeleton);
    const rowBytes = bones.length * POSE_BYTES;
    const baked: PoseClip[] = [];
    let poseRows = 0;
    for (const build of Object.keys(skeleton.builds)) {
        for (const { name, seconds } of clips) {
            const count = Math.round(seconds * ROWS_PER_SECOND) + 1;
            baked.push({ name, build, first: poseRows, count, seconds });
            poseRows += count;
        }
    }
    const texels = new Uint8Array((poseRows + people.length) * rowBytes);
    const values = new Float32Array(8);
    for (const { name, build, first, count } of baked) {
        const clip = clips.find((one) => one.name === name)!;
        for (let row = 0; row < count; row++) {
            const pose: Pose = { moved: [0, 0, 0], turns: {} };
            clip.pose(row / (count - 1), pose);
            const placed = placeJoints(skeleton, skeleton.builds[build], pose);
            bones.forEach((bone, i) => {
                const { turn, place } = placed.get(bone)!;
                values.set([turn.x, turn.y, turn.z, turn.w, place.x, place.y, place.z, 1]);
                writePose(texels, (first + row) * rowBytes + i * POSE_BYTES, values);
            });
        }
    }
    people.forEach((person, i) => {
        if (person.outfit.length > bones.length * TEXELS_PER_BONE) throw new Error(`${person.id}: too many colours`);
        texels.set(person.outfit.flatMap(texelOf), (poseRows + i) * rowBytes);
    });
    return { bones, clips: baked, poseRows, outfitRows: people.length, texels };
};
