import { json, record, Str, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

/** Number of pieces (`upgrade`) that a card needs to pass level `id`. */
export const CardLevelCfg = record('app_b/cfg/card/card_buff.CardLevelCfg', notes, { id: U32, upgrade: U32 });
export type CardLevelCfg = InstanceType<typeof CardLevelCfg>;

/**
 * A card at one level: `id` is ten times the card's number plus the level, `affect` lists its buffs. Cards that stand
 * for a character have one more row, whose `id` is the card's number.
 */
export const CardCfg = record('app_b/cfg/card/card_buff.CardCfg', notes, {
    id: U32,
    name: Str,
    des: Str,
    quality: U32,
    cardType: U32,
    affect: json<number[]>(),
    cardID: U32,
    Level: U32,
    time: Str,
    photo: Str,
});
export type CardCfg = InstanceType<typeof CardCfg>;

/** Rows may hold a fraction in `probability` and -1 (for ever) in `executionTimes`. */
export const BuffCfg = record('app_b/cfg/card/card_buff.BuffCfg', notes, {
    id: U32,
    buffType: U32,
    probability: U32,
    income: U32,
    timer: U32,
    buffName: Str,
    eventName: Str,
    executionTimes: U32,
    behaviorState: Str,
});
export type BuffCfg = InstanceType<typeof BuffCfg>;
