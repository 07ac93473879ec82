import type { Res, ResTab } from 'zu_utils/res/res_mgr';
import { BABYLON_GEOMETRY_TYPE } from '../util/res_mgr';
import type { Geometry } from './geometry';

/** Shares geometries between imports through the resource cache. */
export class ResLoader {
    private readonly held = new Map<string, Res>();

    constructor(readonly resTab: ResTab) {}

    /** Returns the geometry of that key. Calls `build` unless it exists or is being built. */
    async loadGeometry(key: string, build: () => Promise<Geometry>): Promise<Geometry> {
        const res = await this.resTab.load(BABYLON_GEOMETRY_TYPE, key, [build]);
        const geometry = res.link;
        if (this.held.has(key)) this.resTab.delete(res);
        else this.held.set(key, res);
        return geometry;
    }

    /** Shares a geometry that wasn't loaded from a file. */
    createGeometry(geometry: Geometry): void {
        const { key } = geometry;
        console.error(`createGeometryRes ${key}`);
        if (!this.held.has(key)) this.held.set(key, this.resTab.createRes(key, BABYLON_GEOMETRY_TYPE, geometry));
    }

    holdGeometry(key: string): void {
        if (this.held.has(key)) return;
        const res = this.resTab.get(BABYLON_GEOMETRY_TYPE, key);
        if (res) this.held.set(key, res);
    }

    releaseGeometry(key: string): void {
        const res = this.held.get(key);
        if (!res) return;
        this.held.delete(key);
        this.resTab.delete(res);
    }
}
