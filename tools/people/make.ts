import { deserialize, serialize } from 'node:v8';
import { movements } from 'content/people/movements';
import { people } from 'content/people/people';
import { skeleton } from 'content/people/skeleton';
import { bakePoses } from 'engine/crowd/bake';
import type { Figure } from 'engine/crowd/body';
import { writePeople } from 'zu_babylon/render3d/people_file';
import { hashOf, type Job } from '../build/maker';
import { hashOfSources } from '../build/sources';
import { solidOf } from '../models/bake/solid';
import { figureOf, sketchOf } from './figure';

/** Writes all people and their movements. Shading, the slow part, is only computed for changed people. */
export const make = async (job: Job): Promise<void> => {
    const tools = hashOfSources(['tools/models/bake', 'tools/people/figure.ts']);
    const figures: Figure[] = [];
    for (const [id, create] of Object.entries(people)) {
        const person = create();
        const { build, moves, shape } = person;
        const key = hashOf(tools, id, build, moves, serialize(solidOf({ name: id, shape })), shape.parts.join());
        const finish = () => serialize(figureOf(id, person));
        figures.push(deserialize(await job.cached(key, finish, () => serialize(sketchOf(id, person)))));
    }
    for (const [name, bytes] of writePeople(skeleton, figures, bakePoses(skeleton, movements))) {
        await job.write(`res_3d/models/mod/${name}`, bytes);
    }
};
