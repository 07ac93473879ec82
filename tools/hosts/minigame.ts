import { readFile } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import type { Job } from '../build/maker';
import { libraryPath } from '../code/libraries';
import { writePackages } from '../code/make';
import { cutFonts } from '../fonts/make';
import { renameFamily } from './family';

/** Package that contains the fonts. */
export const fontFolder = 'app_a/';

const layoutLibrary = libraryPath('zu_gui', 'yoga-layout');

/**
 * Moves the layout library's WebAssembly into its own file, since some hosts only accept a path to it. The script then
 * contains the path instead.
 */
const extractWasm = async (job: Job) => {
    const script = await readFile(join(job.out, `${layoutLibrary}.js`), 'utf8');
    const [whole = '', code] = /data:application\/octet-stream;base64,([\w+/=]{1000,})/.exec(script) ?? [];
    if (!code) throw new Error('the layout library no longer contains WebAssembly');
    const place = Buffer.from(`${layoutLibrary}.wasm`).toString('base64');
    await job.write(`${layoutLibrary}.js`, script.replace(whole, whole.replace(code, place)));
    await job.write(`${layoutLibrary}.wasm`, Buffer.from(code, 'base64'));
};

/** Adds uncompressed fonts: the hosts read no others, and most register a font under the family name in its file. */
const addFonts = (job: Job) =>
    cutFonts(job, 'truetype', (path, font) =>
        job.write(fontFolder + path, renameFamily(font, basename(path, extname(path)))),
    );

/** Writes the game's code and fonts for mini-game hosts. */
export const make = async (job: Job) => {
    await writePackages(job, ['minigame', 'canvas'], 'src/zu_sys/util/opening.minigame.ts');
    await extractWasm(job);
    await addFonts(job);
};
