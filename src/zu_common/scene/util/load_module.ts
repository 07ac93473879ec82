import { ZUSYS } from 'zu_sys/index';

type Exports = Record<string, unknown>;

/** Loads a module by name: from the game's bundles, or from its file if the sources aren't bundled. */
export async function loadModule(name: string): Promise<Exports> {
    const { Module } = ZUSYS;
    const isBundled = Module.getModule('zu_common/scene/util/load_module') !== undefined;
    if (!isBundled) return import(/* @vite-ignore */ name);
    // The loader would wait without end for a module that no package contains.
    if (!Module.getModule(name)) throw new Error(`no module ${name}`);
    return Module.requireAsync(name);
}
