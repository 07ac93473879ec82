import { readFile } from 'node:fs/promises';
import type { Job } from '../build/maker';
import { writePackages } from '../code/make';
import { startPicture } from './start_picture';

/** Writes the game's code for the runtime on Windows, which has a canvas and no page. */
export const make = async (job: Job) => {
    await writePackages(job, ['windows', 'canvas']);
    await job.write('zu_sys/ui_1.jpg', await readFile(startPicture));
};
