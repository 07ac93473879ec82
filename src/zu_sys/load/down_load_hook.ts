import { FileLoadParam } from './fileload_base';

/** Caches a downloaded file. Sets its sign only once the bytes are stored. */
export const savefile = async (path: string, bytes: Uint8Array, sign: string) => {
    const isView = bytes.byteLength !== bytes.buffer.byteLength;
    await FileLoadParam.localStore!.write(path, isView ? bytes.slice() : bytes);
    FileLoadParam.localSign![path] = sign;
};
