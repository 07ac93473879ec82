import type { Job } from '../tools/build/maker';
import { makeGridFile } from './grid/data';
import { makeConfigFiles } from './tables/files';

/** The tables and the movement grid, under the names by which the game loads them. */
export async function make(job: Job) {
    for (const [path, file] of Object.entries(makeConfigFiles())) await job.write(path, JSON.stringify(file));
    await job.write('res_3d/griddata_new.json', JSON.stringify(makeGridFile()));
}
