import { ZuAudio } from '../media/audio';
import { BlobType, createURL, revokeURL } from '../net/bloburl';
import { ZuFont } from '../render/font';
import { createImage } from '../render/image';
import { Depend } from '../util/depend';
import { loadRes } from './res_load';

const bytesOf = async (caller: string, path: string) => {
    const file = Depend.getFile(path);
    if (!file) throw new Error(`${caller} - Not Found File Depend Info ${path}`);
    return loadRes(file);
};

const typeOf = (path: string, otherwise: string) => BlobType[Depend.getFile(path)!.suffix.toLowerCase()] ?? otherwise;

/** Calls `use` with a URL for the bytes, which is valid until `use` has finished. */
const withURL = async <T>(bytes: Uint8Array, type: string, use: (url: string) => Promise<T>) => {
    const url = createURL(bytes as BlobPart, type);
    try {
        return await use(url);
    } finally {
        revokeURL(url);
    }
};

export const loadImage = async (path: string, ..._args: unknown[]): Promise<HTMLImageElement> => {
    const bytes = await bytesOf('loadImage', path);
    return withURL(bytes, typeOf(path, 'image/jpeg'), async (url) => {
        const image = createImage();
        if (image.decode) {
            image.src = url;
            await image.decode();
            return image;
        }
        await new Promise((resolve, reject) => {
            image.onload = resolve;
            image.onerror = reject;
            image.src = url;
        });
        return image;
    });
};

export const loadFont = async (path: string, arg: { family: string }): Promise<ZuFont> => {
    const bytes = await bytesOf('loadFont', path);
    return withURL(bytes, 'application/x-font-ttf', async (url) => {
        const font = new ZuFont();
        font.arg = arg;
        await new Promise<void>((resolve, reject) => {
            font.onload = resolve;
            font.onerror = reject;
            font.src = url;
        });
        return font;
    });
};

export const loadAudio = async (path: string, ..._args: unknown[]): Promise<ZuAudio> => {
    const bytes = await bytesOf('loadAudio', path);
    try {
        // Copies the bytes, since decoding detaches their buffer.
        return new ZuAudio(await ZuAudio.context.decodeAudioData(bytes.slice().buffer as ArrayBuffer));
    } catch (error) {
        console.warn({ error: 'SOUND_DECODE_ERROR', reason: `decode fail: ${error}` });
        throw Object.assign(new Error(`${path} can't be decoded: ${error}`), { name: 'SOUND_DECODE_ERROR' });
    }
};

export const loadFile = (path: string, ..._args: unknown[]): Promise<Uint8Array> => bytesOf('loadFile', path);
