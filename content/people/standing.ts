import { smooth } from 'content/models/kit/vector';
import { type Clip, type Pose, show } from 'engine/crowd/body';
import { arm, arms, bend, blink, during, HEAD_BACK, loop, once, plant, stand, turn, wave } from './motion';
import { BACK, EYES, HAND, MOUTH } from './shown';

/** Breathes, and slowly shifts the weight from one leg to the other. */
const rest = (pose: Pose, build: string, phase: number, breaths: number) => {
    const breath = wave(phase, breaths);
    const sway = wave(phase, 1, 0.1);
    pose.moved[0] = 0.012 * sway;
    pose.moved[1] = 0.004 * breath - 0.005;
    turn(pose, {
        hips: [0, 0, -0.025 * sway],
        chest: [0.018 * breath, 0.05 * sway, 0.03 * sway],
        head: [HEAD_BACK + 0.015 * breath, 0.08 * sway, 0.02 * sway],
    });
    arms(pose, 0.04, 0.1 + 0.02 * breath, 0.16);
    stand(pose, build, 0.02);
};

const hop = (pose: Pose, build: string, phase: number, from: number, length: number, height: number) => {
    const t = (phase - from) / length;
    if (t <= 0 || t >= 1) return;
    // Down, up, and down again.
    const up =
        t < 0.2 || t > 0.8
            ? -0.045 * Math.sin((t < 0.2 ? t : 1 - t) * 5 * Math.PI)
            : height * Math.sin(((t - 0.2) / 0.6) * Math.PI);
    pose.moved[1] = up;
    arms(pose, 0.2, 0.25 + Math.max(0, up) * 5, 0.4);
    const above = Math.max(0, up) * 0.85;
    plant(pose, build, 'L', 0, above, 0.05);
    plant(pose, build, 'R', 0, above, 0.05);
    show(pose, EYES.glad, MOUTH.wide);
};

/** Waits: looks aside, scratches the head, yawns. Students also hop. */
export const idle = (build: string): Clip =>
    loop(12, (phase, pose) => {
        rest(pose, build, phase, 4);
        const [aside, other] = [during(phase, 0.07, 0.2), during(phase, 0.22, 0.33)];
        bend(pose, {
            head: [-0.04 * aside, 0.55 * aside - 0.6 * other, 0.06 * aside],
            chest: [0, 0.12 * aside - 0.12 * other, 0],
        });
        if (build === 'student') {
            hop(pose, build, phase, 0.4, 0.04, 0.1);
            hop(pose, build, phase, 0.44, 0.04, 0.13);
        }
        const scratch = during(phase, 0.53, 0.66, 0.04);
        if (scratch > 0) {
            arm(
                pose,
                'R',
                0.04 + 2.35 * scratch,
                0.1 + 0.5 * scratch,
                0.16 + (1.35 + 0.12 * wave(phase, 60)) * scratch,
                0.5 * scratch,
            );
            bend(pose, { head: [0.04 * scratch, 0.1 * scratch, -0.16 * scratch] });
        }
        const yawn = during(phase, 0.75, 0.91, 0.045);
        if (yawn > 0) {
            arm(pose, 'L', 0.04 + 0.5 * yawn, 0.1 + 0.75 * yawn, 0.16 + 0.9 * yawn);
            arm(pose, 'R', 0.04 + 1.7 * yawn, 0.1 - 0.16 * yawn, 0.16 + 1.6 * yawn, 0.35 * yawn);
            bend(pose, { head: [-0.16 * yawn, 0, 0.05 * yawn], chest: [-0.08 * yawn, 0, 0] });
            if (yawn > 0.6) show(pose, EYES.shut, MOUTH.round);
        }
        blink(pose, phase, 0.03, 0.21, 0.36, 0.52, 0.7, 0.95);
    });

/** Drinks from a cup, with the head leaning back. */
export const drink = (build: string): Clip =>
    loop(2.4, (phase, pose) => {
        rest(pose, build, phase, 1);
        const up = during(phase, 0.08, 0.9, 0.22);
        arm(pose, 'R', 0.35 + 1.05 * up, 0.1 - 0.16 * up, 1.1 + 0.85 * up, 0.45 * up);
        bend(pose, { head: [-0.2 * up, 0, 0], chest: [-0.05 * up, 0, 0] });
        show(pose, HAND.cup);
        if (up > 0.8) show(pose, EYES.shut, MOUTH.round);
    });

