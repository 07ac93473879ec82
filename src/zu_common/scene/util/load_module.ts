import { ZUSYS } from 'zu_sys/index';

type Exports = Record<string, unknown>;

/** Finds a module by its name: among those of the game's bundles, or as a file where the sources run as they are. */
export async function loadModule(name: string): Promise<Exports> {
    const { Module } = ZUSYS;
    const isBundled = Module.getModule('zu_common/scene/util/load_module') !== undefined;
    if (!isBundled) return import(/* @vite-ignore */ name);
    // All packages are there by now: the loader would wait for it for ever.
    if (!Module.getModule(name)) throw new Error(`no module ${name}`);
    return Module.requireAsync(name);
}
