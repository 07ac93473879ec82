import { getMap } from 'app_a/util/cfg_map';
import { area_hit_cfg } from 'app_b/cfg/area_mesh_hit/area_mesh_hit.struct';
import { type Spot, sceneCoordinateProjectionTransformation } from 'app_b/utils/scene_tool';
import { byNamegetRealPre } from 'app_b/utils/school_scene_tool';

/** Where wishes are made and cards are won: nothing can be built there. */
export const WISHING_GARDEN = 'school01$par01';

function middleOf(corners: Spot[]): Spot {
    const mean = (axis: 'x' | 'z') => corners.reduce((sum, corner) => sum + corner[axis], 0) / corners.length;
    return { x: mean('x'), z: mean('z') };
}

/** The middle of the room that lies nearest to the middle of the picture. */
export function nearestRoom(): Spot | undefined {
    const { x, z } = sceneCoordinateProjectionTransformation(null, null, true);
    const distance = (room: Spot) => Math.hypot(room.x - x, room.z - z);
    return [...(getMap(area_hit_cfg)?.values() ?? [])]
        .filter(({ perUname }) => perUname !== WISHING_GARDEN && byNamegetRealPre(perUname))
        .map(({ coordinate }) => middleOf(coordinate))
        .sort((a, b) => distance(a) - distance(b))[0];
}