/** Busy with both hands at the height of a basin or a shelf. */
export const busy = (build: string): Clip =>
    loop(1.2, (phase, pose) => {
        const rub = wave(phase, 2);
        rest(pose, build, phase, 1);
        turn(pose, { chest: [0.14, 0.06 * wave(phase), 0], head: [-0.12, 0.12 * wave(phase), 0.04 * wave(phase)] });
        arm(pose, 'L', 0.95 + 0.14 * rub, -0.02, 0.5, 0.15);
        arm(pose, 'R', 0.95 - 0.14 * rub, -0.02, 0.5, 0.15);
    });

export const hurt = (build: string): Clip =>
    loop(1.6, (phase, pose) => {
        const pain = wave(phase, 2);
        // Hops on one leg and holds the knee of the other.
        pose.moved[1] = 0.045 * Math.max(0, wave(phase, 2)) - 0.02;
        turn(pose, {
            hips: [0.08, 0, 0.08],
            chest: [0.22, 0, 0.06 * pain],
            head: [-0.42, 0.16 * wave(phase), 0.1 * pain],
            lap: [-0.6, 0, 0],
        });
        arm(pose, 'L', 0.5, 0.5, 0.6);
        arm(pose, 'R', 0.75, 0, 0.45, 0.2);
        plant(pose, build, 'L', 0, Math.max(0, pose.moved[1] + 0.02));
        turn(pose, { legR: [-1.3, 0, 0.12], shinR: [1.2 + 0.1 * pain, 0, 0] });
        show(pose, EYES.cross, MOUTH.sad);
    });

/** Sways with both hands on the heart. */
export const love = (build: string): Clip =>
    loop(1.8, (phase, pose) => {
        const sway = wave(phase);
        pose.moved[0] = 0.035 * sway;
        pose.moved[1] = -0.012 + 0.01 * wave(phase, 2);
        turn(pose, {
            hips: [0, 0.14 * sway, -0.07 * sway],
            chest: [-0.05, 0.2 * sway, -0.04 * sway],
            head: [HEAD_BACK - 0.04, -0.1 * sway, 0.2 * sway],
        });
        arms(pose, 0.85, -0.1, 1.5, 0.5);
        stand(pose, build, 0.02);
        show(pose, EYES.glad);
    });

/** Cheers: three jumps with both arms up. */
export const cheer = (build: string): Clip =>
    loop(2.4, (phase, pose) => {
        const jump = Math.abs(wave(phase, 1.5));
        pose.moved[1] = 0.16 * jump - 0.03 * (1 - jump);
        const sway = wave(phase, 1);
        turn(pose, { chest: [-0.06, 0.22 * sway, 0], head: [HEAD_BACK - 0.04, -0.12 * sway, 0.1 * sway] });
        arms(pose, 2.75, 0.42 + 0.16 * jump, 0.45 * (1 - jump));
        plant(pose, build, 'L', 0, 0.8 * Math.max(0, pose.moved[1]), 0.1);
        plant(pose, build, 'R', 0, 0.8 * Math.max(0, pose.moved[1]), 0.1);
        show(pose, EYES.glad, MOUTH.wide);
    });

/** Glad for a moment: one jump with both arms up. */
export const happy = (build: string): Clip =>
    once(1.4, (phase, pose) => {
        const jump = Math.max(0, Math.sin((phase - 0.12) * Math.PI * 2.6)) * (phase > 0.12 && phase < 0.9 ? 1 : 0);
        const up = during(phase, 0.02, 0.98, 0.24);
        pose.moved[1] = 0.14 * jump - 0.02 * up * (1 - jump);
        turn(pose, { head: [HEAD_BACK - 0.05 * up, 0, 0.08 * up] });
        arms(pose, 0.04 + 2.6 * up, 0.1 + 0.35 * up, 0.16 + 0.3 * up);
        stand(pose, build, 0.04);
        for (const side of ['L', 'R'] as const) plant(pose, build, side, 0, 0.85 * Math.max(0, pose.moved[1]), 0.06);
        if (up > 0.3) show(pose, EYES.glad, MOUTH.wide);
    });

/** Plays football: kicks with each foot in turn. */
export const football = (build: string): Clip =>
    loop(1.2, (phase, pose) => {
        const kick = (side: 'L' | 'R', shift: number) => {
            const t = (phase + shift) % 1;
            const back = during(t, 0, 0.28, 0.14);
            const hit = during(t, 0.22, 0.5, 0.12);
            plant(pose, build, side, -0.16 * back + 0.24 * hit, 0.1 * back + 0.12 * hit, 0.06);
            return hit - back;
        };
        pose.moved[1] = -0.025 + 0.03 * Math.max(0, wave(phase, 2));
        turn(pose, { hips: [0.04, 0, 0], lap: [-0.3, 0, 0], chest: [0.08, 0, 0], head: [-0.06, 0.2 * wave(phase), 0] });
        const [left, right] = [kick('L', 0), kick('R', 0.5)];
        bend(pose, { chest: [0, 0.25 * (left - right), 0] });
        arm(pose, 'L', -0.5 * left, 0.55, 0.4);
        arm(pose, 'R', -0.5 * right, 0.55, 0.4);
        show(pose, BACK.bare);
    });

