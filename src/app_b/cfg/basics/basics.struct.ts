import { Bool, record, Str, U32 } from 'zu_utils/serialization/record';

// Times are game seconds, money is in coins.

export const BASE_gold = 3000;
export const BASE_speed = 0;
export const BASE_schSubsidy = 0;
export const BASE_stuSubsidy = 20;
export const BASE_tuiuion = 10;
export const BASE_finish = 0;
export const BASE_consumer = 5;
export const BASE_extra = 0;

/** Time after which the sponsor leaves if the player doesn't answer, in game seconds. */
export const SPECIAL_WAIT_TIME = 120;
/** Minimum time from the sponsor's departure to the next visit, in game seconds. */
export const SPECIAL_SEPARATE_TIME = 40;

export const DOUBLE_MONEY_CONTINUE = 200;
export const DOUBLE_MONEY_SEPARATE = 0;

/** Range of the random number of hours whose income the sponsor gives. `REWARD_MAX` is excluded. */
export const REWARD_MIN = 2;
export const REWARD_MAX = 10;

export const CLA_MOOD = '-20';
export const COU_MOOD = '20';
export const CAN_SUCCESS = '40';
export const CAN_FAIL = '-10';
export const ANGRY_MOOD = '-5';
export const HAPPY_MOOD = '1';
export const BAR_MOOD = '0';

/** Minimum pause between two reward tasks of the principal, in game seconds, unless the player watches a video. */
export const TASK_INTERVAL_TIME = 120;
/** Duration of a reward task, in game seconds. Those to wake a student last `SLEEP_TIME`. */
export const TASK_LAST_TIME = 60;
export const SLEEP_TIME = 10;

export const BUFF_LAST_TIME = 300;

/** Payment for a solved reward task, as a multiple of the school's hourly income. */
export const RATE = 8;

/**
 * Number of flyers at which the school gets no more. While it has fewer than `AUTO_LIMIT`, it gets a new one every
 * `AUTO_INCREACE` game seconds.
 */
export const FLYERS_LIMIT = 48;
export const AUTO_INCREACE = 60;
export const AUTO_LIMIT = 16;

export const OFFLINE_TIME_MAX = 4320;
export const MANAGE_MAX_TIME = 3600;

/** Regular income is paid per game hour, any other per event. */
export function isRegularFlag(key: string): boolean {
    return key === 'schSubsidy' || key === 'stuSubsidy';
}

const notes = { db: 'memory', primary: 'id' } as const;

export const InteractiveCfg = record('app_b/cfg/basics/basics.InteractiveCfg', notes, {
    id: U32,
    interactiveType: Str,
    des: Str,
});
export type InteractiveCfg = InstanceType<typeof InteractiveCfg>;

/** Objects of a new school, one row per node. `isTips` names a lock whose sign is shown from the start. */
export const init_decoration = record('app_b/cfg/basics/basics.init_decoration', notes, {
    id: U32,
    uname: Str,
    level: U32,
    pid: Str,
    isTips: Str,
    lockList: Bool,
});
export type init_decoration = InstanceType<typeof init_decoration>;
