import { TextureRes } from 'engine/cache/res_kinds';
import type { ResMgr, ResRecord, ResRef } from 'engine/cache/res_mgr';
import { CombineImageMgr, type ImageDecs } from 'zu_gui/combine_image/combine';
import type { TextureArgs, TextureRequest } from 'zu_gui/engine/gui_lib';
import { ImageTools } from 'zu_gui/engine/image_tools';
import { ZUSYS } from 'zu_sys/index';
import { RES_FILE, RES_IMAGE } from 'zu_utils/res/kinds';
import { RES_MGR, ResTab } from 'zu_utils/res/res_mgr';
import { type GroupCfg, type ResourceType, ResType } from 'zu_utils/res/res_mgr/mod';
import { KTX } from 'zu_utils/util/ktx';
import { getAtom } from 'zu_utils/wasm/atom';

export const TEXTURE_RES = 'TEXTURE_RES';

/** GUI textures as a resource type of the game's cache. */
export class TetureResType implements ResourceType {
    groups = ResType.defaultGroups;

    constructor(public cfg: GroupCfg[]) {}

    getCfgs() {
        return this.cfg;
    }

    reset(cfg: GroupCfg[], groups = ResType.defaultGroups) {
        this.cfg = cfg;
        if (groups !== ResType.defaultGroups) console.warn('gui中的纹理资源目前仅支持默认分组');
    }

    calGroupI(group: number) {
        return group;
    }

    registerToResmgr(cache: ResMgr, group: number, min: number, max: number, timeout: number) {
        TextureRes.register_to_resmgr(cache, group, min, max, timeout);
    }

    getRes<T>(cache: ResMgr, group: number, key: number): ResRef<T> | undefined {
        return TextureRes.get_res<T>(cache, group, key);
    }

    /** Returns undefined: only the GUI engine creates GUI textures. */
    createRes<T>(_cache: ResMgr, _group: number, _key: number, _cost: number, _record: ResRecord<T>): ResRef<T> {
        console.warn('暂时无法创建纹理资源');
        return undefined as unknown as ResRef<T>;
    }
}

const DEFAULTS: GroupCfg = { min_capacity: 10485760, max_capacity: 52428800, timeout: 300 };

export const TEXTURE_RES_TYPE = new TetureResType([DEFAULTS]);

export const resTab = new ResTab();

/**
 * Reads the cache limits for GUI textures from the environment. A setting is one number for all resource types, or an
 * object with a number for each.
 */
export function configureTextures() {
    const { Env } = ZUSYS;
    const { ResTimeout, ResCacheSize, ResCacheMaxSize } = Env.KeyWords;
    const [timeout, min, max] = [ResTimeout, ResCacheSize, ResCacheMaxSize].map((key) => {
        const value = Env.get<number | Record<string, number> | undefined>(key);
        return typeof value === 'object' ? value?.[TEXTURE_RES] : value;
    });
    if (timeout === undefined && min === undefined && max === undefined) return;
    TEXTURE_RES_TYPE.reset([
        {
            timeout: timeout || DEFAULTS.timeout,
            min_capacity: min || DEFAULTS.min_capacity,
            max_capacity: max || DEFAULTS.max_capacity,
        },
    ]);
    RES_MGR.registerRes(TEXTURE_RES_TYPE);
}

/** Loads an image and passes it to `done`, without keeping a reference to it. */
export async function loadTexture(key: number | string, done: (...texture: TextureArgs) => void) {
    const [atom, path] = getAtom(key);
    const tab = new ResTab();
    try {
        if (path.endsWith('.ktx')) {
            const { mipmaps, width, height, format } = KTX.parse((await tab.load(RES_FILE, path)).link, false);
            done(1, format, 0, atom, width, height, mipmaps[0].data, mipmaps[0].data.byteLength);
            return;
        }
        const image = (await tab.load(RES_IMAGE, path)).link;
        const { width, height } = image;
        const alpha = path.endsWith('.png') ? 1 : 0;
        done(alpha, -1, 0, atom, width, height, image, width * height * (alpha ? 4 : 3));
    } finally {
        tab.clear();
    }
}

const loadingImages = new Set<Promise<void>>();

/** Makes `waitForImages` wait for an image that a screen shows. `image` must not reject. */
export function trackImage(image: Promise<void>) {
    const loading = image.finally(() => loadingImages.delete(loading));
    loadingImages.add(loading);
}

/** Called by the GUI engine to load a missing image. */
export const createGUIResNew: TextureRequest = (key, done, fail) => trackImage(loadTexture(key, done).catch(fail));

/** Resolves when all images that the screens are loading have arrived or failed. */
export const waitForImages = () => Promise.all(loadingImages);

/**
 * Loads an image and passes its position in its sheet to `callback`. An image without a sheet counts as a sheet of its
 * own.
 */
export async function preLoadImage(path: string, callback: (image: ImageDecs) => void) {
    const res = await resTab.load(RES_IMAGE, path);
    if (!CombineImageMgr.getImageDecs(path)) {
        const image = res.link;
        const padded = ImageTools.check(image);
        CombineImageMgr.addImageDecs(path, {
            left: 0,
            top: 0,
            srcWidth: image.width,
            srcHeight: image.height,
            isPng: path.endsWith('png'),
            url: path,
            width: padded.width,
            height: padded.height,
        });
        if (padded !== image) res.link = padded as HTMLImageElement;
    }
    callback(CombineImageMgr.getImageDecs(path)!);
}
