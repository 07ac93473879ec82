/*
 * Defines the characters' animations as functions that write joint angles, in radians, into the
 * pose they are given. Motion comes from sines of the phase, so the looping clips end where they
 * began when the phase goes from 0 to 1. Clips set a base posture first and then refine it; a
 * later `turn` replaces the angles of a joint that an earlier one set. Joints that a clip does not
 * mention keep what the pose held before.
 */
import type { Clip, Pose, Vec3 } from 'engine/crowd/body';

// A limb that hangs swings forward by a negative angle about x.
const wave = (phase: number, times = 1, shift = 0) => Math.sin((phase * times + shift) * Math.PI * 2);

/** The camera looks down on the school: heads lean back, or only hair would show. */
const HEAD_BACK = -0.12;

/**
 * Replaces all three angles of a joint and adds nothing to the old ones. A clip that turns the
 * head after `standing` must therefore include `HEAD_BACK` again.
 */
const turn = (pose: Pose, joints: Record<string, Vec3>) => {
    Object.assign(pose.turns, joints);
};

const standing = (pose: Pose) => turn(pose, { head: [HEAD_BACK, 0, 0] });

/**
 * Sets just the legs and the body's height, so callers add arms, chest and head.
 */
const sitting = (pose: Pose) => {
    pose.moved[1] = 0.07;
    turn(pose, { legL: [-1.43, 0, -0.06], legR: [-1.43, 0, 0.06], shinL: [1.2, 0, 0], shinR: [1.2, 0, 0] });
};

/**
 * Closes the eyes for 7% of the cycle: in a clip of 2.4 seconds that is about 0.17 seconds. The
 * distance does not wrap around, so `at` should stay 0.035 away from 0 and 1 for a full blink.
 */
const blink = (pose: Pose, phase: number, at: number) => {
    if (Math.abs(phase - at) < 0.035) turn(pose, { eyes: [1.35, 0, 0] });
};

const stride = (
    pose: Pose,
    phase: number,
    leg: number,
    knee: number,
    arm: number,
    bob: number,
    lean: number,
    elbow: number,
) => {
    const swing = wave(phase);
    // Highest as the legs pass each other and lowest at full stride, twice per cycle. For the walk
    // this runs from 0.015 down to -0.01.
    pose.moved[1] = bob * (0.6 - Math.abs(swing));
    // Each arm swings against the leg on its side. The head gives back `lean` so that the face
    // does not tip down with the body. `Math.max` lets a knee bend one way only, and the shifts
    // -0.28 and 0.22 are half a cycle apart, so the knees take turns.
    turn(pose, {
        hips: [lean, swing * 0.1, 0],
        chest: [lean, swing * -0.2, swing * 0.03],
        head: [HEAD_BACK - lean, swing * 0.1, 0],
        legL: [-swing * leg, 0, 0],
        legR: [swing * leg, 0, 0],
        shinL: [knee * Math.max(0, wave(phase, 1, -0.28)), 0, 0],
        shinR: [knee * Math.max(0, wave(phase, 1, 0.22)), 0, 0],
        armL: [swing * arm, 0, -0.1],
        armR: [-swing * arm, 0, 0.1],
        foreL: [elbow, 0, 0],
        foreR: [elbow, 0, 0],
    });
};

const clip = (name: string, seconds: number, pose: Clip['pose']): Clip => ({ name, seconds, pose });

export const clips: Clip[] = [
    clip('idle', 2.4, (phase, pose) => {
        standing(pose);
        const breath = wave(phase);
        pose.moved[1] = 0.006 * breath;
        turn(pose, {
            chest: [0.02 * breath, 0, 0],
            head: [HEAD_BACK + 0.02 * wave(phase, 1, 0.2), 0.12 * breath, 0],
            armL: [0.03 * breath, 0, -0.06],
            armR: [-0.03 * breath, 0, 0.06],
        });
        blink(pose, phase, 0.62);
    }),
    clip('walk', 0.9, (phase, pose) => stride(pose, phase, 0.5, 0.5, 0.52, 0.025, 0.03, -0.25)),
    clip('run', 0.6, (phase, pose) => stride(pose, phase, 0.85, 1, 0.9, 0.06, 0.13, -1.2)),
    clip('sit', 2.6, (phase, pose) => {
        // Must come before the turn below, which adds the upper body.
        sitting(pose);
        turn(pose, {
            head: [HEAD_BACK, 0.25 * wave(phase), 0],
            armL: [-0.75, 0, -0.05],
            armR: [-0.75, 0, 0.05],
            foreL: [-0.5, 0, 0],
            foreR: [-0.5, 0, 0],
        });
        blink(pose, phase, 0.3);
    }),
    clip('sleep', 3, (phase, pose) => {
        // The eyes get the same angle as in `blink`, but for the whole clip.
        sitting(pose);
        turn(pose, {
            chest: [0.45 + 0.03 * wave(phase), 0, 0],
            head: [0.35, 0.35, 0],
            armL: [-1.3, 0, 0.1],
            armR: [-1.3, 0, -0.1],
            foreL: [-0.5, 0, 0.3],
            foreR: [-0.5, 0, -0.3],
            eyes: [1.35, 0, 0],
        });
    }),
    clip('take', 1, (phase, pose) => {
        // Half a sine wave: it rises from 0 to 1 at the middle of the clip and returns to 0, so
        // the arm reaches out once and never swings backwards.
        const reach = Math.sin(phase * Math.PI);
        standing(pose);
        turn(pose, {
            armR: [-1.5 * reach, 0, 0.06],
            foreR: [-0.2 * reach, 0, 0],
            chest: [0.2 * reach, -0.2 * reach, 0],
        });
    }),
    clip('happy', 0.8, (phase, pose) => {
        // The absolute value gives two jumps per cycle, with peaks at phases 0.25 and 0.75. The
        // legs lift with them, while the arms stay up throughout.
        const jump = Math.abs(wave(phase));
        standing(pose);
        pose.moved[1] = 0.14 * jump;
        turn(pose, {
            armL: [-2.6, 0, -0.4],
            armR: [-2.6, 0, 0.4],
            legL: [-0.3 * jump, 0, 0],
            legR: [-0.3 * jump, 0, 0],
        });
    }),
];
