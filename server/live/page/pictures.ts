import type { Texture } from '@babylonjs/core/Materials/Textures/texture';
import type { Document } from 'zu_gui/engine/document';
import type * as System from 'zu_sys/index';
import { RES_IMAGE } from 'zu_utils/res/kinds';
import { game, renewKept, school } from './game';

/** Textures of one address share what lies on the graphics card: all let go of it before one asks again. */
const renewTextures = (path: string) => {
    const textures = (school().scene.textures as Texture[]).filter(({ url }) => url === path);
    for (const texture of textures) texture.releaseInternalTexture();
    for (const texture of textures) texture.updateURL(path);
};

/** Shows new pictures in place of the old ones, on the screens and in the school. */
export const renewPictures = (paths: string[], document: Document) => {
    const { loadImage } = game<typeof System>('zu_sys/index').ZUSYS.ResLoadTool;
    const renew = async (path: string) => {
        await renewKept(RES_IMAGE, path, () => loadImage(path));
        await document.renewGUITexture(path);
        renewTextures(path);
    };
    return Promise.all(paths.map(renew));
};
