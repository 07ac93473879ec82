import { schoolLightFile } from 'zu_babylon/look/light_file';
import type { Job } from '../build/maker';

/** Effects of particles alone; the game makes those by the effect's name. */
const bareEffects = ['eff_caidai', 'eff_money04', 'eff_money05'];

const emptyModel = {
    asset: { version: '2.0', extras: { leftHanded: true } },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ name: 'emitter' }],
};

export const make = async (job: Job) => {
    for (const [name, bytes] of schoolLightFile()) await job.write(`res_3d/models/light_school01/${name}`, bytes);
    const bytes = new TextEncoder().encode(JSON.stringify(emptyModel));
    for (const name of bareEffects) await job.write(`res_3d/effects/${name}/${name}.gltf`, bytes);
};
