import { FileLoad } from './file_load';

/** Does nothing in browsers, where packages are files like all others. */
export class PackageLoad extends FileLoad {
    readonly packages = new Set<string>();

    addPackage(_path: string) {}
}

/** Does nothing in browsers: scripts and tables have the same file list, so a missing module is still being loaded. */
export const requireLoadedModule = async (_name: string) => {};
