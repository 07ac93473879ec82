import { FileLoad } from './file_load';

/** Packages that the host itself brings in. A browser has none: their bundles are files like all others. */
export class PackageLoad extends FileLoad {
    readonly packages = new Set<string>();

    addPackage(_path: string) {}
}
