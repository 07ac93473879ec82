import { readdirSync, readFileSync, statSync } from 'node:fs';
import { hashOf } from './maker';

const known = new Map<string, { stamp: string; hash: string }>();

const hashOfFile = (path: string, size: number, time: number) => {
    const stamp = `${size} ${time}`;
    let entry = known.get(path);
    if (entry?.stamp !== stamp) {
        entry = { stamp, hash: hashOf(readFileSync(path)) };
        known.set(path, entry);
    }
    return entry.hash;
};

/** Every file below `path` (or the file itself), sorted, with "/" on every system; nothing when there is none. */
export const filesBelow = (path: string): string[] => {
    const info = statSync(path, { throwIfNoEntry: false });
    if (!info) return [];
    if (info.isFile()) return [path];
    return readdirSync(path)
        .sort()
        .flatMap((name) => filesBelow(`${path}/${name}`));
};

/** One hash over the names and contents of everything below these paths. */
export const hashOfSources = (paths: string[]) =>
    hashOf(
        ...paths.flatMap(filesBelow).flatMap((file) => {
            const info = statSync(file, { throwIfNoEntry: false });
            return info ? [file, hashOfFile(file, info.size, info.mtimeMs)] : [];
        }),
    );
