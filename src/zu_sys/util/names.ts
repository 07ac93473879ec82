/**
 * A module's full name. Names that begin with "./" or "../" count from the folder of `base`;
 * more "../" than the base has folders stop at the root.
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
