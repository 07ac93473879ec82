import { sounds } from '../../content/sounds/all';
import { RATE } from '../../content/sounds/kit';
import type { Job } from '../build/maker';
import { encodeFlac } from './flac';

/** The names of the files are older than what is in them; players of all browsers look at the bytes. */
const pathOf = (name: string) => `app_a/music/music/${name}.mp3`;

export const make = async (job: Job) => {
    for (const [name, perform] of Object.entries(sounds)) {
        await job.write(pathOf(name), encodeFlac(perform(), RATE));
    }
};
