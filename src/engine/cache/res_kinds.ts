import type { ResMgr, ResRef } from './res_mgr';

/** Resources that scripts make and hold: anything with a way to get rid of it. */
export class JsRes {
    /** Limits in bytes and seconds. */
    static register_to_resmgr(cache: ResMgr, group: number, min: number, max: number, timeout: number) {
        cache.register(group, min, max, timeout);
    }

    static get_res<T>(cache: ResMgr, group: number, key: number): ResRef<T> | undefined {
        return cache.get<T>(group, key);
    }
}

/** The GUI's textures: only the engine makes them. */
export class TextureRes extends JsRes {}
