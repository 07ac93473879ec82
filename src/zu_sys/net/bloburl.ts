import { Depend } from '../util/depend';
import * as Log from '../util/log';
import { HttpDownload } from './http';

export const BlobType: Record<string, string> = {
    png: 'image/png',
    jpg: 'image/jpeg',
    jpeg: 'image/jpeg',
    webp: 'image/webp',
    gif: 'image/gif',
    svg: 'image/svg+xml',
    ttf: 'application/x-font-ttf',
    otf: 'application/x-font-opentype',
    woff: 'application/x-font-woff',
    woff2: 'application/x-font-woff2',
};

const IDLE_TIMEOUT_MS = 10000;
let domains: string[] = [];
let root = '';

export const createURL = (bytes: BlobPart, type: string) => URL.createObjectURL(new Blob([bytes], { type }));

export const revokeURL = (url: string) => URL.revokeObjectURL(url);

export const initBlobLoad = (urls: string[], resourceRoot: string) => {
    domains = urls;
    root = resourceRoot;
};

/** Downloads a file, even if it is among the cached files, and returns a blob URL for it. */
export const loadBlobRes = async (path: string): Promise<string> => {
    const file = Depend.getFile(path);
    if (!file) throw new Error(`loadImage failed, info not found, path = ${path}`);
    try {
        return createURL(
            await new HttpDownload(domains, `${root}${path}?${file.sign}`, IDLE_TIMEOUT_MS, 1).start(),
            '',
        );
    } catch (error) {
        if (Log.cc.info('zu_sys/net/bloburl')) Log.log('download failed', path, error);
        throw error;
    }
};
