import { record, U32 } from 'zu_utils/serialization/record';

const notes = { db: 'memory', primary: 'id' } as const;

/** A prize. `aid` is 1 for coins, 2 for nothing, and above 20000 for pieces of a card. */
const prize = { id: U32, aid: U32, min: U32, max: U32, rate: U32 };

export const lotteryGeneralRewardCfg = record(
    'app_c/cfg/lotteryGeneralReward/LotteryGeneralReward.lotteryGeneralRewardCfg',
    notes,
    prize,
);
export type lotteryGeneralRewardCfg = InstanceType<typeof lotteryGeneralRewardCfg>;

export const lotteryRewardCfg = record(
    'app_c/cfg/lotteryGeneralReward/LotteryGeneralReward.lotteryRewardCfg',
    notes,
    prize,
);
export type lotteryRewardCfg = InstanceType<typeof lotteryRewardCfg>;

/** Maximum number of draws per real day. */
export const fountainMax = 10;
/** Number of draws per real day that need no ad. */
export const fountainFree = 3;

/** Smallest number of prizes in one draw. */
export const awardMin = 1;
/** Largest number of prizes in one draw. */
export const awardMax = 3;

export const delay = 3000;

/** One in this many draws takes its prizes from the general table. */
export const interval = 10;
