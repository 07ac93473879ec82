import type { Job } from '../build/maker';
import { writePackages } from '../code/make';

/** Writes the game's code for the web view of the wrapper app. */
export const make = (job: Job) => writePackages(job, ['app']);
