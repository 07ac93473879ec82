import { clips } from 'content/people/clips';
import { skeleton } from 'content/people/skeleton';
import { figures, people } from 'content/people/students';
import { bakePoses } from 'engine/crowd/bake';
import { writePeople } from 'zu_babylon/render3d/people_file';
import type { Job } from '../build/maker';

export const make = async (job: Job) => {
    const table = bakePoses(skeleton, clips, people);
    for (const [name, bytes] of writePeople(skeleton, figures, people, table)) {
        await job.write(`res_3d/models/mod/${name}`, bytes);
    }
};
