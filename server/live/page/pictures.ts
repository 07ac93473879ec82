import type { Texture } from '@babylonjs/core/Materials/Textures/texture';
import type { Document } from 'zu_gui/engine/document';
import type * as System from 'zu_sys/index';
import { RES_IMAGE } from 'zu_utils/res/kinds';
import type * as Resources from 'zu_utils/res/res_mgr';
import { game, replaceCached, school } from './game';

/** Textures of one address share what lies on the graphics card: all let go of it before one asks again. */
const renewTextures = (path: string) => {
    const textures = (school().scene.textures as Texture[]).filter(({ url }) => url === path);
    for (const texture of textures) texture.releaseInternalTexture();
    for (const texture of textures) texture.updateURL(path);
};

/**
 * Reads new pictures, and gives the step that shows them in place of the old ones, on the screens and in the school.
 * That takes no time: pictures may have other places on their page now, and screens have to change with it.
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
