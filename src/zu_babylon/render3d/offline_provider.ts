import type { IAnimationKey } from '@babylonjs/core/Animations/animationKey';
import type { IOfflineProvider } from '@babylonjs/core/Offline/IOfflineProvider';
import { ZUSYS } from 'zu_sys/index';
import { retry } from 'zu_sys/net/retry';
import { RES_FILE, RES_IMAGE } from 'zu_utils/res/kinds';
import type { Kind } from 'zu_utils/res/res';
import type { Res, ResTab } from 'zu_utils/res/res_mgr';
import { reportFailure } from 'zu_utils/util/failure';
import { BABYLON_ANIMATION_TYPE } from '../util/res_mgr';

export interface GltfFile {
    json: object;
}
type Failure = (error: unknown) => void;

/** Retries never stop: textures are shared, so the next material may need the file. */
const isWanted = () => true;

type FileData = Uint8Array<ArrayBuffer> | ArrayBuffer;

/** Reads every file of the 3D layer through the game's resource cache. */
export class OfflineProvider implements IOfflineProvider {
    /** Applied to every glTF file that is read. */
    static GLTFFormat = (_url: string, json: object): object => json;

    readonly enableSceneOffline = true;
    readonly enableTexturesOffline = true;
    private readonly animMap = new Map<string, Res>();

    constructor(readonly resTab: ResTab) {}

    open(success: () => void): void {
        success();
    }

    async read(url: string): Promise<GltfFile | ArrayBuffer> {
        const res = await this.resTab.load<FileData>(RES_FILE as Kind<FileData>, url, [url]);
        try {
            if (url.endsWith('.gltf')) {
                const text = ZUSYS.UTF8.utf8Decode(res.link as Uint8Array);
                return { json: OfflineProvider.GLTFFormat(url, JSON.parse(text)) };
            }
            const data = res.link;
            if (!ArrayBuffer.isView(data)) return data;
            // Cached as a separate buffer, so that later reads return the same one without copying.
            const own = data.slice().buffer;
            res.link = own;
            return own;
        } finally {
            this.resTab.delete(res);
        }
    }

    /**
     * Loads a file for a texture, with retries. `failure` is called at the first error, so that the texture can show a
     * fallback until `success` is called.
     */
    loadFile(
        url: string,
        success: (data: GltfFile | ArrayBuffer) => void,
        _progress?: unknown,
        failure: Failure = (error) => reportFailure(url, error),
    ): void {
        retry(() => this.read(url), isWanted, failure)
            .then(success)
            .catch(failure);
    }

    loadImage(
        url: string,
        image?: HTMLImageElement,
        success?: (image: HTMLImageElement) => void,
        failure: Failure = (error) => reportFailure(url, error),
    ): void {
        retry(() => this.readImage(url, image), isWanted, failure)
            .then(success)
            .catch(failure);
    }

    async readImage(url: string, image?: HTMLImageElement): Promise<HTMLImageElement> {
        const res = await this.resTab.load(RES_IMAGE, url, [image]);
        const loaded = res.link as HTMLImageElement | null;
        this.resTab.delete(res);
        if (!loaded) throw new Error('OfflineProvider.loadImage Error');
        return loaded;
    }

    loadAnimationKeys(name: string): IAnimationKey[] | undefined {
        return this.animMap.get(name)?.link as IAnimationKey[] | undefined;
    }

    /** Caches the keys of a channel until the game ends. Existing keys of that name stay. */
    createAnimationKeys(name: string, keys: IAnimationKey[]): void {
        this.animMap.set(name, this.resTab.createRes(name, BABYLON_ANIMATION_TYPE, keys, []));
    }

    /** Only logs, since later imports of the model reuse the keys. */
    releaseAnimationKeys(name: string): void {
        console.log(`releaseAnimationKeys ${name}`);
    }

    release(): void {
        this.resTab.clear();
    }
}
