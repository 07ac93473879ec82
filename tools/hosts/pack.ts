import { cp, mkdir, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join, relative } from 'node:path';
import { filesBelow } from '../build/sources';
import { packages } from '../code/packages';
import { fontFolder } from './minigame';

const [systemPackage, ...subpackages] = packages;

/** Where the host looks for the start of a package. */
const entry = 'game.js';

const requireAll = (paths: string[]) => paths.map((path) => `require(${JSON.stringify(`./${path}`)});`).join('\n');

/** What the host runs first. Some hosts can't bring in packages one by one: there this runs them all. */
const startScript = (server: string) => `require('./${systemPackage}/${systemPackage}.js');
var all = typeof tt !== 'undefined' || typeof hbs !== 'undefined' || typeof qg !== 'undefined';
if (all) {
${requireAll(subpackages.map((name) => `${name}/${entry}`)).replace(/^/gm, '    ')}
}
window.winit = {
    env: {
        domains: ${JSON.stringify([server])},
        font_path: ${JSON.stringify(fontFolder)},
        subpackages: all ? [] : ${JSON.stringify(subpackages.map((name) => ({ name, root: `${name}/` })))}
    }
};
_$zu.require('boot/start', function () {});
`;

const manifest = {
    deviceOrientation: 'portrait',
    subpackages: subpackages.map((name) => ({ name, root: `${name}/` })),
};

const isForPackage = (path: string) => /\.(js|wasm|ttf)$/i.test(path) && !/^(maps|boot)\//.test(path);

/** Brings the code from the makers' folders together with the start picture: that is what a mini-game host installs. */
export const packMinigame = async (folders: string[], out: string, server: string) => {
    const draft = `${out}.${process.pid}`;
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
    await cp('content/page/start.jpg', join(draft, systemPackage, 'ui_1.jpg'));
    await write(entry, startScript(server));
    await write('game.json', JSON.stringify(manifest, null, 4));
    await rm(out, { recursive: true, force: true });
    await rename(draft, out);
};
