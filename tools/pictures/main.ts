import { mkdir } from 'node:fs/promises';
import { roomPlans, rooms } from 'content/rooms/all';
import { photographStart } from '../hosts/start_picture';
import { makeModels } from '../models/photo/files';
import { roomThings } from '../models/photo/school';
import { Photographer, type Thing } from '../models/photo/shoot';
import { turnsOf } from '../models/turns';
import { photographPeople } from '../people/portraits';

/** Renews the pictures that need a browser to be made: people, and models cut out of the school as its camera sees them. */

const folder = 'content/renders';
const size = 288;

/** Of the ways a model stands in the school, the one that shows most of its face. */
const best = [0, -90, 180, 90];

const alone = (id: string): Thing[] => {
    const turns = turnsOf(id);
    return [{ id, at: [0, 0, 0], turn: best.find((turn) => turns.includes(turn)) }];
};

function cutouts(): Record<string, Thing[]> {
    const pieces = new Set(
        roomPlans.flatMap(({ pieces: placed }) =>
            placed
                .filter(({ model, comes }) => model && (comes === 'bought' || comes === 'room'))
                .map(({ model }) => model),
        ),
    );
    const looks = [...pieces].flatMap((id) => (id === 'par01_chair' ? [id] : [id, `${id}_2`, `${id}_3`]));
    const lost = [1, 2, 3, 4, 5, 6].map((number) => `mod_finditem0${number}`);
    return {
        ...Object.fromEntries([...looks, ...lost].map((id) => [id, alone(id)])),
        ...Object.fromEntries(
            rooms
                .filter(({ plan }) => plan.lockSign)
                .map((room) => [`room_${room.name}`, roomThings(room, 1).filter(({ id }) => !id.endsWith('_garden'))]),
        ),
    };
}

await mkdir(folder, { recursive: true });
const photographer = await Photographer.open(await makeModels());
for (const [name, things] of Object.entries(cutouts())) {
    await photographer.take(
        { things, at: [0, 0], size: 5, width: size, height: size, cutout: true },
        `${folder}/${name}.png`,
    );
}
await photographer.close();
await photographPeople();
await photographStart();
