import { BaseTools } from 'zu_sys/util/base_tools';

/** Reads the text up to the next delimiter, from `at` on. */
const readName = (text: string, at: number) => {
    let end = at;
    while (end < text.length && !'():'.includes(text[end])) end++;
    return { name: decodeURIComponent(text.slice(at, end)), end };
};

/**
 * Returns the paths in a batch request. A folder is written as its files in groups of one suffix, `png(a:b)json(c)`,
 * then ":" and its sub-folders, `icon(png(d):)`.
 */
export const parseTree = (tree: string): string[] => {
    const paths: string[] = [];
    let at = 0;
    const readFolder = (folder: string) => {
        let inFolders = false;
        while (at < tree.length && tree[at] !== ')') {
            if (tree[at] === ':') {
                inFolders = true;
                at++;
                continue;
            }
            const { name, end } = readName(tree, at);
            if (tree[end] !== '(') throw new Error(`no "(" after "${name}"`);
            at = end + 1;
            if (inFolders) readFolder(`${folder}${name}/`);
            else readGroup(folder, name);
            if (tree[at++] !== ')') throw new Error(`"${name}" isn't closed`);
        }
    };
    const readGroup = (folder: string, suffix: string) => {
        for (;;) {
            const { name, end } = readName(tree, at);
            paths.push(`${folder}${name}${suffix && '.'}${suffix}`);
            at = end;
            if (tree[at] !== ':') return;
            at++;
        }
    };
    readFolder('');
    if (at < tree.length) throw new Error(`unexpected "${tree[at]}"`);
    return paths;
};

/**
 * Returns a parameter without decoding it: escaped brackets and colons belong to file names, not to the tree's syntax.
 */
export const rawParameter = (query: string, name: string) =>
    query
        .split('&')
        .find((pair) => pair.startsWith(`${name}=`))
        ?.slice(name.length + 1);

export const hashOfSigns = (signs: string[]) => signs.reduce((hash, sign) => BaseTools.strHash(sign, hash), 0);

/** Header of each file in a batch: length and bytes of its path, and the length of its content. */
export const headerOf = (path: string, size: number) => {
    const name = Buffer.from(path);
    const head = Buffer.alloc(2 + name.length + 4);
    head.writeInt16LE(name.length, 0);
    name.copy(head, 2);
    head.writeInt32LE(size, 2 + name.length);
    return head;
};
