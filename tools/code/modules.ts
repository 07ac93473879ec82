import { existsSync } from 'node:fs';
import { fullName } from 'zu_sys/util/names';
import { filesBelow, readOnce } from '../build/sources';
import { type Compiled, compile } from './transform';

export interface Module extends Compiled {
    name: string;
    file: string;
    /** Full names of the imported modules. */
    dependencies: string[];
}

// Tests and declarations, and also workers, since these are bundled separately.
const skipped = /\.(test|fixture|reference|d|worker)\.ts$/;

/** Endings of variants for other hosts: "x.minigame.ts" is the module "x" there. */
const variantEnding = /\.(minigame|app|windows|canvas)$/;

/** Suffix of the plain module's name if its own variant imports it. Otherwise both would have the same name. */
const plain = '.plain';

const fileOf = (name: string) =>
    [`src/${name}.ts`, `${name}.ts`].map((file) => file.replace(`${plain}.ts`, '.ts')).find((file) => existsSync(file));

/** Returns the file of each module below src/: the variant whose ending comes first in `endings`, or the plain one. */
const chooseFiles = (endings: string[]) => {
    const chosen = new Map<string, { file: string; rank: number }>();
    for (const file of filesBelow('src').filter((one) => one.endsWith('.ts') && !skipped.test(one))) {
        const whole = file.slice('src/'.length, -'.ts'.length);
        const ending = variantEnding.exec(whole)?.[1];
        const rank = ending ? endings.indexOf(ending) : endings.length;
        const name = whole.replace(variantEnding, '');
        if (rank >= 0 && rank < (chosen.get(name)?.rank ?? Number.POSITIVE_INFINITY)) chosen.set(name, { file, rank });
    }
    return chosen;
};

/** Returns a module that throws an error when it is required, so that the others still work. */
export const broken = (name: string, reason: string): Compiled => ({
    code: `throw new Error(${JSON.stringify(`${name}: ${reason}`)});`,
    imports: [],
    helpers: new Map(),
    map: { version: 3, sources: [], sourcesContent: [], mappings: '', names: [] },
});

const compileFile = readOnce((content, file) => compile(file, content.toString()));

/** Whether an imported name belongs to a package in node_modules, and not to a file of the game. */
export const isLibrary = (name: string) =>
    !fileOf(name) && existsSync(`node_modules/${name.split('/', name.startsWith('@') ? 2 : 1).join('/')}`);

/** Compiles every module below src/, in the variants for `endings`, and the modules of content/ that they import. */
export const readModules = async (problems: string[], endings: string[] = []) => {
    const modules = new Map<string, Module>();
    const add = async (name: string, file: string | undefined, importer?: string) => {
        const fail = (reason: string) => {
            problems.push(`${name}: ${reason}`);
            return broken(name, reason);
        };
        const compiled =
            (file && (await compileFile(file)?.catch((error) => fail(error.message)))) ||
            fail(`there is no such module, but ${importer} imports it`);
        const dependencies = compiled.imports.map((needed) => {
            const full = fullName(needed, name).replace(variantEnding, '');
            return full === name ? name + plain : full;
        });
        modules.set(name, { ...compiled, name, file: file ?? '', dependencies });
    };
    await Promise.all([...chooseFiles(endings)].map(([name, { file }]) => add(name, file)));
    for (const module of modules.values()) {
        for (const name of module.dependencies) {
            if (!modules.has(name) && !isLibrary(name)) await add(name, fileOf(name), module.name);
        }
    }
    return modules;
};
