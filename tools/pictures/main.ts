import { mkdir, readdir, rm } from 'node:fs/promises';
import { photoFolder, requestedPhotos } from 'content/pictures/photos';
import { isFacility, levelsOf, looks } from 'content/prefabs/pieces';
import { roomPlans, rooms } from 'content/rooms/all';
import { photographStart, startPicture } from '../hosts/start_picture';
import { installChromium } from '../install.mjs';
import { makeModels } from '../models/photo/files';
import { roomThings } from '../models/photo/school';
import { Photographer, type Thing } from '../models/photo/shoot';
import { turnsOf } from '../models/turns';
import { photographPeople } from '../people/portraits';
import { allowed } from '../widgets/words';
import { photographReadme } from './readme';

// Renews the pictures that are made in a browser: people, models, the start page, and the pictures of the README.
// `npm run pictures cladesk readme` only renews those whose names begin with one of these words.

const folder = 'content/renders';
const size = 288;

/** Rotations in degrees, in order of preference. The first two show a model's front, the first one more of it. */
const best = [-90, 0, 180, 90];

const alone = (id: string): Thing[] => {
    const turns = turnsOf(id);
    return [{ id, at: [0, 0, 0], turn: best.find((turn) => turns.includes(turn)) }];
};

function cutouts(): Record<string, Thing[]> {
    const pieces = roomPlans.flatMap((plan) => plan.pieces.filter((piece) => piece.model && isFacility(piece)));
    const shown = new Set(pieces.flatMap((piece) => looks(piece.model, levelsOf(piece))));
    const lost = [1, 2, 3, 4, 5, 6].map((number) => `mod_finditem0${number}`);
    return {
        ...Object.fromEntries([...shown, ...lost].map((id) => [id, alone(id)])),
        ...Object.fromEntries(
            rooms
                .filter(({ plan }) => plan.lockSign)
                .map((room) => [`room_${room.name}`, roomThings(room, 1).filter(({ id }) => !id.endsWith('_garden'))]),
        ),
    };
}

const shots = cutouts();
const start = 'start';
const readme = 'readme';
const known = [...Object.keys(shots), ...requestedPhotos.keys(), start, readme];
const wanted = process.argv.slice(2);
const unknown = wanted.filter((word) => !known.some((name) => name.startsWith(word)));
for (const word of unknown) console.error(`no picture begins with ${word}; ${allowed(word, known)}`);
if (unknown.length || !installChromium()) process.exit(1);

const isWanted = (name: string) => !wanted.length || wanted.some((word) => name.startsWith(word));
const things = Object.entries(shots).filter(([name]) => isWanted(name));
const people = [...requestedPhotos.keys()].filter(isWanted);

/** Removes pictures that the game no longer shows. */
const removeUnused = async (folder: string, names: string[]) => {
    const old = (await readdir(folder)).filter((file) => !names.includes(file.replace(/\.png$/, '')));
    await Promise.all(old.map((file) => rm(`${folder}/${file}`)));
};

if (things.length) {
    await mkdir(folder, { recursive: true });
    const photographer = await Photographer.open(await makeModels());
    for (const [name, shown] of things) {
        const file = `${folder}/${name}.png`;
        await photographer.take({ things: shown, at: [0, 0], size: 5, width: size, height: size, cutout: true }, file);
        console.log(file);
    }
    await photographer.close();
}
if (people.length) await photographPeople(people, (file) => console.log(file));
if (!wanted.length) {
    await removeUnused(folder, Object.keys(shots));
    await removeUnused(photoFolder, people);
}
if (isWanted(start)) {
    await photographStart();
    console.log(startPicture);
}
if (isWanted(readme)) for (const file of await photographReadme()) console.log(file);
