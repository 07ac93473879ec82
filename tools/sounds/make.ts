import { loops, sounds } from '../../content/sounds/all';
import type { Job } from '../build/maker';
import { encodeMp3 } from './mp3';

export const make = async (job: Job) => {
    for (const [name, perform] of Object.entries(sounds)) {
        await job.write(`app_a/music/music/${name}.mp3`, await encodeMp3(perform(), loops.includes(name)));
    }
};
