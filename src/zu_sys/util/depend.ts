import { BaseTools } from './base_tools';

/** One file in a dependency list: path, size in bytes, sign, and a field that the game doesn't use. */
export type DependEntry = [path: string, size: number, sign: string, depend: unknown, ...more: unknown[]];

type DirTable = Map<string, DirDependInfo>;

export class FileDependInfo {
    readonly path: string;
    readonly size: number;
    /** Hash of the content: two files with the same sign are identical. */
    readonly sign: string;
    readonly depend: unknown;
    readonly suffix: string;

    constructor([path, size, sign, depend]: DependEntry) {
        this.path = path;
        this.size = size;
        this.sign = sign;
        this.depend = depend;
        this.suffix = BaseTools.fileSuffix(path);
        recordForRuntimeFullName(path);
    }
}

export class DirDependInfo {
    parent?: DirDependInfo;
    /** Size of everything in this folder and below. */
    size = 0;
    readonly children: DirDependInfo[] = [];
    readonly files: FileDependInfo[] = [];
    readonly suffixMap = new Map<string, FileDependInfo[]>();

    constructor(readonly path: string) {}

    add(file: FileDependInfo, grouped: boolean) {
        if (!grouped) this.files.push(file);
        else if (this.suffixMap.has(file.suffix)) this.suffixMap.get(file.suffix)!.push(file);
        else this.suffixMap.set(file.suffix, [file]);
        for (let dir: DirDependInfo | undefined = this; dir; dir = dir.parent) dir.size += file.size;
    }
}

const files = new Map<string, FileDependInfo>();
const dirs: DirTable = new Map();
const runtimeNames = new Map<string, string>();

const imageEnding = /(?:.\d+\])?(?:.jpg|.png|(?:.(?:s3tc|astc))?.ktx)$/s;

/** Returns the path without its image suffix. The result is the same for the .png, .jpg and .ktx files of an image. */
const getPureResPath = (path: string) => path.replace(imageEnding, '');

const recordForRuntimeFullName = (path: string) => {
    runtimeNames.set(getPureResPath(path), path);
};

const queryRuntimeFullName = (purePath: string) => runtimeNames.get(purePath);

const parentPath = (path: string) => path.slice(0, path.lastIndexOf('/', path.length - 2) + 1);

/** Returns the node of a folder. Creates it and its parent folders if they are missing. */
const dirOf = (path: string, table: DirTable): DirDependInfo => {
    const known = table.get(path);
    if (known) return known;
    const dir = new DirDependInfo(path);
    table.set(path, dir);
    if (path) {
        const above = parentPath(path);
        dir.parent = dirOf(above === '/' ? '' : above, table);
        dir.parent.children.push(dir);
    }
    return dir;
};

const InitDir = (file: FileDependInfo, table: DirTable, grouped: boolean) => {
    const end = file.path.lastIndexOf('/');
    dirOf(end > 0 ? file.path.slice(0, end + 1) : '', table).add(file, grouped);
};

const Extend = (entries: DependEntry[]) => {
    for (const entry of entries) {
        const file = new FileDependInfo(entry);
        files.set(file.path, file);
        InitDir(file, dirs, false);
    }
};

/** Files and folders by path, from the dependency lists that the build writes. */
export const Depend = {
    FileDependInfo,
    DirDependInfo,

    Init(entries: DependEntry[]) {
        dirs.set('', new DirDependInfo(''));
        Extend(entries);
    },

    Extend,
    InitDir,
    getFile: (path: string) => files.get(path),
    /** `path` ends in "/"; the root is the empty text. */
    getDir: (path: string) => dirs.get(path),
    recordForRuntimeFullName,
    getPureResPath,
    queryRuntimeFullName,
};
