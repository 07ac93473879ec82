import { json, record, Str, U32 } from 'zu_utils/serialization/record';

/**
 * A facility at one level from 1 to 3. `uname` is set if the row is for a single node. `condition` is the price (k 1
 * coins, k 2 licences), `attribute` what this level adds to the lower ones, by `prop` of `DecPropTypeCfg`.
 */
export const FacilitiesCfg = record(
    'app_c/cfg/facilities/Facilities.FacilitiesCfg',
    { db: 'memory', primary: 'id' },
    {
        id: U32,
        name: Str,
        room: Str,
        uname: Str,
        pid: Str,
        pidShow: Str,
        level: U32,
        dec: Str,
        condition: json<{ k: number; v: number }[]>(),
        attribute: json<{ k: string; v: number }[]>(),
        photoFacilities: Str,
    },
);
export type FacilitiesCfg = InstanceType<typeof FacilitiesCfg>;
