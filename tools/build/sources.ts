import { readdirSync, readFileSync, statSync } from 'node:fs';
import { hashOf } from './maker';

/**
 * Lists every file below `path`, or the file itself. The separator "/" and the order are the same on every system.
 * Empty if there is none.
 */
export const filesBelow = (path: string): string[] => {
    const info = statSync(path, { throwIfNoEntry: false });
    if (!info) return [];
    return info.isFile() ? [path] : filesIn(path);
};

const filesIn = (folder: string): string[] =>
    readdirSync(folder, { withFileTypes: true })
        .sort((a, b) => (a.name < b.name ? -1 : 1))
        .flatMap((entry) => {
            const path = `${folder}/${entry.name}`;
            if (entry.isFile()) return path;
            return entry.isDirectory() ? filesIn(path) : filesBelow(path);
        });

/** Returns size and time of a file, by which changes are detected. */
export const stampOf = (file: string) => {
    const info = statSync(file, { throwIfNoEntry: false });
    return info && `${info.size} ${info.mtimeMs}`;
};

/** Returns a function that caches the result of `read` for each file until the file changes. */
export const readOnce = <T>(read: (content: Buffer, file: string) => T) => {
    const known = new Map<string, { stamp: string; value: T }>();
    return (file: string): T | undefined => {
        const stamp = stampOf(file);
        if (!stamp) return undefined;
        let entry = known.get(file);
        if (entry?.stamp !== stamp) {
            entry = { stamp, value: read(readFileSync(file), file) };
            known.set(file, entry);
        }
        return entry.value;
    };
};

const hashOfFile = readOnce((content) => hashOf(content));

/** Returns one hash of the names and contents of the files below these paths. */
export const hashOfSources = (paths: string[], ignored?: RegExp) =>
    hashOf(
        ...paths.flatMap(filesBelow).flatMap((file) => {
            const hash = !ignored?.test(file) && hashOfFile(file);
            return hash ? [file, hash] : [];
        }),
    );
