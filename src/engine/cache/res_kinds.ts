import type { ResMgr, ResRef } from './res_mgr';

/** Access to the cached resources of a group. */
export class JsRes {
    /** `min` and `max` are in bytes, `timeout` in seconds. */
    static register_to_resmgr(cache: ResMgr, group: number, min: number, max: number, timeout: number) {
        cache.register(group, min, max, timeout);
    }

    static get_res<T>(cache: ResMgr, group: number, key: number): ResRef<T> | undefined {
        return cache.get<T>(group, key);
    }
}

/** Textures of the GUI. Only the engine creates them. */
export class TextureRes extends JsRes {}
