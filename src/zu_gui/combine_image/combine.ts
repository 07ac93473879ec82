import { ZUSYS } from 'zu_sys/index';
import { parseJson } from 'zu_utils/util/util';

export const C_IMAGE_SUFF = 'imgcfg';

/** Place of an image in the texture of the file `url`. `width` and `height` are the size of this texture. */
export type ImageDecs = {
    left: number;
    top: number;
    srcWidth: number;
    srcHeight: number;
    isPng: boolean;
    url: string;
    width: number;
    height: number;
};

type Placed = [name: string, left: number, top: number, srcWidth: number, srcHeight: number, sheet: number];
type SingleImage = [name: string, file: number, width: number, height: number, srcWidth: number, srcHeight: number];
/** Side lengths of the square atlas sheets, images in these sheets, and images with a file of their own. */
export type AtlasLayout = [sizes: number[], placed: Placed[], single: SingleImage[]];

/** Positions of images in their files, by name: those of the atlas layouts, and those that `preLoadImage` has added. */
export class CombineImageMgr {
    static combineCfg = new Map<string, ImageDecs>();

    static register(path: string, [sizes, placed, single]: AtlasLayout) {
        const kind = path.endsWith('jpg.imgcfg') ? 'jpg' : 'png';
        const base = path.replace(`${kind}.imgcfg`, '');
        for (const [name, left, top, srcWidth, srcHeight, sheet] of placed) {
            const side = sizes[sheet - 1];
            const url = `${base}${sheet}.combine.${kind}`;
            const isPng = name.endsWith('.png');
            CombineImageMgr.addImageDecs(name, {
                left,
                top,
                srcWidth,
                srcHeight,
                isPng,
                url,
                width: side,
                height: side,
            });
        }
        for (const [name, file, width, height, srcWidth, srcHeight] of single) {
            const url = `${base}${file}.combine_fail.${kind}`;
            const isPng = name.endsWith('.png');
            CombineImageMgr.addImageDecs(name, { left: 0, top: 0, srcWidth, srcHeight, isPng, url, width, height });
        }
    }

    static getImageDecs(name: string): ImageDecs | undefined {
        const image = CombineImageMgr.combineCfg.get(name);
        return image && { ...image };
    }

    static addImageDecs(name: string, image: ImageDecs) {
        CombineImageMgr.combineCfg.set(name, image);
    }
}

/** Registers the atlas layouts that are already loaded, and all that are loaded later. */
export const initCombineImageCfg = () =>
    ZUSYS.setCfgHandler(C_IMAGE_SUFF, async (path: string, bytes: Uint8Array) => {
        CombineImageMgr.register(path, parseJson<AtlasLayout>(bytes));
    });
