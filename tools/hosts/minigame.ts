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
 * Moves the layout library's WebAssembly into its own file, as this host requires. The script then contains the file's
 * path instead.
 */
const extractWasm = async (job: Job) => {
    const script = await readFile(join(job.out, `${layoutLibrary}.js`), 'utf8');
    const [whole = '', code] = /data:application\/octet-stream;base64,([\w+/=]{1000,})/.exec(script) ?? [];
    if (!code) throw new Error('the layout library no longer contains WebAssembly');
    const place = Buffer.from(`${layoutLibrary}.wasm`).toString('base64');
    await job.write(`${layoutLibrary}.js`, script.replace(whole, whole.replace(code, place)));
    await job.write(`${layoutLibrary}.wasm`, Buffer.from(code, 'base64'));
};

/** Adds uncompressed fonts, since this host reads no others. It registers them under the family name in the file. */
const addFonts = (job: Job) =>
    cutFonts(job, 'truetype', (path, font) =>
        job.write(fontFolder + path, renameFamily(font, basename(path, extname(path)))),
    );

/** The game's code as a mini-game host runs it. */
export const make = async (job: Job) => {
    await writePackages(job, ['minigame', 'canvas'], 'src/zu_sys/util/opening.minigame.ts');
    await extractWasm(job);
    await addFonts(job);
};
