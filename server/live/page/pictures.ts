import type { Texture } from '@babylonjs/core/Materials/Textures/texture';
import type { Document } from 'zu_gui/engine/document';
import type * as System from 'zu_sys/index';
import { RES_IMAGE } from 'zu_utils/res/kinds';
import type * as Resources from 'zu_utils/res/res_mgr';
import { game, replaceCached, school } from './game';

/**
 * Reloads the textures of a file. They share one GPU texture, so all must release it before the first requests it
 * again.
 */
const renewTextures = (path: string) => {
    const textures = (school().scene.textures as Texture[]).filter(({ url }) => url === path);
    for (const texture of textures) texture.releaseInternalTexture();
    for (const texture of textures) texture.updateURL(path);
};

/**
 * Loads new images, and returns a function that quickly shows them on the screens and in the school: images may have
 * moved within their atlas, so the screens must change at the same time.
 */
export const readPictures = async (paths: string[], document: Document) => {
    const { loadImage } = game<typeof System>('zu_sys/index').ZUSYS.ResLoadTool;
    const tab = new (game<typeof Resources>('zu_utils/res/res_mgr').ResTab)();
    const read = async (path: string) => {
        await replaceCached(RES_IMAGE, path, () => loadImage(path));
        await tab.load(RES_IMAGE, path);
    };
    await Promise.all(paths.map(read));
    return async () => {
        await Promise.all(paths.map((path) => document.renewGUITexture(path)));
        paths.forEach(renewTextures);
        tab.clear();
    };
};
