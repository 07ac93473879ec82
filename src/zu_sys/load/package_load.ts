import { FileLoad } from './file_load';

/** Does nothing in browsers, where the files of a package are loaded like all others. */
export class PackageLoad extends FileLoad {
    readonly packages = new Set<string>();

    addPackage(_path: string) {}
}

/** Does nothing in browsers: scripts and tables share one file list, so a missing module is still being loaded. */
export const requireLoadedModule = async (_name: string) => {};
