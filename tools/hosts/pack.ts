import { cp, mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { dirname, join, relative } from 'node:path';
import { filesBelow } from '../build/sources';
import { packages } from '../code/packages';
import { rename } from '../rename';
import { fontFolder } from './minigame';
import { startPicture } from './start_picture';

const [systemPackage, ...subpackages] = packages;

const listed = subpackages.map((name) => ({ name, root: `${name}/` }));

/** Script that the host runs when it loads a package. */
const entry = 'game.js';

const requireAll = (paths: string[]) => paths.map((path) => `require(${JSON.stringify(`./${path}`)});`).join('\n');

/** Returns the script that the host runs first. On some hosts it loads all packages; on others, the game does. */
const startScript = (settings: object) => `require('./${systemPackage}/${systemPackage}.js');
_$zu.require('zu_sys/code_adapter/index');
var all = typeof tt !== 'undefined' || typeof hbs !== 'undefined' || typeof qg !== 'undefined';
if (all) {
${requireAll(subpackages.map((name) => `${name}/${entry}`)).replace(/^/gm, '    ')}
}
window.winit = { env: ${JSON.stringify({ ...settings, font_path: fontFolder, subpackages: listed })} };
if (all) window.winit.env.subpackages = [];
_$zu.require('boot/start', function () {});
`;

const manifestFile = 'game.json';
const manifest = { deviceOrientation: 'portrait', subpackages: listed };

const isForPackage = (path: string) => /\.(js|wasm|ttf|txt)$/i.test(path) && !/^boot\//.test(path);

/** Files and folders of the mini-game. All others in its folder belong to the host's tool or to the developer. */
const pieces = [manifestFile, ...packages, entry, 'licenses.txt'];

/** Throws if the folder contains any of `pieces` but no earlier package: `--site` may be mistyped. */
const checkFolder = async (folder: string) => {
    const files = await readdir(folder).catch((): string[] => []);
    const isOther = !files.includes(manifestFile) && files.some((file) => pieces.includes(file));
    if (isOther) throw new Error(`${folder} contains other files: choose another folder with --site`);
};

/** Replaces the manifest first, in one step: without it, `checkFolder` refuses what an interrupted run has left. */
const replacePieces = async (draft: string, out: string) => {
    for (const piece of pieces) {
        if (piece !== manifestFile) await rm(join(out, piece), { recursive: true, force: true });
        await rename(join(draft, piece), join(out, piece));
    }
};

/** Writes the package to `draft`: the makers' code, fonts and licences, the start picture, scripts and the manifest. */
const fill = async (draft: string, folders: string[], settings: object) => {
    const write = async (path: string, text: string) => {
        await mkdir(dirname(join(draft, path)), { recursive: true });
        await writeFile(join(draft, path), text);
    };
    const paths: string[] = [];
    for (const folder of folders) {
        for (const file of filesBelow(folder)) {
            const path = relative(folder, file).replaceAll('\\', '/');
            if (!isForPackage(path)) continue;
            await cp(file, join(draft, path));
            paths.push(path);
        }
    }
    for (const name of subpackages) {
        const scripts = paths.filter((path) => path.startsWith(`${name}/`) && path.endsWith('.js'));
        await write(`${name}/${entry}`, requireAll(scripts.map((path) => path.slice(name.length + 1))));
    }
    await cp(startPicture, join(draft, systemPackage, 'ui_1.jpg'));
    await write(entry, startScript(settings));
    await write(manifestFile, JSON.stringify(manifest, null, 4));
};

/** Writes the package that a mini-game host installs. An earlier one is replaced once the new one is complete. */
export const packMinigame = async (folders: string[], out: string, settings: object) => {
    await checkFolder(out);
    // The draft is in the same folder, since `rename` fails between two disks.
    const draft = join(out, `.${process.pid}`);
    try {
        await fill(draft, folders, settings);
        await replacePieces(draft, out);
    } finally {
        await rm(draft, { recursive: true, force: true });
    }
};
