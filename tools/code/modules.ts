import { existsSync } from 'node:fs';
import { fullName } from 'zu_sys/util/names';
import { filesBelow, readOnce } from '../build/sources';
import { type Compiled, compile } from './transform';

export interface Module extends Compiled {
    name: string;
    file: string;
    /** Full names of what it imports. */
    dependencies: string[];
}

// What only tests use, declarations, and scripts of their own.
const skipped = /\.(test|fixture|reference|d|worker)\.ts$/;

/** Forms of a module for other hosts: "x.minigame.ts" is the module "x" there. */
const form = /\.(minigame|app|windows|canvas)$/;

/** A form may build on the plain module, which it imports under their common name. */
const plain = '.plain';

const fileOf = (name: string) =>
    [`src/${name}.ts`, `${name}.ts`].map((file) => file.replace(`${plain}.ts`, '.ts')).find((file) => existsSync(file));

/** Files of the modules below src/; of a module's forms the one whose ending comes first. */
const chooseFiles = (endings: string[]) => {
    const chosen = new Map<string, { file: string; rank: number }>();
    for (const file of filesBelow('src').filter((one) => one.endsWith('.ts') && !skipped.test(one))) {
        const whole = file.slice('src/'.length, -'.ts'.length);
        const ending = form.exec(whole)?.[1];
        const rank = ending ? endings.indexOf(ending) : endings.length;
        const name = whole.replace(form, '');
        if (rank >= 0 && rank < (chosen.get(name)?.rank ?? Number.POSITIVE_INFINITY)) chosen.set(name, { file, rank });
    }
    return chosen;
};

/** A module that can't be used says so when it is asked for, and the others run on. */
export const broken = (name: string, reason: string): Compiled => ({
    code: `throw new Error(${JSON.stringify(`${name}: ${reason}`)});`,
    imports: [],
    helpers: new Map(),
    map: { version: 3, sources: [], sourcesContent: [], mappings: '', names: [] },
});

const compileFile = readOnce((content, file) => compile(file, content.toString()));

/** An import that names neither a file of ours nor a relative path comes from node_modules. */
export const isLibrary = (name: string) =>
    !fileOf(name) && existsSync(`node_modules/${name.split('/', name.startsWith('@') ? 2 : 1).join('/')}`);

/** Every module below src/, in the forms with these endings, and those of content/ that they import. */
export const readModules = async (problems: string[], endings: string[] = []) => {
    const modules = new Map<string, Module>();
    const add = async (name: string, file: string | undefined, user?: string) => {
        const fail = (reason: string) => {
            problems.push(`${name}: ${reason}`);
            return broken(name, reason);
        };
        const compiled =
            (file && (await compileFile(file)?.catch((error) => fail(error.message)))) ||
            fail(`there is no such module, but ${user} imports it`);
        const dependencies = compiled.imports.map((needed) => {
            const full = fullName(needed, name).replace(form, '');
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
