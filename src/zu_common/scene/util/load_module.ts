import { ZUSYS } from 'zu_sys/index';

type Exports = Record<string, unknown>;

/** Finds a module by its name: among those of the game's bundles, or as a file where the sources run as they are. */
export function loadModule(name: string): Promise<Exports> {
    const { Module } = ZUSYS;
    const isBundled = Module.getModule('zu_common/scene/util/load_module') !== undefined;
    return isBundled ? Module.requireAsync(name) : import(/* @vite-ignore */ name);
}
