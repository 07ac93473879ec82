import { ZuAudio } from '../media/audio.minigame';
import { ZuFont } from '../render/font';
import { createImage } from '../render/image';
import type { Store } from '../store/store.minigame';
import { Depend } from '../util/depend';
import { Env } from '../util/env';
import { FileSys } from '../wx/filesys.minigame';
import { localCopy } from '../wx/main_area.minigame';
import { FileLoadParam } from './fileload_base';

const store = () => FileLoadParam.localStore as unknown as Store;

const fileOf = (caller: string, path: string) => {
    const file = Depend.getFile(path);
    if (!file) throw `${caller} - Not Found File Depend Info ${path}`;
    return file;
};

/** Returns the path at which the host finds the file. If it is still being written, waits for that. */
const pathOf = async (caller: string, path: string) => {
    const file = fileOf(caller, path);
    await store().queryWritingFile(path);
    try {
        return await localCopy(file);
    } catch (error) {
        console.warn('FileSys.download fail');
        console.warn(error);
        throw error;
    }
};

interface Loading {
    onload?: unknown;
    onerror?: unknown;
    src: string;
}

const load = async <T extends Loading>(target: T, src: string) => {
    await new Promise((resolve, reject) => {
        target.onload = resolve;
        target.onerror = reject;
        target.src = src;
    });
    return target;
};

export const loadImage = async (path: string, ..._args: unknown[]): Promise<HTMLImageElement> =>
    load(createImage(), await pathOf('loadImage', path));

/** Loads a font. With `font_path`, uses the copy in that folder: the host can't read the server's compressed font. */
export const loadFont = async (path: string, arg: { family: string }): Promise<ZuFont> => {
    const font = new ZuFont();
    font.arg = arg;
    const folder = Env.get<string | undefined>('font_path');
    return load(font, folder === undefined ? await pathOf('loadFont', path) : folder + path);
};

/** Doesn't decode the sound, since the host plays the file. */
export const loadAudio = async (path: string, ..._args: unknown[]): Promise<ZuAudio> =>
    new ZuAudio(await pathOf('loadAudio', path));

export const loadFile = async (path: string, ..._args: unknown[]): Promise<Uint8Array> => {
    const file = fileOf('loadFile', path);
    const downloaded = store().fileBufferMap.get(path);
    if (downloaded) return downloaded as Uint8Array;
    return new Uint8Array(await FileSys.readFile(await localCopy(file)));
};
