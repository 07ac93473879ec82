import { register } from 'zu_utils/res/res_mgr';
import type { Geometry } from '../render3d/geometry';

export const BABYLON_GEOMETRY_TYPE = 'BABYLON_GEOMETRY_TYPE';
export const BABYLON_ANIMATION_TYPE = 'BABYLON_ANIMATION_TYPE';

const BYTES_PER_VERTEX = 192;
const BYTES_WHEN_UNKNOWN = 102400;
const BYTES_PER_ANIMATION = 10240;

register(
    BABYLON_GEOMETRY_TYPE,
    (_tab: unknown, _kind: string, _name: string, build: () => Promise<Geometry>) => build(),
    (geometry: Geometry) => geometry.destroy(),
    (geometry: Geometry) => geometry.getTotalVertices() * BYTES_PER_VERTEX || BYTES_WHEN_UNKNOWN,
);

register(
    BABYLON_ANIMATION_TYPE,
    async (_tab: unknown, _kind: string, _name: string, keys: unknown) => keys,
    () => {},
    () => BYTES_PER_ANIMATION,
);
