import { addAnimations } from '../render3d/anim_file';

const NAME = 'light_school01';
const SECONDS = 5;

/** Creates the model files of the school's lights. Their animations "day" and "night" fade to day and to night. */
export const schoolLightFile = (): Map<string, Uint8Array> => {
    const gltf = {
        asset: { version: '2.0', extras: { leftHanded: true } },
        scene: 0,
        scenes: [{ nodes: [0] }],
        nodes: [{ name: 'lights', light: { type: 'school' } }],
    };
    const fade = (name: string, values: number[]) => ({
        name,
        tracks: [{ node: 0, path: 'night' as const, times: [0, SECONDS], values }],
    });
    const keys = addAnimations(gltf, `${NAME}.anim.bin`, [fade('day', [1, 0]), fade('night', [0, 1])]);
    return new Map([
        [`${NAME}.gltf`, new TextEncoder().encode(JSON.stringify(gltf))],
        [`${NAME}.anim.bin`, keys],
    ]);
};
