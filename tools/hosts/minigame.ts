import { readFile } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import type { Job } from '../build/maker';
import { libraryPath } from '../code/libraries';
import { writePackages } from '../code/make';
import { cutFonts } from '../fonts/make';
import { renameFamily } from './family';

/** The package that brings the fonts along. */
export const fontFolder = 'app_a/';

const layout = libraryPath('zu_gui', 'yoga-layout');

/** This host runs compiled libraries only from files of the package: the script keeps the file's path in its place. */
const cutCompiled = async (job: Job) => {
    const script = await readFile(join(job.out, `${layout}.js`), 'utf8');
    const [whole = '', code] = /data:application\/octet-stream;base64,([\w+/=]{1000,})/.exec(script) ?? [];
    if (!code) throw new Error('the layout library has no compiled part any more');
    const place = Buffer.from(`${layout}.wasm`).toString('base64');
    await job.write(`${layout}.js`, script.replace(whole, whole.replace(code, place)));
    await job.write(`${layout}.wasm`, Buffer.from(code, 'base64'));
};

/** This host reads plain fonts only, under the family that they name themselves. */
const addFonts = (job: Job) =>
    cutFonts(job, 'truetype', (path, font) =>
        job.write(fontFolder + path, renameFamily(font, basename(path, extname(path)))),
    );

/** The game's code as a mini-game host runs it. */
export const make = async (job: Job) => {
    await writePackages(job, ['minigame', 'canvas'], 'src/zu_sys/util/opening.minigame.ts');
    await cutCompiled(job);
    await addFonts(job);
};
