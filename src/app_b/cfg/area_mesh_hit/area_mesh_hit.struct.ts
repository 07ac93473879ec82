import { json, record, Str, U32 } from 'zu_utils/serialization/record';

/** Polygon on the ground. A tap inside it selects the room `perUname`. */
export const area_hit_cfg = record(
    'app_b/cfg/area_mesh_hit/area_mesh_hit.area_hit_cfg',
    { db: 'memory', primary: 'id' },
    { id: U32, schoolId: U32, perUname: Str, rName: Str, coordinate: json<{ x: number; z: number }[]>() },
);
export type area_hit_cfg = InstanceType<typeof area_hit_cfg>;
