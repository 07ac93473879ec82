import { FileLoad } from './file_load';

/** Packages that the host itself brings in. A browser has none: their bundles are files like all others. */
export class PackageLoad extends FileLoad {
    readonly packages = new Set<string>();

    addPackage(_path: string) {}
}

/** Scripts and tables come with one list of files: a module that isn't there yet is on its way. */
export const requireLoadedModule = async (_name: string) => {};
