import { readdirSync, readFileSync } from 'node:fs';
import type { Job } from '../build/maker';

/**
 * Licence files of fonts and pictures, of packages that contain no licence, and of packages that are copied into other
 * ones.
 */
const FILES: Record<string, string> = {
    Fonts: 'content/fonts/OFL.txt',
    'Emoji pictures': 'tools/licenses/fluent-emoji.txt',
    'yoga-layout': 'tools/licenses/yoga-layout.txt',
    '@jspm/core (contained in mqtt)': 'tools/licenses/jspm-core.txt',
};

/** Returns the folders of all runtime dependencies, except those with `types` in their path: they contain no code. */
const listPackages = () => {
    const { packages } = JSON.parse(readFileSync('package-lock.json', 'utf8'));
    return Object.keys(packages).filter((path) => path && !packages[path].dev && !path.includes('types'));
};

/** Writes the licences and notices of the fonts, pictures and libraries in the game. */
export const make = async (job: Job) => {
    /** Names by licence text, since many packages share one. */
    const names = new Map<string, Set<string>>();
    const add = (name: string, file: string) => {
        const text = readFileSync(file, 'utf8').trim();
        names.set(text, (names.get(text) ?? new Set()).add(name));
    };
    for (const [name, file] of Object.entries(FILES)) add(name, file);
    for (const folder of listPackages()) {
        const name = folder.replace(/.*node_modules\//, '');
        const files = readdirSync(folder).filter((file) => /^(licen[cs]e|notice)/i.test(file));
        for (const file of files) add(name, `${folder}/${file}`);
        if (!files.length && !FILES[name]) job.warn(`${name} contains no licence: name one in tools/licenses/make.ts`);
    }
    const line = '='.repeat(80);
    const sections = [...names].map(([text, owners]) => `${line}\n${[...owners].join(', ')}\n${line}\n\n${text}\n`);
    await job.write('licenses.txt', sections.join('\n'));
};
