import type { Skeleton } from 'engine/crowd/body';

const joint = (name: string, parent: string | null) => ({ name, parent });

export const skeleton: Skeleton = {
    joints: [
        joint('hips', null),
        joint('chest', 'hips'),
        joint('head', 'chest'),
        joint('armL', 'chest'),
        joint('foreL', 'armL'),
        joint('armR', 'chest'),
        joint('foreR', 'armR'),
        joint('legL', 'hips'),
        joint('shinL', 'legL'),
        joint('legR', 'hips'),
        joint('shinR', 'legR'),
        joint('eyes', 'head'),
        joint('hold', 'foreR'),
    ],
    helpers: [
        { name: 'waist', joint: 'chest' },
        { name: 'elbowL', joint: 'foreL' },
        { name: 'elbowR', joint: 'foreR' },
        { name: 'kneeL', joint: 'shinL' },
        { name: 'kneeR', joint: 'shinR' },
    ],
    builds: {
        student: {
            hips: [0, 0.4, 0],
            chest: [0, 0.54, 0],
            head: [0, 0.8, 0],
            armL: [-0.165, 0.7, 0],
            foreL: [-0.23, 0.525, 0],
            armR: [0.165, 0.7, 0],
            foreR: [0.23, 0.525, 0],
            legL: [-0.1, 0.36, 0],
            shinL: [-0.1, 0.2, 0],
            legR: [0.1, 0.36, 0],
            shinR: [0.1, 0.2, 0],
            eyes: [0, 1.1, 0.34],
            hold: [0.265, 0.38, 0.03],
        },
    },
};
