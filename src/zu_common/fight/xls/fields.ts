import { Bool, I32, json, Str, U32 } from 'zu_utils/serialization/record';

/** Fields that several tables of skills have in common. */
export const skillFields = {
    id: I32,
    name: Str,
    castPreDelay: U32,
    castAfterDelay: U32,
    targetReSelect: Bool,
    castBuffID: json<number[]>(),
    hitBuffID: json<number[]>(),
    beHitBuffID: json<number[]>(),
    skillWay: Str,
    skillType: Str,
    skillGroup: I32,
    targetType: Str,
};

/** Fields that several tables of buffs have in common. */
export const buffFields = {
    id: I32,
    name: Str,
    probility: I32,
    type_group: Str,
    immunity: U32,
    is_cover: Str,
    coverGroup: U32,
    fireType: Str,
    fireCondition: Str,
    cooldown: U32,
    fireMaxTimes: I32,
    upEffectFunc: Str,
    upEffectType: Str,
    upEffectArgs: I32,
    downEffectFunc: Str,
    downEffectType: Str,
    downEffectArgs: I32,
    fireEffectFunc: Str,
    fireEffectType: Str,
    fireEffectArgs: I32,
};
