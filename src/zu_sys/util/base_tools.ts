import { fullName } from './names';

export interface Matcher {
    test(text: string): boolean;
}

const fileName = (path: string) => path.slice(path.lastIndexOf('/') + 1);

/** The text after the last "." of the file's name. */
const fileSuffix = (path: string) => {
    const name = fileName(path);
    return name.includes('.') ? name.slice(name.lastIndexOf('.') + 1) : '';
};

/** The file's name without its suffix: `a.60.png` gives `a.60`. */
const fileBasename = (path: string) => {
    const name = fileName(path);
    return name.includes('.') ? name.slice(0, name.lastIndexOf('.')) : name;
};

/** The text after the first "." of the file's name: `a.cfg.json` gives `cfg.json`, and `cfg.json` gives `json`. */
const filePseudoSuffix = (path: string) => {
    const name = fileName(path);
    return name.includes('.') ? name.slice(name.indexOf('.') + 1) : '';
};

const relativePath = (path: string, from: string) => (/^\.\.?\//.test(path) ? fullName(path, from) : path);

/** Escapes a name for the URL of a batch request, which uses parentheses as delimiters. Undo: `decodeURIComponent`. */
const replace = (name: string) =>
    encodeURIComponent(name).replace(/[()']/g, (sign) => `%${sign.charCodeAt(0).toString(16)}`);

/** Adds the content hash of one file (`sign`) to the hash of a batch request. */
const strHash = (sign: string, previous: number) => {
    let hash = previous ^ 0x811c9dc5;
    for (let i = 0; i < sign.length; i++) hash = Math.imul(hash ^ sign.charCodeAt(i), 0x01000193);
    return hash >>> 0;
};

const globParts: Record<string, string> = { '**/': '(?:.*/)?', '**': '.*', '*': '[^/]*' };

/** "*" stands for any text within the name of a folder or file, "**" for any number of such names. */
const pattern = (glob: string): Matcher =>
    new RegExp(`^${glob.replace(/\*\*\/|\*\*|\*|[\\^$.|?+()[\]{}]/g, (part) => globParts[part] ?? `\\${part}`)}$`);

const filter = (path: string, include: Matcher[], exclude: Matcher[]) =>
    (!include.length || include.some((matcher) => matcher.test(path))) &&
    !exclude.some((matcher) => matcher.test(path));

const param = (values: Record<string, unknown>) =>
    Object.entries(values)
        .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value))}`)
        .join('&');

export const BaseTools = {
    fileName,
    fileSuffix,
    fileBasename,
    filePseudoSuffix,
    relativePath,
    replace,
    strHash,
    pattern,
    filter,
    param,
};
