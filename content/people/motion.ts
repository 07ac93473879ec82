import { clamp, smooth, TURN } from 'content/models/kit/vector';
import type { Clip, Pose, Vec3 } from 'engine/crowd/body';
import { show } from 'engine/crowd/body';
import { EYES } from './shown';
import { skeleton } from './skeleton';

export type Side = 'L' | 'R';

/** Head rotation in radians. Heads lean back, since the camera looks down and would otherwise see mostly hair. */
export const HEAD_BACK = -0.13;

export const wave = (phase: number, times = 1, shift = 0): number => Math.sin((phase * times + shift) * TURN);

/** Rises softly from 0 to 1 after `from`, and falls back to 0 before `to`. */
export const during = (phase: number, from: number, to: number, soft = 0.03): number =>
    smooth(from, from + soft, phase) * smooth(to, to - soft, phase);

export const turn = (pose: Pose, joints: Record<string, Vec3>): void => {
    Object.assign(pose.turns, joints);
};

/** Adds rotations to those that the joints already have. */
export const bend = (pose: Pose, joints: Record<string, Vec3>): void => {
    for (const [name, [x, y, z]] of Object.entries(joints)) {
        const [a, b, c] = pose.turns[name] ?? [0, 0, 0];
        pose.turns[name] = [a + x, b + y, c + z];
    }
};

/**
 * Rotates a hanging arm, in radians: forward, out to the side, the elbow's bend, and how far the forearm turns in front
 * of the body.
 */
export const arm = (pose: Pose, side: Side, forward: number, out = 0.08, elbow = 0.1, inward = 0): void => {
    const sign = side === 'L' ? -1 : 1;
    turn(pose, { [`arm${side}`]: [-forward, 0, sign * out], [`fore${side}`]: [-elbow, 0, -sign * inward] });
};

export const arms = (pose: Pose, forward: number, out?: number, elbow?: number, inward?: number): void => {
    arm(pose, 'L', forward, out, elbow, inward);
    arm(pose, 'R', forward, out, elbow, inward);
};

export const blink = (pose: Pose, phase: number, ...moments: number[]): void => {
    if (moments.some((moment) => Math.abs(phase - moment) < 0.007)) show(pose, EYES.shut);
};

/** Inverse kinematics: bends hip and knee so that the sole is `ahead` of the hip and `above` the ground. */
export const plant = (pose: Pose, build: string, side: Side, ahead: number, above = 0, aside = 0): void => {
    const joints = skeleton.builds[build];
    const hip = joints[`leg${side}`][1];
    const shin = joints[`shin${side}`][1];
    const thigh = hip - shin;
    const down = hip + pose.moved[1] - above;
    const reach = clamp(Math.hypot(ahead, down), Math.abs(thigh - shin) + 0.01, thigh + shin - 0.0005);
    const atKnee = Math.acos(clamp((thigh ** 2 + shin ** 2 - reach ** 2) / (2 * thigh * shin), -1, 1));
    const atHip = Math.acos(clamp((thigh ** 2 + reach ** 2 - shin ** 2) / (2 * thigh * reach), -1, 1));
    const lean = pose.turns.hips?.[0] ?? 0;
    const out = side === 'L' ? -aside : aside;
    turn(pose, {
        [`leg${side}`]: [-Math.atan2(ahead, down) - atHip - lean, 0, out],
        [`shin${side}`]: [Math.PI - atKnee, 0, 0],
    });
};

/** Bends the legs so that both feet are on the ground. */
export const stand = (pose: Pose, build: string, apart = 0): void => {
    plant(pose, build, 'L', 0, 0, apart);
    plant(pose, build, 'R', 0, 0, apart);
};

/** Poses per second. Short animations need more of them. */
const rateOf = (seconds: number) => (seconds < 2.5 ? 18 : 10);

export const loop = (seconds: number, pose: Clip['pose'], rate = rateOf(seconds)): Clip => ({
    seconds,
    loops: true,
    rate,
    pose,
});
export const once = (seconds: number, pose: Clip['pose']): Clip => ({
    seconds,
    loops: false,
    rate: rateOf(seconds),
    pose,
});