/** Punches the air. */
export const attack = (build: string): Clip =>
    loop(0.9, (phase, pose) => {
        const [left, right] = [during(phase, 0.04, 0.4, 0.12), during(phase, 0.52, 0.88, 0.12)];
        pose.moved[1] = -0.03 + 0.012 * wave(phase, 2);
        turn(pose, { chest: [0.1, 0.45 * (left - right), 0], head: [HEAD_BACK - 0.05, 0.3 * (right - left), 0] });
        arm(pose, 'L', 0.85 + 0.6 * left, 0.1, 1.7 * (1 - left));
        arm(pose, 'R', 0.85 + 0.6 * right, 0.1, 1.7 * (1 - right));
        plant(pose, build, 'L', 0.1, 0, 0.08);
        plant(pose, build, 'R', -0.1, 0, 0.08);
        if (left + right > 0.5) show(pose, MOUTH.wide);
    });

/** Leans from side to side, with arms like wings. */
export const fly = (build: string): Clip =>
    loop(2, (phase, pose) => {
        const tilt = wave(phase);
        pose.moved[1] = -0.02 + 0.03 * Math.abs(wave(phase, 2));
        turn(pose, {
            hips: [0, 0.35 * tilt, 0],
            chest: [0.12, 0.2 * tilt, 0.2 * tilt],
            head: [HEAD_BACK - 0.1, 0.15 * tilt, -0.1 * tilt],
        });
        arms(pose, 0, 1.35, 0.05);
        stand(pose, build, 0.06);
        show(pose, EYES.glad, MOUTH.wide, BACK.bare);
    });

/** Stirs with a ladle and serves food. */
export const cook = (build: string): Clip =>
    loop(4, (phase, pose) => {
        rest(pose, build, phase, 2);
        const stir = during(phase, 0.02, 0.56, 0.06);
        const serve = during(phase, 0.6, 0.96, 0.1);
        const round = wave(phase, 6);
        turn(pose, {
            chest: [0.14, -0.1 * stir + 0.22 * serve, 0],
            head: [-0.04, -0.3 - 0.2 * serve, 0.05 * wave(phase, 2)],
        });
        arm(
            pose,
            'R',
            0.95 + (0.1 * round + 0.05) * stir + 0.35 * serve,
            0.05 + 0.1 * wave(phase, 6, 0.25) * stir,
            0.5 - 0.3 * serve,
            0.1,
        );
        arm(pose, 'L', 0.7, 0.05, 0.8, 0.25);
        show(pose, HAND.ladle);
        if (serve > 0.5) show(pose, MOUTH.wide);
    });

/** Explains, points at the board, asks, and is glad about an answer. Mostly looks a little towards the camera. */
export const teach = (build: string): Clip =>
    loop(10, (phase, pose) => {
        rest(pose, build, phase, 4);
        const point = during(phase, 0.04, 0.42, 0.05);
        const ask = during(phase, 0.5, 0.66, 0.04);
        const praise = during(phase, 0.74, 0.9, 0.04);
        const talk = wave(phase, 14);
        turn(pose, {
            hips: [0, -0.25 * point, 0],
            chest: [-0.02, -0.3 * point + 0.1 * ask, 0],
            head: [HEAD_BACK + 0.03 * talk, -0.25 - 0.15 * point + 0.35 * ask, 0.04 * talk],
        });
        arm(pose, 'L', 0.1 + (0.5 + 0.12 * wave(phase, 5)) * point, 0.12 + 1.15 * point + 0.15 * ask, 0.25);
        arm(pose, 'R', 0.5 + 0.7 * ask + 0.5 * praise, 0.12 + 0.25 * ask, 0.9 + 0.12 * talk - 0.3 * ask, 0.2 * praise);
        stand(pose, build, 0.02);
        if (smooth(-0.2, 0.4, talk) > 0.5 && praise < 0.5) show(pose, MOUTH.wide);
        if (praise > 0.5) show(pose, EYES.glad);
        blink(pose, phase, 0.02, 0.3, 0.48, 0.7, 0.95);
    });
