import type { Job } from '../tools/build/maker';
import { checkSchool } from './check/check';
import { readSources } from './check/sources';
import { makeGridDescription, makeGridFile } from './grid/data';
import { makeConfigFiles } from './tables/files';

/**
 * Writes the tables and the movement grid under the names by which the game loads them. Throws if the content has
 * errors.
 */
export async function make(job: Job) {
    const grid = makeGridFile();
    const errors = checkSchool(readSources(makeGridDescription(grid)));
    if (errors.length) throw new Error(`the content has ${errors.length} errors:\n${errors.join('\n')}`);
    for (const [path, file] of Object.entries(makeConfigFiles())) await job.write(path, JSON.stringify(file));
    await job.write('res_3d/griddata_new.json', JSON.stringify(grid));
}
