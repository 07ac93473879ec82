import { build } from 'esbuild';
import type { Job } from '../build/maker';
import { filesBelow } from '../build/sources';
import { bundlePackage } from './bundle';
import { bundleLibrary, familyOf, libraryKey, libraryPath, registerLibrary } from './libraries';
import { isLibrary, type Module, readModules } from './modules';
import { packageOf, packages } from './packages';

/** Assigns modules and libraries to packages. Those without a package belong to the first one that imports them. */
const assignModules = (modules: Map<string, Module>) => {
    const libraries = new Map<string, Set<string>>();
    const homeOfFamily = new Map<string, string>();
    const taken = new Set<string>();
    const shares = packages.map((name) => {
        const share: Module[] = [];
        const add = (module: Module) => {
            if (taken.has(module.name)) return;
            taken.add(module.name);
            share.push(module);
            for (const dependency of module.dependencies) {
                const imported = modules.get(dependency);
                if (imported && !packageOf(dependency)) add(imported);
                if (imported || !isLibrary(dependency)) continue;
                const family = familyOf(dependency);
                if (!homeOfFamily.has(family)) homeOfFamily.set(family, name);
                libraries.set(family, (libraries.get(family) ?? new Set()).add(dependency));
            }
        };
        for (const module of modules.values()) if (packageOf(module.name) === name) add(module);
        return { name, modules: share.sort((a, b) => (a.name < b.name ? -1 : 1)) };
    });
    return { shares, libraries, homeOfFamily };
};

const bundleScript = async (file: string) => {
    const result = await build({
        entryPoints: [file],
        bundle: true,
        write: false,
        format: 'iife',
        charset: 'utf8',
        target: 'es2020',
        logLevel: 'silent',
    });
    return result.outputFiles[0].text;
};

/**
 * Writes the game's packages and their source maps, with which the server logs errors with source lines. Packages for
 * other hosts have no source maps.
 */
export const make = async (job: Job) => {
    const maps = await writePackages(job);
    await Promise.all(maps.map(({ name, map }) => job.write(`maps/${name}.js.map`, map)));
};

/**
 * Writes each package as one bundle into its own folder. Also writes the libraries and workers that packages load.
 * `endings` selects variants of modules, and `opening` is a script that runs first. Returns the source maps.
 */
export const writePackages = async (job: Job, endings: string[] = [], opening = 'src/zu_sys/util/loader.ts') => {
    const problems: string[] = [];
    const modules = await readModules(problems, endings);
    const { shares, libraries, homeOfFamily } = assignModules(modules);
    const scriptOf = async (family: string) => {
        const names = [...libraries.get(family)!].sort();
        const code = await job.cached(libraryKey(names), () => bundleLibrary(names));
        return registerLibrary(family, names, code.toString());
    };
    const familiesOf = (home: string) => [...libraries.keys()].filter((family) => homeOfFamily.get(family) === home);
    const writeShare = async ({ name, modules }: (typeof shares)[number]) => {
        // The first bundle contains the loader, with which all others register, and its own libraries.
        const isFirst = name === packages[0];
        const first = isFirst ? [bundleScript(opening), ...familiesOf(name).map(scriptOf)] : [];
        const { code, map } = bundlePackage(name, modules, (await Promise.all(first)).join('\n'), job.isLive);
        await job.write(`${name}/${name}.js`, code);
        for (const family of isFirst ? [] : familiesOf(name))
            await job.write(`${libraryPath(name, family)}.js`, await scriptOf(family));
        return { name, map };
    };
    const [maps] = await Promise.all([
        Promise.all(shares.map(writeShare)),
        ...filesBelow('src')
            .filter((file) => file.endsWith('.worker.ts'))
            .map(async (file) => job.write(`${file.slice('src/'.length, -'.ts'.length)}.js`, await bundleScript(file))),
    ]);
    for (const problem of problems) job.warn(problem);
    return maps;
};
