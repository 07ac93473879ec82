import { existsSync, readFileSync } from 'node:fs';
import { fullName } from 'zu_sys/util/names';
import { filesBelow } from '../build/sources';
import { type Compiled, compile } from './transform';

export interface Module extends Compiled {
    name: string;
    file: string;
    /** Full names of what it imports. */
    needs: string[];
}

// What only tests use, declarations, scripts of their own, and the forms of a module for other hosts.
const skipped = /\.(test|fixture|reference|d|worker|minigame|app|windows|canvas)\.ts$/;

const fileOf = (name: string) => [`src/${name}.ts`, `${name}.ts`].find((file) => existsSync(file));

/** A module that can't be used says so when it is asked for, and the others run on. */
const broken = (name: string, reason: string): Compiled => ({
    code: `throw new Error(${JSON.stringify(`${name}: ${reason}`)});`,
    imports: [],
    helpers: new Map(),
    map: { version: 3, sources: [], sourcesContent: [], mappings: '', names: [] },
});

const compiledFiles = new Map<string, { text: string; result: Promise<Compiled> }>();

/** Compiles a file again only when its text has changed. */
const compileFile = (file: string) => {
    const text = readFileSync(file, 'utf8');
    let entry = compiledFiles.get(file);
    if (entry?.text !== text) {
        entry = { text, result: compile(file, text) };
        compiledFiles.set(file, entry);
    }
    return entry.result;
};

/** An import that names neither a file of ours nor a relative path comes from node_modules. */
export const isLibrary = (name: string) =>
    !fileOf(name) && existsSync(`node_modules/${name.split('/', name.startsWith('@') ? 2 : 1).join('/')}`);

/** Every module below src/, and those of content/ that they import. */
export const readModules = async (problems: string[]) => {
    const modules = new Map<string, Module>();
    const add = async (name: string, file: string | undefined, user?: string) => {
        const fail = (reason: string) => {
            problems.push(`${name}: ${reason}`);
            return broken(name, reason);
        };
        const compiled = file
            ? await compileFile(file).catch((error) => fail(error.message))
            : fail(`there is no such module, but ${user} imports it`);
        const needs = compiled.imports.map((needed) => fullName(needed, name));
        modules.set(name, { ...compiled, name, file: file ?? '', needs });
    };
    const files = filesBelow('src').filter((file) => file.endsWith('.ts') && !skipped.test(file));
    await Promise.all(files.map((file) => add(file.slice('src/'.length, -'.ts'.length), file)));
    for (const module of modules.values()) {
        for (const name of module.needs) {
            if (!modules.has(name) && !isLibrary(name)) await add(name, fileOf(name), module.name);
        }
    }
    return modules;
};
