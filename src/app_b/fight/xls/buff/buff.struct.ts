import { I32, record, Str, U32 } from 'zu_utils/serialization/record';

/**
 * `fireType` is empty, "round" or a step of a cast or attack. `cooldown` and `liveTime` are in rounds. A `fireMaxTimes`
 * of -1 means no limit.
 */
export const BuffModel = record(
    'app_b/fight/xls/buff/buff.BuffModel',
    { db: 'memory', primary: 'id' },
    {
        id: I32,
        name: Str,
        type_group: Str,
        immunity: U32,
        is_cover: Str,
        coverGroup: U32,
        fireType: Str,
        cooldown: U32,
        liveTime: U32,
        fireMaxTimes: U32,
        upEffectFunc: Str,
        upEffectType: Str,
        upEffectArgs: I32,
        downEffectFunc: Str,
        downEffectType: Str,
        downEffectArgs: I32,
        fireEffectFunc: Str,
        fireEffectType: Str,
        fireEffectArgs: I32,
    },
);
export type BuffModel = InstanceType<typeof BuffModel>;
