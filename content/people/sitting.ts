import { type Clip, type Pose, show } from 'engine/crowd/body';
import { arm, arms, blink, during, HEAD_BACK, loop, once, turn, wave } from './motion';
import { BACK, EYES, HAND, MOUTH } from './shown';
import { skeleton } from './skeleton';

/** Height of the leg joints above the seat. */
const CUSHION = 0.02;

/** Sits on a seat of height `seat`. The feet can swing, since they don't reach the ground. */
const sit = (pose: Pose, build: string, seat: number, phase = 0, swings = 2) => {
    pose.moved[1] = seat + CUSHION - skeleton.builds[build].legL[1];
    const [left, right] = [wave(phase, swings), wave(phase, swings, 0.4)];
    turn(pose, {
        lap: [-0.75, 0, 0],
        legL: [-1.36, 0, -0.08],
        legR: [-1.36, 0, 0.08],
        shinL: [0.45 + 0.16 * left, 0, 0],
        shinR: [0.45 + 0.16 * right, 0, 0],
    });
    show(pose, BACK.bare);
};

const CHAIR = 0.45;
const STOOL = 0.41;

/**
 * A lesson: writes, looks up at the board, raises a hand, looks aside, yawns. The head is turned to the right,
 * towards the camera, which would otherwise only see the students from behind.
 */
export const lesson = (build: string): Clip =>
    loop(14, (phase, pose) => {
        sit(pose, build, CHAIR, phase, 7);
        const write = during(phase, 0.02, 0.3) + during(phase, 0.62, 0.8);
        const raise = during(phase, 0.36, 0.46, 0.025);
        const window = during(phase, 0.49, 0.6, 0.03);
        const yawn = during(phase, 0.84, 0.95, 0.03);
        const pen = wave(phase, 42);
        turn(pose, {
            chest: [0.08 + 0.12 * write - 0.1 * yawn, 0.2 + 0.25 * window, 0],
            head: [
                -0.16 + 0.16 * write - 0.1 * yawn,
                0.85 + 0.45 * window - 0.2 * write,
                -0.12 + 0.05 * wave(phase, 3),
            ],
        });
        arm(pose, 'L', 1.0 + 0.1 * write, 0.02, 0.45, 0.35);
        arm(
            pose,
            'R',
            1.05 + 0.05 * write + 1.85 * raise,
            0.06 + 0.02 * pen * write,
            0.35 - 0.25 * raise + 0.05 * pen * write,
            0.12 * (1 - raise),
        );
        if (yawn > 0) arm(pose, 'R', 1.05 + 0.65 * yawn, -0.04, 0.35 + 1.4 * yawn, 0.12 + 0.3 * yawn);
        show(pose, HAND.pencil);
        if (raise > 0.1 || yawn > 0.1) show(pose, HAND.empty);
        if (yawn > 0.6) show(pose, EYES.shut, MOUTH.round);
        blink(pose, phase, 0.1, 0.33, 0.47, 0.61, 0.82);
    });

/** Sits and eats with a spoon. */
export const eat = (build: string): Clip =>
    loop(4.8, (phase, pose) => {
        sit(pose, build, STOOL, phase, 3);
        const bite = (phase * 3) % 1;
        const up = during(bite, 0.2, 0.75, 0.25);
        turn(pose, {
            chest: [0.1 - 0.04 * up, 0, 0],
            head: [-0.3 + 0.1 * up + 0.03 * wave(phase, 12), 0.3 * during(phase, 0.68, 0.98, 0.1) - 0.1, 0],
        });
        arm(pose, 'L', 0.75, 0.02, 0.75, 0.2);
        arm(pose, 'R', 0.7 + 0.55 * up, 0.04, 0.75 + 1.0 * up, 0.1 + 0.3 * up);
        show(pose, HAND.spoon);
        if (bite > 0.38 && bite < 0.55) show(pose, MOUTH.wide);
        else if (bite > 0.6) show(pose, EYES.glad);
    });

/** Sleeps at the desk, with the cheek on the arms and the face to the camera's side. */
export const sleep = (build: string): Clip =>
    loop(3.6, (phase, pose) => {
        sit(pose, build, CHAIR);
        const breath = wave(phase);
        turn(pose, { chest: [0.78 + 0.025 * breath, 0, 0], head: [-0.02 * breath, 1.3, 0.42] });
        arms(pose, 1.95, 0.12, 0.5, 0.75);
        show(pose, EYES.shut, breath > 0 ? MOUTH.round : MOUTH.own);
    });

/** Wakes up at the desk, sits up and stretches. */
export const wake = (build: string): Clip =>
    once(1.6, (phase, pose) => {
        sit(pose, build, CHAIR);
        const up = during(phase, 0.12, 2, 0.2);
        const stretch = during(phase, 0.2, 0.98, 0.2);
        turn(pose, {
            chest: [0.78 * (1 - up) - 0.08 * stretch, 0, 0],
            head: [-0.16 * up, 1.3 - 0.45 * up, 0.42 * (1 - up)],
        });
        arms(
            pose,
            1.95 * (1 - up) + 2.7 * stretch + 0.4 * up * (1 - stretch),
            0.1 + 0.4 * stretch,
            0.5,
            0.75 * (1 - up),
        );
        show(pose, phase < 0.3 || stretch > 0.7 ? EYES.shut : EYES.own, stretch > 0.5 ? MOUTH.wide : MOUTH.own);
    });

