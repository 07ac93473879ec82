import type { FileDependInfo } from '../util/depend';
import { FileLoadParam } from './fileload_base';

/** Downloaded files that are being stored, by path. */
const unstored = new Map<string, { bytes: Uint8Array; sign: string }>();

/** Returns a copy of a downloaded file that isn't stored yet, so that slow storage doesn't cause another download. */
export const findUnstored = ({ path, sign }: FileDependInfo) => {
    const file = unstored.get(path);
    return file?.sign === sign ? file.bytes.slice() : undefined;
};

/** Caches a downloaded file. Doesn't set its sign if the store rejects the file. */
export const savefile = async (path: string, bytes: Uint8Array, sign: string) => {
    const isView = bytes.byteLength !== bytes.buffer.byteLength;
    const file = { bytes: isView ? bytes.slice() : bytes, sign };
    unstored.set(path, file);
    try {
        await FileLoadParam.localStore!.write(path, file.bytes);
        FileLoadParam.localSign![path] = sign;
    } finally {
        if (unstored.get(path) === file) unstored.delete(path);
    }
};
