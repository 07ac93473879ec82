import type { Skeleton, Vec3 } from 'engine/crowd/body';

const joint = (name: string, parent: string | null) => ({ name, parent });

/** Heights of hips, chest and head, then the joints of the right side. The left side mirrors them. */
const build = ([hips, chest, head]: number[], right: Record<'arm' | 'fore' | 'hold' | 'leg' | 'shin', Vec3>) => {
    const joints: Record<string, Vec3> = { hips: [0, hips, 0], chest: [0, chest, 0], head: [0, head, 0] };
    for (const [name, [x, y, z]] of Object.entries(right)) {
        joints[`${name}R`] = [x, y, z];
        joints[`${name}L`] = [-x, y, z];
    }
    joints.lap = [0, right.leg[1] + 0.04, 0];
    return joints;
};

const sides = ['L', 'R'];

export const skeleton: Skeleton = {
    joints: [
        joint('hips', null),
        joint('chest', 'hips'),
        joint('head', 'chest'),
        ...sides.flatMap((side) => [
            joint(`arm${side}`, 'chest'),
            joint(`fore${side}`, `arm${side}`),
            joint(`hold${side}`, `fore${side}`),
            joint(`leg${side}`, 'hips'),
            joint(`shin${side}`, `leg${side}`),
        ]),
        // Bone for the front of skirts and aprons.
        joint('lap', 'hips'),
    ],
    helpers: [
        { name: 'waist', joint: 'chest' },
        ...sides.flatMap((side) => [
            { name: `elbow${side}`, joint: `fore${side}` },
            { name: `knee${side}`, joint: `shin${side}` },
        ]),
    ],
    builds: {
        student: build([0.4, 0.54, 0.8], {
            arm: [0.165, 0.7, 0],
            fore: [0.232, 0.525, 0.012],
            hold: [0.277, 0.362, 0.036],
            leg: [0.1, 0.36, 0],
            shin: [0.1, 0.2, 0],
        }),
        adult: build([0.52, 0.7, 1.025], {
            arm: [0.165, 0.925, 0],
            fore: [0.232, 0.75, 0.012],
            hold: [0.277, 0.587, 0.036],
            leg: [0.095, 0.46, 0],
            shin: [0.095, 0.25, 0],
        }),
        cook: build([0.44, 0.62, 0.97], {
            arm: [0.213, 0.87, 0],
            fore: [0.286, 0.695, 0.013],
            hold: [0.334, 0.532, 0.039],
            leg: [0.112, 0.36, 0],
            shin: [0.112, 0.2, 0],
        }),
    },
};
