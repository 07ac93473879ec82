import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Maker } from '../build/maker';
import { makers } from '../build/makers';
import { hashOfRecordFormats } from '../build/record_formats';
import { startMakers } from '../build/run';
import { assemble } from '../build/site';
import { checkOwner, fail, logProgress, readOptions } from '../command';
import { isOwnAddress, readAddress } from './address';
import { packMinigame } from './pack';

interface Host {
    /** Makers of the normal build that this host needs as well. By default all except the one for code. */
    shared?: string[];
    pack(folders: string[], site: string, settings: object): Promise<unknown>;
    /** Whether the game runs in a page, which by default uses the server that it comes from. */
    hasPage?: boolean;
}

/** Returns the page with a script that sets the game's settings before all others run. */
const pageWith = (page: string, settings: object) => {
    const text = JSON.stringify({ env: settings }).replaceAll('<', '\\u003c');
    const plain = page.replace(/<script id="settings">.*?<\/script>/s, '');
    return plain.replace('<script', () => `<script id="settings">window.winit = ${text};</script><script`);
};

/** Returns the script that the runtime starts: the system layer, the settings and the start of the game. */
const windowsStart = (system: string, settings: object) => `${system}
globalThis.winit ??= { env: ${JSON.stringify(settings)}, benchmark: 'boot/benchmark.worker.js' };
_$zu.require('boot/start', function () {});
`;

const hosts: Record<string, Host> = {
    /** A package that the host installs. Pictures, models and tables come from the server. */
    minigame: { shared: ['licenses', 'pictures', 'widgets'], pack: packMinigame },
    /** A site for the app's web view. The app can also contain it, in the folder "dst". */
    app: {
        hasPage: true,
        async pack(folders, site, settings) {
            await assemble(folders, site);
            const page = join(site, 'index.html');
            await writeFile(page, pageWith(await readFile(page, 'utf8'), settings));
        },
    },
    windows: {
        async pack(folders, site, settings) {
            await assemble(folders, site);
            const system = await readFile(join(site, 'zu_sys/zu_sys.js'), 'utf8');
            await writeFile(join(site, 'start.js'), windowsStart(system, settings));
        },
    },
};

const values = readOptions({
    host: { type: 'string', default: 'minigame' },
    site: { type: 'string' },
    /** Address of the server with the game's files and accounts. */
    server: { type: 'string' },
    /** Further settings of the game, for example "ad_unit_id=…". */
    set: { type: 'string', multiple: true, default: [] },
});

const host = Object.hasOwn(hosts, values.host) ? hosts[values.host] : undefined;
const server = values.server ?? (host?.hasPage ? undefined : 'http://127.0.0.1:8080');
const address = server && readAddress(server);

const settings = {
    ...(values.host === 'minigame' && { form: hashOfRecordFormats() }),
    ...(address && { domains: [address] }),
    ...Object.fromEntries(values.set.map((one) => [one.split('=')[0], one.slice(one.indexOf('=') + 1)])),
};

const build = async (name: string, { shared, pack }: Host, site: string) => {
    checkOwner(site);
    const code: Maker = {
        name,
        module: `tools/hosts/${name}.ts`,
        reads: ['src', 'content', 'package-lock.json'],
    };
    const others = makers.filter((maker) => (shared ? shared.includes(maker.name) : maker.name !== 'code'));
    const results = await logProgress(startMakers([...others, code]));
    for (const { name: maker, error, warnings } of results) {
        if (error) console.error(`✗ ${maker}: ${error}`);
        for (const warning of warnings) console.error(`! ${warning}`);
    }
    if (results.some(({ error }) => error)) return false;
    const folders = results.flatMap(({ folder }) => folder ?? []);
    await pack(folders, site, settings).catch((error) => fail(`The package can't be written: ${error.message}`));
    console.log(`The package for "${name}" is in ${site}.`);
    return true;
};

if (!host) console.error(`There is no host "${values.host}": take one of ${Object.keys(hosts).join(', ')}.`);
if (server && !address) console.error(`"${server}" is no address of a server: it begins with https:// or http://.`);
if (address && isOwnAddress(address)) {
    console.warn(`! The game looks for its server at ${address}, on the player's own device: --server names another.`);
}
/** Settings that aren't written as NAME=VALUE, or that set the server, which has its own option. */
const wrong = values.set.filter((one) => !/^\w+=./.test(one) || one.startsWith('domains='));
for (const one of wrong)
    console.error(`"${one}" can't be set: a setting is NAME=VALUE, and --server names the server.`);
const isGood =
    !wrong.length &&
    host &&
    (address || !server) &&
    (await build(values.host, host, values.site ?? `dist-${values.host}`));
if (!isGood) process.exitCode = 1;
