/*
 * Tells the resource cache how to load, destroy and measure each kind of resource. `init` passes
 * these functions to `register`; later `ResTab.load` calls a loader when the cache has no value,
 * and the cache record calls the destroy function. A second call of `init` throws, because its
 * kinds are then already registered.
 */
import { ZUSYS } from 'zu_sys/index';
import { ZuAudio } from 'zu_sys/media/audio';
import { createURL, revokeURL } from 'zu_sys/net/bloburl';
import { reportFailure } from 'zu_utils/util/failure';
import { loadImageAt } from './image';
import { RES_AUDIO, RES_BLOB, RES_FILE, RES_FONT, RES_IMAGE } from './kinds';
import type { Kind } from './res';
import { register } from './res_mgr';
import { ZuTexture } from './texture';

export * from './kinds';
export { ZuTexture } from './texture';

const MODULE = 'zu_utils/res/res_load';

export const RES_ZUTEXTURE: Kind<ZuTexture> = 'RES_ZUTEXTURE';

/** Registers the resource types of `zu_utils`. */
export function init() {
    // These two functions are looked up once, so replacing them on `ResLoadTool` after `init`
    // doesn't affect fonts and files. The helpers below look theirs up at each call.
    const { loadFont, loadFile } = ZUSYS.ResLoadTool;
    // The cost is four bytes per pixel. An image loaded from its URL has no entry in the
    // dependency table, so without this function `costOf` would throw.
    register(
        RES_IMAGE,
        (_tab, _kind, name, ...args) => loadImage(name, args),
        (image) => {
            image.src = '';
        },
        (image) => image.width * image.height * 4,
    );
    // Without a size function, the cost is the file size from the dependency table, and an
    // unlisted name makes the load fail.
    register(
        RES_FONT,
        (_tab, _kind, name, font: { family: string }) => loadFont(name, font),
        (font) => {
            font.src = '';
        },
    );
    register(
        RES_AUDIO,
        (_tab, _kind, name, ...args) => loadAudio(name, args),
        (sound) => sound.destroy(),
    );
    register(RES_FILE, (_tab, _kind, name, ...args) => loadFile(name, ...args));
    // The cache key holds kind and name but not `type`: while a URL is cached, a request with
    // another type gets the same URL.
    register(RES_BLOB, (_tab, _kind, name, type?: string) => loadBlob(name, type), dropBlob);
    register(
        RES_ZUTEXTURE,
        (_tab, _kind, name, ...args) => loadTexture(name, args),
        (texture) => texture.destroy(),
        (texture) => texture.size,
    );
}

/** Loads an image. If the dependency table doesn't list it, tries its URL. */
async function loadImage(name: string, args: unknown[]): Promise<HTMLImageElement> {
    try {
        // Without `await`, a rejection would bypass the `catch` below.
        return await ZUSYS.ResLoadTool.loadImage(name, ...args);
    } catch (error) {
        // A listed image isn't loaded from its URL: that file may belong to a newer version of the game.
        if (ZUSYS.Depend.getFile(name)) throw error;
        console.warn(`image ${name} is loaded from its URL:`, error);
        return loadImageAt(name);
    }
}

/** Loads a sound. If it can't be decoded, reports that and returns a silent one: loading it again wouldn't help. */
async function loadAudio(name: string, args: unknown[]): Promise<ZuAudio> {
    try {
        return await ZUSYS.ResLoadTool.loadAudio(name, ...args);
    } catch (error) {
        // Other errors are passed on, so nothing is cached and the next request tries again.
        if ((error as Error).name !== 'SOUND_DECODE_ERROR') throw error;
        reportFailure(MODULE, error);
        return new ZuAudio();
    }
}

async function loadBlob(name: string, type?: string): Promise<string> {
    const bytes = await ZUSYS.ResLoadTool.loadFile(name);
    if (!type) throw new Error('load blob res failed, mime-type is null');
    return createURL(bytes as BlobPart, type);
}

/**
 * Once this has run, the URL can't be loaded any more, so don't use a `link` after freeing its
 * reference.
 */
function dropBlob(url: string) {
    console.log('destry res blob = ', url);
    revokeURL(url);
}

function loadTexture(name: string, args: unknown[]): Promise<ZuTexture> {
    return new Promise((resolve, reject) => {
        const texture = new ZuTexture();
        texture.args = args;
        // The arguments and callbacks are set before `src`, so that they are in place when the
        // assignment starts the load.
        texture.onloaded = resolve;
        texture.onerror = reject;
        texture.src = name;
    });
}
