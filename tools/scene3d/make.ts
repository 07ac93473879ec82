import { schoolLightFile } from 'zu_babylon/look/light_file';
import type { Job } from '../build/maker';

export const make = async (job: Job) => {
    for (const [name, bytes] of schoolLightFile()) await job.write(`res_3d/models/light_school01/${name}`, bytes);
};
