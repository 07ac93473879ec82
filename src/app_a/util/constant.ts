// ---- storage keys

export const USER_ID = 'uid';
export const ROLE_ACCOUNT = 'account';
export const SERVER_ID = 'serverId';
export const CDB_VERSION = 'cdb_version';
export const DB_VERSION = 'db_version';
export const OFFLINE_RPC_LIST = 'offline_rpc_list';

// ---- chat channels

export const worldChannel = 1;
export const userNoticeChannel = 2;
export const systemChannel = 3;
export const maxUserIdChannel = 4;
export const maxAuthorize = 5;
export const tradeChannel = 6;
export const sysMailChannel = 7;
export const maxRoleIdChannel = 8;
export const arenaRankChannel = 9;
export const ARENA_RANK_CHANNEL = 9;

// ---- result codes of the game server

export const r_ok = 1;
export const err_no_coin = 101;
export const err_verify_fail = 102;
export const err_currency_type_not = 103;
export const err_no_decoration = 301;
export const err_have_decoration = 302;
export const err_lock_decoration = 303;
export const err_have_arearoom = 304;
export const err_not_arearoom = 305;
export const err_level_ismax = 306;
export const npc_does_not_exist = 401;
export const err_income_not_keyname = 501;
export const err_income_not = 502;
export const err_task_not = 601;
export const err_task_dissatisfaction = 602;
export const err_loginAward = 701;
export const err_accumulative = 702;
export const err_luck_draw = 801;
export const err_date_info = 901;
export const err_time_invalid = 902;
export const err_seconds_invalid = 930;
export const err_day_invalid = 904;
export const err_stuNum_overflow = 905;

/** Offers that a rewarded ad can pay for. */
export const AdType = {
    DOUBLE_INCOME: 'double_income',
    SKIP_NIGHT: 'skip_night',
    ADD_FLEYS: 'add_fleys',
    SEND_MONEY: 'send_money',
    OFFLINE: 'offline',
    INTERBAR_REVIVE: 'interbar_revive',
    LUCK_DRAW: 'luck_draw',
    DOUBLE_REWARD: 'double_reward',
    REVIVE_RECRUIT: 'revive_recruit',
} as const;
