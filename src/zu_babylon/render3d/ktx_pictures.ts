/*
 * Lets the stock engine read pictures in `.ktx` files, once `readKtxPictures` has registered the
 * loader. The parser splits the file into levels, and WebGL receives their bytes as they are.
 */
import type { IInternalTextureLoader } from '@babylonjs/core/Materials/Textures/Loaders/internalTextureLoader';
import { registerTextureLoader } from '@babylonjs/core/Materials/Textures/Loaders/textureLoaderManager';
import { KTX } from 'zu_utils/util/ktx';
import type { Engine } from './engine';

/**
 * Uploads compressed pictures unchanged. Their rows can't be flipped, so the texture coordinates are inverted instead.
 */
const ktxPictures: IInternalTextureLoader = {
    supportCascades: false,

    loadData(data, texture, done) {
        // `data` may be a view into a larger buffer, so the offset and length must go along with
        // it.
        const bytes = new Uint8Array(data.buffer, data.byteOffset, data.byteLength);
        const { width, height, format, mipmaps } = KTX.parse(bytes, texture.generateMipMaps);
        texture._invertVScale = texture.invertY;
        // The engine binds the texture before it runs this callback, so the uploads reach the
        // right one.
        done(width, height, false, true, () => {
            const gl = (texture.getEngine() as Engine)._gl;
            mipmaps.forEach((level, i) => {
                gl.compressedTexImage2D(gl.TEXTURE_2D, i, format, level.width, level.height, 0, level.data);
            });
        });
    },

    loadCubeData() {
        throw new Error('cube maps in KTX files are not supported');
    },
};

export const readKtxPictures = (): void => registerTextureLoader('.ktx', () => ktxPictures);
