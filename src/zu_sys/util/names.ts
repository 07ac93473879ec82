/**
 * Returns the full name of a module. Names that begin with "./" or "../" are relative to the folder of `base`, and
 * can't lead above the root.
 */
export const fullName = (name: string, base = ''): string => {
    if (!name.startsWith('.')) return name;
    let folder = base.lastIndexOf('/');
    let start = 0;
    while (name.startsWith('../', start)) {
        start += 3;
        folder = folder > 0 ? base.lastIndexOf('/', folder - 1) : -1;
    }
    if (name.startsWith('./', start)) start += 2;
    return base.slice(0, folder + 1) + name.slice(start);
};
