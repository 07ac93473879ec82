/*
 * Registers geometries and animation keys with the resource manager as a side effect of being
 * imported.
 */
import type { IAnimationKey } from '@babylonjs/core/Animations/animationKey';
import type { Kind } from 'zu_utils/res/res';
import { type ResTab, register } from 'zu_utils/res/res_mgr';
import type { Geometry } from '../render3d/geometry';

export const BABYLON_GEOMETRY_TYPE: Kind<Geometry> = 'BABYLON_GEOMETRY_TYPE';
export const BABYLON_ANIMATION_TYPE: Kind<IAnimationKey[]> = 'BABYLON_ANIMATION_TYPE';

const BYTES_PER_VERTEX = 192;
/**
 * Stands in when the vertex count is 0: 100 vertices count as 19200 bytes, none as 102400.
 */
const BYTES_WHEN_UNKNOWN = 102400;
const BYTES_PER_ANIMATION = 10240;

register(
    BABYLON_GEOMETRY_TYPE,
    (_tab: ResTab, _kind: string, _name: string, build: () => Promise<Geometry>) => build(),
    (geometry) => geometry.destroy(),
    (geometry) => geometry.getTotalVertices() * BYTES_PER_VERTEX || BYTES_WHEN_UNKNOWN,
);

// Keys pass through unchanged, with no cleanup function and a fixed size.
register(
    BABYLON_ANIMATION_TYPE,
    async (_tab: ResTab, _kind: string, _name: string, keys: IAnimationKey[]) => keys,
    undefined,
    () => BYTES_PER_ANIMATION,
);
