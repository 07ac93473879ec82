import { smooth, TURN } from 'content/models/kit/vector';
import { type Clip, type Pose, show } from 'engine/crowd/body';
import { arms, bend, HEAD_BACK, loop, plant, turn, wave } from './motion';
import { EYES, MOUTH } from './shown';
import { skeleton } from './skeleton';

/** Walking speed in world units per second. */
const SPEED = 4;

interface Gait {
    /** Seconds for a cycle, which is one step with each foot. */
    seconds: number;
    /** How far the hips are lowered, which allows longer steps. */
    sink: number;
    lift: number;
    hop: number;
    lean: number;
    swing: number;
    elbow: number;
    /** Changes the pose of the upper body. */
    also?: (pose: Pose, phase: number) => void;
}

/** A gait whose feet stand still on the ground while the body goes over them. */
const gait = (build: string, { seconds, sink, lift, hop, lean, swing, elbow, also }: Gait): Clip => {
    const leg = skeleton.builds[build].legL[1];
    const reach = Math.sqrt(leg ** 2 - (leg - sink) ** 2) * 0.96;
    const onGround = (2 * reach) / (SPEED * seconds);
    const step = (pose: Pose, side: 'L' | 'R', phase: number) => {
        if (phase < onGround) return plant(pose, build, side, reach - SPEED * seconds * phase);
        const share = (phase - onGround) / (1 - onGround);
        return plant(
            pose,
            build,
            side,
            reach * (2 * smooth(0.05, 0.9, share) - 1),
            lift * Math.sin(Math.PI * share) ** 0.8,
        );
    };
    return loop(
        seconds,
        (phase, pose) => {
            const forward = Math.cos(phase * TURN);
            const up = -Math.cos((phase - onGround / 2) * 2 * TURN);
            pose.moved[1] = hop * (0.5 + 0.5 * up) - sink;
            turn(pose, {
                hips: [lean * 0.5, forward * 0.12, 0],
                chest: [lean * 0.5, forward * -0.26, wave(phase) * 0.04],
                head: [HEAD_BACK - lean + 0.03 * up, forward * 0.14, wave(phase) * -0.05],
                armL: [forward * swing, 0, -0.16],
                armR: [-forward * swing, 0, 0.16],
                foreL: [-elbow + forward * 0.2 * swing, 0, 0],
                foreR: [-elbow - forward * 0.2 * swing, 0, 0],
            });
            step(pose, 'L', phase);
            step(pose, 'R', (phase + 0.5) % 1);
            // The front of a skirt moves with the leg that is in front.
            const knee = -Math.min(pose.turns.legL[0], pose.turns.legR[0]);
            turn(pose, { lap: [-0.5 * Math.max(0, knee), 0, 0] });
            also?.(pose, phase);
        },
        40,
    );
};

const strideOf = (build: string) => (build === 'adult' ? 1.2 : 1);

export const walk = (build: string): Clip =>
    gait(build, {
        seconds: 0.38 * strideOf(build),
        sink: 0.035,
        lift: build === 'adult' ? 0.05 : 0.075,
        hop: 0.03,
        lean: 0.06,
        swing: 0.6,
        elbow: 0.35,
    });

export const run = (build: string): Clip =>
    gait(build, {
        seconds: 0.44 * strideOf(build),
        sink: 0.045,
        lift: 0.14,
        hop: 0.09,
        lean: 0.24,
        swing: 1,
        elbow: 1.3,
    });

/** Runs away with both arms in the air. */
export const escape = (build: string): Clip =>
    gait(build, {
        seconds: 0.36 * strideOf(build),
        sink: 0.045,
        lift: 0.13,
        hop: 0.06,
        lean: 0.16,
        swing: 0,
        elbow: 0,
        also: (pose, phase) => {
            arms(pose, 2.7, 0.45 + 0.2 * wave(phase, 2), 0.35);
            bend(pose, { head: [0, 0.1 * wave(phase), 0.08 * wave(phase)] });
            show(pose, MOUTH.wide);
        },
    });

/** Carries a tray, carefully. */
export const carry = (build: string): Clip =>
    gait(build, {
        seconds: 0.38 * strideOf(build),
        sink: 0.035,
        lift: 0.06,
        hop: 0.015,
        lean: 0,
        swing: 0,
        elbow: 0,
        also: (pose) => {
            arms(pose, 0.45, -0.02, 0.95, 0.1);
            turn(pose, { chest: [-0.06, 0, 0], head: [0.02, 0, 0] });
            show(pose, EYES.own);
        },
    });
