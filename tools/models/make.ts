import { deserialize, serialize } from 'node:v8';
import { gzipSync } from 'node:zlib';
import { families, models } from 'content/models/all';
import type { Model, Part } from 'content/models/kit/model';
import { hashOf, type Job } from '../build/maker';
import { hashOfSources } from '../build/sources';
import { solidOf } from './bake/solid';
import { type Packed, pack } from './bake/weld';
import { writeGltf } from './gltf';
import { missingModels } from './missing';
import { turnsOf } from './turns';
import { Workers } from './workers';

/** Maximum total size of the compressed models. Beyond it, the build warns. */
const MAX_COMPRESSED_BYTES = 2_500_000;

const partsOf = (parts: Part[]): Part[] => parts.flatMap((part) => [part, ...partsOf(part.children ?? [])]);

/** Returns the folder of a model's files. Each effect, lost item, light and shadow has a folder of its own. */
export function folderOf(id: string): string {
    if (id.startsWith('eff_') || id.startsWith('mod_finditem')) return `res_3d/effects/${id}`;
    return /^m_light|^npc_shadow/.test(id) ? `res_3d/models/transparent/${id}` : 'res_3d/models/v2';
}

/**
 * Writes all models except people. Only changed shapes are baked, since this takes long. A sketch contains no baked
 * shapes except cached ones.
 */
export async function make(job: Job): Promise<void> {
    const missing = missingModels(new Set(Object.keys(models)));
    if (missing.length) throw new Error(missing.join('\n'));
    const workers = new Workers();
    let weight = 0;
    const tools = hashOfSources(['tools/models/bake']);

    const writers = hashOfSources(['tools/models', 'package-lock.json']);
    const all = Object.entries(families).flatMap(([file, family]) => {
        const sources = job.hashOfModule(`content/models/${file}.ts`);
        return Object.entries(family).map(([id, create]) => ({ id, create, sources }));
    });

    const finished = async (part: Part, turns: number[]): Promise<Packed> => {
        const solid = solidOf(part);
        const { shading, material, still } = part;
        const how = { shading, material, turns: still ? turns : undefined };
        const key = hashOf(tools, serialize(solid), JSON.stringify(how));
        const finish = async () => serialize(await workers.finish(solid, how));
        return deserialize(await job.cached(key, finish, () => serialize(pack(solid, material ?? 'BASE'))));
    };

    const filesOf = async (id: string, model: Model) => {
        const drawn = new Map(partsOf(model.parts).flatMap((part) => (part.shape ? [[part.shape, part]] : [])));
        const packed = [...drawn].map(async ([shape, part]) => [shape, await finished(part, turnsOf(id))] as const);
        return writeGltf(id, model, new Map(await Promise.all(packed)));
    };

    const makeOne = async ({ id, create, sources }: (typeof all)[number]) => {
        const files = async () => serialize(await filesOf(id, create()));
        const key = hashOf(writers, sources, id, turnsOf(id).join());
        for (const [name, bytes] of deserialize(await job.cached(key, files, files))) {
            if (!job.isSketch) weight += gzipSync(bytes).length;
            await job.write(`${folderOf(id)}/${name}`, bytes);
        }
    };

    try {
        // Baking all models in parallel keeps the threads busy. A sketch bakes nothing, so it makes one model after the
        // other to save memory.
        if (job.isSketch) for (const one of job.shareOf(all)) await makeOne(one);
        else await Promise.all(all.map(makeOne));
    } finally {
        workers.stop();
    }
    if (weight > MAX_COMPRESSED_BYTES)
        job.warn(
            `The models weigh ${weight} bytes when packed; phones should not load more than ${MAX_COMPRESSED_BYTES}`,
        );
}