export const toilet = (build: string): Clip =>
    loop(2.4, (phase, pose) => {
        sit(pose, build, STOOL, phase, 1);
        pose.moved[2] = -0.5;
        const push = during(phase, 0.25, 0.7, 0.15);
        turn(pose, {
            chest: [0.25 + 0.12 * push, 0, 0.02 * push * wave(phase, 14)],
            head: [-0.15, 0, 0.03 * push * wave(phase, 14)],
        });
        arms(pose, 0.85, -0.04, 1.0, 0.3);
        if (push > 0.5) show(pose, EYES.cross, MOUTH.sad);
    });

/** Sits on a swing and moves back and forth. */
export const swing = (build: string): Clip =>
    loop(2, (phase, pose) => {
        sit(pose, build, 0.53);
        const forward = wave(phase);
        pose.moved[2] = -0.7 + 0.08 * forward;
        turn(pose, {
            hips: [-0.2 * forward, 0, 0],
            head: [-0.1 + 0.1 * forward, -0.35 + 0.12 * wave(phase, 1, 0.3), 0],
            shinL: [0.55 - 0.5 * forward, 0, 0],
            shinR: [0.55 - 0.5 * forward, 0, 0],
        });
        arms(pose, 0.9, 0.12, 1.5, -0.2);
        show(pose, EYES.glad, MOUTH.wide);
    });

/** Sits on a high bar, holds on to it with both hands and lets the legs swing. */
export const perch = (build: string): Clip =>
    loop(1.8, (phase, pose) => {
        sit(pose, build, 0.88);
        const swing = wave(phase);
        pose.moved[2] = -0.66;
        turn(pose, {
            hips: [-0.06 * swing, 0, 0],
            chest: [0.06 * swing, 0, 0.06 * wave(phase, 1, 0.2)],
            head: [HEAD_BACK + 0.08 * swing, -0.35 + 0.2 * wave(phase, 1, 0.2), 0],
            legL: [-1.15, 0, -0.1],
            legR: [-1.15, 0, 0.1],
            shinL: [0.75 + 0.5 * swing, 0, 0],
            shinR: [0.75 - 0.5 * swing, 0, 0],
        });
        arms(pose, 0.1, 0.3, 0.05);
        show(pose, EYES.glad, MOUTH.wide);
    });

/** Reads and marks papers at a desk, with a pause to think. */
export const deskWork = (build: string): Clip =>
    loop(8, (phase, pose) => {
        sit(pose, build, CHAIR, phase, 0);
        const think = during(phase, 0.5, 0.72, 0.05);
        const pen = wave(phase, 24) * (1 - think);
        turn(pose, {
            chest: [0.16 - 0.12 * think, 0, 0],
            head: [-0.16 - 0.1 * think, 0.3 * think - 0.12, 0.1 * think],
        });
        arm(pose, 'L', 0.95, 0, 0.5, 0.35);
        arm(pose, 'R', 0.95 + 0.45 * think, 0.04 + 0.02 * pen, 0.45 + 1.35 * think + 0.05 * pen, 0.15 + 0.2 * think);
        show(pose, HAND.pencil);
        blink(pose, phase, 0.2, 0.47, 0.74, 0.9);
    });

/** Plays on a computer: types, and leans towards the screen now and then. */
export const computerGame = (build: string): Clip =>
    loop(6, (phase, pose) => {
        sit(pose, build, CHAIR, phase, 3);
        const lean = during(phase, 0.55, 0.9, 0.08);
        const keys = wave(phase, 18);
        turn(pose, {
            chest: [0.1 + 0.12 * lean, 0, 0],
            head: [-0.2 - 0.12 * lean, 0.3 - 0.3 * lean, 0.04 * wave(phase, 2)],
        });
        arm(pose, 'L', 0.95 + 0.06 * keys, -0.02, 0.55, 0.1);
        arm(pose, 'R', 0.95 - 0.06 * keys, 0.02, 0.55, 0.1);
        if (lean > 0.5) show(pose, EYES.glad);
        blink(pose, phase, 0.1, 0.35);
    });

/** Types, and greets students who come to pay. */
export const clerkWork = (build: string): Clip =>
    loop(6, (phase, pose) => {
        sit(pose, build, CHAIR, phase, 0);
        const greet = during(phase, 0.62, 0.92, 0.06);
        const keys = wave(phase, 18) * (1 - greet);
        turn(pose, {
            chest: [0.12 - 0.08 * greet, 0.1 * greet, 0],
            head: [-0.26 - 0.06 * greet, 0.15 + 0.2 * greet, 0.06 * greet],
        });
        arm(pose, 'L', 0.95 + 0.06 * keys, -0.02, 0.55, 0.1);
        arm(
            pose,
            'R',
            0.95 - 0.06 * keys + 1.5 * greet,
            0.02 + 0.35 * greet,
            0.55 + 0.4 * greet + 0.3 * greet * wave(phase, 12),
            0.1,
        );
        if (greet > 0.5) show(pose, EYES.glad);
        blink(pose, phase, 0.1, 0.35, 0.55);
    });
