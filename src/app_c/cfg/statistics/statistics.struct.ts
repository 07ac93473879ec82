import { record, Str, U32 } from 'zu_utils/serialization/record';

/** Rooms on the statistics screen; `attribute` is what their facilities add up there. */
export const StatisticsCfg = record(
    'app_c/cfg/statistics/statistics.StatisticsCfg',
    { db: 'memory', primary: 'id' },
    { id: U32, name: Str, imgurl: Str, time: Str, uname: Str, attribute: Str, attIconName: Str },
);
export type StatisticsCfg = InstanceType<typeof StatisticsCfg>;
